/*
 * Checks that the goods on sale agree with the list of shops, with the items and heroes they refer
 * to and with their own prices and captions. GOODS_TABLES links a shop's number to its table, and
 * stockOf goes through it to fetch the goods for the rules that hold in all these shops. The later
 * tests take one table each and compare it with the data of heroes, holy equipment or furniture.
 * Nothing is shared between tests but these constants.
 */
#include "data/fixture.h"
#include "data/helpers/goods.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using ShopsTest = DataTest;

// Named because its goods are exempt from the rules on ids and order that the other shops keep.
constexpr int HOLY_EQUIPMENT_SHOP = 28;

/// The shops whose goods are fixed, with what ends the name of their table.
const std::map<int, std::string> GOODS_TABLES = {
    {1, "gold"},   {5, "guild"},          {6, "arena"},         {8, "expediton"},
    {17, "elite"}, {18, "skin"},          {28, "suit"},         {30, "ladder"},
    {31, "seer"},  {36, "crosschampion"}, {37, "peakchampion"}, {41, "furniture"},
    {42, "pet"},   {51, "hero"},          {52, "cloth"},        {53, "herosoul"},
};

Value goodsTable(const std::string& name) {
    return table("ExchangeData.data_shop_exchage_" + name);
}

Rows stockOf(int shop) {
    // A shop that is not in the map throws here instead of passing with an empty stock. The suit
    // table is grouped by tab, which is why the goods are sought by a field they have.
    return rowsWith("item_bid", goodsTable(GOODS_TABLES.at(shop)));
}

}

TEST_F(ShopsTest, GoodsBelongToTheirShopAndCostItsCurrency) {
    // Declared outside the loop, so an id must be unique across all these shops.
    std::set<int64_t> ids;
    for (const auto& [shop, name] : GOODS_TABLES) {
        int place = 0;
        for (const Value& goods : stockOf(shop)) {
            SCOPED_TRACE(name + " " + toText(goods["id"]));
            // The currency is given either as a label, which is first turned into an item id, or
            // as that id itself.
            const Value pay = goods["pay_type"];
            EXPECT_EQ(goods["type"], shop);
            EXPECT_EQ(pay.isText() ? table("ItemData.data_assets_label2id")[pay] : pay,
                      table("ExchangeData.data_shop_list")[shop]["item_bid"]);
            EXPECT_TRUE(ids.insert(goods["id"].integer()).second);
            if (shop == HOLY_EQUIPMENT_SHOP) continue;
            // The thousands of an id name the shop: 17004 belongs to shop 17.
            EXPECT_EQ(goods["id"].integer() / 1000, shop);
            EXPECT_EQ(goods["order"], ++place);
        }
    }
}

TEST_F(ShopsTest, PricesCapsAndConditionsAgreeWithinARow) {
    for (const auto& [shop, name] : GOODS_TABLES) {
        for (const Value& goods : stockOf(shop)) {
            SCOPED_TRACE(name + " " + toText(goods["id"]));
            EXPECT_GT(goods["price"].number(), 0);
            // The label is the discount in tenths: a price of 500 with label 8 costs 400.
            EXPECT_EQ(goods["discount"].number(), goods["price"].number() * goods["label"].number() / 10);
            // Each comparison adds 0 or 1, so goods may have one kind of cap or none, but not two.
            EXPECT_LE((goods["limit_day"] != 0) + (goods["limit_week"] != 0) + (goods["limit_month"] != 0),
                      1);
            if (const Value condition = goods["role_lev"][1]) {
                EXPECT_EQ(condition[2], goods["lev"][1]);
            }
            // Goods have to show by the time they can be bought, or earlier.
            EXPECT_LE(goods["show_condit"].number(), goods["buy_condit"].number());
            if (goods["buy_condit"].number() > 0)
                EXPECT_TRUE(goods["pass_name"].text().ends_with("總評分達" + toText(goods["buy_condit"])));
            else
                EXPECT_EQ(goods["pass_name"].text(), "");
        }
    }
}

