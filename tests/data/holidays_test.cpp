#include "data/fixture.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using HolidaysTest = DataTest;

double sum(const Value& table, const char* field) {
    double sum = 0;
    for (const Value& row : rows(table)) sum += row[field].number();
    return sum;
}

Value setting(std::string_view settings, const char* key) {
    return table(settings)[key]["val"];
}

Value priceOf(const Value& charge_id) {
    return table("ChargeData.data_charge_data")[charge_id]["val"];
}

/// Each band begins `step` above the end of the one before.
void expectNoGaps(const std::vector<Value>& bands, const char* first, const char* last, double start,
                  double step = 1) {
    ASSERT_FALSE(bands.empty());
    for (const Value& band : bands) {
        EXPECT_EQ(band[first].number(), start) << first;
        EXPECT_GE(band[last].number(), start) << last;
        start = band[last].number() + step;
    }
}

}

TEST_F(HolidaysTest, RuleTextsNameTheFiguresOfTheirSettings) {
    const struct {
        const char *settings, *rules, *key, *before, *after;
    } cases[] = {
        {"HolidayReturnNewData.data_constant", "tips_2", "exchange_item_day_limit_num", ">",
         "</div>個漂流瓶"},
        {"HolidayBigDialData.data_dial_const", "rule", "dial_times", ">", "</div>次"},
        {"HolidayDialData.data_dial_const", "holiday_rule", "cost_once", ">", "</div>鑽石，並"},
        {"HolidayDialData.data_dial_const", "holiday_rule", "min_reward", ">", "</div>鑽石；"},
        {"HolidayOptionalLotteryData.data_constant", "rules", "max_round", ">", "</div>輪"},
        {"HolidayPredictData.data_constant", "game_rule1", "free_time1", "免費刷新", "次"},
        {"HolidayPredictData.data_constant", "game_rule1", "buy_time1", "限購", "次"},
        {"HolidayPredictData.data_constant", "game_rule2", "free_time2", "免費刷新", "次"},
        {"HolidayPredictData.data_constant", "game_rule2", "buy_time2", "限購", "次"},
        {"HolidayPredictData.data_constant", "game_rule2", "must_num_2", "累計刷新", "次"},
        {"BreakEggData.data_const", "holiday_rule", "gold_once", "花費", "鑽石"},
        {"BreakEggData.data_const", "holiday_rule", "refresh_gold", "每次", "鑽石"},
        {"BreakEggData.data_const", "holiday_rule", "lucky_max", "滿", "點"},
        {"HolidayNianData.data_const", "holiday_nian_desc", "open_lev", ">", "</div>級"},
        {"HolidayPetardData.data_const", "holiday_rule", "firework_score", ">", "</div>積分"},
        {"HolidayPetardData.data_const", "holiday_rule", "max_day_get_num", ">", "</div>個紅包"},
        {"HolidayValentinesData.data_const", "holiday_rule", "holiday_score3", ">", "</div>積分；"},
    };
    for (const auto& [settings, rules, key, before, after] : cases)
        EXPECT_TRUE(mentions(table(settings)[rules]["desc"], before + toText(setting(settings, key)) + after))
            << settings << ' ' << key;

    const Value rebate_rules = table("HolidayClientData.data_constant")["recharge_rebate_rules"]["desc"];
    EXPECT_TRUE(mentions(rebate_rules, setting("HolidayChargeRebateData.data_constant", "rebate_gold_sum")));
    EXPECT_TRUE(
        mentions(rebate_rules,
                 toText(setting("HolidayChargeRebateData.data_constant", "rebate_pro").number() / 10) + "%"));
}

TEST_F(HolidaysTest, PacksCostWhatTheirProductCosts) {
    for (const Value& pack : rows(table("HolidayPersonalFireGiftData.data_gift_info")))
        EXPECT_EQ(pack["price"], priceOf(pack["charge_id"]));
    for (const auto& [price, tier] : entries(table("HolidayPersonalGiftData.data_price")))
        EXPECT_EQ(price, priceOf(tier["charge_id"]));
    for (const Value& pack : rows(table("HolidayReturnData.data_recharge")[1]))
        EXPECT_EQ(pack["val"].number(), priceOf(pack["charge_id"]).number());
    for (const Value& star : rows(table("HolidayUpstarsData.data_get")))
        EXPECT_EQ(countOf(3, star["own_award"]), 10 * priceOf(star["charge_id"]).number());
}

