/*
 * Checks the rules that tie the tables of two game modes together: ids whose digits encode a map
 * or a kind, rewards that grow, texts that quote their numbers, and links between events. Most
 * tests walk a table and follow each row to its counterpart by arithmetic on the key. A missing
 * counterpart stops a test where the next lines would read from it; other mismatches let the loop
 * go on. Both suite names stand for the same fixture, and the tests share no state.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

using namespace quest;
using namespace quest::test;

namespace {

using PlanesTest = DataTest;
using SecretDungeonTest = DataTest;

/// Whether a text shows a value as a highlighted percentage.
bool showsPercent(const Value& text, const Value& value) {
    // The signs on both sides make the number fill its tag: 5 is not found in ">15%<".
    return mentions(text, ">" + toText(value) + "%<");
}

}

TEST_F(PlanesTest, AFirstMapDiffersFromItsScaledMapInItsBattlesOnly) {
    const Value events = table("PlanesData.data_evt_info");
    for (const auto& [key, event] : entries(events)) {
        SCOPED_TRACE(toText(key));
        EXPECT_EQ(event["id"], key);
        const int64_t id = key.integer();
        // Lower ids have no twin, so just their id is checked.
        if (id < 700000) continue;
        // Twins lie 100000 apart: 701101 looks for 801101, and 801101 for 701101. Both directions
        // are walked, so a row that is missing on either side is noticed.
        const Value twin = events[id < 800000 ? id + 100000 : id - 100000];
        ASSERT_TRUE(twin);
        for (const char* field : {"name", "group_id", "exchange_id", "is_hide"})
            EXPECT_EQ(event[field], twin[field]);
        EXPECT_EQ(event["reward_list"][1], twin["reward_list"][1]);
        // Types 1 and 2 have to carry one reward and the others none, so comparing the first
        // reward above covers the whole list.
        const bool is_battle = event["type"] == 1 || event["type"] == 2;
        EXPECT_EQ(rows(event["reward_list"]).size(), is_battle ? 1u : 0u);
    }
}

TEST_F(PlanesTest, EveryBossButTheLastLeavesARelic) {
    const Value last_floor = setting("PlanesData.data_const", "planes_max_floor");
    for (const Value& map : rows(table("PlanesData.data_customs"))) {
        // The last digit of the map's id picks the boss: a map_id ending in 3 leads to 701101 +
        // 30000 = 731101.
        const Value boss = table("PlanesData.data_evt_info")[701101 + map["map_id"].integer() % 10 * 10000];
        ASSERT_TRUE(boss);
        // Comparing the two conditions works both ways: a boss on the last floor must have no
        // exchange_id, and a boss elsewhere must have one.
        EXPECT_EQ(boss["exchange_id"] == 0, map["floor"] == last_floor) << toText(map["map_id"]);
    }
}

TEST_F(PlanesTest, RewardBandsCoverEveryLevelAndNeverPayLessHigherUp) {
    for (const auto& [id, bands] : entries(table("PlanesData.data_reward_info"))) {
        SCOPED_TRACE(toText(id));
        // The table starts with the highest band, while the checks below need the lowest first.
        const Rows rising = reversed(rows(bands));
        expectGapless(rising, {.last = 999});
        // Neighbours are compared item by item. An item that appears only in the higher band is no
        // fault, but one of the lower band must not shrink there.
        for (size_t index = 1; index < rising.size(); ++index)
            for (const auto& [item, count] : goodsOf(rising[index - 1]["reward"]))
                EXPECT_LE(count, countOf(item, rising[index]["reward"])) << item;
    }
}

TEST_F(PlanesTest, AHarderOrLaterBattlePaysMore) {
    const Value lists = table("PlanesData.data_reward_info");
    for (const auto& [id, bands] : entries(lists))
        // The next battle of the floor, and the senior guard beside this one.
        for (const int step : {1, 100}) {
            SCOPED_TRACE(toText(id) + " + " + toText(step));
            const Value richer = lists[id.integer() + step];
            // Not every battle has a next one or a senior guard, so a missing list ends the
            // comparison without a fault.
            if (!richer) continue;
            // Bands are paired by their key, so both lists have to divide the levels alike for the
            // comparison to mean the same level.
            for (const auto& [position, band] : entries(bands))
                expectLess(band["reward"], richer[position]["reward"]);
        }
}

TEST_F(PlanesTest, SpringsAndCrossesDoWhatTheirTextsSay) {
    const Value boards = table("SecretDunData.data_board");
    const struct {
        const char* events;
        int type;
        Value text;
    } cases[] = {
        {"PlanesData.data_evt_info", 3, ruleText("PlanesData.data_const", "cure_desc")},
        {"PlanesData.data_evt_info", 4, ruleText("PlanesData.data_const", "reborn_desc")},
        {"SecretDunData.data_evt_info", 7, boards[9951]["desc_2"]},
        {"SecretDunData.data_evt_info", 16, boards[9901]["desc_2"]},
    };
    for (const auto& [events, type, text] : cases) {
        // The inner brackets build a std::string first, as two plain character pointers can't be
        // added.
        SCOPED_TRACE(events + (" " + toText(type)));
        const Rows of_type = where("type", type, rows(table(events)));
        // Without this, a type that no longer occurs would pass with nothing compared.
        EXPECT_FALSE(of_type.empty());
        for (const Value& event : of_type)
            for (const Value& value : rows(event["ext"][1]))
                EXPECT_TRUE(value.isText() || showsPercent(text, value)) << toText(value);
    }
}

TEST_F(PlanesTest, ARelicForOneHeroNamesThatHero) {
    for (const char* relics : {"PlanesData.data_buff", "SecretDunData.data_buff"})
        for (const auto& [id, relic] : entries(table(relics))) {
            EXPECT_EQ(relic["buff_id"], id);
            const Value range = relic["range"][1];
            // Relics without a range, or with one for something other than a single hero, name
            // nobody. Only the first range is looked at.
            if (!range || range[1] != "partner") continue;
            EXPECT_TRUE(mentions(relic["desc"], table("PartnerData.data_partner_base")[range[2]]["name"]))
                << relics << " " << toText(id);
        }
}

TEST_F(PlanesTest, ThePassPaysWhatItsCardPromises) {
    for (const auto& [period, card] : entries(table("PlanesWarOrderData.data_advance_card_list"))) {
        SCOPED_TRACE(toText(period));
        Goods at_once, in_all;
        for (const Value& level : rows(table("PlanesWarOrderData.data_lev_reward_list")[period])) {
            add(in_all, level["rmb_reward"]);
            // The limit is inclusive: with a buy_get of 10, the level with a win_count of 10 still
            // counts as paid at once. Such a level is part of both sums.
            if (level["win_count"].number() <= card["buy_get"].number()) add(at_once, level["rmb_reward"]);
        }
        EXPECT_EQ(at_once, goodsOf(card["client_reward_1"]));
        EXPECT_EQ(in_all, goodsOf(card["client_reward_2"]));
    }
}

TEST_F(SecretDungeonTest, EventsLinkWithinTheirOwnMap) {
    enum { BOARD = 5, PORTAL = 8, OLD_MAN = 10, OBSTACLE = 11, SWITCH = 12, LIFT = 13 };
    const Value events = table("SecretDunData.data_evt_info");
    for (const auto& [key, event] : entries(events)) {
        SCOPED_TRACE(toText(key));
        // The key 3020405 splits into dungeon 3 and map 2, and lore becomes 3002, the key of the
        // map's board text and dialogue.
        const int64_t dungeon = key.integer() / 1000000, map = key.integer() / 10000 % 100;
        const int64_t lore = dungeon * 1000 + map;
        const Value ext = event["ext"];
        // Event types that are not listed pass without a check of their links.
        switch (event["type"].integer()) {
        case BOARD:
            EXPECT_EQ(ext[1], lore);
            EXPECT_TRUE(table("SecretDunData.data_board")[lore]);
            break;
        case OLD_MAN:
            EXPECT_EQ(ext[1][1], lore);
            EXPECT_TRUE(table("SecretDunData.data_dialogue")[lore]);
            break;
        case PORTAL:
            // A portal has to lead to another map, and the next line requires that map to exist in
            // the same dungeon.
            EXPECT_NE(ext[1], map);
            EXPECT_TRUE(table("SecretDunData.data_dun_map")[dungeon][ext[1]]);
            break;
        case OBSTACLE: // The map's pickup of kind 81 is the tool that breaks it.
            EXPECT_EQ(data_get_data(ext[1][1])["name"], events[key.integer() - 100]["name"]);
            break;
        case SWITCH:
            for (const Value& lift : rows(ext)) {
                // Without its last four digits a key is dungeon and map together, so equal
                // quotients keep the lift on the switch's map.
                EXPECT_EQ(lift.integer() / 10000, key.integer() / 10000);
                EXPECT_EQ(events[lift]["type"], LIFT);
            }
            break;
        }
    }
}

TEST_F(SecretDungeonTest, EveryMapHasItsSceneAndEveryBossIsAHeroOfTheDungeonsCamp) {
    const Rows heroes = rows(table("PartnerData.data_partner_base"));
    for (const auto& [dungeon, record] : entries(table("SecretDunData.data_customs"))) {
        SCOPED_TRACE(toText(dungeon));
        const auto maps = entries(table("SecretDunData.data_dun_map")[dungeon]);
        EXPECT_EQ(table("SecretDunData.data_max_dun_num")[dungeon].integer(), std::ssize(maps));
        // Map 3 of dungeon 12 needs the scene 12 * 10000 + 3 * 100 + 1 = 120301.
        for (const auto& [map, art] : maps)
            EXPECT_TRUE(table("Map")[dungeon.integer() * 10000 + map.integer() * 100 + 1]);

        for (const Value& line : rows(table("SecretDunData.data_drama")[dungeon]["dialogue"])) {
            // The line holds a drawing and no hero id, so the hero is found by it. If several
            // share the drawing, the first one decides camp and name.
            const Rows drawn = where("draw_res", line[4], heroes);
            // This has to stop the test, since the lines below read the first hero found.
            ASSERT_FALSE(drawn.empty());
            EXPECT_EQ(drawn[0]["camp_type"], record["camp"]);
            EXPECT_EQ(line[1].text(), "魂·" + toText(drawn[0]["name"]));
        }
    }
}

TEST_F(SecretDungeonTest, ARelicsIdTellsItsQualityAndItsHeroes) {
    const Value relics = table("SecretDunData.data_buff");
    for (const auto& [key, relic] : entries(relics)) {
        // In 31205 the quality is 3 and the scope 12.
        const int64_t id = key.integer(), scope = id / 100 % 100;
        if (scope >= 20) continue; // single heroes, and the outsized bonuses from 99991 on
        SCOPED_TRACE(id);
        EXPECT_EQ(relic["quality"], id / 10000);
        const Value range = relic["range"][1];
        // No range gives scope 0. A career_type range adds 10 to its number, so career 2 gives 12,
        // while other ranges give their number as it is.
        EXPECT_EQ(!range ? 0 : range[2].integer() + (range[1] == "career_type" ? 10 : 0), scope);
        // The lowest quality sets the name for the others: 31205 has to be called like 11205.
        EXPECT_EQ(relic["name"], relics[10000 + id % 10000]["name"]);
    }
}
