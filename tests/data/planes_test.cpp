#include "data/fixture.h"

using namespace quest;
using namespace quest::test;

namespace {

using PlanesTest = DataTest;
using SecretDungeonTest = DataTest;

int whole(const Value& value) {
    return static_cast<int>(value.number());
}

/// Whether a text states a value as a highlighted percentage.
bool statesPercent(const Value& text, const Value& value) {
    return mentions(text, ">" + toText(value) + "%<");
}

using Totals = std::map<int, double>;

void add(Totals& totals, const Value& goods) {
    for (const Value& pair : rows(goods)) totals[whole(pair[1])] += pair[2].number();
}

Totals totalsOf(const Value& goods) {
    Totals totals;
    add(totals, goods);
    return totals;
}

}

TEST_F(PlanesTest, AFirstMapDiffersFromItsScaledMapInItsBattlesOnly) {
    const Value events = table("PlanesData.data_evt_info");
    for (const auto& [key, event] : entries(events)) {
        SCOPED_TRACE(toText(key));
        EXPECT_EQ(event["id"], key);
        const int id = whole(key);
        if (id < 700000) continue;
        const Value twin = events[id < 800000 ? id + 100000 : id - 100000];
        ASSERT_TRUE(twin);
        for (const char* field : {"name", "group_id", "exchange_id", "is_hide"})
            EXPECT_EQ(event[field], twin[field]);
        EXPECT_EQ(event["reward_list"][1], twin["reward_list"][1]);
        const bool is_battle = event["type"] == 1 || event["type"] == 2;
        EXPECT_EQ(rows(event["reward_list"]).size(), is_battle ? 1u : 0u);
    }
}

TEST_F(PlanesTest, EveryBossButTheLastLeavesARelic) {
    const Value last_floor = table("PlanesData.data_const")["planes_max_floor"]["val"];
    for (const Value& map : rows(table("PlanesData.data_customs"))) {
        const Value boss = table("PlanesData.data_evt_info")[701101 + whole(map["map_id"]) % 10 * 10000];
        ASSERT_TRUE(boss);
        EXPECT_EQ(boss["exchange_id"] == 0, map["floor"] == last_floor) << toText(map["map_id"]);
    }
}

TEST_F(PlanesTest, RewardBandsCoverEveryLevelAndNeverPayLessHigherUp) {
    for (const auto& [id, bands] : entries(table("PlanesData.data_reward_info"))) {
        SCOPED_TRACE(toText(id));
        int top = 999;
        Value above;
        for (const Value& band : rows(bands)) {
            EXPECT_EQ(whole(band["max"]), top);
            EXPECT_LE(whole(band["min"]), top);
            top = whole(band["min"]) - 1;
            for (const Value& pair : rows(band["reward"]))
                EXPECT_LE(pair[2].number(), countOf(pair[1], (above ? above : band)["reward"]));
            above = band;
        }
        EXPECT_EQ(top, 0);
    }
}

TEST_F(PlanesTest, AHarderOrLaterBattlePaysMore) {
    const Value lists = table("PlanesData.data_reward_info");
    for (const auto& [id, bands] : entries(lists))
        for (const int step :
             {1, 100}) { // the next battle of the floor, and the senior guard beside this one
            const Value richer = lists[whole(id) + step];
            if (!richer) continue;
            for (const auto& [position, band] : entries(bands))
                for (const Value& pair : rows(band["reward"]))
                    EXPECT_LT(pair[2].number(), countOf(pair[1], richer[position]["reward"])) << toText(id);
        }
}

TEST_F(PlanesTest, SpringsAndCrossesDoWhatTheirTextsSay) {
    const Value constants = table("PlanesData.data_const");
    const Value boards = table("SecretDunData.data_board");
    const struct {
        const char* events;
        int type;
        Value text;
    } cases[] = {
        {"PlanesData.data_evt_info", 3, constants["cure_desc"]["desc"]},
        {"PlanesData.data_evt_info", 4, constants["reborn_desc"]["desc"]},
        {"SecretDunData.data_evt_info", 7, boards[9951]["desc_2"]},
        {"SecretDunData.data_evt_info", 16, boards[9901]["desc_2"]},
    };
    for (const auto& [events, type, text] : cases)
        for (const auto& [id, event] : entries(table(events))) {
            if (event["type"] != type) continue;
            for (const Value& value : rows(event["ext"][1]))
                EXPECT_TRUE(value.isText() || statesPercent(text, value)) << events << " " << toText(id);
        }
}

