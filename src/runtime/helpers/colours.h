#pragma once

#include "platform/graphics/geometry.h"

#include <variant>

namespace quest {

/// A colour, or the index of one in the palette.
class PaletteColour {
public:
    PaletteColour(int index = 1) : value_(index) {}
    PaletteColour(Colour colour) : value_(colour) {}

    // The palette has two tables, which don't hold the same indices. One without a colour is white.
    /// For texts.
    Colour rgba() const { return find("data_color4"); }
    /// For rich texts, edit boxes and outlines of nodes.
    Colour rgb() const { return find("data_color3"); }

private:
    friend struct Convert<PaletteColour>;
    Colour find(std::string_view palette) const;

    std::variant<int, Colour> value_;
};

template<>
struct Convert<PaletteColour> {
    static Value toValue(const PaletteColour& colour) {
        return std::visit([](const auto& value) { return quest::toValue(value); }, colour.value_);
    }
    static PaletteColour fromValue(const Value& value) {
        return value.isNumber() ? PaletteColour(quest::fromValue<int>(value))
                                : quest::fromValue<Colour>(value);
    }
};

}
