#pragma once

#include "platform/screen.h"
#include "platform/sheets.h"
#include "platform/touch.h"
#include "runtime/display.h"
#include "runtime/view_manager.h"
#include "window/publish.h"

#include "../runtime/fixture.h"

namespace quest {

using Calls = std::vector<std::string>;

/// A game that shows its scene on a screen of the design size.
struct WidgetTest : RuntimeTest {
    WidgetTest() {
        publishWindow(game.names);
        theSheets().load("resource/common/common.plist");
        theScreen().run(ViewManager::getInstance().getMainScene());
    }

    void tap(const Handle<Node>& node) {
        ASSERT_TRUE(node);
        const Size size = node->contentSize();
        theTouches().tap(node->toWorld({size.width / 2, size.height / 2}));
    }
    /// Until animations are over.
    void settle() { theClock().run(0.5); }
};

}
