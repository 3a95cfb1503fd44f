/*
 * Exercises small helpers that fill or animate nodes handed to them: item rows, attribute texts,
 * countdowns, rolling labels, camp counts and the notice for an empty list. The fixture puts one
 * label, one scroll view and one 86 by 86 node on the UI layer. Many tests call a helper twice on
 * the same node, because a repeated call has to reuse or replace what the first one left there.
 * Work spread over time moves on when the test runs the clock.
 */
#include "window/fixture.h"

#include "runtime/resources/resources_cache.h"
#include "window/lists/empty_icon.h"
#include "window/lists/item_row.h"
#include "window/rich_text/rich_label.h"
#include "window/widgets/attributes.h"
#include "window/widgets/camp_counts.h"
#include "window/widgets/countdowns.h"
#include "window/widgets/rolling_label.h"

using namespace quest;

namespace {

struct ScreenPiecesTest : WindowTest {
    ScreenPiecesTest() {
        Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
        layer.addChild(label);
        layer.addChild(view);
        layer.addChild(icon);
        icon->setContentSize({86, 86});
    }
    size_t made(const Ref<Table>& icons) { return icons->length(); }

    Ref<Label> label = make<Label>();
    Ref<ScrollView> view = make<ScrollView>(Size{600, 120}, ScrollView::HORIZONTAL);
    Ref<Node> icon = make<Node>();
};

}

TEST_F(ScreenPiecesTest, ARowOfItemsIsFilledFrameByFrame) {
    const std::vector<RowItem> five(5, {.id = 1, .count = 10});
    const Ref<Table> icons =
        commonShowSingleRowItemList(view.get(), nullptr, {five.begin(), five.begin() + 2});
    theClock().run(0.1);
    ASSERT_EQ(made(icons), 2u);
    const Ref<Node> first = icons->get(1).object<Node>();

    // Passing the earlier table back keeps its two icons and adds the other three one per frame,
    // so the count goes 3, 4, 5.
    EXPECT_EQ(commonShowSingleRowItemList(view.get(), icons, five), icons);
    for (size_t frame = 1; frame <= 3; ++frame) {
        theClock().step();
        EXPECT_EQ(made(icons), 2 + frame);
    }
    EXPECT_EQ(icons->get(1), Value(first)) << "icons are used again";
    // The inner width is a margin of 5 on both sides, five icons and four gaps of 5.
    EXPECT_EQ(view->innerSize().width, 2 * 5 + 5 * BackPackItem::Width + 4 * 5);

    commonShowSingleRowItemList(view.get(), icons, five,
                                {.max_count = 5, .item_width = 100, .is_center = true});
    // With icons 100 wide the row takes 10 + 500 + 20 = 530 of the 600, so it starts at 35. It
    // fits, so the view need not take touches for scrolling.
    EXPECT_EQ(first->position().x, (600.0 - 530) / 2);
    EXPECT_FALSE(view->takesTouches());
    // An empty list gives back no table and hides the old icons instead of destroying them.
    EXPECT_FALSE(commonShowSingleRowItemList(view.get(), icons, {}));
    EXPECT_FALSE(first->isVisible());
}

TEST_F(ScreenPiecesTest, ARowPassesOnTheIdOfItsEffect) {
    // Stores the id it receives as a named field, so that the test can read it back through the
    // table of icons.
    struct Icon : BackPackItem {
        void showItemEffect(bool, int id, std::string_view, bool, double) override { set("effect", id); }
    };
    ItemIcons::getInstance().create = [](bool, bool) { return make<Icon>(); };
    const Value icons = game.names.get("commonShowSingleRowItemList")(
        view, Value(), Table::list({Table::list({1, 10})}), Table::record({{"show_effect_id", 263}}));
    theClock().run(0.1);
    EXPECT_EQ(icons[1]["effect"], Value(263));
}