TEST_F(HolidaysTest, EachMilestoneHasOnePackForEveryTopUp) {
    std::map<std::string, int64_t> next_sum;
    for (const auto& [id, pack] : entries(table("HolidayPersonalFireGiftData.data_gift_info"))) {
        const Value milestone = pack["fire_cond"][1], band = pack["mapping_cond"][1];
        int64_t& next = next_sum[toText(milestone[1]) + toText(milestone[2])];
        EXPECT_EQ(band[2].integer(), next) << toText(id);
        next = band[3].integer() + 1;
    }
    for (const auto& [milestone, next] : next_sum) EXPECT_EQ(next, 1000000) << milestone;
}

TEST_F(HolidaysTest, BandsFollowEachOtherWithoutGaps) {
    expectNoGaps(rows(table("HolidayNianData.data_rank_reward")), "rank_high", "rank_low", 1);
    expectNoGaps(rows(table("HolidayValentinesData.data_rank_award")), "rank1", "rank2", 1);
    expectNoGaps(rows(table("MonopolyDungeonsData.data_award")), "min", "max", 1);
    for (const Value& run : rows(table("HolidayMakeData.data_master_diff_list")))
        expectNoGaps(rows(run), "min", "max", 1);
    for (const Value& beast : rows(table("HolidayNianData.data_harm_reward"))) {
        auto bands = rows(beast);
        std::ranges::reverse(bands);
        expectNoGaps(bands, "dps_low", "dps_high", 0, 0);
    }
    for (const int place : {1, 2, 3}) {
        std::vector<Value> packs;
        for (const Value& band : rows(table("HolidayHolyEqmData.data_reward_list")))
            packs.push_back(band[place]);
        expectNoGaps(packs, "min_dun_id", "max_dun_id", 10001);
    }
}

TEST_F(HolidaysTest, TheChainsOfTheReturnListEveryStepInOrder) {
    const Value tasks = table("HolidayReturnNewData.data_task");
    size_t listed = 0;
    for (const auto& [period, chains] :
         entries(table("HolidayReturnNewData.data_lanterm_adventure_task_list")))
        for (const auto& [chain, steps] : entries(chains))
            for (const auto& [place, step] : entries(steps)) {
                const Value key = toText(period) + "_" + toText(step["id"]), task = tasks[key];
                SCOPED_TRACE(toText(key));
                EXPECT_EQ(task["f_id"], chain);
                EXPECT_EQ(task["s_id"], place);
                EXPECT_TRUE(mentions(task["desc"], task["progress"][1]["target_val"]));
                ++listed;
            }
    EXPECT_EQ(listed, rows(tasks).size());
}

TEST_F(HolidaysTest, AHundredWishesEmptyThePoolOfTheReturn) {
    const auto pool = rows(table("HolidayReturnNewData.data_summon")[1]);
    EXPECT_EQ(pool.size(), 100u);
    for (const Value& entry : pool)
        EXPECT_EQ(
            std::ranges::count(pool, entry["type_id"], [](const Value& other) { return other["type_id"]; }),
            entry["show_pro"].integer());
    const Value box = pool.back();
    const Value rules = table("HolidayReturnNewData.data_constant")["tips_1"]["desc"];
    const Value pack = box["rewards"][1][1];
    EXPECT_TRUE(mentions(rules, data_get_data(pack)["name"]));
    const size_t heroes = rows(table("GiftData.data_choose_gift")[pack]).size();
    EXPECT_TRUE(mentions(rules, ">" + std::to_string(heroes) + "</div>名強力英雄"));
    EXPECT_TRUE(mentions(rules, ">" + toText(box["must_not"].number() + 1) + "</div>次祈願起"));
}

