#pragma once

#include "core/names.h"
#include "platform/scene/node.h"

namespace quest {

/// Takes the node from its parent, if it has one.
inline void moveToParent(Node& node, Node& parent) {
    const Ref<Node> keep = &node;
    node.removeFromParent();
    parent.addChild(keep);
}

/// Offers what every widget that is built in code does with its root. The widgets are nodes, so C++ calls the
/// node.
template<class T>
void publishNodeMethods(Publishing<T>& type) {
    type.method("getRoot", [](Node& node) { return &node; })
        .method("getContentSize", &Node::contentSize)
        .method("setPosition", &Node::setPosition)
        .method("getPosition", &Node::position)
        .method("setPositionX",
                [](Node& node, double x) {
                    node.setPosition({x, node.position().y});
                })
        .method("setPositionY",
                [](Node& node, double y) {
                    node.setPosition({node.position().x, y});
                })
        .method("getPositionX", [](Node& node) { return node.position().x; })
        .method("getPositionY", [](Node& node) { return node.position().y; })
        .method("setAnchorPoint", &Node::setAnchor)
        .method("setScaleX", [](Node& node, double x) { node.setScale(x, node.scaleY()); })
        .method("setScaleY", [](Node& node, double y) { node.setScale(node.scaleX(), y); })
        .method("setVisible", &Node::setVisible)
        .method("setZOrder", &Node::setOrder)
        .method("setLocalZOrder", &Node::setOrder)
        .method("setGlobalZOrder", &Node::setGlobalOrder)
        .method("addToParent", [](Node& node, Node& parent) { moveToParent(node, parent); });
}

}
