/*
 * Keeps a list of key bindings and, for an event from the keyboard, calls those whose key and
 * direction match, through the clock's guard.
 */
#include "services/keyboard_events.h"

#include "core/clock.h"
#include "platform/scene/keyboard.h"

namespace quest {

GlobalKeybordEvent::GlobalKeybordEvent() {
    theKeyboard().on_key = [this](int key, bool pressed) {
        // A callback may add bindings, which can reallocate the vector: hence the index and the
        // copy.
        for (size_t index = 0; index < bindings_.size(); ++index) {
            const Binding binding = bindings_[index];
            if (binding.key == key && (binding.event == PRESSED) == pressed)
                theClock().guard(binding.callback);
        }
    };
}

void GlobalKeybordEvent::add(std::function<void()> callback, Event event, int key) {
    bindings_.push_back({event, key, std::move(callback)});
}

bool GlobalKeybordEvent::inKeyCode(int key) const {
    return theKeyboard().isHeld(key);
}

}
