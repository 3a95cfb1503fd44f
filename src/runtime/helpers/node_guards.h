#pragma once

#include "core/game.h"
#include "platform/nodes/page_view.h"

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

void publishNodeGuards(Names& names);

}
