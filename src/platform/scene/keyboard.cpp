#include "platform/scene/keyboard.h"

#include "core/clock.h"
#include "platform/nodes/edit_box.h"

namespace quest {

void Keyboard::press(int key) {
    const bool is_new = held_.insert(key).second; // a held key is pressed again and again
    const Ref<EditBox> box = focus();
    if (box) theClock().guard([&] { box->pressed(key); });
    if (box && key == KEY_ENTER) return void(held_.erase(key)); // it ended the typing and means nothing else
    if (const auto hook = on_key; hook && is_new) theClock().guard([&] { hook(key, true); });
}

void Keyboard::release(int key) {
    if (held_.erase(key) == 0) return;
    if (const auto hook = on_key) theClock().guard([&] { hook(key, false); });
}

void Keyboard::type(std::string_view text) {
    const Ref<EditBox> box = focus();
    if (box) theClock().guard([&] { box->typed(text); });
}

void Keyboard::compose(std::string_view text) {
    const Ref<EditBox> box = focus();
    if (box) box->composed(text);
}

EditBox* Keyboard::focus() const {
    return static_cast<EditBox*>(focus_.get());
}

void Keyboard::touched(Point world) {
    if (const EditBox* box = focus(); box && !box->hits(world)) setFocus(nullptr);
}

void Keyboard::setFocus(EditBox* box) {
    const Ref<EditBox> before = focus(), now = box;
    if (before == now) return;
    focus_ = box;
    if (before) theClock().guard([&] { before->focusChanged(false); });
    if (now && focus() == box) theClock().guard([&] { now->focusChanged(true); });
    if (!on_typing) return;
    const Rect area = box ? Rect{0, 0, box->contentSize().width, box->contentSize().height} : Rect();
    on_typing(box ? std::optional(box->worldTransform().bounds(area)) : std::nullopt);
}

}
