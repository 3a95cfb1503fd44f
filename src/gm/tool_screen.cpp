#include "gm/tool_screen.h"

#include "core/build_globals.h"

namespace quest {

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
