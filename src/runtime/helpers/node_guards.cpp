/*
 * Wraps common node calls so that a null node is passed over, and offers them by name.
 */
#include "runtime/helpers/node_guards.h"

namespace quest {

void doRelease(Ref<Node>& node) {
    // A sole owner keeps its reference, since dropping the last one would destroy the node.
    if (node && node->isShared()) node = nullptr;
}

void doRemoveFromParent(Node* node) {
    if (node) node->removeFromParent();
}

void doStopAllActions(Node* node) {
    if (node) node->stopAllActions();
}

void doScrollToPage(PageView* view, int page) {
    // Negative pages are ignored, because the cast would turn -1 into a huge index.
    if (view && page >= 0) view->scrollToPage(static_cast<size_t>(page));
}

void registerRemmovePointer(Node* node, std::function<void()> enter, std::function<void()> exit) {
    if (!node) return;
    // Both handlers are replaced, so leaving out exit also clears the one set before.
    node->on_enter = std::move(enter);
    node->on_exit = std::move(exit);
}

void publishNodeGuards(Names& names) {
    // By name a node is held, but never owned: there is no reference to give up.
    names.function("doRelease", [](Node*) {});
    names.function("doRemoveFromParent", doRemoveFromParent);
    names.function("doStopAllActions", doStopAllActions);
    names.function("doScrollToPage",
                   [](PageView* view, std::optional<int> page) { doScrollToPage(view, page.value_or(0)); });
    names.function("registerRemmovePointer", registerRemmovePointer);
}

}
