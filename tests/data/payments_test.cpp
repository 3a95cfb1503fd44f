/*
 * Holds the tables about money against one another: products, offers, cards, funds, exchanges and
 * markets. Tests loop over the rows of a table and compare their fields with values worked out
 * from other fields or looked up in a second table, so few expected numbers stand here. They share
 * no state and can run in any order. The comparisons don't abort, so one run can report several
 * bad rows.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using PaymentsTest = DataTest;

}

TEST_F(PaymentsTest, AProductGrantsWhatItsPriceIsWorth) {
    for (const auto& [id, product] : entries(table("ChargeData.data_charge_data"))) {
        SCOPED_TRACE(toText(id));
        const double worth = product["val"].number() * DIAMONDS_PER_YUAN;
        EXPECT_EQ(product["id"], id);
        EXPECT_EQ(product["vip_exp"], id == 217 ? worth - DIAMONDS_PER_YUAN : worth); // 217 is one yuan short
        // A gold of 0 makes no claim, so just a stated amount is compared.
        if (product["gold"] != 0) {
            EXPECT_EQ(product["gold"], worth);
        }
        // Products with this flag have to list the diamonds among their items as well, in the full
        // amount.
        if (product["is_iosverify"] == 1) {
            EXPECT_EQ(countOf(DIAMONDS, product["items"]), worth);
        }
        // What follows holds for type 0 alone, so the checks shared with the other types have to
        // stay above.
        if (product["type"] != 0) continue;
        EXPECT_EQ(product["first_add"], worth);
        EXPECT_TRUE(mentions(product["name"], "充值" + toText(worth) + "鉆"));
    }
}

TEST_F(PaymentsTest, AProductIsPaidAtATierOfItsOwnPrice) {
    for (const Value& product : rows(table("ChargeData.data_charge_data"))) {
        const int64_t id = product["id"].integer();
        // The pay_id of these says nothing of the price.
        if (id == 105 || (id >= 913 && id <= 990) || id > 9000) continue;
        // The limits above are exact: 912, 991 and 9000 are still compared.
        EXPECT_EQ(product["val"], priceOf(product["pay_id"])) << id;
    }
}

TEST_F(PaymentsTest, AnOfferShowsThePriceOfItsProduct) {
    // The tables name their price differently, so each comes with the field that holds it.
    const std::pair<const char*, const char*> offers[] = {
        {"ChargeData.data_daily_gift_data", "val"},
        {"ChargeMallData.data_skin_mall", "price"},
        {"PrivilegeData.data_privilege_data", "loss"},
        {"MonthFundData.data_fund_data", "val"},
    };
    for (const auto& [name, price] : offers) {
        for (const auto& [id, offer] : entries(table(name))) {
            if (offer["pay_type"] == 2) continue; // bought with diamonds
            EXPECT_EQ(offer[price], priceOf(offer["charge_id"])) << name << " " << toText(id);
        }
    }
}

TEST_F(PaymentsTest, AMonthlyCardReturnsItsDailyDiamondsForAllItsDays) {
    const char* settings = "ChargeData.data_constant";
    // The prefix completes three setting names, such as month_card1_items, month_card1_return and
    // month_card1_cont_day.
    for (const std::string card : {"month_card1_", "month_card2_"}) {
        const double daily = countOf(DIAMONDS, setting(settings, card + "items"));
        // With 100 diamonds a day and a cont_day of 30, the return has to hold 3000.
        EXPECT_EQ(countOf(DIAMONDS, setting(settings, card + "return")),
                  daily * setting(settings, card + "cont_day").number());
    }
}

TEST_F(PaymentsTest, ADailyPackHoldsTheDiamondsOfItsCaptionAtEveryLevel) {
    for (const auto& [id, pack] : entries(table("ChargeData.data_daily_gift_data"))) {
        SCOPED_TRACE(toText(id));
        const Value bands = table("ChargeData.data_daily_gift_award")[id];
        expectGapless(rows(bands), {.last = 300});
        // The caption belongs to the pack and not to a band, so it has to fit the diamonds of each
        // of them. The space in front keeps an amount of 50 from being found within 150.
        for (const Value& band : rows(bands))
            EXPECT_TRUE(mentions(pack["desc"], " " + toText(countOf(DIAMONDS, band["reward"])) + " %s"));
    }
}

TEST_F(PaymentsTest, BandsLeaveNobodyOut) {
    expectGapless(rows(table("ChargeData.data_daily_reward")), {.last = 9999});
    // This table has its own names for the limits of a band.
    expectGapless(rows(table("ConvertData.data_wish_reward")),
                  {.from = "min_count", .to = "max_count", .last = 16});
    for (const auto& [id, privilege] : entries(table("PrivilegeData.data_privilege_data"))) {
        SCOPED_TRACE(toText(id));
        const Value bands = table("PrivilegeData.data_privilege_award")[id];
        // The first band may start above level 1, but not above the level in limit_lev. A
        // limit_lev of 0 counts as 1.
        EXPECT_LE(bands[1]["min"].integer(), std::max<int64_t>(privilege["limit_lev"].integer(), 1));
        // The start is taken from the data itself, so it is the line above that keeps it from
        // being too high.
        expectGapless(rows(bands), {.first = bands[1]["min"].integer(), .last = 300});
    }
}

TEST_F(PaymentsTest, TheSkinMallDeliversTheSkinThatItShows) {
    for (const auto& [id, offer] : entries(table("ChargeMallData.data_skin_mall"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(offer["skin_bid"],
                  table("PartnerSkinData.data_skin_info")[offer["skin_id"]]["item_id_list"][1]);
        EXPECT_EQ(countOf(offer["skin_bid"], offer["award"]), 1);
        // The skin 12, for example, has to be sold as the charge 1312.
        EXPECT_EQ(offer["charge_id"], offer["skin_id"].integer() + 1300);
    }
}

TEST_F(PaymentsTest, AFundPaysForThirtyDaysAndMarksEveryDayWithAnItem) {
    // Groups 1 and 2 use the first number, 3 and 4 the second, and so on to 7 and 8. The index
    // comes straight from the id, so a further pair of groups needs its own number here first.
    const double diamonds[] = {6800, 13600, 6000, 14000}; // of each two groups
    for (const auto& [id, group] : entries(table("MonthFundData.data_fund_group"))) {
        SCOPED_TRACE(toText(id));
        const Value days = table("MonthFundData.data_fund_award")[id];
        std::set<int64_t> marked;
        for (const Value& day : rows(group["reward"])) marked.insert(day.integer());
        double total = 0;
        for (int day = 1; day <= 30; ++day) {
            total += countOf(DIAMONDS, days[day]);
            // A day whose first award isn't diamonds has to be among the days that the group lists
            // in its reward.
            EXPECT_TRUE(days[day][1][1] == DIAMONDS || marked.contains(day)) << day;
        }
        // The division drops the remainder: group 5 gives (5 - 1) / 2 = 2 and group 6 gives 5 / 2
        // = 2, so both have to total 6000.
        EXPECT_EQ(total, diamonds[(id.integer() - 1) / 2]);
    }
}

TEST_F(PaymentsTest, NoAmountOfAnExchangeIsABetterDeal) {
    // One fixed rate for all rows is what rules out a better deal: a price of 5 has to bring 500
    // coins here, and 50000 in the table below.
    for (const Value& row : rows(table("ConvertData.data_gold_exchange")))
        EXPECT_EQ(row["coin"], row["price"].number() * 100);
    for (const Value& row : rows(table("ConvertData.data_sliver_exchange")))
        EXPECT_EQ(row["silver_coin"], row["price"].number() * 10000);
}

TEST_F(PaymentsTest, MarketPricesLieWithinTheirBounds) {
    for (const Value& goods : rows(table("MarketGoldData.data_skill_shop_list"))) {
        // An init_price of 100 allows prices from 80 to 300.
        EXPECT_EQ(goods["min_price"], goods["init_price"].number() * 4 / 5) << toText(goods["base_id"]);
        EXPECT_EQ(goods["max_price"], goods["init_price"].number() * 3) << toText(goods["base_id"]);
    }
    const char* settings = "MarketSilverData.data_market_sliver_cost";
    for (const Value& antique : rows(table("MarketSilverData.data_antique_list"))) {
        // The two settings are percentages of def_price: with a def_price of 500, a setting of 80
        // gives 400.
        const double hundredth = antique["def_price"].number() / 100;
        EXPECT_EQ(antique["min_price"], hundredth * setting(settings, "silvermarket_saleplus").number());
        EXPECT_EQ(antique["max_price"], hundredth * setting(settings, "silvermarket_salereduce").number());
    }
}

TEST_F(PaymentsTest, TheGoldMarketCallsItemsAndItsSaleFactorWhatTheyAre) {
    // Both lists are keyed by the item, so the key alone finds the name to compare.
    for (const char* list : {"MarketGoldData.data_hide_sell_list", "MarketGoldData.data_stable_sell_list"})
        for (const auto& [item, row] : entries(table(list))) EXPECT_EQ(row["name"], itemName(item));
    expectQuotes(ruleText("MarketGoldData.data_explain", 1), "MarketGoldData.data_market_gold_cost",
                 {{"item_sale", ">{}<"}});
}