TEST_F(PlanesTest, ARelicForOneHeroNamesThatHero) {
    for (const char* relics : {"PlanesData.data_buff", "SecretDunData.data_buff"})
        for (const auto& [id, relic] : entries(table(relics))) {
            EXPECT_EQ(relic["buff_id"], id);
            const Value range = relic["range"][1];
            if (!range || range[1] != "partner") continue;
            EXPECT_TRUE(mentions(relic["desc"], table("PartnerData.data_partner_base")[range[2]]["name"]))
                << relics << " " << toText(id);
        }
}

TEST_F(PlanesTest, ThePassPaysWhatItsCardPromises) {
    for (const auto& [period, card] : entries(table("PlanesWarOrderData.data_advance_card_list"))) {
        SCOPED_TRACE(toText(period));
        Totals at_once, in_all;
        for (const Value& level : rows(table("PlanesWarOrderData.data_lev_reward_list")[period])) {
            add(in_all, level["rmb_reward"]);
            if (level["win_count"].number() <= card["buy_get"].number()) add(at_once, level["rmb_reward"]);
        }
        EXPECT_EQ(at_once, totalsOf(card["client_reward_1"]));
        EXPECT_EQ(in_all, totalsOf(card["client_reward_2"]));
    }
}

TEST_F(SecretDungeonTest, EventsLinkWithinTheirOwnMap) {
    enum { Board = 5, Portal = 8, OldMan = 10, Obstacle = 11, Switch = 12, Lift = 13 };
    const Value events = table("SecretDunData.data_evt_info");
    for (const auto& [key, event] : entries(events)) {
        SCOPED_TRACE(toText(key));
        const int dungeon = whole(key) / 1000000, map = whole(key) / 10000 % 100;
        const int lore = dungeon * 1000 + map;
        const Value ext = event["ext"];
        switch (whole(event["type"])) {
        case Board:
            EXPECT_EQ(ext[1], lore);
            EXPECT_TRUE(table("SecretDunData.data_board")[lore]);
            break;
        case OldMan:
            EXPECT_EQ(ext[1][1], lore);
            EXPECT_TRUE(table("SecretDunData.data_dialogue")[lore]);
            break;
        case Portal:
            EXPECT_NE(ext[1], map);
            EXPECT_TRUE(table("SecretDunData.data_dun_map")[dungeon][ext[1]]);
            break;
        case Obstacle: // The map's pickup of kind 81 is the tool that breaks it.
            EXPECT_EQ(table("ItemData")["data_get_data"](ext[1][1])["name"],
                      events[whole(key) - 100]["name"]);
            break;
        case Switch:
            for (const Value& lift : rows(ext)) {
                EXPECT_EQ(whole(lift) / 10000, whole(key) / 10000);
                EXPECT_EQ(whole(events[lift]["type"]), Lift);
            }
            break;
        }
    }
}

TEST_F(SecretDungeonTest, EveryMapHasItsSceneAndEveryBossIsAHeroOfTheDungeonsCamp) {
    const auto heroes = rows(table("PartnerData.data_partner_base"));
    for (const auto& [dungeon, record] : entries(table("SecretDunData.data_customs"))) {
        SCOPED_TRACE(toText(dungeon));
        const auto maps = entries(table("SecretDunData.data_dun_map")[dungeon]);
        EXPECT_EQ(whole(table("SecretDunData.data_max_dun_num")[dungeon]), std::ssize(maps));
        for (const auto& [map, art] : maps)
            EXPECT_TRUE(table("Map")[whole(dungeon) * 10000 + whole(map) * 100 + 1]);

        for (const Value& line : rows(table("SecretDunData.data_drama")[dungeon]["dialogue"])) {
            const auto hero =
                std::ranges::find(heroes, line[4], [](const Value& row) { return row["draw_res"]; });
            ASSERT_NE(hero, heroes.end());
            EXPECT_EQ((*hero)["camp_type"], record["camp"]);
            EXPECT_EQ(line[1].text(), "魂·" + toText((*hero)["name"]));
        }
    }
}

TEST_F(SecretDungeonTest, ARelicsIdTellsItsQualityAndItsHeroes) {
    const Value relics = table("SecretDunData.data_buff");
    for (const auto& [key, relic] : entries(relics)) {
        const int id = whole(key), scope = id / 100 % 100;
        if (scope >= 20) continue; // single heroes, and the outsized bonuses from 99991 on
        SCOPED_TRACE(id);
        EXPECT_EQ(relic["quality"], id / 10000);
        const Value range = relic["range"][1];
        EXPECT_EQ(!range ? 0 : whole(range[2]) + (range[1] == "career_type" ? 10 : 0), scope);
        EXPECT_EQ(relic["name"], relics[10000 + id % 10000]["name"]);
    }
}
