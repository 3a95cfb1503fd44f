/*
 * A bar whose filled part and knob both follow one whole percentage. A touch becomes a share of
 * the bar's width and goes through setPercent, which limits it and reports a change only if there
 * is one. Drawing and hit testing share knobArea.
 */
#include "platform/nodes/slider.h"

#include "platform/scene/touch.h"

#include <algorithm>
#include <cmath>

namespace quest {

Slider::Slider(Image empty, Image filled, Image knob) {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    setImages(std::move(empty), std::move(filled), std::move(knob));
}

void Slider::setImages(Image empty, Image filled, Image knob) {
    setContentSize(empty.size());
    empty_ = std::move(empty);
    filled_ = std::move(filled);
    knob_ = std::move(knob);
    changed();
}

void Slider::setPercent(int percent) {
    percent = std::clamp(percent, 0, 100);
    if (percent_ == percent) return;
    percent_ = percent;
    changed();
}

Rect Slider::knobArea() const {
    const Size bar = contentSize(), knob = knob_.size();
    // The knob's centre stands at the percentage: a bar 200 wide at 25 per cent with a knob 40
    // wide gives x 30.
    return {bar.width * percent_ / 100 - knob.width / 2, (bar.height - knob.height) / 2, knob.width,
            knob.height};
}

Rect Slider::drawnArea() const {
    return knobArea().united({0, 0, contentSize().width, contentSize().height});
}

/// The knob reaches beyond the bar and can be taken hold of there.
bool Slider::hits(Point world) const {
    return drawnArea().contains(toLocal(world));
}

void Slider::touched(Touch& touch) {
    const int before = percent_;
    if (contentSize().width > 0 && touch.phase != Touch::CANCELLED)
        setPercent(static_cast<int>(std::lround(toLocal(touch.position).x / contentSize().width * 100)));
    // Only touches get here, so setPercent called from code doesn't run the hook.
    if (const auto hook = on_slide; hook && percent_ != before) hook(percent_);
    Node::touched(touch);
}

void Slider::draw(Canvas& canvas) {
    const Size bar = contentSize();
    const double share = percent_ / 100.0;
    empty_.draw(canvas, {0, 0, bar.width, bar.height});
    Image filled = filled_;
    // Source and target shrink by the same share, so the picture is uncovered instead of squeezed.
    filled.part.width *= share;
    filled.draw(canvas, {0, 0, bar.width * share, bar.height});
    knob_.draw(canvas, knobArea());
}

}
