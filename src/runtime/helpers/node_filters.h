#pragma once

#include "platform/scene/node.h"
#include "runtime/helpers/colours.h"

namespace quest {

// Filters over a node and everything below it.
void setChildUnEnabled(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setChildBlurShader(bool on, Node* node);
void setChildDarkShader(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setChildFrozenShader(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setAllChildFilter(Node* node, const std::optional<Filter>& filter);

/// A line around a picture itself.
void setOutlineStatus(bool on, Node* node, double width = 0.8, PaletteColour colour = 169);

void publishNodeFilters(Names& names);

}
