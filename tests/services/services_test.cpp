/*
 * Checks the services both through their C++ types and through the table of names, where the same
 * objects are found as values. The fixture makes a Game and publishes the platform and the
 * services into its names before each test. Tests that need files, downloads or time work with a
 * real folder, a server on loopback and a clock that they step themselves. The later tests need no
 * names and only make a Game of their own.
 */
#include "core/build_globals.h"
#include "core/lists.h"
#include "platform/publish.h"
#include "platform/system/files.h"
#include "platform/system/key_value_store.h"
#include "services/features.h"
#include "services/game_net.h"
#include "services/native_layer.h"
#include "services/path_tool.h"
#include "services/publish.h"
#include "services/sys_env.h"
#include "services/time_tool.h"
#include "services/tips_format.h"
#include "support/web_server.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace quest;

namespace {

struct ServicesTest : testing::Test {
    Game game;
    ServicesTest() {
        publishPlatform(game.names);
        publishServices(game.names);
    }
    Value name(std::string_view name) { return game.names.get(name); }
};

}

TEST_F(ServicesTest, AnAbsentFeatureAnswersAndCanBeSuppliedByTypeOrName) {
    // A function found by name takes its object as the first argument, so controller is passed
    // again in the calls below.
    const Value controller = name("RoleController")["getInstance"]();
    // Nothing has supplied this function yet. Calling it is allowed and gives the empty answer of
    // its type, here false.
    EXPECT_FALSE(RoleController::getInstance().isTheSameSvr("s1"));
    EXPECT_EQ(controller["isTheSameSvr"](controller, "s1"), Value(false));
    EXPECT_FALSE(RoleController::getInstance().getRoleVo());

    RoleController::getInstance().isTheSameSvr = [](std::string_view server) { return server == "s1"; };
    EXPECT_EQ(controller["isTheSameSvr"](controller, "s1"), Value(true));

    // Replaces the function from the side of the names, and the typed call has to see it. The
    // answer for "s1" turns from true to false, which shows that the earlier function is gone and
    // not asked as well.
    controller.object()->set("isTheSameSvr", makeFunction([&](const Value& self, const std::string& server) {
                                 EXPECT_EQ(self, controller);
                                 return server == "s2";
                             }));
    EXPECT_TRUE(RoleController::getInstance().isTheSameSvr("s2"));
    EXPECT_FALSE(RoleController::getInstance().isTheSameSvr("s1"));

    EXPECT_TRUE(name("error_log_report").isNothing()) << "its absence is how callers know";
}

TEST_F(ServicesTest, SettingsOutlastTheRun) {
    SysEnv& settings = SysEnv::getInstance();
    EXPECT_EQ(settings.getNum(SysEnv::keys::music_volume, 100), 100);
    EXPECT_TRUE(settings.getBool(SysEnv::keys::voice_is_open, true));
    // No fallback is passed here, so a setting that was never stored reads as 0.
    EXPECT_EQ(Value(&settings)["getNum"](&settings, "music_volume"), Value(0));
    // Zero and false are chosen because they look like nothing stored. If the reading took them
    // for absent, the next run would answer 100 and true.
    settings.setValue(SysEnv::keys::music_volume, 0);
    settings.setValue(SysEnv::keys::voice_is_open, false);
    // The same name in the key value store must not reach the settings: the next run reads 0, not
    // 40.
    theStore().setFloat("music_volume", 40);

    // The folder is noted before the second Game is made and handed to it afterwards, so that both
    // runs work on the same files.
    const std::string folder = theFiles().writablePath();
    Game next;
    theFiles().setWritablePath(folder);
    EXPECT_EQ(SysEnv::getInstance().getNum(SysEnv::keys::music_volume, 100), 0);
    EXPECT_FALSE(SysEnv::getInstance().getBool(SysEnv::keys::voice_is_open, true));
}

TEST_F(ServicesTest, AFetchedFileIsToldToTheNamedFunction) {
    test::WebServer server;
    server.put("/3.png", {"picture"});
    Value told;
    // The download is given only the name of this function. It runs while the clock steps, so the
    // loop below must keep stepping until told is filled. Lists count from one: told[1] is the
    // status, 0 for success, and told[2] the file.
    game.names.function("OnFileDownloadRes", [&](int status, const std::string& file) {
        told = Table::list({status, file});
    });
    build().CDN_RES_GY_URL = server.address();
    Files::makeFolder(theFiles().downloadPath());
    const std::string file = theFiles().downloadPath() + "3.png";
    DownloadThread::getInstance().startThread(2);
    DownloadThread::getInstance().download(server.address("/3.png"), file, "OnFileDownloadRes", 7);
    while (told.isNothing()) theClock().step();
    EXPECT_EQ(told[1], Value(0));
    EXPECT_EQ(told[2], Value(file));
    EXPECT_EQ(readFile(file), "picture");
}

