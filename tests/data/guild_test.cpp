#include "data/fixture.h"

#include <algorithm>

using namespace quest;
using namespace quest::test;

namespace {

struct GuildTest : DataTest {};

Value constant(const std::string& space, const std::string& key) {
    return table(space + ".data_const")[Value(key)]["val"];
}

/// A key such as "2_15".
Value joined(const Value& first, const Value& second) {
    return toText(first) + "_" + toText(second);
}

/// The sum of the numbers at one position of each list.
int64_t sumAt(int position, const Value& lists) {
    int64_t sum = 0;
    for (const Value& list : rows(lists)) sum += list[position].integer();
    return sum;
}

}

TEST_F(GuildTest, EveryLevelHasItsCaps) {
    const Value posts = table("GuildData.data_post");
    for (const Value& level : rows(table("GuildData.data_guild_lev"))) {
        SCOPED_TRACE(toText(level["lev"]));
        EXPECT_TRUE(mentions(level["desc"], ">" + toText(level["num"]) + "<"));
        EXPECT_GT(posts[joined(2, level["lev"])]["num"].number(), 0);
        EXPECT_GE(posts[joined(3, level["lev"])]["num"].number(), level["num"].number());
    }
}

TEST_F(GuildTest, RedPacketsCostWhatTheirProductsCost) {
    for (const Value& packet : rows(table("GuildData.data_guild_red_bag")))
        EXPECT_EQ(packet["price"], table("ChargeData.data_charge_data")[packet["charge_id"]]["val"]);
}

TEST_F(GuildTest, EverySkillLineCanBeWalkedToItsTop) {
    const Value steps = table("GuildSkillData.data_info");
    const Value attributes = table("GuildSkillData.data_pvp_attr_info");
    int line = 0;
    for (const int career : {3, 2, 4, 5}) {
        SCOPED_TRACE(++line);
        const std::vector<Value> rounds = rows(table("GuildSkillData.data_career_list")[career]);
        EXPECT_EQ(constant("GuildSkillData", "max_lv"), rounds.size());
        for (const Value& round : rounds) {
            const Value number = round["group_seq"];
            const int64_t group = line * 1000 + number.integer();
            const Value name = table("GuildSkillData.data_group")[joined(career, group)]["group_name"];
            EXPECT_TRUE(mentions(name, toText(number) + "重天"));
            EXPECT_EQ(table("GuildSkillData.data_group_sep")[joined(career, number)]["group_name"], name);
            for (const auto& [seq, shown] :
                 entries(constant("GuildSkillData", "attr_show_" + toText(line)))) {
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
            for (int level = 0; level <= top; ++level) {
                const Value row = attributes[joined(id, level)];
                ASSERT_EQ(row["lev"], level) << id;
                EXPECT_EQ(rows(row["loss"]).empty(), level == top) << id;
            }
        }
        EXPECT_EQ(constant("GuildSkillData", "pvp_max_lv"), levels);
    }
}

TEST_F(GuildTest, EveryChapterHasItsBossChestAndRanking) {
    for (const auto& [chapter, bosses] : entries(table("GuildDunData.data_chapter_boss"))) {
        SCOPED_TRACE(toText(chapter));
        const Value boss = bosses[1]["boss_id"];
        EXPECT_EQ(table("GuildDunData.data_guildboss_list")[boss]["id"], chapter);
        EXPECT_EQ(table("GuildDunData.data_chapter_reward")[chapter]["show_id"], boss);
        EXPECT_EQ(table("GuildDunData.data_chapter_box")[chapter]["id"], chapter);

        int64_t next_place = 50;
        for (const Value& band : rows(table("GuildDunData.data_rank_reward")[boss])) {
            EXPECT_EQ(band["boss_id"], boss);
            EXPECT_EQ(band["rank2"], next_place);
            next_place = band["rank1"].integer() - 1;
        }
        EXPECT_EQ(next_place, 0);
    }
}

TEST_F(GuildTest, EveryLordOfTheRealmHasALadderThatGrowsHarderAndRicher) {
    const Value lords = table("GuildSecretAreaData.data_boss_info");
    const Value hunts = table("GuildSecretAreaData.data_chapter_reward");
    const Value chests = table("GuildSecretAreaData.data_box_reward");
    size_t reached = 0;
    for (const Value& first : rows(constant("GuildSecretAreaData", "guild_secret_init_boss"))) {
        for (int64_t id = first.integer(); lords[id]; ++id, ++reached) {
            SCOPED_TRACE(id);
            EXPECT_EQ(lords[id]["name"], lords[first]["name"]);
            EXPECT_EQ(sumAt(3, hunts[id]["marketplace_rand_reward"]), 1000);
            EXPECT_EQ(chests[id][3]["progress"], 0);
            if (first == id) continue;
            EXPECT_GT(sumAt(2, lords[id]["difficulty_change"]), sumAt(2, lords[id - 1]["difficulty_change"]));
            EXPECT_GE(sumAt(2, hunts[id]["marketplace_reward"]),
                      sumAt(2, hunts[id - 1]["marketplace_reward"]));
            for (const auto& [place, chest] : entries(chests[id]))
                EXPECT_GT(sumAt(2, chest["reward"]), sumAt(2, chests[id - 1][place]["reward"]));
        }
    }
    EXPECT_EQ(reached, rows(lords).size());
}

TEST_F(GuildTest, TheTreasuryTellsWhatItTakesAndPaysLessThanItAsks) {
    const Value page = table("GuildMarketplaceData.data_explain")[2]["desc"];
    for (const auto& [id, good] : entries(table("GuildMarketplaceData.data_item_info"))) {
        SCOPED_TRACE(toText(id));
        const bool taken = good["is_sell"] == 1;
        EXPECT_EQ(table("GuildMarketplaceData.data_dic_item_info")[id], good["is_sell"]);
        EXPECT_EQ(mentions(page, good["name"]), taken);
        EXPECT_EQ(sumAt(2, good["sell"]) > 0, taken);
        EXPECT_LT(sumAt(2, good["sell"]), sumAt(2, good["price"]));
        EXPECT_EQ(good["max_pile"], good["is_pile"] == 1 ? 999 * good["radio"].integer() : 1);
    }
}

TEST_F(GuildTest, ActivityLevelsWearTheBadgeOfTheirStage) {
    const std::vector<Value> starts = rows(table("GuildQuestData.data_max_lev"));
    for (const Value& level : rows(table("GuildQuestData.data_lev_data"))) {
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
            if (condition[1].isText("partner_career")) of_a_career += heroes;
        }
        EXPECT_LE(of_a_career, order["partner_num"].integer());
        EXPECT_EQ(order["rate"].integer() + sumAt(2, order["cond_ids"]),
                  id == 10106 || id == 10204 ? 950 : 1000);
        EXPECT_EQ(order["show_rewards"][1][2], order["rand_rewards"][1][1]);
    }
}

