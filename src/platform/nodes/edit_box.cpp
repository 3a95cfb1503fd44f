/*
 * Keeps the text as UTF-8 with the caret as a byte offset, and mirrors both into a label and a
 * thin layer. Input arrives through the Typing overrides and through touches; edits change the
 * text, the caret or the composition and then call show, which rebuilds what is seen. The caret
 * must stay on the boundary of a character, because text is inserted and erased there.
 */
#include "platform/nodes/edit_box.h"

#include "platform/nodes/shapes.h"
#include "platform/scene/action.h"
#include "platform/scene/touch.h"
#include "value/utf8.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr double MARGIN = 8;
constexpr double BLINK_SECONDS = 0.5;

// Steps back over continuation bytes, which have the form 10xxxxxx, to the start of a character.
// In "aé", 3 bytes long, position 3 gives 1. Position 0 stays 0.
size_t characterBefore(std::string_view text, size_t position) {
    while (position > 0 && (static_cast<unsigned char>(text[--position]) & 0xC0) == 0x80) {
    }
    return position;
}

// At the end of the text the position comes back unchanged, so Delete there has an empty range to
// erase.
size_t characterBehind(std::string_view text, size_t position) {
    if (position < text.size()) nextCharacter(text, position);
    return position;
}

}

EditBox::EditBox(Size size, Image background)
    : line_(make<Label>()), placeholder_(make<Label>()), mark_(make<ColourLayer>()) {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    setClipping(true);
    setBackgroundImage(std::move(background));
    // Anchored at the left middle, each part has its position where its content begins, which show
    // relies on.
    for (const Ref<Node>& part : {Ref<Node>(placeholder_), Ref<Node>(line_), mark_}) {
        part->setAnchor({0, 0.5});
        addChild(part);
    }
    mark_->setVisible(false);
    // The call in the base constructor can't reach this override, so the size is set here, when
    // the labels exist.
    setContentSize(size);
}

void EditBox::setContentSize(Size size) {
    Layout::setContentSize(size);
    placeholder_->setPosition({MARGIN, size.height / 2});
    show();
}

void EditBox::setText(std::string_view text) {
    if (text_ == text) return;
    text_ = text;
    // The old offset could lie beyond the new text or within one of its characters.
    caret_ = text_.size();
    show();
}

void EditBox::setPassword(bool password) {
    password_ = password;
    show();
}

void EditBox::setFont(std::string_view path) {
    line_->setFont(path);
    placeholder_->setFont(path);
    show();
}

void EditBox::setFontSize(double size) {
    line_->setFontSize(size);
    show();
}

void EditBox::setTextColour(Colour colour) {
    line_->setTextColour(colour);
    mark_->setColour(colour);
}

std::string EditBox::shown(size_t end) const {
    std::string_view text = std::string_view(text_).substr(0, end);
    std::string seen;
    if (password_) {
        // A dot takes three bytes whatever it hides, so offsets in the seen text differ from those
        // in the real one: "aé" has 3 bytes but shows as 6.
        for (size_t count = countCharacters(text); count > 0; --count) seen += "●";
    } else {
        seen = text;
        std::ranges::replace(seen, '\n', ' ');
    }
    return seen;
}

void EditBox::show() {
    const std::string before = shown(caret_) + composition_;
    // The composition appears at the caret without entering the text: "abcd" with the caret at 2
    // and "x" composed shows "abxcd". The rest is cut at the length of the seen part, not at the
    // caret, because of the dots.
    line_->setText(before + shown(text_.size()).substr(shown(caret_).size()));
    placeholder_->setVisible(line_->text().empty());

    // A text that is too long for the box moves so that the caret can be seen.
    const double room = contentSize().width - 2 * MARGIN, caret = line_->measure(before);
    // With room for 100 and the caret at 130, the line moves left by 30 and the caret sits at the
    // right margin. An unfocused box shows the start of its text.
    const double left = isFocused() ? std::min(0.0, room - caret) : 0;
    line_->setPosition({MARGIN + left, contentSize().height / 2});
    mark_->setPosition({MARGIN + left + caret, contentSize().height / 2});
    mark_->setContentSize({2, line_->fontSize() * 1.1});
}

