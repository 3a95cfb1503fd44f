/*
 * Keeps the set of held keys and sends keys and text to the node with the focus, through its
 * Typing side. `press` serves that node first and `on_key` second. `setFocus` tells the old node,
 * then the new one, and at last the window through `on_typing`.
 */
#include "platform/scene/keyboard.h"

#include "core/clock.h"

namespace quest {

namespace {

Typing& typing(Node& box) {
    return dynamic_cast<Typing&>(box);
}

}

void Keyboard::press(int key) {
    const bool is_new = held_.insert(key).second; // a held key is pressed again and again
    const Ref<Node> box = focus();
    if (box) theClock().guard([&] { typing(*box).pressed(key); });
    if (box && key == KEY_ENTER) return void(held_.erase(key)); // it ended the typing and means nothing else
    if (const auto hook = on_key; hook && is_new) theClock().guard([&] { hook(key, true); });
}

void Keyboard::release(int key) {
    // A key that isn't held any more, such as Enter after a box took it, raises no release.
    if (held_.erase(key) == 0) return;
    if (const auto hook = on_key) theClock().guard([&] { hook(key, false); });
}

void Keyboard::type(std::string_view text) {
    const Ref<Node> box = focus();
    if (box) theClock().guard([&] { typing(*box).typed(text); });
}

void Keyboard::compose(std::string_view text) {
    const Ref<Node> box = focus();
    if (box) typing(*box).composed(text);
}

void Keyboard::touched(Point world) {
    if (const Node* box = focus(); box && !box->hits(world)) setFocus(nullptr);
}

void Keyboard::setFocus(Node* box) {
    const Ref<Node> before = focus(), now = box;
    if (before == now) return;
    focus_ = box;
    if (before) theClock().guard([&] { typing(*before).focusChanged(false); });
    // The old box may have moved the focus in its answer; then the new one must not be told that
    // it has it.
    if (now && focus() == box) theClock().guard([&] { typing(*now).focusChanged(true); });
    if (!on_typing) return;
    const Rect area = box ? Rect{0, 0, box->contentSize().width, box->contentSize().height} : Rect();
    on_typing(box ? std::optional(box->worldTransform().bounds(area)) : std::nullopt);
}

}
