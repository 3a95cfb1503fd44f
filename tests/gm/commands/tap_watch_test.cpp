#include "gm/fixture.h"

namespace quest {
namespace {

TEST_F(GmTest, ATapPlaysOneEffectWhereItFell) {
    theTouches().tap({300, 300});
    const Handle<SkeletonAnimation> first = gm().taps.touch_effect;
    ASSERT_TRUE(first);
    theTouches().tap({100, 700});
    theClock().step();
    theClock().step();
    EXPECT_FALSE(first);
    const Point shown = gm().taps.touch_effect->toWorld({});
    EXPECT_NEAR(shown.x, 100, 0.01);
    EXPECT_NEAR(shown.y, 700, 0.01);
    theClock().run(5);
    EXPECT_FALSE(gm().taps.touch_effect);
}

TEST_F(GmTest, TapEffectAndPowerSavingAreThereByName) {
    EXPECT_TRUE(code("GmCmd:showTouchEffect(GmCmd.root_wnd, {x = 9, y = 9})  return GmCmd.touch_effect"));
    EXPECT_FALSE(code("GmCmd:clearTouchEffect()  return GmCmd.touch_effect"));
    EXPECT_EQ(code("GmCmd:setLowPerformance(true, GmCmd.root_wnd)  return GmCmd.last_status"), Value(true));
}

TEST_F(GmTest, FiveMinutesWithoutATapDimTheGameUntilTheNext) {
    theClock().run(200);
    theTouches().tap({300, 300});
    theClock().run(299);
    EXPECT_EQ(gm().taps.last_status, false);
    theClock().run(2);
    EXPECT_EQ(gm().taps.last_status, true);
    EXPECT_LT(theScreen().frame().pixel(300, 300).b, 10);
    theTouches().tap({300, 300});
    EXPECT_EQ(gm().taps.last_status, false);
}

}
}
