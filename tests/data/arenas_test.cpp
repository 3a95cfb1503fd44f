/*
 * Checks the tables behind the arenas, escorts, rank boards and titles. Rank and score bands go
 * through shared helpers that look for gaps and for rewards that do not fall with the place.
 * Reward lists are turned into Goods, totals per item, so that what is shown and what is paid can
 * be compared whatever their order. Rule pages are searched for the settings they quote. Limits
 * are read from the settings tables where such a setting exists, so a test follows a changed
 * setting and fails only if the other tables or texts were left behind.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using ArenasTest = DataTest;

// A title's cost names the item that activates it, in the first pair of the list.
Value itemOfTitle(const Value& title) {
    return table("HonorData.data_title")[title]["loss"][1][1];
}

/// A list of {item, count} and one each of some more items. Nothing is no item.
Goods goodsWith(const Value& list, std::initializer_list<Value> more) {
    Goods goods = goodsOf(list);
    // Adds to what the list already holds, so an item that is in both ends with its count plus
    // one.
    for (const Value& item : more)
        if (item) ++goods[item.integer()];
    return goods;
}

}

TEST_F(ArenasTest, RankBandsNameEveryPlaceOnceAndPayLessFurtherDown) {
    // One row for each table of rank bands. The tables differ in their field names and in whether
    // a row repeats its own key, so each case states only where it departs from the defaults.
    const struct {
        const char* name;
        int64_t last_place;
        // key is the field that must equal the row's key in the table. Left null, that check is
        // skipped.
        const char *key = nullptr, *reward = "items", *from = "min", *to = "max";
    } cases[] = {
        {"ArenaData.data_activity", 99999},
        {"ArenaData.data_awards", 99999},
        {"ArenaClusterData.data_rank_award", 99999, "max"},
        {"ArenaTeamData.data_rank_reward", 999, "max"},
        {"HolidayArenaTeamData.data_rank_reward", 999, "min"},
        {"ArenaEliteData.data_elite_rank_reward", 100, "min_rank", "award", "min_rank", "max_rank"},
        {"ArenaChampionData.data_awards",
         setting("ArenaChampionData.data_const", "battle_members").integer()},
        {"ArenaClusterChampionData.data_awards",
         setting("ArenaClusterChampionData.data_const", "battle_members").integer()},
        {"ArenaPeakChampionData.data_rank_reward", 1000, nullptr, "awards"},
    };
    // The names bind by position, so they have to follow the order of the struct's members.
    for (const auto& [name, last_place, key, reward, from, to] : cases) {
        SCOPED_TRACE(name);
        expectGapless(rows(table(name)), {.from = from, .to = to, .last = last_place});
        expectEachPaysLess(rows(table(name)), reward, Prizes::CHANGE);
        if (!key) continue;
        for (const auto& [place, band] : entries(table(name))) EXPECT_EQ(band[key], place);
    }
}

TEST_F(ArenasTest, EveryScoreHasATierAndEveryEvolutionABoss) {
    // The lowest tier starts at the least score a player can have, not at 1, so the start of the
    // range comes from the settings.
    const int64_t least_score = setting("ArenaData.data_const", "min_score").integer();
    expectGapless(rows(table("ArenaData.data_cup")),
                  {.from = "min_score", .to = "max_score", .first = least_score, .last = 9999});

    const Value bosses = table("PrimusData.data_unitdata");
    // A boss is filed under its seat and the first evolution it stands for. A key that disagrees
    // with its row would hide that boss from a lookup.
    for (const auto& [key, boss] : entries(bosses)) EXPECT_EQ(key, joined(boss["pos"], boss["min"]));
    const int64_t evolutions = setting("PrimusData.data_const", "evolution_limit").integer();
    for (const Value& seat : rows(table("PrimusData.data_upgrade"))) {
        SCOPED_TRACE(toText(seat["pos"]));
        // Each seat needs its own unbroken run from evolution 0 up to the limit. Bands of
        // different seats may overlap, so they are filtered before the check.
        expectGapless(where("pos", seat["pos"], rows(bosses)), {.first = 0, .last = evolutions});
    }
}

TEST_F(ArenasTest, EveryBeastPaysAtEveryLevelMoreThanPlunderCanTake) {
    const Value rewards = table("EscortData.data_rewards");
    const int64_t plunders = setting("EscortData.data_const", "mon_plunder_limit").integer();
    for (const Value& beast : rows(table("EscortData.data_baseinfo"))) {
        for (int level = 1; level <= 100; ++level) {
            // Rewards are filed by quality and level together, so each beast needs a hundred rows.
            const Value key = joined(beast["quality"], level), run = rewards[key];
            SCOPED_TRACE(toText(key));
            // Ends the test if the row is missing, since the checks below would have nothing to
            // compare.
            ASSERT_EQ(run["lev"], level);
            EXPECT_EQ(run["quality"], beast["quality"]);
            // Even after every allowed plunder something must be left: with 3 plunders of 10 each,
            // the award has to hold at least 31.
            for (const Value& pair : rows(run["plunder_award"]))
                EXPECT_LT(pair[2].integer() * plunders, countOf(pair[1], run["award"]));
        }
    }
}

TEST_F(ArenasTest, EliteRanksFormOneLadderThatTheRulesTell) {
    const Value ranks = table("ArenaEliteData.data_elite_level");
    const char* pages = "ArenaEliteData.data_explain2";
    for (const Value& rank : rows(ranks)) {
        SCOPED_TRACE(toText(rank["name"]));
        // Nothing at the top of the ladder. The next line then holds as well only if no rank has
        // the following id.
        const Value above = ranks[rank["next_id"]];
        EXPECT_EQ(above, ranks[rank["id"].integer() + 1]);
        // The second table leads back down, from a rank to the one below it, and must agree with
        // next_id.
        EXPECT_EQ(table("ArenaEliteData.data_elite_last_level")[rank["next_id"]]["id"], rank["id"]);
        EXPECT_EQ(rank["need_promoted"], above ? 1 : 0);
        if (above) {
            // Totals build on each other: a rank that starts at 100 and needs 50 puts the next one
            // at 150.
            EXPECT_EQ(above["all_exp"], rank["all_exp"].number() + rank["need_exp"].number());
        }

        // Page 1 has to name each rank, and page 2 below has to tell the rank it restarts from.
        EXPECT_TRUE(mentions(ruleText(pages, 1), rank["name"]));
        const std::string restart = toText(ranks[rank["ref_lev"]]["name"]);
        // The closing bracket ends the restart name, so a longer name that merely begins with it
        // does not count.
        EXPECT_TRUE(
            mentions(ruleText(pages, 2), toText(rank["name"]) + "→<div fontcolor=289b14>" + restart + "<"));

        for (const char* measure : {"macth_limit_match_power", "macth_limit_score"}) {
            const Value windows = rank[measure];
            // A search may only widen with each step, on both sides: 90 to 110 may become 80 to
            // 120, but not 95 to 120. It starts at 2 because each step is compared with the one
            // before.
            for (int step = 2; step <= 10; ++step) {
                EXPECT_LE(windows[step][2].number(), windows[step - 1][2].number());
                EXPECT_GE(windows[step][3].number(), windows[step - 1][3].number());
            }
        }
    }
}

TEST_F(ArenasTest, WhatIsShownIsWhatIsPaid) {
    // A reward row keeps its look as an id outside the award list, so the item behind it has to be
    // found before the two lists can match.
    const auto lookOf = [](const Value& row) {
        return table("HallowsData.data_magic")[row["hallows_look_id"]]["item_id"];
    };
    for (const Value& rank : rows(table("ArenaEliteData.data_elite_level"))) {
        // Ranks with an avatar show one more item than their award lists. Without an avatar,
        // goodsWith() gets nothing and adds nothing.
        const Value frame = rank["avatar_id"] != 0 ? Value(60120) : Value();
        EXPECT_EQ(goodsOf(rank["award_client"]), goodsWith(rank["award"], {lookOf(rank), frame}));
    }
    for (const Value& band : rows(table("ArenaEliteData.data_elite_rank_reward")))
        EXPECT_EQ(goodsOf(band["show_award"]), goodsWith(band["award"], {lookOf(band)}));

    const int64_t last_with_look =
        setting("ArenaClusterChampionData.data_const", "hallowskin_reward_rank").integer();
    for (const Value& band : rows(table("ArenaClusterChampionData.data_awards"))) {
        // The whole band has to lie within the limit: with a limit of 10, places 4 to 10 get the
        // look and places 8 to 20 do not.
        const Value look = band["max"].integer() <= last_with_look ? Value(72109) : Value();
        EXPECT_EQ(goodsOf(band["awards"]), goodsWith(band["items"], {look}));
    }

    for (const Value& card : rows(table("ArenaEliteWarOrderData.data_advance_card_list"))) {
        // A card shows the sum of what its period pays over all levels, so the rows are added up
        // before comparing.
        const Rows levels = rows(table("ArenaEliteWarOrderData.data_lev_reward_list")[card["period"]]);
        EXPECT_EQ(goodsOf(card["client_reward_2"]), goodsOf(levels, "rmb_reward"));
    }
}

TEST_F(ArenasTest, EveryBoardRewardsItsPlacesAndTheFirstWithItsTitle) {
    const char* settings = "DaysRankData.data_rank_data_const";
    for (const auto& [id, board] : entries(table("DaysRankData.data_rank_list"))) {
        SCOPED_TRACE(toText(id));
        const Rows bands = rows(table("DaysRankData.data_rank_data")[id]);
        // The limit is one setting shared by all boards, so each board must have bands right down
        // to it.
        expectGapless(bands,
                      {.from = "low", .to = "high", .last = setting(settings, "reward_limit").integer()});
        expectEachPaysLess(bands, "rewards", Prizes::CHANGE);
        // The setting's name ends in the board's id, such as rank_title12 for board 12. The
        // title's item must be the first reward of the first band, not just one of them.
        EXPECT_EQ(bands.at(0)["rewards"][1][1], itemOfTitle(setting(settings, "rank_title" + toText(id))));
        // Items given a special effect must be among the rewards of their band. One item on board
        // 12 is exempt.
        for (const Value& band : bands)
            for (const Value& item : rows(band["effect_list"]))
                EXPECT_TRUE(countOf(item, band["rewards"]) > 0 || (id == 12 && item == 34005));

        const bool across_servers = board[1]["evt_type"].isText("");
        // Tests both directions: a board with the flag must have no quests, and a board without it
        // must have some.
        EXPECT_EQ(table("DaysRankData.data_rank_quest")[id].isNothing(), across_servers);
    }
}

TEST_F(ArenasTest, BoardQuestsAgreeInBothTablesAndShowTheirGoal) {
    for (const Value& board : rows(table("DaysRankData.data_rank_quest"))) {
        for (const Value& quest : rows(board)) {
            SCOPED_TRACE(toText(quest["id"]));
            // Quests are stored twice, by board and by id. Editing one copy alone makes the texts
            // or rewards differ here.
            const Value twin = table("DaysRankData.data_rank_quest_id")[quest["id"]];
            EXPECT_EQ(twin["desc"], quest["desc"]);
            EXPECT_EQ(twin["target_desc"], quest["target_desc"]);
            EXPECT_EQ(goodsOf(twin["rewards"]), goodsOf(quest["rewards"]));
            // The text keeps a slot for the progress and spells out the goal, so a target of 30
            // must read "%s/30".
            EXPECT_TRUE(mentions(quest["target_desc"], "%s/" + toText(twin["progress"][1]["target_val"])));
        }
    }
}

TEST_F(ArenasTest, TitlesAndTheirItemsNameEachOther) {
    constexpr int ACTIVATES_TITLE = 25;
    // Collected from both sides and compared as pairs, so a link that exists in one direction only
    // is found.
    std::set<std::pair<int64_t, int64_t>> by_items, by_titles; // {item, title}
    // Items are spread over numbered files. An effect that is not a table counts as an empty list,
    // because rows() is only meant for tables here.
    for (int file = 1; file <= ITEM_FILES; ++file)
        for (const Value& item : rows(itemFile(file)))
            for (const Value& effect : item["effect"].table() ? rows(item["effect"]) : Rows())
                if (effect["effect_type"] == ACTIVATES_TITLE)
                    by_items.emplace(item["id"].integer(), effect["val"].integer());
    for (const auto& [id, title] : entries(table("HonorData.data_title")))
        by_titles.emplace(title["loss"][1][1].integer(), id.integer());
    // A battle pass names these two titles by a second item, which has the title's own id.
    by_titles.insert({{99006, 99006}, {99007, 99007}});
    // Fails for an item whose title names another item, as well as for a title that no item
    // activates.
    EXPECT_EQ(by_items, by_titles);

    // Raised before each use, so the order of the keys in the list decides which place they are
    // checked against: 1, 2, then 3.
    int place = 0;
    for (const char* key : {"battle_champion", "battle_secondplace", "battle_thirdplace"})
        EXPECT_EQ(table("ArenaChampionData.data_awards")[++place]["items"][1][1],
                  itemOfTitle(setting("ArenaChampionData.data_const", key)));
}

TEST_F(ArenasTest, RulesQuoteTheirSettings) {
    // The braces stand for the setting's value, and a third entry divides it first: 800 with 10
    // must be quoted as "80%". The leading bracket keeps a 5 from being found at the end of 15.
    expectQuotes(ruleText("ArenaData.data_explain", 1), "ArenaData.data_const",
                 {{"combat_num", ">{}次"}, {"reset_score", ">{}%", 10}, {"arena_skip_count", ">{}場"}});
    expectQuotes(ruleText("ArenaClusterData.data_explain", 1), "ArenaClusterData.data_const",
                 {{"refresh_score", ">{}分"}});
    expectQuotes(ruleText("ArenaClusterData.data_explain", 2), "ArenaClusterData.data_const",
                 {{"second_hide_rank", "前{}<"}});
    // Two of these settings are counts with the same unit, so their patterns go on past the
    // closing tag to tell them apart. The recovery time is kept in seconds and told in hours: 7200
    // reads as 2.
    expectQuotes(ruleText("ArenaTeamData.data_explain", 1), "ArenaTeamData.data_const",
                 {{"open_lev", ">{}級"},
                  {"init_score", ">{}分"},
                  {"initial_number", ">{}次</div>挑戰次數"},
                  {"recovery_time", ">{}小時", 3600},
                  {"limit_number", ">{}次</div>\n"}});
    // The free and the paid attempts differ only in the word after the number, which is why it
    // belongs to the pattern.
    expectQuotes(ruleText("HolidayArenaTeamData.data_explain", 1), "HolidayArenaTeamData.data_const",
                 {{"team_open_lev", ">{}級"},
                  {"team_battle_free", ">{}次</div>免費"},
                  {"team_battle_pay", ">{}次</div>付費"}});
    expectQuotes(ruleText("EscortData.data_explain", 1), "EscortData.data_const",
                 {{"plunder_time", ">{}次"}});
    expectQuotes(ruleText("ArenaEliteData.data_explain", 1), "ArenaEliteData.data_elite_const",
                 {{"open_world_lev_limit", ">{}級</div>時"}});
    // The punctuation after each count ties it to its own sentence, since both are given in the
    // same unit.
    expectQuotes(ruleText("ArenaEliteData.data_explain", 2), "ArenaEliteData.data_elite_const",
                 {{"match_count", ">{}次</div>，"}, {"buy_count", ">{}次</div>；"}});
    expectQuotes(ruleText("ArenaEliteData.data_explain", 3), "ArenaEliteData.data_elite_const",
                 {{"second_king", ">{}天"}});
    // Ranks are quoted as "the first so many", so the character before the number and the bracket
    // after it enclose the whole value.
    expectQuotes(ruleText("ArenaChampionData.data_explain", 1), "ArenaChampionData.data_const",
                 {{"battle_members", "前{}<"}});
    expectQuotes(ruleText("ArenaClusterChampionData.data_explain", 1), "ArenaClusterChampionData.data_const",
                 {{"battle_members", "前{}<"}, {"open_number_limit", ">{}人"}});
    expectQuotes(ruleText("ArenaPeakChampionData.data_explain", 1), "ArenaPeakChampionData.data_const",
                 {{"battle_members", "前{}<"}, {"division_members_limit", ">{}人</div>；"}});
    expectQuotes(ruleText("ArenaPeakChampionData.data_explain_guess", 1), "ArenaPeakChampionData.data_const",
                 {{"guess_number1", ">{}</div>競猜幣"}});
    expectQuotes(ruleText("DiamondWarData.data_rules", 1), "DiamondWarData.data_const",
                 {{"limit_lev", ">{}級"}, {"arena_limit", "前{}<"}});
    // Rules are split over pages, and a setting is looked for only on the page that explains it,
    // here the fourth.
    expectQuotes(ruleText("DiamondWarData.data_rules", 4), "DiamondWarData.data_const",
                 {{"obsoleted_limit", ">{}人</div>時"}});
}
