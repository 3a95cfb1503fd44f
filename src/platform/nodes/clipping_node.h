#pragma once

#include "platform/scene/node.h"

namespace quest {

/// Shows its children only where its stencil does.
class ClippingNode : public Node {
public:
    explicit ClippingNode(Ref<Node> stencil = nullptr) : stencil_(std::move(stencil)) {}

    /// Placed in the space of this node; it is not seen itself. Without one, everything shows.
    void setStencil(Ref<Node> stencil);
    void setInverted(bool inverted);

protected:
    void drawTree(Canvas& canvas) override;

private:
    Ref<Node> stencil_;
    bool inverted_ = false;
};

}
