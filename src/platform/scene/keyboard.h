#pragma once

#include "platform/scene/node.h"

#include <set>

namespace quest {

/// The codes by which keys are known. Letters follow on A.
enum Key : int {
    KEY_BACKSPACE = 8,
    KEY_ENTER = 13,
    KEY_DELETE = 14,
    KEY_HOME = 15,
    KEY_END = 16,
    KEY_ESCAPE = 17,
    KEY_LEFT = 26,
    KEY_RIGHT = 27,
    KEY_UP = 28,
    KEY_DOWN = 29,
    KEY_A = 124,
    KEY_Z = 149,
};

/// What a node answers to while it has the focus.
class Typing {
public:
    virtual void focusChanged(bool focused) = 0;
    virtual void typed(std::string_view text) = 0;
    virtual void composed(std::string_view text) = 0;
    virtual void pressed(int key) = 0;

protected:
    ~Typing() = default;
};

/// Which keys are held, and where typed text goes.
class Keyboard : public Object {
public:
    // The window calls these, and so do tests.
    void press(int key);
    void release(int key);
    void type(std::string_view text);
    /// What an input method shows until the player has chosen the characters.
    void compose(std::string_view text);

    bool isHeld(int key) const { return held_.contains(key); }
    std::function<void(int key, bool pressed)> on_key;

    /// A node with `Typing`, which gets what is typed from now on; null ends typing.
    void setFocus(Node* box);
    Node* focus() const { return focus_.get(); }
    /// A touch beside the box with the focus ends typing.
    void touched(Point world);
    /// Typing begins in that part of world space, or ends. A window shows the input method there.
    std::function<void(std::optional<Rect> area)> on_typing;

private:
    std::set<int> held_;
    Handle<Node> focus_;
};

inline Keyboard& theKeyboard() {
    return Game::current().the<Keyboard>();
}

}
