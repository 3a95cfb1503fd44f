#pragma once

#include "platform/graphics/bitmap.h"

namespace quest {

/// Changes how a node looks, see Node::setFilter.
struct Filter {
    enum Kind {
        GREY,    // without colours
        BLUR,    // out of focus
        DARK,    // in the shade
        FROZEN,  // as if under ice
        OUTLINE, // with a line around it
    };
    Kind kind = GREY;
    /// That of the line; the others are tinted with it.
    Colour colour;
    /// Of the line, in units.
    double width = 0.8;
    bool operator==(const Filter&) const = default;

    /// How far it reaches beyond what it changes, in units.
    double margin() const;
    void apply(Bitmap& bitmap, double pixels_per_unit) const;
};

}
