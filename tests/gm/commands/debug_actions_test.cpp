/*
 * Runs the debug actions, some through gm().actions and some as script text through code, and
 * looks at what they leave behind: a window's text, script variables, a saved list or a hidden
 * box. Several actions switch something on and off by turns, so the number and order of calls
 * matter. Tests move the clock by hand before reading what appears with time.
 */
#include "gm/fixture.h"

#include "core/log.h"
#include "services/native_layer.h"
#include "services/sys_env.h"
#include "window/dialogs/error_message.h"

namespace quest {
namespace {

TEST_F(GmTest, TheMessageWindowFollowsTheLog) {
    gm().actions.showOutput();
    // Sixty lines are more than the window shows: it holds the newest thirty, 60 down to 31, with
    // the newest on top.
    for (int line = 1; line <= 60; ++line) game_print("line " + std::to_string(line));
    theClock().run(1.1);
    const std::string text(ErrorMessage::getInstance().msg.value_or(""));
    EXPECT_TRUE(text.starts_with("line 60    \nline 59    \n"));
    EXPECT_TRUE(text.ends_with("line 31    \n"));
    EXPECT_EQ(code("#__global_print"), Value(51));
    ErrorMessage::getInstance().close();
    // Once closed, the window must stay closed although printing goes on.
    game_print("later");
    theClock().run(2);
    EXPECT_FALSE(ErrorMessage::getInstance().msg);
}

TEST_F(GmTest, TheMessageWindowShowsWhatIsPrintedToStandardOutput) {
    int printed = 0;
    game.the<Log>().output = [&](std::string_view) { ++printed; };
    code("GmCmd:output()  print('a', 5)");
    theClock().run(1.1);
    EXPECT_TRUE(ErrorMessage::getInstance().msg.value_or("").starts_with("a    5    \n"));
    // The window gets the line in addition to the log's own output, which still receives it
    // exactly once.
    EXPECT_EQ(printed, 1);
}

TEST_F(GmTest, TheMemoryMonitorSortsTexturesAndComesAndGoes) {
    const std::string text = memoryText(R"("/res/spine/H1/a.png" 1 x 1
"/res/spine/H1/b.png" 1 x 1
"/res/scene/7/a.png" 1 x 1
"/res/resource/mainscene/a.png" 1 x 1
"/res/resource/item/1.png" 1 x 1
5 textures, for 9 KB)",
                                        0);
    for (const char* part : {">H1<", ">1<", ">7<", ">resource/item/1.png<", ">9 KB<"})
        EXPECT_NE(text.find(part), text.npos) << part;
    // Each call turns the monitor on or off; the third shows that it can be built again after
    // being removed.
    for (const bool shown : {true, false, true})
        EXPECT_EQ(code("GmCmd:dumpTextureInfo()  return GmCmd.rem_box ~= nil"), Value(shown));
}

TEST_F(GmTest, SharesTakeTurnsBetweenTwoScenesAndKeepOnePreview) {
    EXPECT_EQ(code("GmCmd:wx_share()  return wx_scene"), Value()) << "nothing was drawn yet";
    theScreen().setFrameSize({72, 128});
    theClock().step();
    EXPECT_EQ(code("GmCmd:wx_share()  return wx_scene"), Value(1));
    EXPECT_EQ(code("GmCmd:wx_share_url()  return wx_scene .. ' ' .. wx_image.contentSize.width"),
              Value("0 72"));
    // A new share must detach the preview before it, so the first image has no parent afterwards.
    EXPECT_EQ(code("local first = wx_image  GmCmd:wx_share_url()  return first.parent"), Value());
}

TEST_F(GmTest, ResourcesForNewPlayersAreListedOnce) {
    gm().actions.saveResourcesList();
    const size_t count = SysEnv::getInstance().loadResourcesFile()->length();
    EXPECT_EQ(count, 26u);
    // Saving again with nothing new must leave the length as it was.
    gm().actions.saveResourcesList();
    EXPECT_EQ(SysEnv::getInstance().loadResourcesFile()->length(), count);
}

TEST_F(GmTest, RandomTapsHideTheCommandBoxUntilTheyStop) {
    gm().actions.random_click();
    EXPECT_FALSE(gm().gm_editbox->isVisible());
    theClock().run(2);
    gm().actions.random_click();
    EXPECT_TRUE(gm().gm_editbox->isVisible());
}

}
}
