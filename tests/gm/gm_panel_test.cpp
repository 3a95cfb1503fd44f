#include "fixture.h"

#include "runtime/device/save_local_data.h"

namespace quest {
namespace {

struct GmPanelTest : GmTest {
    GmPanelTest() { tap(*gm().open_button); }
    void tapButton(std::string_view title) { tap(*button(title)); }
    bool isListShown(std::string_view title) {
        return button(title)->get("layout").object<Node>()->isVisible();
    }
};

TEST_F(GmPanelTest, RowsSendTheirCommandOrOpenTheirList) {
    tapButton("戰鬥相關");
    EXPECT_TRUE(isListShown("戰鬥相關"));
    tapButton("戰鬥勝利");
    EXPECT_EQ(lastSent(), "10399 戰鬥結果 1");
    EXPECT_TRUE(isListShown("戰鬥相關"));
    tapButton("英雄相關");
    EXPECT_FALSE(isListShown("戰鬥相關"));
    EXPECT_TRUE(isListShown("英雄相關"));
    tapButton("測試郵件");
    EXPECT_EQ(lastSent(), "10399 發送郵件 10001 10\n發送郵件 3 100");
    EXPECT_FALSE(isListShown("英雄相關"));
}

TEST_F(GmPanelTest, TheCommandsTappedMostStandInAListOfTheirOwn) {
    GmPanel later;
    const auto taps = Table::record({{"戰鬥相關", 9}, {"金幣", 5}, {"鑽石", 7}});
    for (int id = 100; id <= 109; ++id) taps->set(config("GmData")->get("data_list")[id]["tips"], 1);
    SaveLocalData::getInstance().writeLocalData("gm_cmd", taps);
    theClock().run(2);
    later.build(*gm().open_button);
    later.toggle();
    gm().panel.scroll_view->removeFromParent();
    gm().panel.scroll_view = later.scroll_view;
    tapButton("自己常用");
    const Node& list = *button("自己常用")->get("layout").object<Node>();
    ASSERT_EQ(list.children().size(), 9u);
    EXPECT_EQ(static_cast<Button&>(*list.children()[0]).title().text(), "鑽石");
    EXPECT_EQ(static_cast<Button&>(*list.children()[1]).title().text(), "金幣");
}

TEST_F(GmPanelTest, EveryCommandOfALongListCanBeReached) {
    tapButton("神裝獲取");
    ScrollView& view = *gm().panel.scroll_view;
    view.scrollToPercentVertical(100);
    tapButton("玄護5星");
    EXPECT_TRUE(lastSent().starts_with("10399 獲取物品 14050201 1"));
}

TEST_F(GmPanelTest, AFingerDragsTheButtonOnlyAfterASecond) {
    const Button& button = *gm().open_button;
    const Point start = button.position(), world = button.toWorld({60, 30});
    const bool shown = gm().panel.scroll_view->isVisible();
    const auto drag = [&](double seconds) {
        theTouches().begin(world);
        theClock().run(seconds);
        theTouches().move(world + Point{0, -100});
        theTouches().end(world + Point{0, -100});
    };
    drag(0.5);
    EXPECT_EQ(button.position(), start);
    drag(1.5);
    EXPECT_FALSE(button.position() == start);
    EXPECT_EQ(gm().panel.scroll_view->isVisible(), shown);
}

}
}
