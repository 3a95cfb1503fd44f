#pragma once

#include "platform/scene/node.h"

namespace quest {

/// Shows its children only where its stencil does.
class ClippingNode : public Node {
public:
    explicit ClippingNode(Ref<Node> stencil = nullptr) : stencil_(std::move(stencil)) {}

    /// Placed in the space of this node; it is not seen itself. Without one, everything shows.
    void setStencil(Ref<Node> stencil);
    /// How opaque the stencil has to be, 0 to 1, for the children to show through.
    void setAlphaThreshold(double threshold);
    void setInverted(bool inverted);

protected:
    void drawTree(Canvas& canvas) override;

private:
    Ref<Node> stencil_;
    double threshold_ = 0;
    bool inverted_ = false;
};

}
