#pragma once

#include "platform/scene/node.h"

namespace quest {

/// The node that a developer means who touches the screen there: of those that show at that point of world
/// space, one in front and small. Null where there is none. The layers of the scene and what covers the
/// screen are left out.
/// `depth` is that of the node below the scene, and `best` what was found before it.
Node* matchObj(const Node& node, Point world, int depth = 0, Node* best = nullptr);
/// Whether the point lies in the node's bounding box.
bool hitObj(const Node& node, Point world);
/// The better pick of the two.
Node* compObj(Node& node, Node* best);

/// A colour or a font size of a node, whichever its kind has: that of the letters before that of the node
/// itself.
struct NodeColour {
    Colour colour;
    std::function<void(Colour)> set;
    explicit operator bool() const { return static_cast<bool>(set); }
};
NodeColour getObjColor(Node& node);

struct NodeFont {
    double size = 0;
    std::function<void(double)> set;
    explicit operator bool() const { return static_cast<bool>(set); }
};
NodeFont getObjFont(Node& node);

}