TEST_F(ScreenPiecesTest, ANewRowTakesThePlaceOfOneThatWaits) {
    const std::vector<RowItem> three(3);
    const Ref<Table> icons =
        commonShowSingleRowItemList(view.get(), nullptr, three, {.is_show_action = true});
    theClock().run(0.1);
    // With the show action the icons come one after another, so two of the three are still waiting
    // when the next call arrives.
    EXPECT_EQ(made(icons), 1u);
    commonShowSingleRowItemList(view.get(), icons, {three.begin(), three.begin() + 1});
    theClock().run(1);
    // Had the first row kept running, its waiting icons would have joined the table during this
    // second. The scale of 1 shows that the surviving icon is not left half grown.
    EXPECT_EQ(made(icons), 1u);
    EXPECT_EQ(icons->get(1).object<Node>()->scaleX(), 1);
}

TEST_F(ScreenPiecesTest, AttributesReadAsPlayersKnowThem) {
    EXPECT_EQ(commonGetAttrInfoByIDValue(101, 150)->name, "攻擊");
    EXPECT_EQ(commonGetAttrInfoByKeyValue("atk", 150)->value, Value(150));
    // Rates are stored in tenths of a percent: 155 reads as 15.5%, while atk stays a plain number.
    EXPECT_EQ(commonGetAttrInfoByKeyValue("crit_rate", 155)->value, Value("15.5%"));
    EXPECT_FALSE(commonGetAttrInfoByKeyValue("nothing", 1));
    EXPECT_FALSE(commonGetAttrInfoByIDValue(1, 1));
    EXPECT_FALSE(commonGetAttrInfoByKeyValue({}, 1));

    showAttrChangeAni(icon.get(), {.atk = 10, .speed = 3});
    showAttrChangeAni(icon.get(), {.atk = 12, .speed = 3});
    ASSERT_EQ(icon->children().size(), 1u);
    const Node& rise = *icon->children()[0];
    // The text carries the value of the second call, 12, and not the difference of 2.
    EXPECT_EQ(dynamic_cast<Label&>(*rise.children()[0]).text(), "攻擊 + 12");
    theClock().run(0.7);
    EXPECT_FALSE(rise.isVisible());
}

TEST_F(ScreenPiecesTest, CountdownsEndOnce) {
    Calls calls;
    commonCountDownTime(
        label.get(), 2,
        {.end_callback = [&](double left) { calls.push_back(toText(left)); }, .time_title = "剩餘"});
    EXPECT_EQ(label->text(), "剩餘00:00:02");
    theClock().run(1);
    EXPECT_EQ(label->text(), "剩餘00:00:01");
    theClock().run(5);
    EXPECT_EQ(label->text(), "剩餘00:00:00");
    // An end callback runs once, although the clock goes on for several seconds after zero.
    EXPECT_EQ(calls, Calls{"0"});

    calls.clear();
    commonCountDownTime(label.get(), 1, {.callback = [&](double left) { calls.push_back(toText(left)); }});
    theClock().run(3);
    // The callback gets the starting value at once and then one value a second, going on below
    // zero.
    EXPECT_EQ(calls, (Calls{"1", "0", "-1", "-2"}));
    // This countdown was given no title, so the text is still that of the first one: with a
    // callback set, the label is not written.
    EXPECT_EQ(label->text(), "剩餘00:00:00");

    // 86401 seconds are one day of 86400 and one second, and the day part is left out below a day.
    setCountDownTime(label.get(), 86401);
    EXPECT_EQ(label->text(), "1天00:00:01");
    setCountDownTime(label.get(), 1);
    theClock().run(1);
    EXPECT_EQ(label->text(), "00:00:00");
    theClock().run(3);
    // Starting a countdown on a label ends the one already there; otherwise the callback above
    // would have gone on to -3 and further.
    EXPECT_EQ(calls.size(), 4u) << "the one before has stopped";

    const auto rich = createRichLabel();
    icon->addChild(rich);
    commonCountDownTime(
        rich.get(), 3,
        {.label_type = AlertText::rich, .time_title = "a", .end_title = "b", .time_color = "#ff0000"});
    EXPECT_EQ(rich->getString(), "a <div fontcolor=#ff0000>00:00:03</div>b");
}

