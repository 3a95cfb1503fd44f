/*
 * Checks the summons, the seer's draws, the wheel and the featured draw: that published odds add
 * up, that texts name the odds and prices the tables hold, and that prizes refer to the right
 * heroes. For the three holiday summons a test joins the summon's prefix to a table name, and a
 * run then leads through its group_id to its pool and through its camp_id to its rewards. Chances
 * are added up by totalChance and rates read out of texts by percentagesIn, and the two are
 * compared within a tolerance that allows for rounding.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using SummonsTest = DataTest;

/// Fine enough to tell a slip in the last written digit of any chance.
constexpr double EXACTLY = 1e-6;

// First halves of table names. The three summons name their tables alike, so one loop can serve
// them all by adding an ending such as ".data_action".
const std::string LIMITED = "RecruitHolidayData";
const std::string ELITE = "RecruitHolidayEliteData";
const std::string OPTIONAL = "RecruitHolidayLuckyData";

// Gives 0 for no rows, and otherwise a sum in whatever unit the table uses, be it 100 or 10000 for
// the whole.
double totalChance(const Rows& odds) {
    double total = 0;
    for (const Value& row : odds) total += chanceOf(row);
    return total;
}

Value heroOf(const Value& card) {
    // Throws if no hero has this card, so a wrong id fails here and not later with empty fields.
    return where("item_id", card, rows(table("PartnerData.data_partner_base"))).at(0);
}

/// The card's id tells it, which is quicker than asking the hero.
int64_t starOf(const Value& card) {
    // The hundreds digit is one less than the star: 10405 gives 104, then 4, then 5 stars.
    return card.integer() / 100 % 10 + 1;
}

/// What a text prints before its per-cent signs, in order.
std::vector<double> percentagesIn(const Value& text) {
    // Only the number is captured, without the sign, so that it can be converted: "12.5%" gives
    // 12.5.
    static const std::regex PERCENTAGE("([0-9.]+)%");
    std::vector<double> found;
    for (const std::string& number : matchesIn(text, PERCENTAGE)) found.push_back(std::stod(number));
    return found;
}

/// What a summon's table holds for the pool of a run.
Value ofPool(const Value& run, const std::string& name) {
    // A run holds no odds or prices itself. They are kept under its group, so they have to be
    // looked up by group_id and not by camp_id.
    return table(name)[run["group_id"]];
}

}

TEST_F(SummonsTest, TheHeroesOfAStandingPoolShareTheRatesOfItsPage) {
    for (const auto& [id, pool] : entries(table("RecruitData.data_partnersummon_data"))) {
        SCOPED_TRACE(toText(id));
        // The page follows from the hundreds of the pool's id: pool 300 is explained on page 4.
        const Value page = table("RecruitData.data_explain")[id.integer() / 100 + 1];
        EXPECT_EQ(page["title"], pool["name"]);
        const std::vector<double> published = percentagesIn(page["desc"]);
        double total = 0;
        for (const double rate : published) total += rate;
        EXPECT_NEAR(total, 100, EXACTLY);

        const Value heroes = table("RecruitData.data_summon_data")[id];
        // Pools without a list of heroes are checked only for their title and the sum of their
        // rates.
        if (!heroes) continue;
        std::map<int64_t, double> by_star;
        for (const auto& [card, row] : entries(heroes))
            by_star[starOf(card)] += std::stod(toText(row["summon_desc"]));
        // Has to hold before the loop, which takes one published rate for each star and would
        // otherwise run past the end.
        ASSERT_EQ(by_star.size(), published.size());
        // The map goes from the lowest star up, so the page has to list its rates in that order
        // too.
        auto rate = published.begin();
        for (const auto& [star, sum] : by_star)
            EXPECT_NEAR(sum, *rate++, star == 1 ? 0.021 : EXACTLY) << star; // three heroes at 17.66 for 53
    }
}

TEST_F(SummonsTest, PublishedOddsAddUpToTheWhole) {
    for (const std::string& summon : {LIMITED, ELITE}) {
        for (const auto& [pool, odds] : entries(table(summon + ".data_probability"))) {
            SCOPED_TRACE(summon + " " + toText(pool));
            // The limited summon's pools up to 105 give chances out of 10000, the rest out of 100.
            // The five-star share of 5% is thus 500 or 5.
            const double whole = summon == LIMITED && pool.integer() <= 105 ? 10000 : 100;
            EXPECT_NEAR(totalChance(rows(odds)), whole, EXACTLY);
            EXPECT_NEAR(totalChance(where("star", "5星", rows(odds))), whole * 0.05, EXACTLY);
        }
    }
    for (const auto& [pool, odds] : entries(table(OPTIONAL + ".data_probability"))) {
        // Rows 1 and 3 are the alternative to rows 2 and 4, and rows 5 and 6 belong to both. All
        // six together would therefore come to more than 100.
        EXPECT_NEAR(totalChance({odds[1], odds[3], odds[5], odds[6]}), 100, EXACTLY) << toText(pool);
        EXPECT_NEAR(totalChance({odds[2], odds[4], odds[5], odds[6]}), 100, EXACTLY) << toText(pool);
    }
}

TEST_F(SummonsTest, TheRoundedRatesOfAShowcaseKeepTheirTotal) {
    // The totals are matched to the pools by position. A failed assertion leaves only this lambda,
    // so the other summons are still checked.
    const auto expectTotals = [](const std::string& summon, const std::vector<double>& totals) {
        const auto pools = entries(table(summon + ".data_hero_show"));
        ASSERT_EQ(pools.size(), totals.size());
        for (auto total = totals.begin(); const auto& [pool, heroes] : pools)
            EXPECT_NEAR(totalChance(rows(heroes)), *total++, EXACTLY) << summon << " " << toText(pool);
    };
    // Rounding keeps these sums from being exactly 100. They are fixed here as they stand, so
    // whoever edits a rate or adds a pool has to update the figure at its place.
    expectTotals(LIMITED, {100, 100.016, 100.007, 100.023, 100, 100.116, 100.132, 100.148});
    expectTotals(ELITE, {99.991, 100.013, 100.013, 100.013, 100.028, 100.028, 100.028, 100.038,
                         99.968, 99.968,  99.968,  100.053, 100.068, 100.112, 100.112, 100.1,
                         100.1,  100.1,   100,     100,     100,     100,     99.988,  99.988});
    expectTotals(OPTIONAL, {99.988});
}

TEST_F(SummonsTest, AShowcaseHoldsTheRaisedHeroesAndAllOfTheAdvancedPool) {
    for (const std::string& summon : {LIMITED, ELITE, OPTIONAL}) {
        for (const auto& [pool, heroes] : entries(table(summon + ".data_hero_show"))) {
            SCOPED_TRACE(summon + " " + toText(pool));
            // Pool 300 is the advanced one. Each of its cards has to be on show, whatever else the
            // showcase adds.
            for (const auto& [card, row] : entries(table("RecruitData.data_summon_data")[300]))
                EXPECT_TRUE(heroes[card]) << toText(card);
            if (summon == OPTIONAL) continue; // its odds name no hero
            // Besides being on show, a raised hero needs the same name and chance in both tables.
            // Outside the limited summon the tolerance is 0, which asks for equal values.
            for (const Value& raised : where("is_up", 1, rows(table(summon + ".data_probability")[pool]))) {
                ASSERT_TRUE(heroes[raised["id"]]);
                EXPECT_EQ(heroes[raised["id"]]["name"], raised["name"]);
                // The limited summon's odds round 1.001 to 1.
                EXPECT_NEAR(chanceOf(heroes[raised["id"]]), chanceOf(raised), summon == LIMITED ? 0.0011 : 0);
            }
        }
    }
}

TEST_F(SummonsTest, RuleTextsNameTheOddsOfTheirPools) {
    for (const std::string& summon : {LIMITED, ELITE}) {
        for (const Value& run : rows(table(summon + ".data_action"))) {
            SCOPED_TRACE(summon + " " + toText(run["camp_id"]));
            const Rows odds = rows(ofPool(run, summon + ".data_probability"));
            const Rows raised = where("is_up", 1, odds);
            const std::vector<double> told = percentagesIn(run["desc"]);
            // Of a closed list of prizes the text tells no odds.
            if (!where("is_chip", 1, odds).empty()) {
                EXPECT_TRUE(told.empty());
                continue;
            }
            ASSERT_FALSE(told.empty());
            // The first percentage is the share of the raised heroes among all five-star ones: 2.5
            // out of 5 is 50. The unit of the table cancels out, and the tolerance leaves room for
            // a text in whole per cent.
            EXPECT_NEAR(told[0], 100 * totalChance(raised) / totalChance(where("star", "5星", odds)), 1.01);
            if (summon == LIMITED) {
                const std::string camp = campName(heroOf(raised[0]["id"])["camp_type"]);
                EXPECT_TRUE(mentions(run["desc"], "5星" + camp + "系英雄"));
                EXPECT_TRUE(mentions(run["desc"], raised[0]["name"]));
            }
            // Some texts tell only this share and have no table to compare.
            if (told.size() == 1) continue;

            // A table of odds follows: the raised heroes, the other five-star heroes, four stars, three
            // stars.
            ASSERT_EQ(told.size(), 1 + raised.size() + 3);
            // Starts after the share checked above. Each check below takes the next number, so
            // their order has to be that of the table in the text.
            auto next = told.begin() + 1;
            for (const Value& hero : raised) {
                EXPECT_TRUE(mentions(run["desc"], "\n" + toText(hero["name"]) + " "));
                EXPECT_NEAR(*next++, chanceOf(hero), summon == LIMITED ? 0.05 : 0); // 1 for 1.021
            }
            // The raised heroes have had their own lines, so only the other five-star heroes
            // belong in this sum.
            EXPECT_NEAR(*next++, totalChance(where("is_up", 0, where("star", "5星", odds))), 0.051);
            EXPECT_NEAR(*next++, totalChance(where("star", "4星", odds)), EXACTLY);
            EXPECT_NEAR(*next++, totalChance(where("star", "3星", odds)), EXACTLY);
        }
    }
}

TEST_F(SummonsTest, ARunCostsItsScrollOrTheDiamondsOfTheAdvancedPool) {
    // The diamond prices of this pool are the measure for all three summons.
    const Value advanced = table("RecruitData.data_partnersummon_data")[300];
    for (const std::string& summon : {LIMITED, ELITE, OPTIONAL}) {
        // Each summon names its own scroll in its settings, and a draw costs one of it for each
        // card.
        const Value scroll = setting(summon + ".data_const", "common_s");
        for (const Value& run : rows(table(summon + ".data_action"))) {
            SCOPED_TRACE(summon + " " + toText(run["camp_id"]));
            const Value pool = ofPool(run, summon + ".data_summon");
            EXPECT_EQ(countOf(scroll, pool["loss_item_once"]), 1);
            EXPECT_EQ(countOf(scroll, pool["loss_item_ten"]), 10);
            EXPECT_EQ(countOf(DIAMONDS, pool["loss_gold_once"]),
                      countOf(DIAMONDS, advanced["exchange_once"]));
            // The price of ten is held against exchange_five, so a change to that field has to be
            // carried into the three summons.
            EXPECT_EQ(countOf(DIAMONDS, pool["loss_gold_ten"]), countOf(DIAMONDS, advanced["exchange_five"]));
            EXPECT_TRUE(ofPool(run, summon + ".data_probability"));
            // Rewards hang on the run and not on its pool, hence camp_id here and the group above.
            EXPECT_TRUE(table(summon + ".data_award")[run["camp_id"]]);
        }
    }
}

TEST_F(SummonsTest, AnEliteRunIsNamedAfterItsFirstHeroAndEndsWithItsShards) {
    for (const auto& [id, run] : entries(table(ELITE + ".data_action"))) {
        SCOPED_TRACE(toText(id));
        // The order of the odds matters: the first row is the hero that the pool is named after.
        const Value first = ofPool(run, ELITE + ".data_probability")[1];
        EXPECT_EQ(first["name"], heroOf(first["id"])["name"]);
        EXPECT_EQ(ofPool(run, ELITE + ".data_summon")["name"], "精英召喚_" + toText(first["name"]));
        // The last milestone has to give that same hero, as shards, in its first reward.
        const Value last = rows(table(ELITE + ".data_award")[id]).back();
        EXPECT_EQ(last["reward"][1][1], first["id"].integer() + CARD_TO_SHARDS);
    }
}

TEST_F(SummonsTest, TheChoiceOfShardsIsAmongTheWishHeroesOfTheRun) {
    for (const Value& run : rows(table(OPTIONAL + ".data_action"))) {
        SCOPED_TRACE(toText(run["camp_id"]));
        const Value wishes = table(OPTIONAL + ".data_wish")[run["camp_id"]];
        // Stops here if the run has no wish list, since each choice below would then fail for the
        // same reason.
        ASSERT_TRUE(wishes);
        for (const Value& milestone : rows(table(OPTIONAL + ".data_award")[run["camp_id"]])) {
            // Exactly one of the two is filled: a milestone gives fixed goods or a choice of
            // shards.
            EXPECT_NE(rows(milestone["reward"]).empty(), rows(milestone["self_reward"]).empty());
            for (const Value& choice : rows(milestone["self_reward"]))
                EXPECT_TRUE(wishes[choice[1].integer() - CARD_TO_SHARDS]) << toText(choice[1]);
        }
    }
}

TEST_F(SummonsTest, ASeerDrawOffersEveryHeroOfItsCampsAtTheRatesOfItsCaption) {
    const Value prizes = table("RecruitHighData.data_seerpalace_award");
    for (const Value& hero : rows(table("PartnerData.data_partner_base"))) {
        if (hero["init_star"].integer() < 4) continue;
        // Camps 4 and 5 share one draw: camp 2 looks in 2000, camp 5 in 4000. Within a draw the
        // row is found by the hero's star.
        const Value row = prizes[std::min<int64_t>(hero["camp_type"].integer(), 4) * 1000][hero["init_star"]];
        const Value shards = hero["item_id"].integer() + CARD_TO_SHARDS;
        // A prize has to hold as many shards as make one whole hero.
        EXPECT_EQ(countOf(shards, row["items"]), data_get_data(shards)["comp_num"].number())
            << toText(shards);
    }
    for (const auto& [draw, stars] : entries(prizes)) {
        for (const Value& row : rows(stars)) {
            SCOPED_TRACE(toText(draw) + " " + toText(row["desc"]));
            std::vector<double> sums(2); // of the heroes, and of the shards of no fixed hero
            for (const Value& prize : rows(row["items"]))
                sums[prize[1].integer() > 29000] += prize[3].number();
            std::vector<double> told = percentagesIn(row["desc"]);
            // A caption with only one rate gets 0 for the second, which then demands that no
            // shards of the other kind are among the prizes.
            told.resize(2);
            EXPECT_NEAR(sums[0], told[0], 0.045); // each chance is rounded to two decimals
            EXPECT_NEAR(sums[1], told[1], EXACTLY);
        }
    }
}

TEST_F(SummonsTest, StarFateCardsAreEarnedAndSpentAsTheSettingsSay) {
    const char* settings = "RecruitHighData.data_seerpalace_const";
    // The first three camps give one number of cards and the last two another. A camp's entry is
    // found at its number times 10000.
    for (int camp = 1; camp <= 5; ++camp)
        EXPECT_EQ(table("RecruitHighData.data_seerpalace_data")[camp * 10000]["item_once"][1][2],
                  setting(settings, camp <= 3 ? "nature_score" : "light_dark_score"));
    for (const auto& [draw, prizes] : entries(table("RecruitHighData.data_seerpalace_award"))) {
        const double cards =
            countOf(39, table("RecruitHighData.data_seerpalace_data")[draw]["exchange_once_gain"]);
        // One rule text serves all draws, so it has to name the number of cards for each of them.
        EXPECT_TRUE(mentions(ruleText(settings, "game_rule1"), "獲得" + toText(cards) + "張星命牌"))
            << toText(draw);
    }
}

TEST_F(SummonsTest, TheWheelPublishesOddsForExactlyThePrizesOfItsSlots) {
    constexpr int SLOTS_OF_A_BAND = 42;
    // One total for each band, running on through all modes. They are sums of rounded chances and
    // have to be updated when the odds change.
    const std::vector<double> totals = {100.01, 99.98, 99.96, 100, 100.02};
    const std::vector<Value> slots = rows(table("DialData.data_get_rand_list"));
    // The slots are one flat list, so five totals need 5 * 42 = 210 of them. The positions worked
    // out below rely on this.
    ASSERT_EQ(slots.size(), totals.size() * SLOTS_OF_A_BAND);
    // Counts the bands across the modes and is not set back for the next mode.
    size_t block = 0;
    for (const auto& [mode, bands] : entries(table("DialData.data_magnificat_list"))) {
        expectGapless(rows(bands), {.last = 999});
        for (const Value& band : rows(bands)) {
            SCOPED_TRACE(toText(mode) + "/" + toText(band["id"]));

            std::set<int64_t> held, positions, published;
            for (int i = 0; i < SLOTS_OF_A_BAND; ++i) {
                // The slots lie in the order in which the bands are visited: the third band, block
                // 2, has places 84 to 125, counted from 0.
                const Value slot = slots.at(block * SLOTS_OF_A_BAND + i)[1];
                EXPECT_EQ(slot["type"], mode);
                held.insert(slot["item_id"].integer());
                positions.insert(slot["pos"].integer());
            }
            for (const Value& entry : rows(band["award"])) published.insert(entry[1].integer());
            // Both are sets, so a prize that fills several slots is compared once.
            EXPECT_EQ(published, held);
            EXPECT_EQ(setting("DialData.data_const", "num_" + toText(mode)), positions.size());
            // Moves on to the next band, so it has to stay after the reading of the slots, which
            // uses the same counter.
            EXPECT_NEAR(sumOf(rows(band["award"]), 2), totals[block++], EXACTLY);
        }
    }
}

TEST_F(SummonsTest, TheWheelsSettingsRepeatItsOddsAndItsWaysToHunt) {
    const char* settings = "DialData.data_const";
    for (const auto& [mode, bands] : entries(table("DialData.data_magnificat_list"))) {
        // A copy of a band is a list of its lowest value, its highest value and its prizes.
        const Value copies = setting(settings, "checkmore" + toText(mode));
        ASSERT_EQ(rows(copies).size(), rows(bands).size());
        for (const auto& [id, band] : entries(bands)) {
            SCOPED_TRACE(toText(mode) + "/" + toText(id));
            EXPECT_EQ(copies[id][1], band["min"]);
            EXPECT_EQ(copies[id][2], band["max"]);
            // The loop below follows the band's own prizes and would not notice one too many in
            // the copy, so the numbers are compared first.
            EXPECT_EQ(rows(copies[id][3]).size(), rows(band["award"]).size());
            for (const auto& [place, entry] : entries(band["award"]))
                EXPECT_EQ(rows(copies[id][3][place]), rows(entry));
        }
    }
    for (const Value& way : rows(table("DialData.data_get_limit_open"))) {
        EXPECT_EQ(setting(settings, "treasure_num")[way["type"]][way["type2"]], way["count"]);
        const Value rules = ruleText(settings, "game_rule" + toText(way["type"]));
        // The rules tell the luck of a single draw, while the table has it for the whole way: 20
        // for 10 draws gives 2.
        const Value luck = way["add_lucky"].number() / way["count"].number();
        // The last award of the type is taken for the highest, so the rows have to be in ascending
        // order.
        const Value last = where("type", way["type"], rows(table("DialData.data_get_lucky_award"))).back();
        EXPECT_TRUE(mentions(rules, "獲得" + toText(luck) + "點幸運值"));
        EXPECT_TRUE(mentions(rules, "達到" + toText(last["lucky_val"]) + "點"));
    }
}

TEST_F(SummonsTest, AFeaturedDrawShowsItsOwnPrizesAndRewardsTargetsWithItsHero) {
    for (const auto& [group, prizes] : entries(table("HotPartnerData.data_treasure_list"))) {
        SCOPED_TRACE(toText(group));
        for (const Value& shown : rows(table("HotPartnerData.data_show_list")[group]))
            EXPECT_EQ(
                where("item_num", shown["num"], where("item_id", shown["icon_res"], rows(prizes))).size(), 1u)
                << toText(shown["pos"]);
        const Rows targets = where("gid", group, rows(table("HotPartnerData.data_target_reward")));
        // Without a target the loop below would pass with nothing checked.
        EXPECT_FALSE(targets.empty());
        // The group's first prize is its hero, and each target has to give at least one of it.
        for (const Value& target : targets)
            EXPECT_GT(countOf(rows(prizes)[0]["item_id"], target["rewards"]), 0);
    }
}
