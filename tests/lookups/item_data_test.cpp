/*
 * Checks that the lookup functions stand in Config beside the data of their namespaces, find rows
 * there and answer nothing for unknown keys.
 */
#include "lookups/item_data.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/publish.h"
#include "lookups/publish.h"
#include "printing.h"

using namespace quest;

TEST(DataLookups, StandBesideTheTablesOfTheirNamespaces) {
    Game game;
    publishCore(game.names);
    publishLookups(game.names);
    theModules().addData(QUEST_ROOT);
    const Value config = game.names.get("Config");

    const Value item = config["ItemData"]["data_get_data"];
    EXPECT_EQ(item(10001)["name"], Value("進階石"));
    EXPECT_EQ(item(10001), item(10001));
    EXPECT_EQ(itemRow(300001).get<"use_count">(), Value(0)); // in the last of the item files
    EXPECT_TRUE(item(1234567).isNothing());
    // The type of the key matters: the text "10001" doesn't find the row of the number 10001.
    EXPECT_TRUE(item("10001").isNothing());
    EXPECT_TRUE(item().isNothing());

    const Value scene = config["PartnerVideoData"]["get_data"];
    EXPECT_TRUE(scene("10506_0").table());
    std::string line;
    // Keeps only the latest line, so the message about the missing row must be the last one
    // logged.
    game.the<Log>().write = [&](std::string_view text) { line = text; };
    build().DATA_DEBUG = true;
    EXPECT_TRUE(scene("10101_0").isNothing());
    EXPECT_EQ(line, "(Config.PartnerVideoData.data_video_info[10101_0])not found");
}