TEST_F(GuildTest, TheWarDrawsFromAWholePoolAtEveryPower) {
    Value power = 0;
    for (const Value& band : rows(table("GuildWarData.data_marketplace_reward"))) {
        EXPECT_EQ(band["power_low"], power);
        power = band["power_high"];
        EXPECT_EQ(sumAt(3, band["rand_reward"]), 1000);
    }
}

TEST_F(GuildTest, TheSiegeRewardsEveryPlaceAndShowsEachStageItsPack) {
    int64_t place = 0;
    for (const Value& band : rows(table("AttackCityData.data_role_awards"))) {
        EXPECT_EQ(band["min"], place + 1);
        place = band["max"].integer();
    }
    for (const Value& city : rows(table("AttackCityData.data_city")))
        EXPECT_EQ(table("AttackCityData.data_step_explain")[city["open_step"]]["items"][1][1],
                  city["guild_items"][1][1]);
}

TEST_F(GuildTest, RulesQuoteTheirConstants) {
    const struct {
        std::string space, key;
        Value page; // a number in data_explain, or the constant that holds the text
        std::string_view words;
        int64_t unit = 1;
    } QUOTES[] = {
        {"GuildData", "guild_quit_cd", "game_rule", ">{}小時", 3600},
        {"GuildData", "impeach_offline_day1", "game_rule", ">{}天</div>後，副會長"},
        {"GuildData", "impeach_offline_day2", "game_rule", ">{}天</div>後，任何成員"},
        {"GuildData", "red_packet_send", "game_rule", ">{}次"},
        {"GuildSkillData", "first_reset_consume", "game_rule", ">{}</div>鑽石\n"},
        {"GuildDunData", "free_time", "game_rule", ">{}次</div>免費"},
        {"GuildSecretAreaData", "treasure_item_amount", "treasure_rule", ">{}件"},
        {"GuildSecretAreaData", "player_reset_interval", 3, ">{}小時</div>內", 3600},
        {"GuildMarketplaceData", "guild_marketplace_sell_time", 2, ">{}次"},
        {"GuildShippingData", "receive_limit", 1, ">{}個</div>訂單"},
        {"GuildShippingData", "help_limit", 1, ">{}次"},
        {"GuildWarData", "challange_time_limit", 2, ">{}次"},
        {"GuildWarData", "win_ruins_record", 2, ">{}點</div>戰績，"},
        {"GuildWarData", "treasure_item_amount", "marketplace_rule", ">{}件"},
        {"AttackCityData", "min_guild_score", 2, ">{}點</div>的公會"},
        {"AttackCityData", "guild_max_city", 2, ">{}座"},
    };
    for (const auto& [space, key, page, words, unit] : QUOTES) {
        const int64_t number = constant(space, key).integer() / unit;
        const Value rules = table(space + (page.isText() ? ".data_const" : ".data_explain"))[page]["desc"];
        const std::string quote = std::string(words).replace(words.find("{}"), 2, toText(number));
        EXPECT_TRUE(mentions(rules, quote)) << space << " " << key;
    }
}
