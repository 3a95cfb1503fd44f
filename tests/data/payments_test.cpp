#include "data/fixture.h"

#include <set>

using namespace quest;
using namespace quest::test;

namespace {

constexpr int DIAMONDS = 3;
/// Diamonds, and VIP experience, for one yuan.
constexpr int RATE = 10;

Value productOf(const Value& offer) {
    return table("ChargeData.data_charge_data")[offer["charge_id"]];
}

/// Each band begins where the one before has ended, the first at `first`, and the last ends at `last`.
void expectNoGaps(const Value& bands, int64_t first, int64_t last, const char* from = "min",
                  const char* to = "max") {
    for (const Value& band : rows(bands)) {
        EXPECT_EQ(band[from], first);
        first = band[to].integer() + 1;
    }
    EXPECT_EQ(first, last + 1);
}

using PaymentsTest = DataTest;

TEST_F(PaymentsTest, AProductGrantsWhatItsPriceIsWorth) {
    for (const auto& [id, product] : entries(table("ChargeData.data_charge_data"))) {
        SCOPED_TRACE(toText(id));
        const double worth = product["val"].number() * RATE;
        EXPECT_EQ(product["id"], id);
        EXPECT_EQ(product["vip_exp"], id == 217 ? worth - RATE : worth); // 217 is one yuan short
        if (product["gold"] != 0) {
            EXPECT_EQ(product["gold"], worth);
        }
        if (product["is_iosverify"] == 1) {
            EXPECT_EQ(countOf(DIAMONDS, product["items"]), worth);
        }
        if (product["type"] != 0) continue;
        EXPECT_EQ(product["first_add"], worth);
        EXPECT_TRUE(mentions(product["name"], "充值" + toText(worth) + "鉆"));
    }
}

TEST_F(PaymentsTest, AProductIsPaidAtATierOfItsOwnPrice) {
    const Value products = table("ChargeData.data_charge_data");
    for (const Value& product : rows(products)) {
        const int64_t id = product["id"].integer();
        if (id == 105 || (id >= 913 && id <= 990) || id > 9000)
            continue; // their pay_id says nothing of the price
        EXPECT_EQ(products[product["pay_id"]]["val"], product["val"]) << id;
    }
}

TEST_F(PaymentsTest, AnOfferStatesThePriceOfItsProduct) {
    const std::pair<const char*, const char*> offers[] = {
        {"ChargeData.data_daily_gift_data", "val"},
        {"ChargeMallData.data_skin_mall", "price"},
        {"PrivilegeData.data_privilege_data", "loss"},
        {"MonthFundData.data_fund_data", "val"},
    };
    for (const auto& [name, price] : offers) {
        for (const auto& [id, offer] : entries(table(name))) {
            if (offer["pay_type"] == 2) continue; // bought with diamonds
            EXPECT_EQ(offer[price], productOf(offer)["val"]) << name << " " << toText(id);
        }
    }
}

TEST_F(PaymentsTest, AMonthlyCardReturnsItsDailyDiamondsForAllItsDays) {
    for (const std::string card : {"month_card1_", "month_card2_"}) {
        const auto setting = [&](const char* name) {
            return table("ChargeData.data_constant")[Value(card + name)]["val"];
        };
        EXPECT_EQ(countOf(DIAMONDS, setting("return")),
                  countOf(DIAMONDS, setting("items")) * setting("cont_day").number());
    }
}

TEST_F(PaymentsTest, ADailyPackHoldsTheDiamondsOfItsCaptionAtEveryLevel) {
    for (const auto& [id, pack] : entries(table("ChargeData.data_daily_gift_data"))) {
        SCOPED_TRACE(toText(id));
        const Value bands = table("ChargeData.data_daily_gift_award")[id];
        expectNoGaps(bands, 1, 300);
        for (const Value& band : rows(bands))
            EXPECT_TRUE(mentions(pack["desc"], " " + toText(countOf(DIAMONDS, band["reward"])) + " %s"));
    }
}

TEST_F(PaymentsTest, BandsLeaveNobodyOut) {
    expectNoGaps(table("ChargeData.data_daily_reward"), 1, 9999);
    expectNoGaps(table("ConvertData.data_wish_reward"), 1, 16, "min_count", "max_count");
    for (const auto& [id, privilege] : entries(table("PrivilegeData.data_privilege_data"))) {
        SCOPED_TRACE(toText(id));
        const Value bands = table("PrivilegeData.data_privilege_award")[id];
        EXPECT_LE(bands[1]["min"].integer(), std::max<int64_t>(privilege["limit_lev"].integer(), 1));
        expectNoGaps(bands, bands[1]["min"].integer(), 300);
    }
}

TEST_F(PaymentsTest, TheSkinMallDeliversTheSkinThatItShows) {
    for (const auto& [id, offer] : entries(table("ChargeMallData.data_skin_mall"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(offer["skin_bid"],
                  table("PartnerSkinData.data_skin_info")[offer["skin_id"]]["item_id_list"][1]);
        EXPECT_EQ(countOf(offer["skin_bid"], offer["award"]), 1);
        EXPECT_EQ(offer["charge_id"], offer["skin_id"].integer() + 1300);
    }
}

TEST_F(PaymentsTest, AFundPaysForThirtyDaysAndMarksEveryDayWithAnItem) {
    const double diamonds[] = {6800, 13600, 6000, 14000}; // of each two groups
    for (const auto& [id, group] : entries(table("MonthFundData.data_fund_group"))) {
        SCOPED_TRACE(toText(id));
        const Value days = table("MonthFundData.data_fund_award")[id];
        std::set<int64_t> marked;
        for (const Value& day : rows(group["reward"])) marked.insert(day.integer());
        double total = 0;
        for (int day = 1; day <= 30; ++day) {
            total += countOf(DIAMONDS, days[day]);
            EXPECT_TRUE(days[day][1][1] == DIAMONDS || marked.contains(day)) << day;
        }
        EXPECT_EQ(total, diamonds[(id.integer() - 1) / 2]);
    }
}

TEST_F(PaymentsTest, NoAmountOfAnExchangeIsABetterDeal) {
    for (const Value& row : rows(table("ConvertData.data_gold_exchange")))
        EXPECT_EQ(row["coin"], row["price"].number() * 100);
    for (const Value& row : rows(table("ConvertData.data_sliver_exchange")))
        EXPECT_EQ(row["silver_coin"], row["price"].number() * 10000);
}

TEST_F(PaymentsTest, MarketPricesLieWithinTheirBounds) {
    for (const Value& goods : rows(table("MarketGoldData.data_skill_shop_list"))) {
        EXPECT_EQ(goods["min_price"], goods["init_price"].number() * 4 / 5) << toText(goods["base_id"]);
        EXPECT_EQ(goods["max_price"], goods["init_price"].number() * 3) << toText(goods["base_id"]);
    }
    const Value settings = table("MarketSilverData.data_market_sliver_cost");
    for (const Value& antique : rows(table("MarketSilverData.data_antique_list"))) {
        const double hundredth = antique["def_price"].number() / 100;
        EXPECT_EQ(antique["min_price"], hundredth * settings["silvermarket_saleplus"]["val"].number());
        EXPECT_EQ(antique["max_price"], hundredth * settings["silvermarket_salereduce"]["val"].number());
    }
}

TEST_F(PaymentsTest, TheGoldMarketCallsItemsAndItsSaleFactorWhatTheyAre) {
    for (const char* list : {"MarketGoldData.data_hide_sell_list", "MarketGoldData.data_stable_sell_list"})
        for (const auto& [item, row] : entries(table(list)))
            EXPECT_EQ(row["name"], data_get_data(item)["name"]);
    const Value factor = table("MarketGoldData.data_market_gold_cost")["item_sale"]["val"];
    EXPECT_TRUE(mentions(table("MarketGoldData.data_explain")[1]["desc"], ">" + toText(factor) + "<"));
}

}