TEST_F(HolidaysTest, APoolThatEmptiesHasAPriceForEachPrize) {
    double lanterns = 0;
    for (const auto& [lamp, costs] : entries(table("HolidayLantermFestivalData.data_consume_list"))) {
        EXPECT_EQ(sum(table("HolidayLantermFestivalData.data_rand_list")[lamp], "limit_count"),
                  rows(costs).size());
        lanterns += sum(costs, "expend");
    }
    EXPECT_EQ(lanterns,
              rows(table("HolidayLantermFestivalData.data_consume_num")).back()["need_num"].number());

    for (const auto& [pool, costs] : entries(table("HolidaySkinDrawData.data_consum_count"))) {
        EXPECT_EQ(rows(table("HolidaySkinDrawData.data_lottery_stock")[pool]).size(), rows(costs).size());
        std::string listed;
        for (const Value& cost : rows(costs)) listed += (listed.empty() ? "" : "、") + toText(cost["num"]);
        EXPECT_TRUE(mentions(table("HolidaySkinDrawData.data_lottery_msg")[pool]["desc"], listed)) << listed;
    }
}

TEST_F(HolidaysTest, EveryRoundOfTheCardFlipIsDealtInFull) {
    for (const auto& [run, rounds] : entries(table("HolidayOptionalLotteryData.data_normal_award"))) {
        EXPECT_TRUE(table("HolidayOptionalLotteryData.data_optional_award")[run]);
        EXPECT_EQ(rows(rounds).size(),
                  setting("HolidayOptionalLotteryData.data_constant", "max_round").number());
        for (const auto& [round, cards] : entries(rounds))
            EXPECT_EQ(rows(cards).size(), 34u) << toText(round);
    }
}

TEST_F(HolidaysTest, TheTreasuresShowEveryPrizeOnceAsItIs) {
    const Value prizes = table("HolidayPredictData.data_reward_pos");
    std::set<int64_t> shown;
    for (const Value& treasure : rows(table("HolidayPredictData.data_magnificat_list")))
        for (const auto& [position, row] : entries(treasure)) {
            SCOPED_TRACE(toText(position));
            EXPECT_TRUE(shown.insert(position.integer()).second);
            EXPECT_EQ(row["num"], prizes[position]["item_num"]);
            EXPECT_EQ(row["name"].text(), itemRow(prizes[position]["item_id"]).name());
        }
    EXPECT_EQ(shown.size(), rows(prizes).size());
}

TEST_F(HolidaysTest, WeightsInThousandthsAddUp) {
    std::map<int64_t, double> groups;
    for (const Value& prize : rows(table("HolidayRandData.data_reward")))
        groups[prize["group"].integer()] += prize["rand"].number();
    for (const auto& [group, weight] : groups) EXPECT_EQ(weight, 1000) << group;
    EXPECT_EQ(sum(table("HolidayRandData.data_charge_zhuan"), "rand"), 1000);
    EXPECT_EQ(sum(table("HolidayPetardData.data_wish"), "pro"), 1000);
    for (const Value& run : rows(table("HolidayTimeAwardData.data_dialog"))) EXPECT_EQ(sum(run, "pro"), 1000);

    double reached = 0;
    for (const auto& [chest, stretch] : entries(table("HolidayMergeGoalData.data_interval")))
        EXPECT_EQ(reached += stretch["pro"].number(),
                  table("HolidayMergeGoalData.data_score_award")[chest]["count"].number());
    EXPECT_EQ(reached, 1000);
}

TEST_F(HolidaysTest, TheRatesOfSpritesAddUpToThoseOfTheirQuality) {
    const auto rateOf = [](const Value& row) { return std::stod(toText(row["probability"])); };
    for (const auto& [pool, prizes] : entries(table("HolidaySpriteLotteryData.data_hero_show"))) {
        // The summary's rows: orange (quality 4), purple, blue, and all that is no sprite.
        std::map<int64_t, double> rates;
        for (const Value& prize : rows(prizes)) {
            const ItemRow item = itemRow(prize["id"]);
            rates[item.type() == 36 ? 5 - item.quality() : 4] += rateOf(prize);
        }
        // The standing pool's orange sprites are rounded, and come to 0.99 of 1.
        for (const auto& [index, row] : entries(table("HolidaySpriteLotteryData.data_probability")[pool]))
            EXPECT_NEAR(rates[index.integer()], rateOf(row), 0.011) << toText(pool) << '/' << toText(index);
    }
}

