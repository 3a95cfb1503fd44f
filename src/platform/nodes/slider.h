#pragma once

#include "platform/graphics/texture.h"
#include "platform/scene/node.h"

namespace quest {

/// A knob that players move along a bar.
class Slider : public Node {
public:
    /// The filled bar covers the empty one up to the knob.
    Slider(Image empty = {}, Image filled = {}, Image knob = {});

    void setImages(Image empty, Image filled, Image knob);
    /// Whole per cent of the way.
    void setPercent(int percent);
    int percent() const { return percent_; }
    /// A finger has moved the knob.
    std::function<void(int percent)> on_slide;

protected:
    bool hits(Point world) const override;
    void touched(Touch& touch) override;
    bool keepsTouches() const override { return true; }
    void draw(Canvas& canvas) override;
    Rect drawnArea() const override;

private:
    Rect knobArea() const;

    Image empty_, filled_, knob_;
    int percent_ = 0;
};

}
