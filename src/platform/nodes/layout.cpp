/*
 * Draws an optional colour with an image over it behind its children, and can confine the whole
 * tree to its own area. Setters request a redraw only when a value really changes.
 */
#include "platform/nodes/layout.h"

#include "platform/graphics/canvas.h"

namespace quest {

Layout::Layout(Size size) {
    setContentSize(size);
}

void Layout::setBackgroundColour(std::optional<Colour> colour) {
    if (colour_ == colour) return;
    colour_ = colour;
    changed();
}

void Layout::setBackgroundImage(Image image, std::optional<Rect> centre) {
    if (image_ == image && centre_ == centre) return;
    image_ = std::move(image);
    centre_ = centre;
    changed();
}

void Layout::setClipping(bool clipping) {
    if (clipping_ == clipping) return;
    clipping_ = clipping;
    changed();
}

void Layout::draw(Canvas& canvas) {
    if (colour_) canvas.fill(area(), *colour_);
    image_.drawStretched(canvas, area(), centre_);
}

void Layout::drawTree(Canvas& canvas) {
    if (!clipping_) return Node::drawTree(canvas);
    // Skipping the whole tree is right only when clipping, since children could otherwise show
    // outside the area.
    if (!canvas.isVisible(area())) return;
    // Holds the canvas state from before the clip, so it must come first.
    const Canvas::Saved saved(canvas);
    canvas.clip(area());
    Node::drawTree(canvas);
}

}