TEST_F(ShopsTest, AShopHasGoodsOrARefreshPriceOrShopsOfItsOwn) {
    const Value shops = table("ExchangeData.data_shop_list");
    for (const auto& [id, shop] : entries(shops)) {
        // Each way for a shop to be filled adds 1, so a sum of 0 or 2 tells of a shop with nothing
        // or with two ways at once.
        const int kinds =
            GOODS_TABLES.contains(id.integer()) + bool(shop["cost_list"][1]) + bool(shop["subtype"][1]);
        EXPECT_EQ(kinds, id == 80 ? 0 : 1) << toText(id); // the board game keeps the prices of its shop
    }
    const char* settings = "ExchangeData.data_shop_exchage_cost";
    // The settings repeat the prices of shops 2 and 43, so both places have to be changed
    // together.
    EXPECT_EQ(rows(setting(settings, "soul_reset_cost")[1]), rows(shops[2]["cost_list"][1]));
    EXPECT_EQ(setting(settings, "furniture_spend"), shops[43]["cost_list"][1][2]);
}

TEST_F(ShopsTest, TheSeerShopSellsEachHeroOfFourOrFiveStarsWhole) {
    std::map<int64_t, Value> by_item;
    for (const Value& goods : rows(goodsTable("seer"))) by_item[goods["item_bid"].integer()] = goods;
    const std::set<int64_t> named_as_in_the_summons = {24803, 25803, 28803};
    size_t heroes = 0;
    for (const Value& hero : rows(table("PartnerData.data_partner_base"))) {
        if (hero["init_star"].integer() < 4) continue;
        ++heroes;
        const int64_t shards = hero["item_id"].integer() + CARD_TO_SHARDS;
        SCOPED_TRACE(shards);
        // A hero that is not on sale gets an empty entry from the map, which does not match a real
        // number of shards.
        EXPECT_EQ(by_item[shards]["item_num"], data_get_data(shards)["comp_num"]);
        EXPECT_NE(by_item[shards]["item_name"].text().ends_with(itemName(shards)),
                  named_as_in_the_summons.contains(shards));
    }
    // With each hero found above, equal counts leave no room for a second offer or for goods of a
    // lesser hero.
    EXPECT_EQ(rows(goodsTable("seer")).size(), heroes);
}

TEST_F(ShopsTest, ATabOfHolyEquipmentOpensWithItsFirstGoodsAndShowsWhatItSells) {
    const char* settings = "PartnerHolyEqmData.data_const";
    for (const Value& unlock : rows(setting(settings, "shop_unlock_condition"))) {
        // Starts so high that the first goods replace it. A tab without goods keeps this value and
        // fails against its unlock rating.
        double lowest = std::numeric_limits<double>::max();
        for (const auto& [id, goods] : entries(goodsTable("suit")[unlock[1]])) {
            SCOPED_TRACE(toText(id));
            lowest = std::min(lowest, goods["show_condit"].number());
            EXPECT_EQ(goods["item_bid"], id);
            EXPECT_EQ(goods["tag"], unlock[1]);
            EXPECT_EQ(goods["lev"], setting(settings, "open_lev_condition"));
            EXPECT_EQ(goods["item_name"], itemName(goods["icon"]));
        }
        EXPECT_EQ(unlock[2], lowest) << toText(unlock[1]);
    }
}

TEST_F(ShopsTest, FeathersBuyHolyEquipmentOfTheTopGrade) {
    for (const Value& goods : rows(goodsTable("cloth"))) {
        EXPECT_EQ(goods["item_name"], "[極品]" + itemName(goods["item_bid"]));
        // The grade is the two digits above the last two: 10203 gives 102 and then 2.
        EXPECT_EQ(goods["item_bid"].integer() / 100 % 100, 2) << toText(goods["id"]);
    }
}

TEST_F(ShopsTest, FurnitureIsAsComfortableAsItsCaptionSays) {
    // Keyed by item id, so the caption is compared with the comfort of the very piece on sale.
    const Value pieces = table("HomeData.data_home_unit");
    for (const Value& goods : rows(goodsTable("furniture")))
        EXPECT_EQ(goods["item_desc"], "舒適度+" + toText(pieces[goods["item_bid"]]["soft"]))
            << toText(goods["id"]);
}