TEST_F(ServicesTest, PathsFromOtherPlayersStayInTheVoiceFolder) {
    const std::string folder = theFiles().writablePath() + "voice/";
    EXPECT_EQ(PathTool::getVoicePath("vtkn.wav"), folder + "vtkn.wav");
    // Only the last part of the path counts, so the steps upwards are dropped and the file lands
    // in the voice folder.
    EXPECT_EQ(PathTool::getVoicePath("../../vtkn.wav"), folder + "vtkn.wav");
}

TEST_F(ServicesTest, CodeReadsRecordingsButNoOtherFileOfThePlayer) {
    const std::string recording = PathTool::getVoicePath("mine.wav");
    const std::string key = theFiles().writablePath() + "protected.key";
    // Both files must really exist. Otherwise the empty answers below could come from a missing
    // file and would not show that reading was refused.
    ASSERT_TRUE(writeFile(recording, "sound") && writeFile(key, "secret"));
    EXPECT_EQ(name("readBinaryFile")(recording), Value("sound"));
    EXPECT_TRUE(name("readBinaryFile")(key).isNothing());
    EXPECT_TRUE(name("readBinaryFile")("../protected.key").isNothing());
    // This path begins with the voice folder but leads out of it: "voice/x/../../protected.key"
    // ends at the key. Comparing the beginning of the text would not be enough.
    EXPECT_TRUE(name("readBinaryFile")(PathTool::getVoicePath("x") + "/../../protected.key").isNothing());
}

TEST_F(ServicesTest, AFetchWithoutADownloaderStillCallsBackBetweenFrames) {
    std::string back;
    PathTool::downloadResources({"resource/item/3.png"},
                                [&](const ResourceEntry& entry) { back = entry.path; });
    // The callback must not run within the call, even with nothing to fetch, so callers can finish
    // their own work first.
    EXPECT_EQ(back, "");
    theClock().run(0.1);
    EXPECT_EQ(back, "resource/item/3.png");
}

TEST(TimeTool, WritesWhatIsLeft) {
    Game game;
    // 309.9 seconds lose their fraction: 5 * 60 + 9 is 309. Hours appear only once there are some,
    // as in 3909 = 3600 + 309.
    EXPECT_EQ(TimeTool::GetTimeMS(309.9), "05:09");
    EXPECT_EQ(TimeTool::GetTimeMS(3909), "01:05:09");
    EXPECT_EQ(TimeTool::GetTimeForFunction(309), "00:05:09");
    // Hours are not cut at two digits, nor turned into days by this function.
    EXPECT_EQ(TimeTool::GetTimeForFunction(100 * 3600), "100:00:00");
    EXPECT_EQ(TimeTool::GetTimeFormatDayII(86399), "23:59:59");
    // Two days leave 61 seconds, hence 00:01:01. One second less than a full day, as above, shows
    // no days at all.
    EXPECT_EQ(TimeTool::GetTimeFormatDayII(2 * 86400 + 61), "2天00:01:01");
    EXPECT_EQ(TimeTool::GetTimeMS(-5), "00:00");
    EXPECT_EQ(TimeTool::GetTimeMS(std::nan("")), "00:00");
}

TEST(GameNet, FollowsTheServersClock) {
    Game game;
    // Until the server has told its time, the wall clock answers.
    theClock().setWall(1000);
    EXPECT_EQ(GameNet::getInstance().getTime(), 1000);
    GameNet::getInstance().setServerTime(5000.75);
    theClock().run(0.5);
    // The time told by the server goes on with the clock: 5000.75 + 0.5 is 5001.25, and the wall
    // time of 1000 no longer matters.
    EXPECT_NEAR(GameNet::getInstance().getTimeFloat(), 5001.25, 0.001);
    EXPECT_EQ(GameNet::getInstance().getTime(), 5001);
}

TEST(Helpers, TakeRecordsOutOfAListWithoutGaps) {
    Game game;
    const auto list = Table::list({Table::record({{"msg", "a"}}), Table::record({{"msg", "b"}}),
                                   Table::record({{"msg", "a"}}), Table::record({{"msg", "c"}})});
    // Both records with "a" go, the first and the third. What is left moves up, so "c" comes from
    // place 4 to place 2.
    keydelete("msg", "a", list);
    EXPECT_EQ(list->length(), 2);
    EXPECT_EQ(list->get(2)["msg"], Value("c"));
    // The third %s has no argument and is written as "nothing".
    EXPECT_EQ(tipsFormat("%s of %s, %s", {1, "two"}), "1 of two, nothing");
}
