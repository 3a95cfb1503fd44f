#pragma once

#include "platform/graphics/texture.h"
#include "platform/scene/node.h"

namespace quest {

/// A panel for other nodes, anchored at its lower left.
class Layout : public Node {
public:
    explicit Layout(Size size = {});

    /// Fills the panel, beneath its image.
    void setBackgroundColour(std::optional<Colour> colour);
    /// Covers the panel; only its centre is stretched.
    void setBackgroundImage(Image image, std::optional<Rect> centre = std::nullopt);
    /// Whether what lies outside the panel is neither seen nor touched.
    void setClipping(bool clipping);
    bool isClipping() const { return clipping_; }

protected:
    void draw(Canvas& canvas) override;
    void drawTree(Canvas& canvas) override;
    bool showsBelow(Point world) const override { return !clipping_ || hits(world); }
    Rect area() const { return {0, 0, contentSize().width, contentSize().height}; }

private:
    std::optional<Colour> colour_;
    Image image_;
    std::optional<Rect> centre_;
    bool clipping_ = false;
};

}
