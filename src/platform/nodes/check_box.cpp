/*
 * Draws a box and, while selected, a mark over it. A finished tap flips the state through
 * setSelected and then tells the hook, whereas a call to setSelected from code stays silent.
 */
#include "platform/nodes/check_box.h"

#include "platform/scene/touch.h"

namespace quest {

CheckBox::CheckBox(Image box, Image mark) {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    setImages(std::move(box), std::move(mark));
}

void CheckBox::setImages(Image box, Image mark) {
    setContentSize(box.size());
    box_ = std::move(box);
    mark_ = std::move(mark);
    changed();
}

void CheckBox::setSelected(bool selected) {
    if (selected_ == selected) return;
    selected_ = selected;
    changed();
}

void CheckBox::touched(Touch& touch) {
    if (touch.phase == Touch::ENDED) {
        setSelected(!selected_);
        // Called through a copy, so the hook may replace or clear on_change while it runs.
        if (const auto hook = on_change) hook(selected_);
    }
    Node::touched(touch);
}

void CheckBox::draw(Canvas& canvas) {
    const Size size = contentSize(), mark = mark_.size();
    box_.draw(canvas, {0, 0, size.width, size.height});
    // The mark keeps its own size: one 20 wide in a box 50 wide starts at 15.
    if (selected_)
        mark_.draw(canvas,
                   {(size.width - mark.width) / 2, (size.height - mark.height) / 2, mark.width, mark.height});
}

}
