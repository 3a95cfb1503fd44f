#include "data/fixture.h"

#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

struct ArenasTest : DataTest {};

int64_t constant(const std::string& space, const char* key) {
    return table(space + ".data_const")[key]["val"].integer();
}

/// Where bands end that begin at `first` and neither leave a number out nor name one twice.
int64_t endOf(const std::vector<Value>& bands, const char* from, const char* to, int64_t first = 1) {
    int64_t last = first - 1;
    for (const Value& band : bands) {
        EXPECT_EQ(band[from], last + 1);
        EXPECT_GT(band[to].integer(), last);
        last = band[to].integer();
    }
    return last;
}

void expectEachPaysLess(const std::vector<Value>& bands, const char* reward) {
    for (size_t i = 1; i < bands.size(); ++i) {
        for (const Value& pair : rows(bands[i][reward])) {
            const double above = countOf(pair[1], bands[i - 1][reward]);
            // Titles, frames and prizes come singly, and change from band to band.
            EXPECT_TRUE(above <= 1 || pair[2].number() < above) << toText(pair[1]) << " in band " << i + 1;
        }
    }
}

Value itemOfTitle(const Value& title) {
    return table("HonorData.data_title")[title]["loss"][1][1];
}

/// A list of {item, count} and one each of some more items, as counts by item. Nothing is no item.
std::map<int64_t, int64_t> goodsOf(const Value& list, const std::vector<Value>& more = {}) {
    std::map<int64_t, int64_t> goods;
    for (const Value& pair : rows(list)) goods[pair[1].integer()] += pair[2].integer();
    for (const Value& item : more)
        if (item) ++goods[item.integer()];
    return goods;
}

}

TEST_F(ArenasTest, RankBandsNameEveryPlaceOnceAndPayLessFurtherDown) {
    const struct {
        const char* name;
        int64_t last_place;
        const char *key = nullptr, *reward = "items", *from = "min", *to = "max";
    } RANKINGS[] = {
        {"ArenaData.data_activity", 99999},
        {"ArenaData.data_awards", 99999},
        {"ArenaClusterData.data_rank_award", 99999, "max"},
        {"ArenaTeamData.data_rank_reward", 999, "max"},
        {"HolidayArenaTeamData.data_rank_reward", 999, "min"},
        {"ArenaEliteData.data_elite_rank_reward", 100, "min_rank", "award", "min_rank", "max_rank"},
        {"ArenaChampionData.data_awards", constant("ArenaChampionData", "battle_members")},
        {"ArenaClusterChampionData.data_awards", constant("ArenaClusterChampionData", "battle_members")},
        {"ArenaPeakChampionData.data_rank_reward", 1000, nullptr, "awards"},
    };
    for (const auto& [name, last_place, key, reward, from, to] : RANKINGS) {
        SCOPED_TRACE(name);
        EXPECT_EQ(endOf(rows(table(name)), from, to), last_place);
        expectEachPaysLess(rows(table(name)), reward);
        if (!key) continue;
        for (const auto& [place, band] : entries(table(name))) EXPECT_EQ(band[key], place);
    }
}

TEST_F(ArenasTest, EveryScoreHasATierAndEveryEvolutionABoss) {
    const int64_t least_score = constant("ArenaData", "min_score");
    EXPECT_EQ(endOf(rows(table("ArenaData.data_cup")), "min_score", "max_score", least_score), 9999);

    std::map<int64_t, std::vector<Value>> bosses;
    for (const auto& [key, boss] : entries(table("PrimusData.data_unitdata"))) {
        EXPECT_EQ(key, toText(boss["pos"]) + "_" + toText(boss["min"]));
        bosses[boss["pos"].integer()].push_back(boss);
    }
    for (const Value& seat : rows(table("PrimusData.data_upgrade")))
        EXPECT_EQ(endOf(bosses[seat["pos"].integer()], "min", "max", 0),
                  constant("PrimusData", "evolution_limit"));
}

TEST_F(ArenasTest, EveryBeastPaysAtEveryLevelMoreThanPlunderCanTake) {
    const Value rewards = table("EscortData.data_rewards");
    const int64_t plunders = constant("EscortData", "mon_plunder_limit");
    for (const Value& beast : rows(table("EscortData.data_baseinfo"))) {
        for (int level = 1; level <= 100; ++level) {
            const std::string key = toText(beast["quality"]) + "_" + toText(level);
            SCOPED_TRACE(key);
            const Value run = rewards[Value(key)];
            ASSERT_EQ(run["lev"], level);
            EXPECT_EQ(run["quality"], beast["quality"]);
            for (const Value& pair : rows(run["plunder_award"]))
                EXPECT_LT(pair[2].integer() * plunders, countOf(pair[1], run["award"]));
        }
    }
}

