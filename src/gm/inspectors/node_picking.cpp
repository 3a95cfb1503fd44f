/*
 * Finds the node under a point by walking the tree, and gives access to the colour and font size
 * of a node. `matchObj` carries the best pick so far through the recursion and lets `compObj`
 * decide between it and each new hit.
 */
#include "gm/inspectors/node_picking.h"

#include "core/build_globals.h"
#include "platform/nodes/button.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/label.h"

namespace quest {

namespace {

constexpr int DEEPEST = 50;
constexpr int LAYERS = 2; // the scene's base and the layers on it

}

bool hitObj(const Node& node, Point world) {
    // A bounding box is given in the space of the parent, so the point is converted there. A node
    // without a parent is never hit.
    return node.parent() && node.boundingBox().contains(node.parent()->toLocal(world));
}

Node* compObj(Node& node, Node* best) {
    const Rect box = node.boundingBox();
    if (box.width < 1 || box.height < 1 || box.width >= build().SCREEN_WIDTH ||
        box.height >= build().SCREEN_HEIGHT)
        return best;
    if (!best || node.globalOrder() > best->globalOrder()) return &node;
    const Rect other = best->boundingBox();
    // Smaller in one direction is enough: 100 x 20 replaces 50 x 50. Equal boxes keep the earlier
    // pick.
    return box.width < other.width || box.height < other.height ? &node : best;
}

Node* matchObj(const Node& node, Point world, int depth, Node* best) {
    if (depth > DEEPEST) return best;
    for (const Ref<Node>& child : node.children()) {
        // Skips the whole branch, so nothing below a hidden node can be picked.
        if (!child->isVisible()) continue;
        if (depth >= LAYERS && hitObj(*child, world)) best = compObj(*child, best);
        // Goes down even where the child itself was missed, as its children may reach beyond its
        // box.
        best = matchObj(*child, world, depth + 1, best);
    }
    return best;
}

NodeColour getObjColor(Node& node) {
    NodeColour found;
    const auto take = [&](Colour colour, std::function<void(Colour)> set) {
        const bool white = found.colour.r == 255 && found.colour.g == 255 && found.colour.b == 255;
        // Pure white gives way to the next colour: a label with white letters on a red node yields
        // red and the setter of the node.
        if (!found || white) found = {colour, std::move(set)};
    };
    if (auto* label = dynamic_cast<Label*>(&node))
        take(label->textColour(), [label](Colour colour) { label->setTextColour(colour); });
    if (auto* box = dynamic_cast<EditBox*>(&node))
        take(box->textColour(), [box](Colour colour) { box->setTextColour(colour); });
    if (auto* button = dynamic_cast<Button*>(&node))
        take(button->title().textColour(),
             [button](Colour colour) { button->title().setTextColour(colour); });
    take(node.colour(), [&node](Colour colour) { node.setColour(colour); });
    return found;
}

NodeFont getObjFont(Node& node) {
    if (auto* label = dynamic_cast<Label*>(&node))
        return {label->fontSize(), [label](double size) { label->setFontSize(size); }};
    if (auto* box = dynamic_cast<EditBox*>(&node))
        return {box->fontSize(), [box](double size) { box->setFontSize(size); }};
    // The title is asked in place of the button, so the setter returned changes the title.
    if (auto* button = dynamic_cast<Button*>(&node)) return getObjFont(button->title());
    return {};
}

}
