#include "core/build_globals.h"

#include <gtest/gtest.h>

using namespace quest;

TEST(BuildGlobals, ReadsSettingsAndKeepsKeysFromBeingReadByName) {
    Game game;
    publishBuildGlobals(game.names);
    readBuildSettings("# the test server\nPLATFORM_NAME = \"demo\"\nURL_PATH = {update = "
                      "\"http://x\"}\nSIGNING_KEY = \"ab\"\n");
    EXPECT_EQ(game.names.get("PLATFORM_NAME"), Value("demo"));
    EXPECT_EQ(build().URL_PATH->get("update"), Value("http://x"));
    EXPECT_EQ(build().SIGNING_KEY, "ab");
    EXPECT_TRUE(game.names.get("SIGNING_KEY").isNothing());
    game.names.set("SHOW_GM", true);
    EXPECT_TRUE(build().SHOW_GM);
}

TEST(BuildGlobals, TellsWhereASettingIsWrong) {
    Game game;
    const auto problem = [](std::string_view text) -> std::string {
        try {
            readBuildSettings(text, "build.settings");
        } catch (const Error& wrong) {
            return wrong.what();
        }
        return "";
    };
    EXPECT_NE(problem("SHOW_GM = true\nSHOW_MG = true").find("SHOW_MG"), std::string::npos);
    EXPECT_NE(problem("SHOW_GM = true\nMAIN_VERSION = \"new\"").find("build.settings, line 2"),
              std::string::npos);
    EXPECT_TRUE(build().SHOW_GM);
}
