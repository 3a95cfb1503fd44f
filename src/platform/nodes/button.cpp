/*
 * Shows one of up to three pictures, chosen by two flags: bright and pressed. Changes of state go
 * through showState, which sets the filter and asks for a redraw, and draw then picks the picture.
 * Changes of size go through resize, which keeps the title centred.
 */
#include "platform/nodes/button.h"

#include "platform/graphics/canvas.h"
#include "platform/scene/touch.h"

namespace quest {

Button::Button(Image normal, Image pressed, Image disabled) {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    setCascadeOpacity(true);
    setImages(std::move(normal), std::move(pressed), std::move(disabled));
}

void Button::setImages(Image normal, Image pressed, Image disabled) {
    normal_ = std::move(normal);
    pressed_ = std::move(pressed);
    disabled_ = std::move(disabled);
    // A size of the button's own outlasts a change of pictures.
    if (!sized_) resize(imageSize());
    showState();
}

void Button::setContentSize(Size size) {
    // An empty size gives the button back to its picture, so later pictures resize it again.
    sized_ = !size.isEmpty();
    resize(sized_ ? size : imageSize());
}

void Button::resize(Size size) {
    Node::setContentSize(size);
    if (title_) title_->setPosition({size.width / 2, size.height / 2});
}

void Button::setNineSlice(bool nine_slice, std::optional<Rect> centre) {
    if (nine_slice_ == nine_slice && centre_ == centre) return;
    nine_slice_ = nine_slice;
    centre_ = centre;
    changed();
}

Label& Button::title() {
    if (!title_) {
        addChild(title_ = make<Label>());
        title_->setAlignment(HorizontalAlign::CENTRE);
        // The size stays as it is; this only centres the new title.
        resize(contentSize());
    }
    return *title_;
}

void Button::setEnabled(bool enabled) {
    Node::setEnabled(enabled);
    setBright(enabled);
}

void Button::setBright(bool bright) {
    if (bright_ == bright) return;
    bright_ = bright;
    showState();
}

void Button::touched(Touch& touch) {
    // A finger that slides off releases the look and one that slides back restores it; the
    // remaining phases release it too.
    const bool on_button =
        touch.phase == Touch::BEGAN || (touch.phase == Touch::MOVED && hits(touch.position));
    if (std::exchange(is_pressed_, on_button) != on_button) showState();
    Node::touched(touch);
}

void Button::showState() {
    // Grey stands in only where a dull button has no disabled picture.
    setFilter(bright_ || disabled_ ? std::nullopt : std::optional<Filter>(Filter{Filter::GREY}));
    changed();
}

void Button::draw(Canvas& canvas) {
    const Image& image = !bright_ && disabled_ ? disabled_ : is_pressed_ && pressed_ ? pressed_ : normal_;
    const Rect area = {0, 0, contentSize().width, contentSize().height};
    nine_slice_ ? image.drawStretched(canvas, area, centre_) : image.draw(canvas, area);
}

}
