/*
 * Builds the root, backdrop and cross of a panel that covers the screen, and shows, hides or
 * removes them. The root has to be put on a layer before open() does anything, since one without a
 * parent counts as closed. hide() leaves it there for the next open(), but close() takes it out.
 */
#include "gm/helpers/tool_screen.h"

#include "core/build_globals.h"
#include "gm/helpers/tool_buttons.h"

namespace quest {

// The root is still there when the constructor of a panel has raised an error.
ToolScreen::~ToolScreen() {
    if (root_wnd) root_wnd->set("panel", {});
    close();
}

Ref<Layout> ToolScreen::createRoot(uint8_t opacity) {
    const Size screen = {build().SCREEN_WIDTH, build().SCREEN_HEIGHT};
    const auto root = make<Layout>(screen);
    root->setTouchEnabled(true);
    root->set("panel", this);
    root_wnd = root;

    const auto mask = make<Layout>(screen);
    root->addChild(mask);
    mask_bg = mask;
    setBackdropOpacity(opacity);
    close_btn = addCloseButton(*root, {screen.width - 10, screen.height - 10}, {},
                               whileAlive(this, [this] { hide(); }));
    return root;
}

void ToolScreen::setBackdropOpacity(uint8_t opacity) {
    mask_bg->setBackgroundColour(Colour{80, 80, 80, opacity});
}

void ToolScreen::open() {
    if (isClosed()) return;
    root_wnd->setVisible(true);
    // hide() leaves the root at x = -1000, so making it visible is not enough.
    root_wnd->setPosition(openPosition());
}

void ToolScreen::hide() {
    if (isClosed()) return;
    root_wnd->setVisible(false);
    root_wnd->setPosition({-1000, 0});
}

void ToolScreen::close() {
    if (root_wnd) root_wnd->removeFromParent();
}

}
