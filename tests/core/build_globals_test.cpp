/*
 * Reads build settings from text and checks that they arrive in build(), by name where that is
 * allowed, or are refused with their exact place. Each test makes its own Game first, so the
 * settings start from their defaults.
 */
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
    // C++ code sees the key, but a lookup by name finds nothing.
    EXPECT_TRUE(game.names.get("SIGNING_KEY").isNothing());
    // A setting changed by name changes the C++ field too.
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
    // The line before the wrong one has already taken effect.
    EXPECT_TRUE(build().SHOW_GM);
}

TEST(BuildGlobals, RefusesASettingOfTheWrongType) {
    Game game;
    // Columns point at the value: NOW_VERSION has 11 letters, so with the equals sign and three
    // blanks 1.5 starts at 16.
    for (const auto& [line, problem] : std::initializer_list<std::pair<std::string, std::string>>{
             {"SHOW_GM = 0", "column 11: SHOW_GM: boolean expected, got number"},
             {"SHOW_GM = \"false\"", "column 11: SHOW_GM: boolean expected, got text"},
             {"LOG_URL = 5", "column 11: LOG_URL: text expected, got number"},
             {"NOW_VERSION =  1.5", "column 16: NOW_VERSION: whole number expected, got number"},
             {"URL_PATH = false", "column 12: URL_PATH: table expected, got boolean"}}) {
        try {
            readBuildSettings("DATA_DEBUG = false\n" + line, "build.settings");
            ADD_FAILURE() << line;
        } catch (const Error& wrong) {
            EXPECT_EQ(wrong.what(), "build.settings, line 2, " + problem);
        }
    }
    EXPECT_FALSE(build().SHOW_GM);
}
