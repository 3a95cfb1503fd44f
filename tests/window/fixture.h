#pragma once

#include "platform/graphics/sheets.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "runtime/device/display.h"
#include "runtime/view_manager.h"
#include "window/publish.h"
#include "window/view/base_view.h"

#include "runtime/fixture.h"

namespace quest {

using Calls = std::vector<std::string>;

/// A game that shows its scene on a screen of the design size, or of the shape of a tall phone.
struct WindowTest : RuntimeTest {
    explicit WindowTest(Size pixels = {720, 1280}) {
        publishWindow(game.names);
        theScreen().setFrameSize(pixels);
        theSheets().load("resource/common/common.plist");
        theScreen().run(ViewManager::getInstance().getMainScene());
    }

    /// Hooks that still run may use what a test has.
    void TearDown() override { BaseView::closeViewAndTips(); }

    void tap(const Handle<Node>& node) {
        ASSERT_TRUE(node);
        const Size size = node->contentSize();
        theTouches().tap(node->toWorld({size.width / 2, size.height / 2}));
    }
    /// Until animations are over.
    void settle() { theClock().run(0.5); }
};

}
