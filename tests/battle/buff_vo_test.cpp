/*
 * Checks that a buff merges what successive calls of initVo bring, and that fields sent by the
 * server can be read without replacing operations of the same name, once on the C++ object and
 * once through the published type.
 */
#include "runtime/fixture.h"

#include "battle/buff_vo.h"
#include "battle/publish.h"
#include "services/game_net.h"

using namespace quest;

struct BuffVoTest : RuntimeTest {
    BuffVoTest() {
        publishBattle(game.names);
        GameNet::getInstance().setServerTime(1000000);
    }
};

TEST_F(BuffVoTest, KeepsTheNewestOfWhatTheServerTells) {
    BuffVo buff;
    EXPECT_EQ(buff.getEffectNum(), 0);
    const auto exp = [](double value) {
        return Table::list({Table::record({{"key", "exp"}, {"val", value}})});
    };
    buff.initVo(Table::record({{"bid", 1000}, {"duration", 3600}, {"effect", exp(2)}}));
    // The 3600 is added to the server time of 1000000 that the fixture has set.
    EXPECT_EQ(buff.duration(), 1003600);
    EXPECT_EQ(buff.getBuffEffectByKey("exp"), 2);
    EXPECT_EQ(buff.getBuffEffectByKey("coin"), 0);

    const auto changed = exp(4);
    changed->append(Table::record({{"val", 5}})); // without a key
    // Brings no bid, so the one from the first call has to survive.
    buff.initVo(Table::record({{"effect", changed}, {"count", 3}, {"duration", "soon"}}));
    EXPECT_EQ(buff.bid(), 1000);
    EXPECT_EQ(buff.count(), 3);
    EXPECT_EQ(buff.duration(), 1003600) << "a duration that is no number changes nothing";
    EXPECT_EQ(buff.getBuffEffectByKey("exp"), 4);
    EXPECT_EQ(buff.getEffectNum(), 1);
}

TEST_F(BuffVoTest, FieldsOfTheServerHideNoOperation) {
    const Value type = game.names.get("BuffVo");
    const Value buff = type["New"]();
    buff["initVo"](buff, Table::record({{"getBuffValue", 5}, {"from", "shop"}}));
    EXPECT_EQ(buff["from"], "shop");
    ASSERT_TRUE(buff["getBuffValue"].function());
    // Given a key, the operation still finds the field that shares its name.
    EXPECT_EQ(buff["getBuffValue"](buff, "getBuffValue"), 5);
}
