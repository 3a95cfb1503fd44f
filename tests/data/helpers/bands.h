#pragma once

#include "data/fixture.h"

namespace quest::test {

/// How rows part a range of ranks, levels or the like among them.
struct Banding {
    /// The fields that hold the two ends of a band.
    Value from = "min";
    Value to = "max";
    int64_t first = 1;
    std::optional<int64_t> last = std::nullopt;
    /// A band begins at the end of the one before, and not just above it.
    bool shares_ends = false;
};

/// The bands, from the lowest on, neither leave a number out nor name one twice.
void expectGapless(const Rows& bands, const Banding& banding = {});

/// Titles, frames and other prizes that come singly may change from band to band.
enum class Prizes { STAY, CHANGE };

/// Of rank bands, from the best on: each pays less of its items than the one above.
void expectEachPaysLess(const Rows& bands, const char* reward, Prizes prizes = Prizes::STAY);

}
