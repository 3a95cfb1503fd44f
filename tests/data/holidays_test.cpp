/*
 * Checks the holiday tables of the game data against each other and against the texts that players
 * read. Tables are fetched by name through the fixture, walked with rows() where only the values
 * matter and with entries() where the key is checked too, and then compared with item rows, prices
 * or rule texts. What a test gathers on the way, such as sums, sets or maps, stays in its own
 * locals, so no test hands anything on to another. Most literal numbers are places within a row,
 * counted from 1, or totals that the data must reach.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using HolidaysTest = DataTest;

}

// Each wording has "{}" where the setting's number goes, and enough of the text around it to pin
// down the spot. Markup and unit word belong to the wording for that reason: a bare number could
// also be found in another sentence of the same rules.
TEST_F(HolidaysTest, RulesQuoteTheirSettings) {
    expectQuotes(ruleText("HolidayReturnNewData.data_constant", "tips_2"),
                 "HolidayReturnNewData.data_constant",
                 {{"exchange_item_day_limit_num", ">{}</div>個漂流瓶"}});
    expectQuotes(ruleText("HolidayBigDialData.data_dial_const", "rule"), "HolidayBigDialData.data_dial_const",
                 {{"dial_times", ">{}</div>次"}});
    expectQuotes(ruleText("HolidayDialData.data_dial_const", "holiday_rule"),
                 "HolidayDialData.data_dial_const",
                 {{"cost_once", ">{}</div>鑽石，並"}, {"min_reward", ">{}</div>鑽石；"}});
    expectQuotes(ruleText("HolidayOptionalLotteryData.data_constant", "rules"),
                 "HolidayOptionalLotteryData.data_constant", {{"max_round", ">{}</div>輪"}});
    // The two game rules share their wording but quote differently numbered settings, so each text
    // is held against its own keys. Swapping free_time1 and free_time2 would check the wrong game.
    expectQuotes(ruleText("HolidayPredictData.data_constant", "game_rule1"),
                 "HolidayPredictData.data_constant",
                 {{"free_time1", "免費刷新{}次"}, {"buy_time1", "限購{}次"}});
    expectQuotes(ruleText("HolidayPredictData.data_constant", "game_rule2"),
                 "HolidayPredictData.data_constant",
                 {{"free_time2", "免費刷新{}次"}, {"buy_time2", "限購{}次"}, {"must_num_2", "累計刷新{}次"}});
    expectQuotes(ruleText("BreakEggData.data_const", "holiday_rule"), "BreakEggData.data_const",
                 {{"gold_once", "花費{}鑽石"}, {"refresh_gold", "每次{}鑽石"}, {"lucky_max", "滿{}點"}});
    expectQuotes(ruleText("HolidayNianData.data_const", "holiday_nian_desc"), "HolidayNianData.data_const",
                 {{"open_lev", ">{}</div>級"}});
    expectQuotes(ruleText("HolidayPetardData.data_const", "holiday_rule"), "HolidayPetardData.data_const",
                 {{"firework_score", ">{}</div>積分"}, {"max_day_get_num", ">{}</div>個紅包"}});
    expectQuotes(ruleText("HolidayValentinesData.data_const", "holiday_rule"),
                 "HolidayValentinesData.data_const", {{"holiday_score3", ">{}</div>積分；"}});
    // The text and its settings come from different tables here. The unit of 10 turns the stored
    // rate into the percentage shown, so a rebate_pro of 200 has to read as "20%".
    expectQuotes(ruleText("HolidayClientData.data_constant", "recharge_rebate_rules"),
                 "HolidayChargeRebateData.data_constant",
                 {{"rebate_gold_sum", "{}"}, {"rebate_pro", "{}%", 10}});
}

// The tables state a price of their own next to the charge_id of the product that is really
// bought. Whoever changes one of the two has to change the other, or the pack shows a price that
// isn't charged.
TEST_F(HolidaysTest, PacksCostWhatTheirProductCosts) {
    for (const Value& pack : rows(table("HolidayPersonalFireGiftData.data_gift_info")))
        EXPECT_EQ(pack["price"], priceOf(pack["charge_id"]));
    // The price is the key of this table and not a field of the row, hence entries() instead of
    // rows().
    for (const auto& [price, tier] : entries(table("HolidayPersonalGiftData.data_price")))
        EXPECT_EQ(price, priceOf(tier["charge_id"]));
    for (const Value& pack : rows(table("HolidayReturnData.data_recharge")[1]))
        EXPECT_EQ(pack["val"], pack["charge_id"] == 0 ? 0 : priceOf(pack["charge_id"])); // 0 is the free pack
    // This table states no price. What is checked is the number of diamonds handed out, which has
    // to be DIAMONDS_PER_YUAN for each unit of the product's price.
    for (const Value& star : rows(table("HolidayUpstarsData.data_get")))
        EXPECT_EQ(countOf(DIAMONDS, star["own_award"]), DIAMONDS_PER_YUAN * priceOf(star["charge_id"]));
}

// Packs are first grouped by milestone, then the top-up bands within a group must join up from 0
// to 999999. A gap would leave some players without a pack at that milestone, and an overlap would
// give them two.
TEST_F(HolidaysTest, EachMilestoneHasOnePackForEveryTopUp) {
    std::map<std::string, Rows> top_ups;
    for (const Value& pack : rows(table("HolidayPersonalFireGiftData.data_gift_info"))) {
        // The first two values of the condition tell milestones apart. The band is the first entry
        // of mapping_cond, with its ends in places 2 and 3, which is why the options below name
        // numbers and not fields.
        const Value milestone = pack["fire_cond"][1];
        top_ups[toText(milestone[1]) + toText(milestone[2])].push_back(pack["mapping_cond"][1]);
    }
    for (const auto& [milestone, bands] : top_ups) {
        SCOPED_TRACE(milestone);
        expectGapless(bands, {.from = 2, .to = 3, .first = 0, .last = 999999});
    }
}

// Ranks, damage and dungeon ids are all looked up by range, so one helper checks them all and only
// the names of the two ends differ. Nested tables are checked list by list, as each starts its
// bands anew.
TEST_F(HolidaysTest, BandsFollowEachOtherWithoutGaps) {
    expectGapless(rows(table("HolidayNianData.data_rank_reward")), {.from = "rank_high", .to = "rank_low"});
    expectGapless(rows(table("HolidayValentinesData.data_rank_award")), {.from = "rank1", .to = "rank2"});
    expectGapless(rows(table("MonopolyDungeonsData.data_award")));
    for (const Value& run : rows(table("HolidayMakeData.data_master_diff_list"))) expectGapless(rows(run));
    // The damage bands are listed from the highest down, so they are reversed to begin at 0. One
    // band's upper end is also the next one's lower end here, unlike the rank lists, where the
    // next band begins one further on.
    for (const Value& beast : rows(table("HolidayNianData.data_harm_reward")))
        expectGapless(reversed(rows(beast)),
                      {.from = "dps_low", .to = "dps_high", .first = 0, .shares_ends = true});
    // A row holds three ranges side by side. Column by column they form three separate chains,
    // each starting at dungeon 10001.
    for (const int place : {1, 2, 3})
        expectGapless(column(rows(table("HolidayHolyEqmData.data_reward_list")), place),
                      {.from = "min_dun_id", .to = "max_dun_id", .first = 10001});
}

// The list is nested by period, chain and place, while the tasks lie in one flat table under a key
// joined from period and id. Each step is followed to its task, which must name the same chain and
// place.
TEST_F(HolidaysTest, TheChainsOfTheReturnListEveryStepInOrder) {
    const Value tasks = table("HolidayReturnNewData.data_task");
    size_t listed = 0;
    for (const auto& [period, chains] :
         entries(table("HolidayReturnNewData.data_lanterm_adventure_task_list")))
        for (const auto& [chain, steps] : entries(chains))
            for (const auto& [place, step] : entries(steps)) {
                const Value key = joined(period, step["id"]), task = tasks[key];
                SCOPED_TRACE(toText(key));
                EXPECT_EQ(task["f_id"], chain);
                EXPECT_EQ(task["s_id"], place);
                EXPECT_TRUE(mentions(task["desc"], task["progress"][1]["target_val"]));
                ++listed;
            }
    // A task has one f_id and one s_id, so a step listed twice within its period would already
    // have failed above. With repeats ruled out, equal counts mean that no task is left out of the
    // chains.
    EXPECT_EQ(listed, rows(tasks).size());
}

// The pool holds one row for each of its 100 draws, and the rules describe its last row, the box.
// Everything the rules say about the box is computed from the tables: its name, the number of
// heroes to choose from and the first draw that can bring it.
TEST_F(HolidaysTest, AHundredWishesEmptyThePoolOfTheReturn) {
    const Rows pool = rows(table("HolidayReturnNewData.data_summon")[1]);
    EXPECT_EQ(pool.size(), 100u);
    // With exactly 100 rows, the number of rows of a type is also its chance in percent: five rows
    // of one type_id need a show_pro of 5.
    for (const Value& entry : pool)
        EXPECT_EQ(entry["show_pro"], where("type_id", entry["type_id"], pool).size());
    const Value box = pool.back();
    const Value rules = ruleText("HolidayReturnNewData.data_constant", "tips_1");
    const Value pack = box["rewards"][1][1];
    EXPECT_TRUE(mentions(rules, itemName(pack)));
    const size_t heroes = rows(table("GiftData.data_choose_gift")[pack]).size();
    EXPECT_TRUE(mentions(rules, ">" + toText(heroes) + "</div>名強力英雄"));
    // must_not counts the draws that can't bring the box, so the text names the one after them. A
    // must_not of 49 has to read as 50.
    EXPECT_TRUE(mentions(rules, ">" + toText(box["must_not"].number() + 1) + "</div>次祈願起"));
}

// A prize drawn from such a pool is gone, so the number of draws is fixed and the price list needs
// exactly one row for each. One row too few would leave the last prize without a price.
TEST_F(HolidaysTest, APoolThatEmptiesHasAPriceForEachPrize) {
    double lanterns = 0;
    for (const auto& [lamp, costs] : entries(table("HolidayLantermFestivalData.data_consume_list"))) {
        // A prize can be in the pool several times, so the limits are summed instead of counting
        // rows: limits of 1, 3 and 6 call for ten prices.
        EXPECT_EQ(sumOf(rows(table("HolidayLantermFestivalData.data_rand_list")[lamp]), "limit_count"),
                  rows(costs).size());
        lanterns += sumOf(rows(costs), "expend");
    }
    // The last threshold is the cost of emptying all lamps together, which is why the sum runs on
    // across the lamps and isn't reset for each.
    EXPECT_EQ(lanterns,
              rows(table("HolidayLantermFestivalData.data_consume_num")).back()["need_num"].number());

    // In this table a stock row is a single prize, so rows are compared with rows. The description
    // must hold all prices as one unbroken run: costs of 10, 20 and 30 are looked for as
    // "10、20、30".
    for (const auto& [pool, costs] : entries(table("HolidaySkinDrawData.data_consum_count"))) {
        EXPECT_EQ(rows(table("HolidaySkinDrawData.data_lottery_stock")[pool]).size(), rows(costs).size());
        std::string listed;
        for (const Value& cost : rows(costs)) listed += (listed.empty() ? "" : "、") + toText(cost["num"]);
        EXPECT_TRUE(mentions(table("HolidaySkinDrawData.data_lottery_msg")[pool]["desc"], listed)) << listed;
    }
}

// A run needs its optional awards, as many rounds as max_round says and 34 cards in each round.
// Raising max_round therefore means adding a full round to every run.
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
            // The set spans all treasures, so a position shown by two of them fails as well.
            // insert() reports false in second for a value that is already there.
            EXPECT_TRUE(shown.insert(position.integer()).second);
            EXPECT_EQ(row["num"], prizes[position]["item_num"]);
            EXPECT_EQ(row["name"].text(), itemRow(prizes[position]["item_id"]).name());
        }
    // No position repeats, so equal counts mean that every prize is shown by some treasure.
    EXPECT_EQ(shown.size(), rows(prizes).size());
}

// The weights of one draw must come to 1000, or the single values no longer read as thousandths.
// Some tables mix several draws, so their rows are first split by group or by run.
TEST_F(HolidaysTest, WeightsInThousandthsAddUp) {
    std::map<int64_t, double> groups;
    for (const Value& prize : rows(table("HolidayRandData.data_reward")))
        groups[prize["group"].integer()] += prize["rand"].number();
    for (const auto& [group, weight] : groups) EXPECT_EQ(weight, 1000) << group;
    EXPECT_EQ(sumOf(rows(table("HolidayRandData.data_charge_zhuan")), "rand"), 1000);
    EXPECT_EQ(sumOf(rows(table("HolidayPetardData.data_wish")), "pro"), 1000);
    for (const Value& run : rows(table("HolidayTimeAwardData.data_dialog")))
        EXPECT_EQ(sumOf(rows(run), "pro"), 1000);

    // The intervals are the stretches between chests, and a chest stands where the stretches so
    // far end. Stretches of 200 and 300 put the second chest at 500. The sum grows inside the
    // comparison, so the chests have to be visited in order.
    double reached = 0;
    for (const auto& [chest, stretch] : entries(table("HolidayMergeGoalData.data_interval")))
        EXPECT_EQ(reached += stretch["pro"].number(),
                  table("HolidayMergeGoalData.data_score_award")[chest]["count"].number());
    EXPECT_EQ(reached, 1000);
}

// Adds up the single chances by quality and compares them with the summary shown for the pool. A
// summary row without prizes is compared with 0, since looking it up in the map creates it. The
// tolerance lies a little above 0.01, so that a difference of just 0.01 doesn't fail through
// floating-point error.
TEST_F(HolidaysTest, TheRatesOfSpritesAddUpToThoseOfTheirQuality) {
    for (const auto& [pool, prizes] : entries(table("HolidaySpriteLotteryData.data_hero_show"))) {
        // The summary's rows: orange (quality 4), purple, blue, and all that is no sprite.
        std::map<int64_t, double> rates;
        for (const Value& prize : rows(prizes)) {
            const ItemRow item = itemRow(prize["id"]);
            // Items of type 36 are the sprites. Subtracting from 5 turns quality into the row of
            // the summary: 4 gives row 1, 3 gives row 2 and 2 gives row 3. Everything else goes to
            // row 4.
            rates[item.type() == 36 ? 5 - item.quality() : 4] += chanceOf(prize);
        }
        // The standing pool's orange sprites are rounded, and come to 0.99 of 1.
        for (const auto& [index, row] : entries(table("HolidaySpriteLotteryData.data_probability")[pool]))
            EXPECT_NEAR(rates[index.integer()], chanceOf(row), 0.011) << toText(pool) << '/' << toText(index);
    }
}

TEST_F(HolidaysTest, AGroupPriceFallsInWholeDiamondsAsMoreIsBought) {
    for (const auto& [run, offers] : entries(table("HolidayGrouponData.data_holiday_reward")))
        for (const auto& [id, offer] : entries(offers)) {
            SCOPED_TRACE(toText(run) + "/" + toText(id));
            // Exactly one of the two limits is set. Both sides are truth values, so two zeros fail
            // just as two limits do.
            EXPECT_NE(offer["limit"].integer() == 0, offer["all_limit"].integer() == 0);
            // The first tier has to apply before anyone has bought, or the offer would start
            // without a price.
            EXPECT_EQ(offer["discount"][1][1], 0);
            // The start values take part in the first comparison: -1 lets a tier at count 0 pass
            // as a rise, and 1000 demands that even the first tier is below the full price.
            int64_t count = -1, factor = 1000;
            for (const Value& tier : rows(offer["discount"])) {
                EXPECT_LT(count, tier[1].integer());
                EXPECT_GT(factor, tier[2].integer());
                count = tier[1].integer();
                factor = tier[2].integer();
                // The factor is in thousandths of the full price. 500 diamonds at 850 make 425,
                // while 855 would make 427.5 and fail.
                EXPECT_EQ(offer["gold"].integer() * factor % 1000, 0);
            }
        }
}

// Cells of type 12 and up come in pairs that name each other in ext. Following the link twice must
// lead back to the start, and the two types lie 2 apart, as 12 and 14 do. Lower types have no such
// partner and are skipped.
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
        // A position packs two coordinates into one number, as thousands and remainder. From 5003
        // to 6006 the step is 1 across and 3 in the remainder, which counts as a neighbour.
        std::set<int64_t> visited;
        int64_t last = 0;
        for (const Value& position : rows(board["grid_pos_list"])) {
            const int64_t cell = position.integer();
            // 0 means that there is no previous cell yet, so the first one has nothing to be
            // compared with.
            if (last) {
                const int64_t across = std::abs(cell / 1000 - last / 1000);
                EXPECT_TRUE(across == 1 || across == 2) << cell;
                EXPECT_EQ(std::abs(cell % 1000 - last % 1000), 3) << cell;
            }
            // Remembers the cell for the next step and collects it at once. The set drops repeats,
            // so max_grid is compared with the number of different cells.
            visited.insert(last = cell);
        }
        EXPECT_EQ(std::ssize(visited), board["max_grid"].integer());
        // The looks are stored for each board, so a new board needs all 14 even if its path
        // doesn't use every type.
        for (int type = 1; type <= 14; ++type) {
            const Value look = table("MonopolyMapsData.data_event_info")[id][type];
            EXPECT_EQ(look["id"], id);
            EXPECT_EQ(look["type"].integer(), type);
        }
    }
}

TEST_F(HolidaysTest, DialoguesShowFiguresThatExistAndAChoiceIsAskedOnce) {
    // The empty name is allowed from the start, so that lines without a figure pass.
    std::set<std::string> figures{""};
    for (const char* drawn : {"PartnerData.data_partner_base", "PartnerSkinData.data_skin_info"})
        for (const Value& row : rows(table(drawn))) figures.emplace(row["draw_res"].text());
    // The place of the figure within a line differs between tables, so the caller passes it: 4 for
    // dialogues and dramas, 3 for the greetings at the end.
    const auto expectFigures = [&](const Value& talk, int position) {
        for (const Value& line : rows(talk["dialogue"]))
            EXPECT_TRUE(figures.contains(toText(line[position]))) << toText(line[position]);
    };

    for (const Value& dialogues : rows(table("MonopolyMapsData.data_dialog")))
        for (const auto& [id, talk] : entries(dialogues)) {
            SCOPED_TRACE(toText(id));
            // A line whose second value is 1 asks for the choice. The answers belong to the talk
            // as a whole, so there must be exactly one such line, and each answer carries its own
            // place as its number.
            EXPECT_EQ(where(2, 1, rows(talk["dialogue"])).size(), 1u);
            for (const auto& [place, answer] : entries(talk["answer"])) EXPECT_EQ(answer[1], place);
            expectFigures(talk, 4);
        }
    for (const Value& scene : rows(table("MonopolyMapsData.data_drama"))) expectFigures(scene, 4);
    for (const Value& scene : rows(table("HolidayNianData.data_drama"))) expectFigures(scene, 4);
    for (const Value& run : rows(table("HolidayTimeAwardData.data_dialog")))
        for (const Value& greeting : rows(run)) expectFigures(greeting, 3);
}
