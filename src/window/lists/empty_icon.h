#pragma once

#include "platform/scene/node.h"
#include "runtime/helpers/colours.h"

namespace quest {

struct EmptyIconOptions {
    /// That there is no data, unless it says something else.
    std::optional<std::string> text;
    /// A little above the middle unless it is given.
    std::optional<Point> pos;
    double scale = 1;
    /// Of the text from the lower edge of the picture.
    double offset_y = -10;
    PaletteColour label_color = 175;
    double font_size = 26;
    template<class Visit>
    void members(Visit&& visit) {
        visit("text", text), visit("pos", pos), visit("scale", scale), visit("offset_y", offset_y);
        visit("label_color", label_color), visit("font_size", font_size);
    }
};
/// What stands in the place of an empty list. All but the text is settled when it is first shown.
void commonShowEmptyIcon(Node* list_parent, bool shown, const EmptyIconOptions& options = {});

void publishEmptyIcon(Names& names);

}
