/*
 * Follows each touch from begin() to end() or cancel() and tells the nodes that took it. begin()
 * offers it to the nodes under it until one swallows it, and letTakeOver() may then hand it to a
 * single node further up. Handlers can change the scene or the touches while they run, so nodes
 * are kept as handles, running touches are shared, and lists that may change are copied before
 * going through them.
 */
#include "platform/scene/touch.h"

#include "core/clock.h"
#include "platform/scene/keyboard.h"
#include "platform/scene/screen.h"

#include <algorithm>

namespace quest {

void Touches::begin(Point position, int id) {
    // A touch of this id that never ended is cancelled first, so an id has at most one running
    // touch.
    cancel(id);
    Scene* scene = theScreen().scene();
    if (!scene) return;
    theKeyboard().touched(position);
    const auto running = running_.emplace_back(std::make_shared<Running>());
    running->touch = {.id = id, .start = position, .previous = position, .position = position};
    std::vector<Handle<Node>> under;
    scene->collectTouched(position, under);
    for (const Handle<Node>& node : under)
        if (node && node->isRunning() && offer(*node, *running)) break;
    letTakeOver(*running);
}

bool Touches::offer(Node& node, Running& running) {
    // The handler gets a copy, and decline() marks only that. A node that accepts without
    // swallowing is a taker, but the nodes below are asked as well.
    Touch touch = running.touch;
    const Ref<Node> keep = &node;
    theClock().guard([&] { node.touched(touch); });
    if (touch.declined) return false;
    running.takers.push_back(&node);
    return node.swallowsTouches();
}

void Touches::move(Point position, int id) {
    const auto found = std::ranges::find(running_, id, [](const auto& running) { return running->touch.id; });
    if (found == running_.end()) return;
    const std::shared_ptr<Running> running = *found;
    running->touch.previous = std::exchange(running->touch.position, position);
    running->touch.phase = Touch::MOVED;
    // Comes before the takers are told, so a node that loses the touch hears CANCELLED and not
    // this move, while a new owner hears BEGAN and then MOVED.
    letTakeOver(*running);
    for (const Handle<Node>& node : std::vector(running->takers))
        if (node) tell(*node, running->touch, Touch::MOVED);
}

void Touches::letTakeOver(Running& running) {
    for (const Handle<Node>& taker : std::vector(running.takers)) {
        // This shields only the one taker; the touch can still be taken over by way of another.
        if (taker && taker->keepsTouches()) continue;
        for (Node* above = taker.get(); above; above = above->parent()) {
            if (!above->takesTouches() || !above->takesOver(running.touch)) continue;
            const Ref<Node> node = above;
            // The new owner is the only taker before anyone is told, so a handler that calls back
            // in here finds the new state.
            const auto others = std::exchange(running.takers, {node});
            for (const Handle<Node>& other : others)
                if (other && other != node) tell(*other, running.touch, Touch::CANCELLED);
            // A node that already had the touch doesn't hear BEGAN twice.
            const bool had_it = std::ranges::find(others, Handle<Node>(node)) != others.end();
            if (!had_it) tell(*node, running.touch, Touch::BEGAN);
            return;
        }
    }
}

void Touches::end(Point position, int id) {
    const auto found = std::ranges::find(running_, id, [](const auto& running) { return running->touch.id; });
    if (found == running_.end()) return;
    const std::shared_ptr<Running> running = *found;
    // Removed before the nodes are told, so a handler may begin a new touch with the same id.
    running_.erase(found);
    running->touch.previous = std::exchange(running->touch.position, position);
    for (const Handle<Node>& node : running->takers)
        if (node) tell(*node, running->touch, node->hits(position) ? Touch::ENDED : Touch::CANCELLED);
}

void Touches::cancel(int id) {
    const auto found = std::ranges::find(running_, id, [](const auto& running) { return running->touch.id; });
    if (found == running_.end()) return;
    const std::shared_ptr<Running> running = *found;
    running_.erase(found);
    for (const Handle<Node>& node : running->takers)
        if (node) tell(*node, running->touch, Touch::CANCELLED);
}

void Touches::tell(Node& node, Touch touch, Touch::Phase phase) {
    // A node that has left the scene hears no more of it.
    if (!node.isRunning()) return;
    // Keeps the node alive through the call, even if its handler takes it out of the tree.
    const Ref<Node> keep = &node;
    touch.phase = phase;
    theClock().guard([&] { node.touched(touch); });
}

}
