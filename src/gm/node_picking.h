#pragma once

#include "platform/scene/node.h"

namespace quest {

/// The node that a developer means who touches the screen there: of those that show at that point of world
/// space, one in front and small. Null where there is none. The layers of the scene and what covers the
/// screen are left out.
Node* matchObj(const Node& scene, Point world);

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
