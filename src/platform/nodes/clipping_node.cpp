/*
 * Renders the stencil apart into a layer, clips the canvas by that layer and then draws this
 * node's tree through it.
 */
#include "platform/nodes/clipping_node.h"

#include "platform/graphics/canvas.h"
#include "value/error.h"

namespace quest {

void ClippingNode::setStencil(Ref<Node> stencil) {
    if (stencil_ == stencil) return;
    // The walk starts at this node, so neither it nor a node above it can become the stencil,
    // which would make drawing go in circles.
    for (const Node* above = this; above; above = above->parent())
        if (stencil == above) error("a stencil can't hold the node that it clips");
    stencil_ = std::move(stencil);
    changed();
}

void ClippingNode::setInverted(bool inverted) {
    if (inverted_ == inverted) return;
    inverted_ = inverted;
    changed();
}

void ClippingNode::drawTree(Canvas& canvas) {
    // Stencils may come to hold each other, so nothing is clipped within one.
    if (!stencil_ || canvas.isApart()) return Node::drawTree(canvas);
    const Canvas::Saved saved(canvas);
    const Layer stencil =
        canvas.drawApart(stencil_->reach(), [&](Canvas& apart) { stencil_->render(apart); });
    canvas.clip(stencil, inverted_);
    Node::drawTree(canvas);
}

}
