#pragma once

#include "core/game.h"
#include "platform/graphics/geometry.h"

namespace quest {

/// The window on the desktop: shows the screen's picture and passes on what the player does.
class DesktopWindow : public Object {
public:
    /// Null where there is no display.
    static Ref<DesktopWindow> open(const std::string& title);
    ~DesktopWindow() override;

    /// Passes on touches and keys. False once the player has closed the window.
    bool handleEvents();
    /// Shows the picture that was drawn last, if it isn't there yet, and waits until the display has taken
    /// it.
    void show();

private:
    struct Parts;
    explicit DesktopWindow(std::unique_ptr<Parts> parts);
    void placeInputMethod(const Rect& area);

    std::unique_ptr<Parts> parts_;
};

}
