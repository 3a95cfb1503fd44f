/*
 * Types lines into the command box and checks where each one ends up: in the history, in a local
 * action, in script code or as a message to the server. An opening mark or word picks the local
 * action, and a line that nothing local takes goes out as message 10399 with its text. Server
 * messages are collected in sent, so an empty list shows that a line was handled locally.
 */
#include "gm/fixture.h"

#include "core/events.h"
#include "platform/scene/keyboard.h"
#include "platform/scene/scheduler.h"
#include "services/event_ids.h"
#include "services/features.h"
#include "value/literal.h"

namespace quest {
namespace {

struct GmCmdTest : GmTest {
    // Goes through the edit box and the Enter key, as a player would, so key handling is tested
    // along with the command.
    void run(std::string_view line) {
        gm().gm_editbox->setText(line);
        theKeyboard().press(KEY_ENTER);
        theKeyboard().release(KEY_ENTER);
    }
    std::string history() {
        std::string text;
        for (auto [position, entry] : *gm().edit_list) text += toText(entry["msg"]) + " ";
        return text;
    }
};

TEST_F(GmCmdTest, KeepsElevenLinesAndBrowsesThemWithTheArrowKeys) {
    for (int line = 1; line <= 12; ++line) run("line" + std::to_string(line));
    // Repeating a line moves it to the end instead of storing it twice. Of the thirteen entered,
    // line1 and line2 have dropped out and line5 stands last, which leaves ten.
    run("line5");
    EXPECT_EQ(history(), "line3 line4 line6 line7 line8 line9 line10 line11 line12 line5 ");
    const auto shown = [&](int key) {
        theKeyboard().press(key);
        theKeyboard().release(key);
        return gm().gm_editbox->text();
    };
    // Browsing starts at the newest line, so the first step up gives the one before it. Going down
    // past the newest wraps to the oldest, line3, and going up from there wraps back.
    EXPECT_EQ(shown(KEY_UP), "line12");
    EXPECT_EQ(shown(KEY_DOWN), "line5");
    EXPECT_EQ(shown(KEY_DOWN), "line3");
    EXPECT_EQ(shown(KEY_UP), "line5");
    // An empty line is not stored.
    run("");
    EXPECT_EQ(gm().edit_list->length(), 10u);
}

TEST_F(GmCmdTest, EnterInABoxRunsItsLineOnce) {
    // With the box focused, both the box and the keyboard could react to Enter; the line must
    // still go out once.
    gm().gm_editbox->focus();
    run("獲取物品 40101 1");
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(lastSent(), "10399 獲取物品 40101 1");
}

TEST_F(GmCmdTest, MarksTurnALineIntoALocalAction) {
    run("#2");
    EXPECT_EQ(theScheduler().timeScale(), 2);
    run("獲取#3"); // what stands behind the first character is no number
    EXPECT_EQ(theScheduler().timeScale(), 2);
    run("play");
    EXPECT_EQ(theScheduler().timeScale(), 0.3);

    Value cell;
    // Event arguments count from 0 and table lists from 1, so 12 comes in as place[0] and is read
    // back as cell[1].
    GlobalEvent::getInstance().Bind(BigworldEvent::GotoPosByGrid, [&](Args place) {
        cell = Table::list({place[0], place[1]});
    });
    run("goto12,34");
    EXPECT_EQ(cell[1], Value(12));
    EXPECT_EQ(cell[2], Value(34));

    double guide = 0;
    GuideController::getInstance().startPlayGuide = [&](bool, double number, bool) { guide = number; };
    run("~101");
    EXPECT_EQ(guide, 101);

    // The current time type is fixed at 1, for which "@cs" must ask for 18.
    MainScene::getInstance().getCurTimeType = [] { return 1; };
    int hour = 0;
    MainSceneController::getInstance().changeMainCityTimeType = [&](int time) { hour = time; };
    run("@cs");
    EXPECT_EQ(hour, 18);
    EXPECT_TRUE(sent.empty());
}

TEST_F(GmCmdTest, TypedCodeRunsOnlyWhileTheToolsAreOn) {
    run("@answer = Config.GmData.data_list[1].tips");
    EXPECT_EQ(game.names.get("answer"), Value("戰鬥相關"));
    build().SHOW_GM = false;
    // A different value is assigned this time, so code that ran in spite of the switch would show.
    run("@answer = 1");
    EXPECT_EQ(game.names.get("answer"), Value("戰鬥相關"));
}

TEST_F(GmCmdTest, ReloadsAChangedDataFile) {
    const Ref<Table> rows = config("GmData")->get("data_list").table();
    rows->get(1).table()->set("tips", "changed");
    run("/config/gm_data");
    EXPECT_EQ(config("GmData")->get("data_list")[1]["tips"], Value("戰鬥相關"));
}

TEST_F(GmCmdTest, SendsAListedMessageWithAllItsFields) {
    // Describes message 10300 alone, which is why 10301 below is sent on as a plain command.
    theModules().loaded->set("sys/net/proto_mate", readLiteral(R"({send = {[10300] = {
        {name = "who", type = "string"}, {name = "count", type = "int"},
        {name = "item", type = "array", fields = {{name = "id", type = "int"}}}}}})"));
    run("10300, {\"me\", item = {7}}");
    ASSERT_EQ(sent.size(), 1u);
    // The unnamed "me" fills the first field, the missing count becomes 0, and the 7 inside item
    // fills that array's first field, id.
    EXPECT_EQ(sent[0].second["who"], Value("me"));
    EXPECT_EQ(sent[0].second["count"], Value(0));
    EXPECT_EQ(sent[0].second["item"]["id"], Value(7));
    run("10301, {1}");
    EXPECT_EQ(lastSent(), "10399 10301, {1}");
}

