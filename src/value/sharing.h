#pragma once

#include "value/table.h"

#include <array>

namespace quest {

/// Makes texts, and answers the one made before for a short text that comes again.
class SharedTexts {
public:
    Value text(std::string_view text);

private:
    std::array<Value, 256> recent_;
};

/// Makes tables that share their keys with one made before that has the same, as the rows of design data do.
class SharedKeys {
public:
    /// Takes the values. Of two with the same key the later one counts.
    Ref<Table> table(std::span<const Value> keys, std::span<Value> values);

private:
    Ref<Keys> keys(std::span<const Value> keys, size_t listed);

    std::array<Ref<Keys>, 64> recent_;
};

}
