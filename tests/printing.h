#pragma once

#include "value/table.h"

#include <gtest/gtest.h>

namespace quest {

/// Shows values in the messages of failing tests.
inline void PrintTo(const Value& value, std::ostream* out) {
    *out << toText(value);
}

}