TEST_F(HolidaysTest, AGroupPriceFallsInWholeDiamondsAsMoreIsBought) {
    for (const auto& [run, offers] : entries(table("HolidayGrouponData.data_holiday_reward")))
        for (const auto& [id, offer] : entries(offers)) {
            SCOPED_TRACE(toText(run) + "/" + toText(id));
            EXPECT_NE(offer["limit"].integer() == 0, offer["all_limit"].integer() == 0);
            EXPECT_EQ(offer["discount"][1][1].integer(), 0);
            int64_t count = -1, factor = 1000;
            for (const Value& tier : rows(offer["discount"])) {
                EXPECT_LT(count, tier[1].integer());
                EXPECT_GT(factor, tier[2].integer());
                count = tier[1].integer();
                factor = tier[2].integer();
                EXPECT_EQ(offer["gold"].integer() * factor % 1000, 0);
            }
        }
}

TEST_F(HolidaysTest, ABeastsCellWakesAndFallsAsleepIntoItself) {
    const Value cells = table("HolidayNianData.data_evt_info");
    for (const auto& [id, cell] : entries(cells)) {
        if (cell["type"].integer() < 12) continue;
        const Value other = cells[cell["ext"][1]];
        EXPECT_EQ(other["ext"][1], id);
        EXPECT_EQ(std::abs(other["type"].integer() - cell["type"].integer()), 2) << toText(id);
    }
}

TEST_F(HolidaysTest, EveryBoardIsAPathOfNeighbouringCellsWithALookForEachType) {
    for (const auto& [id, board] : entries(table("MonopolyMapsData.data_map_info"))) {
        SCOPED_TRACE(toText(id));
        std::set<int64_t> visited;
        int64_t last = 0;
        for (const Value& position : rows(board["grid_pos_list"])) {
            const int64_t cell = position.integer();
            if (last) {
                const int64_t across = std::abs(cell / 1000 - last / 1000);
                EXPECT_TRUE(across == 1 || across == 2) << cell;
                EXPECT_EQ(std::abs(cell % 1000 - last % 1000), 3) << cell;
            }
            visited.insert(last = cell);
        }
        EXPECT_EQ(std::ssize(visited), board["max_grid"].integer());
        for (int type = 1; type <= 14; ++type) {
            const Value look = table("MonopolyMapsData.data_event_info")[id][type];
            EXPECT_EQ(look["id"], id);
            EXPECT_EQ(look["type"].integer(), type);
        }
    }
}

TEST_F(HolidaysTest, DialoguesShowFiguresThatExistAndAChoiceIsAskedOnce) {
    std::set<std::string> figures{""};
    for (const char* drawn : {"PartnerData.data_partner_base", "PartnerSkinData.data_skin_info"})
        for (const Value& row : rows(table(drawn))) figures.emplace(row["draw_res"].text());
    const auto expectFigures = [&](const Value& talk, int position) {
        for (const Value& line : rows(talk["dialogue"]))
            EXPECT_TRUE(figures.contains(toText(line[position]))) << toText(line[position]);
    };

    for (const Value& dialogues : rows(table("MonopolyMapsData.data_dialog")))
        for (const auto& [id, talk] : entries(dialogues)) {
            SCOPED_TRACE(toText(id));
            EXPECT_EQ(std::ranges::count(rows(talk["dialogue"]), 1,
                                         [](const Value& line) { return line[2].integer(); }),
                      1);
            for (const auto& [place, answer] : entries(talk["answer"])) EXPECT_EQ(answer[1], place);
            expectFigures(talk, 4);
        }
    for (const Value& scene : rows(table("MonopolyMapsData.data_drama"))) expectFigures(scene, 4);
    for (const Value& scene : rows(table("HolidayNianData.data_drama"))) expectFigures(scene, 4);
    for (const Value& run : rows(table("HolidayTimeAwardData.data_dialog")))
        for (const Value& greeting : rows(run)) expectFigures(greeting, 3);
}