TEST_F(GmCmdTest, ThePingTellsHowLongTheServerTookToAnswer) {
    gm().messages.net_ping();
    theClock().run(1.01);
    ASSERT_EQ(sent.size(), 1u);
    // The answer comes 0.2 seconds after the first run, in which the ping left, so the label may
    // read from 200 to 219 milliseconds.
    theClock().run(0.2);
    ProtoMgr::getInstance().receive(1198, sent[0].second);
    const std::string& shown = gm().messages.ping_label->text();
    EXPECT_TRUE(shown.starts_with("ms:20") || shown.starts_with("ms:21")) << shown;
    EXPECT_TRUE(shown.ends_with(",msg_len:0"));
    // A second call stops the ping, so three more seconds send nothing.
    gm().messages.net_ping();
    theClock().run(3);
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(GmCmdTest, ShowsAModelThatIsThereAndLeavesOthersToTheServer) {
    const Node& scene = *ViewManager::getInstance().getMainScene();
    const size_t before = scene.children().size();
    run("H99999 hurt");
    EXPECT_EQ(scene.children().size(), before + 1);
    EXPECT_EQ(lastSent(), "none");
    // This model is not shown locally, so the line goes to the server unchanged.
    run("H10505 attack");
    EXPECT_EQ(lastSent(), "10399 H10505 attack");
}

TEST_F(GmCmdTest, ChatCodesShowTheButton) {
    EXPECT_FALSE(gm().show_from_chat("@ " + build().GM_BUTTON_CODE));
    EXPECT_FALSE(gm().show_from_chat("@"));
    // The same code works as a switch: the first use leaves the button hidden and the second shows
    // it. Both count as recognised.
    EXPECT_TRUE(gm().show_from_chat("@" + build().GM_BUTTON_CODE));
    EXPECT_FALSE(gm().open_button->isVisible());
    EXPECT_TRUE(gm().show_from_chat("@" + build().GM_BUTTON_CODE));
    EXPECT_TRUE(gm().open_button->isVisible());
}

}
}