TEST_F(ArenasTest, EliteRanksFormOneLadderThatTheRulesTell) {
    const Value ranks = table("ArenaEliteData.data_elite_level");
    const Value pages = table("ArenaEliteData.data_explain2");
    for (const Value& rank : rows(ranks)) {
        SCOPED_TRACE(toText(rank["name"]));
        const Value above = ranks[rank["next_id"]];
        EXPECT_EQ(above, ranks[rank["id"].integer() + 1]);
        EXPECT_EQ(table("ArenaEliteData.data_elite_last_level")[rank["next_id"]]["id"], rank["id"]);
        EXPECT_EQ(rank["need_promoted"], above ? 1 : 0);
        if (above) {
            EXPECT_EQ(above["all_exp"], rank["all_exp"].number() + rank["need_exp"].number());
        }

        EXPECT_TRUE(mentions(pages[1]["desc"], rank["name"]));
        const std::string restart = toText(ranks[rank["ref_lev"]]["name"]);
        EXPECT_TRUE(
            mentions(pages[2]["desc"], toText(rank["name"]) + "→<div fontcolor=289b14>" + restart + "<"));

        for (const char* measure : {"macth_limit_match_power", "macth_limit_score"}) {
            const Value windows = rank[measure];
            for (int step = 2; step <= 10; ++step) {
                EXPECT_LE(windows[step][2].number(), windows[step - 1][2].number());
                EXPECT_GE(windows[step][3].number(), windows[step - 1][3].number());
            }
        }
    }
}

TEST_F(ArenasTest, WhatIsShownIsWhatIsPaid) {
    const auto lookOf = [](const Value& row) {
        return table("HallowsData.data_magic")[row["hallows_look_id"]]["item_id"];
    };
    for (const Value& rank : rows(table("ArenaEliteData.data_elite_level"))) {
        const Value frame = rank["avatar_id"] != 0 ? Value(60120) : Value();
        EXPECT_EQ(goodsOf(rank["award_client"]), goodsOf(rank["award"], {lookOf(rank), frame}));
    }
    for (const Value& band : rows(table("ArenaEliteData.data_elite_rank_reward")))
        EXPECT_EQ(goodsOf(band["show_award"]), goodsOf(band["award"], {lookOf(band)}));

    const int64_t last_with_look = constant("ArenaClusterChampionData", "hallowskin_reward_rank");
    for (const Value& band : rows(table("ArenaClusterChampionData.data_awards"))) {
        const Value look = band["max"].integer() <= last_with_look ? Value(72109) : Value();
        EXPECT_EQ(goodsOf(band["awards"]), goodsOf(band["items"], {look}));
    }

    for (const Value& card : rows(table("ArenaEliteWarOrderData.data_advance_card_list"))) {
        std::map<int64_t, int64_t> paid;
        for (const Value& level : rows(table("ArenaEliteWarOrderData.data_lev_reward_list")[card["period"]]))
            for (const auto& [item, count] : goodsOf(level["rmb_reward"])) paid[item] += count;
        EXPECT_EQ(goodsOf(card["client_reward_2"]), paid);
    }
}

TEST_F(ArenasTest, EveryBoardRewardsItsPlacesAndTheFirstWithItsTitle) {
    const Value constants = table("DaysRankData.data_rank_data_const");
    for (const auto& [id, board] : entries(table("DaysRankData.data_rank_list"))) {
        SCOPED_TRACE(toText(id));
        const std::vector<Value> bands = rows(table("DaysRankData.data_rank_data")[id]);
        ASSERT_EQ(constants["reward_limit"]["val"], endOf(bands, "low", "high"));
        expectEachPaysLess(bands, "rewards");
        EXPECT_EQ(bands[0]["rewards"][1][1], itemOfTitle(constants[Value("rank_title" + toText(id))]["val"]));
        for (const Value& band : bands)
            for (const Value& item : rows(band["effect_list"]))
                EXPECT_TRUE(countOf(item, band["rewards"]) > 0 || (id == 12 && item == 34005));

        const bool across_servers = board[1]["evt_type"].isText("");
        EXPECT_EQ(table("DaysRankData.data_rank_quest")[id].isNothing(), across_servers);
    }
}

TEST_F(ArenasTest, BoardQuestsAgreeInBothTablesAndShowTheirGoal) {
    for (const Value& board : rows(table("DaysRankData.data_rank_quest"))) {
        for (const Value& quest : rows(board)) {
            SCOPED_TRACE(toText(quest["id"]));
            const Value twin = table("DaysRankData.data_rank_quest_id")[quest["id"]];
            EXPECT_EQ(twin["desc"], quest["desc"]);
            EXPECT_EQ(twin["target_desc"], quest["target_desc"]);
            EXPECT_EQ(goodsOf(twin["rewards"]), goodsOf(quest["rewards"]));
            EXPECT_TRUE(mentions(quest["target_desc"], "%s/" + toText(twin["progress"][1]["target_val"])));
        }
    }
}

