#pragma once

#include "core/build_globals.h"
#include "core/clock.h"
#include "core/modules.h"
#include "core/protocol.h"
#include "core/publish.h"
#include "gm/commands/gm_cmd.h"
#include "gm/publish.h"
#include "gm/scripting/script.h"
#include "lookups/publish.h"
#include "platform/graphics/sheets.h"
#include "platform/publish.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "platform/system/files.h"
#include "runtime/publish.h"
#include "runtime/view_manager.h"
#include "services/publish.h"
#include "window/publish.h"

#include <gtest/gtest.h>

namespace quest {

/// The whole client with the tools on, without a screen; requests to the server are kept.
struct GmTest : testing::Test {
    GmTest() {
        build().SHOW_GM = true;
        publishCore(game.names);
        publishPlatform(game.names);
        publishServices(game.names);
        publishLookups(game.names);
        publishRuntime(game.names);
        publishWindow(game.names);
        publishGm(game.names);
        theModules().addData(QUEST_ROOT);
        theFiles().addSearchPath(QUEST_ROOT "/assets");
        theSheets().load("resource/common/common.plist");
        ProtoMgr::getInstance().transport = [this](int command, const Value& record) {
            sent.emplace_back(command, record);
        };
        theScreen().run(ViewManager::getInstance().main_scene);
        ViewManager::getInstance().initMainFunBar();
    }

    GmCmd& gm() { return GmCmd::getInstance(); }
    /// The command that was sent last, with its text.
    std::string lastSent() {
        return sent.empty() ? "none"
                            : std::to_string(sent.back().first) + " " + toText(sent.back().second["msg"]);
    }

    void tap(const Node& node) {
        const Size size = node.contentSize();
        theTouches().tap(node.toWorld({size.width / 2, size.height / 2}));
    }
    /// Enters a text as a player does.
    static void enter(EditBox& box, std::string_view text) {
        box.focus();
        box.setText(text);
        theKeyboard().press(KEY_ENTER);
    }
    Value code(std::string_view text) { return game.the<Script>().evaluate(text); }
    /// The button of that title in the panel of commands, lists included.
    Button* button(std::string_view title, const Node* below = nullptr) {
        for (const Ref<Node>& child : (below ? *below : gm().panel.scroll_view->content()).children()) {
            auto* found = dynamic_cast<Button*>(child.get());
            if (found && found->title().text() == title) return found;
            if (Button* inside = found ? nullptr : button(title, child.get())) return inside;
        }
        return nullptr;
    }

    Game game;
    std::vector<std::pair<int, Value>> sent;
};

}