TEST_F(ScreenPiecesTest, OnlyWideLabelsRoll) {
    label->setPosition({40, 0});
    label->setContentSize({150, 30});
    // A label exactly as wide as the limit, 150 here, stays where it is.
    commonShowRollStr(label.get(), {.max_width = 150});
    theClock().run(3);
    EXPECT_EQ(label->position().x, 40);
    commonShowRollStr(label.get());
    theClock().run(2.5);
    // The label travels 50 to the left: from 40 it is halfway at 15 after 2.5 seconds, at -10
    // after 3.5, and back at 40 by 5.1.
    EXPECT_NEAR(label->position().x, 15, 1);
    theClock().run(1);
    EXPECT_NEAR(label->position().x, -10, 1e-9);
    theClock().run(1.6);
    EXPECT_EQ(label->position().x, 40);
}

TEST_F(ScreenPiecesTest, CampCountsMakeRoomForEachOther) {
    addCountForCampIcon(icon.get(), {.bottom = 2, .second_bottom = 3});
    // These references are used again after the next call, so that call must change the same nodes
    // and not make new ones.
    const Node& bottom = *icon->get("bottom_sp").object<Node>();
    const Node& second = *icon->get("bottom_sp2").object<Node>();
    EXPECT_FALSE(icon->get("top_sp"));
    // Two counts at the bottom share the space by leaning 45 degrees either way; a single one sits
    // upright at 43, the middle of the 86 wide icon.
    EXPECT_EQ(bottom.position(), (Point{22, 22}));
    EXPECT_EQ(bottom.rotation(), 45);
    EXPECT_EQ(second.rotation(), -45);
    addCountForCampIcon(icon.get(), {.bottom = 2});
    EXPECT_EQ(bottom.position(), (Point{43, 15}));
    EXPECT_EQ(bottom.rotation(), 0);
    EXPECT_FALSE(second.isVisible());
}

TEST_F(ScreenPiecesTest, AnEmptyListSaysSo) {
    commonShowEmptyIcon(icon.get(), false);
    // Hiding a notice that was never shown must not create one.
    EXPECT_TRUE(icon->children().empty());
    commonShowEmptyIcon(icon.get(), true);
    commonShowEmptyIcon(icon.get(), true, {.text = "沒有郵件"});
    ASSERT_EQ(icon->children().size(), 1u);
    EXPECT_EQ(icon->get("empty_label").object<Label>()->text(), "沒有郵件");
    // The notice sits 10 above the middle of the 86 by 86 node, at (43, 43 + 10).
    EXPECT_EQ(icon->children()[0]->position(), (Point{43, 53}));
    commonShowEmptyIcon(icon.get(), false);
    EXPECT_FALSE(icon->children()[0]->isVisible());
}

TEST_F(ScreenPiecesTest, ThePictureOfAnEmptyListComesAlsoAfterAMove) {
    commonShowEmptyIcon(icon.get(), true);
    // The node leaves its parent before loading has finished, and the picture must still reach it
    // under the new one. The fixture's Ref keeps the node alive in between.
    icon->removeFromParent();
    view->addChild(icon);
    finishLoading();
    EXPECT_TRUE(static_cast<Sprite&>(*icon->children()[0]->children()[0]).image());

    const std::string file = PathTool::getPlistImgForDownLoad("bigbg", "bigbg_3");
    EXPECT_TRUE(ResourcesCacheMgr::getInstance().checkResource(file));
    icon->removeFromParent();
    // The picture stays in the cache while the notice is in the scene, and taking the node out
    // releases it.
    EXPECT_FALSE(ResourcesCacheMgr::getInstance().checkResource(file));
}
