/*
 * Draws one image over the content rectangle, scaled as a whole or stretched around a centre.
 */
#include "platform/nodes/sprite.h"

namespace quest {

Sprite::Sprite(Image image) {
    setAnchor({0.5, 0.5});
    setImage(std::move(image));
}

void Sprite::setImage(Image image) {
    // This comes before the comparison, so setting the same image again still brings back its size
    // after someone has changed it.
    if (!nine_slice_ || contentSize().isEmpty()) setContentSize(image.size());
    if (image_ == image) return;
    image_ = std::move(image);
    changed();
}

void Sprite::setNineSlice(bool nine_slice, std::optional<Rect> centre) {
    if (nine_slice_ == nine_slice && centre_ == centre) return;
    nine_slice_ = nine_slice;
    centre_ = centre;
    changed();
}

void Sprite::draw(Canvas& canvas) {
    const Rect area = {0, 0, contentSize().width, contentSize().height};
    nine_slice_ ? image_.drawStretched(canvas, area, centre_) : image_.draw(canvas, area);
}

}