void EditBox::focus() {
    theKeyboard().setFocus(this);
}

bool EditBox::isFocused() const {
    return theKeyboard().focus() == this;
}

void EditBox::exited() {
    // Otherwise the keyboard would still have a box that has left the scene as its focus.
    if (isFocused()) theKeyboard().setFocus(nullptr);
    Layout::exited();
}

void EditBox::focusChanged(bool focused) {
    if (focused) text_at_focus_ = text_;
    composition_.clear();
    // The blinking may stop while the caret is hidden, so its visibility is set afterwards.
    mark_->stopAllActions();
    mark_->setVisible(focused);
    if (focused)
        mark_->runAction(act::repeatForever(
            act::sequence({act::delay(BLINK_SECONDS), act::hide(), act::delay(BLINK_SECONDS), act::show()})));
    show();
    tell(focused ? BEGAN : ENDED);
}

void EditBox::touched(Touch& touch) {
    if (touch.phase == Touch::ENDED) {
        focus();
        // Taken after focusing, which can shift the line by way of show.
        const double x = line_->toLocal(touch.position).x;
        caret_ = 0;
        while (caret_ < text_.size()) {
            const size_t next = characterBehind(text_, caret_);
            // The caret goes to the nearer side of a character: for one that spans 20 to 30, a tap
            // at 24 lands before it and one at 26 behind it.
            if ((line_->measure(shown(caret_)) + line_->measure(shown(next))) / 2 > x) break;
            caret_ = next;
        }
        show();
    }
    Layout::touched(touch);
}

void EditBox::typed(std::string_view text) {
    composition_.clear();
    std::string added;
    // With a limit of 10 and 8 characters there is room for 2. setText ignores the limit, so the
    // text may exceed it; the min then makes the room 0 instead of letting the subtraction wrap.
    size_t room = max_length_ ? max_length_ - std::min(max_length_, countCharacters(text_)) : SIZE_MAX;
    for (size_t position = 0; position < text.size() && room > 0;) {
        const size_t start = position;
        // Control characters, line feeds among them, are dropped and use up no room.
        if (nextCharacter(text, position) < ' ') continue;
        added += text.substr(start, position - start);
        --room;
    }
    // The line must still be rebuilt, as the composition is gone.
    if (added.empty()) return show();
    text_.insert(caret_, added);
    caret_ += added.size();
    show();
    tell(CHANGED);
}

void EditBox::composed(std::string_view text) {
    composition_ = text;
    show();
}

void EditBox::erase(size_t begin, size_t end) {
    // Backspace at the start and Delete at the end come here with an empty range and raise no
    // event.
    if (begin == end) return;
    text_.erase(begin, end - begin);
    caret_ = begin;
    show();
    tell(CHANGED);
}

void EditBox::pressed(int key) {
    if (!composition_.empty()) return; // the key belongs to the input method
    const size_t before = characterBefore(text_, caret_), behind = characterBehind(text_, caret_);
    switch (key) {
    case KEY_BACKSPACE:
        return erase(before, caret_);
    case KEY_DELETE:
        return erase(caret_, behind);
    case KEY_LEFT:
        caret_ = before;
        break;
    case KEY_RIGHT:
        caret_ = behind;
        break;
    case KEY_HOME:
        caret_ = 0;
        break;
    case KEY_END:
        caret_ = text_.size();
        break;
    case KEY_ENTER:
        theKeyboard().setFocus(nullptr);
        return tell(RETURNED);
    default:
        return;
    }
    show();
}

void EditBox::tell(Event event) {
    // The copy keeps the running hook alive even if it assigns another one to on_event.
    if (const auto hook = on_event) hook(*this, event);
}

}
