#pragma once

#include "platform/page_view.h"
#include "runtime/colours.h"

namespace quest {

// What any screen does to nodes that may be gone by then; without a node, nothing happens.

/// Gives up a reference of the caller's own, unless nobody else holds the node.
void doRelease(Ref<Node>& node);
void doRemoveFromParent(Node* node);
/// Also ends the delays that run on the node.
void doStopAllActions(Node* node);
void doScrollToPage(PageView* view, int page = 0);
/// What to do when the node enters and leaves the scene.
void registerRemmovePointer(Node* node, std::function<void()> enter, std::function<void()> exit = nullptr);

// Filters over a node and everything below it.
void setChildUnEnabled(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setChildBlurShader(bool on, Node* node);
void setChildDarkShader(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setChildFrozenShader(bool on, Node* node, std::optional<Colour> colour = std::nullopt);
void setAllChildFilter(Node* node, const std::optional<Filter>& filter);

/// A line around a picture itself.
void setOutlineStatus(bool on, Node* node, double width = 0.8, PaletteColour colour = 169);

void publishNodeHelpers(Names& names);

}
