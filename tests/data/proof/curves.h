#pragma once

#include "data/proof/claims.h"

namespace quest::test {

/// One row's place on a curve.
struct CurvePoint {
    double position;
    /// A number, or a list of {item, count}.
    Value value;
    /// What a running sum adds.
    Value addend;
    std::string row;
};

/// What is wrong with the step from one row to the next; empty if nothing is. The first row has none before
/// it.
std::string stepFault(const Claim& claim, const CurvePoint* before, const CurvePoint& point);

}
