#pragma once

#include "core/game.h"

namespace quest {

/// Tells features of single keys. Key codes are those of platform/scene/keyboard.h.
class GlobalKeybordEvent : public Singleton<GlobalKeybordEvent> {
public:
    enum Event { PRESSED, RELEASED };

    GlobalKeybordEvent();

    /// Calls back at every such event of the key, for the whole run.
    void add(std::function<void()> callback, Event event, int key);
    /// Whether the key is held.
    bool inKeyCode(int key) const;

private:
    struct Binding {
        Event event;
        int key;
        std::function<void()> callback;
    };
    std::vector<Binding> bindings_;
};

}
