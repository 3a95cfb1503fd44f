#pragma once

#include "platform/graphics/bitmap.h"
#include "platform/graphics/font.h"

#include <span>

namespace quest {

struct TextShadow {
    Colour colour;
    Point offset;
    double blur = 0;
    bool operator==(const TextShadow&) const = default;
};

/// What a text looks like. Lengths are in the units of the font size.
struct TextStyle {
    double size = 20;
    Colour colour;
    double outline = 0;
    Colour outline_colour;
    std::optional<TextShadow> shadow;
    std::optional<Colour> glow;
    bool operator==(const TextStyle&) const = default;
};

struct PlacedText {
    std::string_view text;
    Point pen; // the left end of the base line
};

struct TextPicture {
    Bitmap image;
    Rect area; // as far as the text reaches with its effects
};

/// Draws texts into one picture of `scale` pixels a unit.
TextPicture paintText(Font& font, std::span<const PlacedText> texts, const TextStyle& style, double scale);

}
