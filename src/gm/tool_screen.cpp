#include "gm/tool_screen.h"

#include "core/build_globals.h"

namespace quest {

// The root is still there when the constructor of a panel has raised an error.
ToolScreen::~ToolScreen() {
    if (root_wnd) root_wnd->set("panel", {});
    close();
}

Ref<Layout> ToolScreen::createRoot() {
    const auto root = make<Layout>(Size{build().SCREEN_WIDTH, build().SCREEN_HEIGHT});
    root->setTouchEnabled(true);
    root->set("panel", this);
    root_wnd = root;
    return root;
}

void ToolScreen::open() {
    if (isClosed()) return;
    root_wnd->setVisible(true);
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