TEST_F(ArenasTest, TitlesAndTheirItemsNameEachOther) {
    constexpr int ACTIVATES_TITLE = 25;
    std::set<std::pair<int64_t, int64_t>> by_items, by_titles; // {item, title}
    for (int file = 1; file <= 10; ++file)
        for (const Value& item : rows(table("ItemData" + toText(file) + ".data_unit")))
            for (const Value& effect : item["effect"].table() ? rows(item["effect"]) : std::vector<Value>())
                if (effect["effect_type"] == ACTIVATES_TITLE)
                    by_items.emplace(item["id"].integer(), effect["val"].integer());
    for (const auto& [id, title] : entries(table("HonorData.data_title")))
        by_titles.emplace(title["loss"][1][1].integer(), id.integer());
    // A battle pass names these two titles by a second item, which has the title's own id.
    by_titles.insert({{99006, 99006}, {99007, 99007}});
    EXPECT_EQ(by_items, by_titles);

    int place = 0;
    for (const char* key : {"battle_champion", "battle_secondplace", "battle_thirdplace"})
        EXPECT_EQ(table("ArenaChampionData.data_awards")[++place]["items"][1][1],
                  itemOfTitle(constant("ArenaChampionData", key)));
}

TEST_F(ArenasTest, RulesQuoteTheirConstants) {
    const struct {
        std::string space;
        const char* key;
        int page;
        std::string_view words;
        int64_t unit = 1;
        const char *pages = ".data_explain", *constants = ".data_const";
    } QUOTES[] = {
        {"ArenaData", "combat_num", 1, ">{}次"},
        {"ArenaData", "reset_score", 1, ">{}%", 10},
        {"ArenaData", "arena_skip_count", 1, ">{}場"},
        {"ArenaClusterData", "refresh_score", 1, ">{}分"},
        {"ArenaClusterData", "second_hide_rank", 2, "前{}<"},
        {"ArenaTeamData", "open_lev", 1, ">{}級"},
        {"ArenaTeamData", "init_score", 1, ">{}分"},
        {"ArenaTeamData", "initial_number", 1, ">{}次</div>挑戰次數"},
        {"ArenaTeamData", "recovery_time", 1, ">{}小時", 3600},
        {"ArenaTeamData", "limit_number", 1, ">{}次</div>\n"},
        {"HolidayArenaTeamData", "team_open_lev", 1, ">{}級"},
        {"HolidayArenaTeamData", "team_battle_free", 1, ">{}次</div>免費"},
        {"HolidayArenaTeamData", "team_battle_pay", 1, ">{}次</div>付費"},
        {"EscortData", "plunder_time", 1, ">{}次"},
        {"ArenaEliteData", "open_world_lev_limit", 1, ">{}級</div>時", 1, ".data_explain",
         ".data_elite_const"},
        {"ArenaEliteData", "match_count", 2, ">{}次</div>，", 1, ".data_explain", ".data_elite_const"},
        {"ArenaEliteData", "buy_count", 2, ">{}次</div>；", 1, ".data_explain", ".data_elite_const"},
        {"ArenaEliteData", "second_king", 3, ">{}天", 1, ".data_explain", ".data_elite_const"},
        {"ArenaChampionData", "battle_members", 1, "前{}<"},
        {"ArenaClusterChampionData", "battle_members", 1, "前{}<"},
        {"ArenaClusterChampionData", "open_number_limit", 1, ">{}人"},
        {"ArenaPeakChampionData", "battle_members", 1, "前{}<"},
        {"ArenaPeakChampionData", "division_members_limit", 1, ">{}人</div>；"},
        {"ArenaPeakChampionData", "guess_number1", 1, ">{}</div>競猜幣", 1, ".data_explain_guess"},
        {"DiamondWarData", "limit_lev", 1, ">{}級", 1, ".data_rules"},
        {"DiamondWarData", "arena_limit", 1, "前{}<", 1, ".data_rules"},
        {"DiamondWarData", "obsoleted_limit", 4, ">{}人</div>時", 1, ".data_rules"},
    };
    for (const auto& [space, key, page, words, unit, pages, constants] : QUOTES) {
        const int64_t number = table(space + constants)[key]["val"].integer() / unit;
        const std::string quote = std::string(words).replace(words.find("{}"), 2, toText(number));
        EXPECT_TRUE(mentions(table(space + pages)[page]["desc"], quote)) << space << " " << key;
    }
}
