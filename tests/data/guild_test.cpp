/*
 * Checks the guild design data for agreement between tables: levels, skills, dungeon chapters,
 * realm bosses, the treasury, shipping orders, war and siege. Each test takes its rows through the
 * shared fixture and follows ids or composed keys from one table into the next. Range, price and
 * text checks are left to the helpers. The last test compares numbers quoted in rule texts with
 * the settings they come from.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>

using namespace quest;
using namespace quest::test;

namespace {

using GuildTest = DataTest;

/// All counts of a list of {item, count} together.
double amountOf(const Value& list) {
    // The count is the second member of each {item, count} pair, so the field summed is the
    // position 2.
    return sumOf(rows(list), 2);
}

}

TEST_F(GuildTest, EveryLevelHasItsCaps) {
    const Value posts = table("GuildData.data_post");
    for (const Value& level : rows(table("GuildData.data_guild_lev"))) {
        SCOPED_TRACE(toText(level["lev"]));
        // The brackets tie the number to the markup around it, so a cap of 5 isn't found inside
        // ">15<".
        EXPECT_TRUE(mentions(level["desc"], ">" + toText(level["num"]) + "<"));
        // Posts are keyed by post and guild level, so post 2 at level 7 is found under "2_7".
        EXPECT_GT(posts[joined(2, level["lev"])]["num"].number(), 0);
        EXPECT_GE(posts[joined(3, level["lev"])]["num"].number(), level["num"].number());
    }
}

TEST_F(GuildTest, RedPacketsCostWhatTheirProductsCost) {
    for (const Value& packet : rows(table("GuildData.data_guild_red_bag")))
        EXPECT_EQ(packet["price"], priceOf(packet["charge_id"]));
}

TEST_F(GuildTest, EverySkillLineCanBeWalkedToItsTop) {
    const Value steps = table("GuildSkillData.data_info");
    const Value attributes = table("GuildSkillData.data_pvp_attr_info");
    int line = 0;
    for (const int career : {3, 2, 4, 5}) {
        SCOPED_TRACE(++line);
        const Rows rounds = rows(table("GuildSkillData.data_career_list")[career]);
        EXPECT_EQ(setting("GuildSkillData.data_const", "max_lv"), rounds.size());
        for (const Value& round : rounds) {
            const Value number = round["group_seq"];
            const int64_t group = line * 1000 + number.integer();
            const Value name = table("GuildSkillData.data_group")[joined(career, group)]["group_name"];
            EXPECT_TRUE(mentions(name, toText(number) + "重天"));
            EXPECT_EQ(table("GuildSkillData.data_group_sep")[joined(career, number)]["group_name"], name);
            for (const auto& [seq, shown] :
                 entries(setting("GuildSkillData.data_const", "attr_show_" + toText(line)))) {
                // The attribute that the setting shows for a seq has to be the first one that the
                // step with this seq grants.
                const Value step = steps[group * 10 + seq.integer()];
                EXPECT_EQ(step["group_id"], group);
                EXPECT_EQ(step["lev"], number);
                EXPECT_EQ(step["attr_list"][1][1], shown);
            }
        }

        int64_t levels = 0;
        for (int id = line * 10000 + 1; id <= line * 10000 + 4; ++id) {
            const int64_t top = table("GuildSkillData.data_pvp_attr_max_lev")[id].integer();
            levels += top;
            // Levels run from 0 to the top inclusive, and a missing row ends the test at once.
            for (int level = 0; level <= top; ++level) {
                const Value row = attributes[joined(id, level)];
                ASSERT_EQ(row["lev"], level) << id;
                // A row's loss is what the next level takes, so it may be empty at the top level
                // and nowhere else.
                EXPECT_EQ(rows(row["loss"]).empty(), level == top) << id;
            }
        }
        // The setting is the sum over the four attributes: tops of 10, 10, 5 and 5 would call for
        // 30.
        EXPECT_EQ(setting("GuildSkillData.data_const", "pvp_max_lv"), levels);
    }
}

TEST_F(GuildTest, EveryChapterHasItsBossChestAndRanking) {
    for (const auto& [chapter, bosses] : entries(table("GuildDunData.data_chapter_boss"))) {
        SCOPED_TRACE(toText(chapter));
        const Value boss = bosses[1]["boss_id"];
        EXPECT_EQ(table("GuildDunData.data_guildboss_list")[boss]["id"], chapter);
        EXPECT_EQ(table("GuildDunData.data_chapter_reward")[chapter]["show_id"], boss);
        EXPECT_EQ(table("GuildDunData.data_chapter_box")[chapter]["id"], chapter);

        const Rows bands = rows(table("GuildDunData.data_rank_reward")[boss]);
        // The bands are written from the lowest places up to the best, while expectGapless wants
        // them to begin at rank 1, hence the reversal. The last band has to end at rank 50.
        expectGapless(reversed(bands), {.from = "rank1", .to = "rank2", .last = 50});
        for (const Value& band : bands) EXPECT_EQ(band["boss_id"], boss);
    }
}

TEST_F(GuildTest, EveryLordOfTheRealmHasALadderThatGrowsHarderAndRicher) {
    const Value lords = table("GuildSecretAreaData.data_boss_info");
    const Value hunts = table("GuildSecretAreaData.data_chapter_reward");
    const Value chests = table("GuildSecretAreaData.data_box_reward");
    size_t reached = 0;
    for (const Value& first : rows(setting("GuildSecretAreaData.data_const", "guild_secret_init_boss"))) {
        // A ladder begins at a boss named in the setting and goes on through consecutive ids until
        // one has no row.
        for (int64_t id = first.integer(); lords[id]; ++id, ++reached) {
            SCOPED_TRACE(id);
            EXPECT_EQ(lords[id]["name"], lords[first]["name"]);
            // The third members are the weights of the draw and have to add up to 1000.
            EXPECT_EQ(sumOf(rows(hunts[id]["marketplace_rand_reward"]), 3), 1000);
            EXPECT_EQ(chests[id][3]["progress"], 0);
            // The first rung has none below it to compare with. The id before it may belong to
            // another ladder or to none.
            if (first == id) continue;
            EXPECT_GT(sumOf(rows(lords[id]["difficulty_change"]), 2),
                      sumOf(rows(lords[id - 1]["difficulty_change"]), 2));
            EXPECT_GE(amountOf(hunts[id]["marketplace_reward"]),
                      amountOf(hunts[id - 1]["marketplace_reward"]));
            // Chests are compared place by place with those of the rung below, and each has to
            // hold strictly more, while the marketplace reward above may stay level.
            for (const auto& [place, chest] : entries(chests[id]))
                EXPECT_GT(amountOf(chest["reward"]), amountOf(chests[id - 1][place]["reward"]));
        }
    }
    // A boss that no ladder reaches leaves the count short, and one reached by two ladders is
    // counted twice.
    EXPECT_EQ(reached, rows(lords).size());
}

TEST_F(GuildTest, TheTreasuryTellsWhatItTakesAndPaysLessThanItAsks) {
    const Value page = ruleText("GuildMarketplaceData.data_explain", 2);
    for (const auto& [id, good] : entries(table("GuildMarketplaceData.data_item_info"))) {
        SCOPED_TRACE(toText(id));
        const bool taken = good["is_sell"] == 1;
        EXPECT_EQ(table("GuildMarketplaceData.data_dic_item_info")[id], good["is_sell"]);
        // Works both ways: a good that is taken has to be named on the page, and one that isn't
        // must not be.
        EXPECT_EQ(mentions(page, good["name"]), taken);
        EXPECT_EQ(amountOf(good["sell"]) > 0, taken);
        EXPECT_LT(amountOf(good["sell"]), amountOf(good["price"]));
        // A good that piles holds 999 times its radio, so 1998 for a radio of 2. The others stay
        // at 1.
        EXPECT_EQ(good["max_pile"], good["is_pile"] == 1 ? 999 * good["radio"].integer() : 1);
    }
}

TEST_F(GuildTest, ActivityLevelsWearTheBadgeOfTheirStage) {
    const Rows starts = rows(table("GuildQuestData.data_max_lev"));
    for (const Value& level : rows(table("GuildQuestData.data_lev_data"))) {
        // The badge number is the count of stages begun so far: with starts at 1, 10 and 20, level
        // 15 has to wear badge 2.
        const auto reached = [&](const Value& start) { return start.number() <= level["lev"].number(); };
        EXPECT_EQ(level["res_id"], std::ranges::count_if(starts, reached)) << toText(level["lev"]);
    }
}

TEST_F(GuildTest, TheHeroesOfAnOrderCanMeetAllItsConditions) {
    const Value conditions = table("GuildShippingData.data_condition");
    for (const auto& [id, order] : entries(table("GuildShippingData.data_order"))) {
        SCOPED_TRACE(toText(id));
        int64_t of_a_career = 0;
        for (const Value& bonus : rows(order["cond_ids"])) {
            const Value condition = conditions[bonus[1]]["condition"];
            const int64_t heroes = condition[3].integer(1);
            EXPECT_LE(heroes, order["partner_num"].integer());
            // Heroes asked for by career are added up over the conditions. Two conditions for 2
            // heroes each would fit an order of 3 singly, but not together.
            if (condition[1].isText("partner_career")) of_a_career += heroes;
        }
        EXPECT_LE(of_a_career, order["partner_num"].integer());
        // The base rate and all bonuses make 1000, as in 600 + 250 + 150. The two orders named
        // here reach only 950.
        EXPECT_EQ(order["rate"].integer() + sumOf(rows(order["cond_ids"]), 2),
                  id == 10106 || id == 10204 ? 950 : 1000);
        EXPECT_EQ(order["show_rewards"][1][2], order["rand_rewards"][1][1]);
    }
}

TEST_F(GuildTest, TheWarDrawsFromAWholePoolAtEveryPower) {
    const Rows bands = rows(table("GuildWarData.data_marketplace_reward"));
    // Each power band starts at the very number where the one before ends, and the first starts at
    // 0.
    expectGapless(bands, {.from = "power_low", .to = "power_high", .first = 0, .shares_ends = true});
    for (const Value& band : bands) EXPECT_EQ(sumOf(rows(band["rand_reward"]), 3), 1000);
}

TEST_F(GuildTest, TheSiegeRewardsEveryPlaceAndShowsEachStageItsPack) {
    // The default banding applies: fields min and max, beginning at 1, with no fixed end.
    expectGapless(rows(table("AttackCityData.data_role_awards")));
    // The first item shown for a stage has to be the first guild item of each city that opens in
    // it.
    for (const Value& city : rows(table("AttackCityData.data_city")))
        EXPECT_EQ(table("AttackCityData.data_step_explain")[city["open_step"]]["items"][1][1],
                  city["guild_items"][1][1]);
}

TEST_F(GuildTest, RulesQuoteTheirSettings) {
    // A quote carries some of the text around its number, so that the same number elsewhere on the
    // page can't satisfy it. The 3600 turns a setting in seconds into the hours that the text
    // gives.
    expectQuotes(ruleText("GuildData.data_const", "game_rule"), "GuildData.data_const",
                 {{"guild_quit_cd", ">{}小時", 3600},
                  {"impeach_offline_day1", ">{}天</div>後，副會長"},
                  {"impeach_offline_day2", ">{}天</div>後，任何成員"},
                  {"red_packet_send", ">{}次"}});
    expectQuotes(ruleText("GuildSkillData.data_const", "game_rule"), "GuildSkillData.data_const",
                 {{"first_reset_consume", ">{}</div>鑽石\n"}});
    expectQuotes(ruleText("GuildDunData.data_const", "game_rule"), "GuildDunData.data_const",
                 {{"free_time", ">{}次</div>免費"}});
    expectQuotes(ruleText("GuildSecretAreaData.data_const", "treasure_rule"),
                 "GuildSecretAreaData.data_const", {{"treasure_item_amount", ">{}件"}});
    // The rule page and the setting it quotes stand in different tables here, as in several of the
    // calls below.
    expectQuotes(ruleText("GuildSecretAreaData.data_explain", 3), "GuildSecretAreaData.data_const",
                 {{"player_reset_interval", ">{}小時</div>內", 3600}});
    expectQuotes(ruleText("GuildMarketplaceData.data_explain", 2), "GuildMarketplaceData.data_const",
                 {{"guild_marketplace_sell_time", ">{}次"}});
    expectQuotes(ruleText("GuildShippingData.data_explain", 1), "GuildShippingData.data_const",
                 {{"receive_limit", ">{}個</div>訂單"}, {"help_limit", ">{}次"}});
    expectQuotes(ruleText("GuildWarData.data_explain", 2), "GuildWarData.data_const",
                 {{"challange_time_limit", ">{}次"}, {"win_ruins_record", ">{}點</div>戰績，"}});
    expectQuotes(ruleText("GuildWarData.data_const", "marketplace_rule"), "GuildWarData.data_const",
                 {{"treasure_item_amount", ">{}件"}});
    expectQuotes(ruleText("AttackCityData.data_explain", 2), "AttackCityData.data_const",
                 {{"min_guild_score", ">{}點</div>的公會"}, {"guild_max_city", ">{}座"}});
}
