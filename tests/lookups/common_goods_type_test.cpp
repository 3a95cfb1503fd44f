/*
 * Asks the functions of CommonGoodsType the way a script does, by name and with loose values, and
 * compares their answers. The fixture publishes the core and the lookups and adds the game's data,
 * from which items such as 10001 are known. Two tests also replace a function that the lookups
 * call, to steer the answer.
 */
#include "core/modules.h"
#include "core/publish.h"
#include "lookups/common_goods_type.h"
#include "lookups/publish.h"
#include "printing.h"
#include "services/features.h"

using namespace quest;

namespace {

struct GoodsTest : testing::Test {
    GoodsTest() {
        publishCore(game.names);
        publishLookups(game.names);
        theModules().addData(QUEST_ROOT);
    }
    /// Calls a function of the table by its name.
    template<class... Arguments>
    Value ask(const char* question, const Arguments&... arguments) {
        // The table and the function are looked up at each call, so a function that a test has
        // replaced takes effect at once.
        return game.names.get("CommonGoodsType")[question](arguments...);
    }
    Game game;
};

}

TEST_F(GoodsTest, ItemsAreSortedByTheirType) {
    const struct {
        const char* question;
        int item;
        Value answer;
    } CASES[] = {
        {"getGoodsItemType", 24000, 4},  {"getGoodsItemType", 300001, 4},  {"getGoodsItemType", 10001, {}},
        {"getGoodsItemType", 40101, {}}, {"isRoleEquip", 40101, false},    {"isRemoveItem", 24000, true},
        {"isAsset", 10001, false},       {"isPartnerPiece", 24000, false}, {"isCanBatchUse", 10220, false},
        {"isCanBatchUse", 10221, true},  {"isArtifact", 10001, false},     {"isRoleBagGoods", 10001, false},
    };
    for (const auto& [question, item, answer] : CASES)
        EXPECT_EQ(ask(question, item), answer) << question << " " << item;
    // A missing item counts as a plain no, neither an error nor nothing.
    for (const char* question :
         {"isAsset", "isGiftItem", "isRemoveItem", "isPartnerFashion", "isRoleBagGoods"})
        EXPECT_EQ(ask(question, Value()), Value(false)) << question;
    EXPECT_EQ(ask("isMutiBuy", 1, 9), Value(true));
    EXPECT_EQ(ask("isMutiBuy", 1, 7), Value(false));

    // The same question about 10001 was answered with false above. It turns to true because
    // isRoleBagGoods calls isJewelItem through the table and so meets the replacement.
    game.names.get("CommonGoodsType").table()->set("isJewelItem", makeFunction([](int item) {
                                                       return item == 10001;
                                                   }));
    EXPECT_EQ(ask("isRoleBagGoods", 10001), Value(true));
}

TEST_F(GoodsTest, EquipmentShowsItsOwnQuality) {
    EXPECT_EQ(ask("getQualityByVo", Table::record({{"base_id", 40101}, {"bid", 10001}, {"quality", 3}})),
              Value(3));
    // With only a bid the record's quality of 1 is passed over and the answer is 4; with base_id
    // 40101 the record's own 3 counted. Without an item the answer is 1.
    EXPECT_EQ(ask("getQualityByVo", Table::record({{"bid", 10001}, {"quality", 1}})), Value(4));
    EXPECT_EQ(ask("getQualityByVo", Table::record({{"quality", 3}})), Value(1));
    EXPECT_EQ(ask("getQualityByVo"), Value(1));
}

TEST_F(GoodsTest, AnAvatarFrameNeedsMoreThanItsCost) {
    double held = 1;
    // The function holds a reference to held, so setting held to 2 below changes the answer
    // without a new function.
    BackpackModel::getInstance().getBackPackItemNumByBid = [&](double item) {
        return item == 50001 ? held : 0;
    };
    EXPECT_EQ(ask("isHaveActiveGoods"), Value(false));
    held = 2;
    EXPECT_EQ(ask("isHaveActiveGoods"), Value(true));
    // Two are still held, so it is the entry 2000 that turns the answer to no.
    EXPECT_EQ(ask("isHaveActiveGoods", Table::record({{2000, true}})), Value(false));
}
