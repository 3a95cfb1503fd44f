/*
 * Checks the tab controls: a bar of tabs, a tab used as a list item, a row of segments and a set
 * of layout buttons turned into tabs. They share a panel in the UI layer and one list of calls
 * that collects selection callbacks and player messages, so the order between the two is checked
 * as well. Selected tabs carry another label than the rest, which lets one short string stand for
 * the state of a whole bar. Much of the rest is arithmetic on positions after resizing, scaling,
 * mirroring or sliding.
 */
#include "platform/graphics/canvas.h"
#include "window/fixture.h"

#include "services/feature_functions.h"
#include "window/tabs/common_sub_btn_list.h"
#include "window/tabs/common_tab_btn.h"
#include "window/tabs/editor_tab.h"
#include "window/tabs/tab_select_bar.h"

using namespace quest;

namespace {

struct TabsTest : WindowTest {
    TabsTest() {
        ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG).addChild(panel);
        panel->setPosition({200, 300});
        // Messages go into the same list as the callbacks, so a locked tab shows up there as its
        // notice.
        FeatureFunctions::getInstance().message = [this](std::string_view text) { calls.emplace_back(text); };
    }

    // Three equal tabs of 100 by 50 that read "A", or "B" while selected.
    TabSelectBarOptions bar(TabSelectBarDirection direction = TabSelectBarDirection::horizontal) {
        const TabEntry tab = {.select_path = "tab_selected",
                              .unselect_path = "tab_normal",
                              .label = "A",
                              .select_label = "B",
                              .width = 100,
                              .height = 50,
                              .icon_path = "common_1014"};
        return {.parent = panel.get(),
                .direction = direction,
                .tabs = std::vector(3, tab),
                .on_change = [this](std::optional<size_t> tab) {
                    calls.push_back(std::to_string(tab.value_or(0)));
                }};
    }
    // Reads the labels in order, so "BAA" means that the first of three tabs is shown as selected.
    std::string titles(const TabSelectBar& bar) {
        std::string all;
        for (const auto& tab : bar.btn_list) all += tab->getLabel()->text();
        return all;
    }

    Calls calls;
    Ref<Node> panel = make<Node>();
};

}

TEST_F(TabsTest, ABarStandsInARowOrAColumn) {
    const auto row = make<TabSelectBar>(bar());
    // Each tab takes 100 and a gap of 10, so three make 330. The gap comes first, which puts the
    // right edges at 110, 220 and 330.
    EXPECT_EQ(row->contentSize(), (Size{330, 50}));
    for (const size_t tab : {1, 2, 3}) EXPECT_EQ(row->getBtnByIndex(tab)->boundingBox().right(), tab * 110);
    row->setTabButtonVisible({2}, false);
    EXPECT_FALSE(row->getBtnByIndex(2)->isVisible());
    // The tabs behind a hidden one close up: the third moves into the place of the second.
    EXPECT_EQ(row->getBtnByIndex(3)->boundingBox().right(), 220);
    row->setTabButtonVisible({2}, true);
    EXPECT_EQ(row->getBtnByIndex(3)->boundingBox().right(), 330);
    row->setTabVisibleState({{1, false}});
    EXPECT_FALSE(row->getBtnByIndex(1)->isVisible());
    // A tab's position in a row is its right edge, so 220 shows that the third has closed up here
    // too.
    EXPECT_EQ(row->getBtnByIndex(3)->position(), (Point{220, 0}));

    const auto column = make<TabSelectBar>(bar(TabSelectBarDirection::vertical));
    EXPECT_EQ(column->contentSize(), (Size{100, 180}));
    // Three steps of 50 + 10 give 180. The first tab lies below a gap of 10, its centre at 180 -
    // 10 - 25 = 145, and the third ends at the bottom, centred at 25.
    EXPECT_EQ(column->getBtnByIndex(1)->position(), (Point{50, 145}));
    EXPECT_EQ(column->getBtnByIndex(3)->position(), (Point{50, 25}));
}

TEST_F(TabsTest, ABarTellsEachChangeOnce) {
    const auto tabs = make<TabSelectBar>(bar());
    // Making the bar already selects the first tab and tells "1", so the tap on it below changes
    // nothing.
    EXPECT_EQ(titles(*tabs), "BAA");
    tap(tabs->btn_list[0]);
    tap(tabs->btn_list[1]);
    EXPECT_EQ(titles(*tabs), "ABA");
    EXPECT_EQ(tabs->getSelectIndex(), 2u);
    // A position without a tab is told and leaves no tab shown as selected.
    tabs->setSelectByIndex(5);
    EXPECT_EQ(titles(*tabs), "AAA");
    tabs->setSelectByIndex(std::nullopt);
    // Without a selection the index reads 1, although the callback was told none, noted as 0.
    // Clearing a second time is no change.
    EXPECT_EQ(tabs->getSelectIndex(), 1u);
    tabs->setSelectByIndex(std::nullopt);
    EXPECT_EQ(calls, (Calls{"1", "2", "5", "0"}));

    calls.clear();
    TabSelectBarOptions without = bar();
    without.selects_first = false;
    // Index 1 here does not mean that the first tab was selected: no callback ran.
    EXPECT_EQ(make<TabSelectBar>(without)->getSelectIndex(), 1u);
    EXPECT_TRUE(calls.empty());
}

TEST_F(TabsTest, ASelectionMadeByTheCallbackStands) {
    const auto tabs = make<TabSelectBar>(bar());
    tabs->setChangeItemByIndex([&](std::optional<size_t> tab) {
        // A nested selection made while 2 is being selected. The outer call must not put its own
        // tab back afterwards.
        if (tab == 2) tabs->setSelectByIndex(3);
    });
    tabs->setSelectByIndex(2);
    EXPECT_EQ(titles(*tabs), "AAB");
    EXPECT_EQ(tabs->getSelectIndex(), 3u);
    tabs->setChangeItemByIndex([&](std::optional<size_t> tab) {
        // Goes further and replaces the tabs in the middle of the selection. The new ones start
        // with their first tab selected, and the outer call must leave them so.
        if (tab == 2) tabs->setTabArray(bar().tabs);
    });
    tabs->setSelectByIndex(2);
    EXPECT_EQ(titles(*tabs), "BAA");
    EXPECT_EQ(tabs->getSelectIndex(), 1u);
}

TEST_F(TabsTest, ForTheCallbackTheTabBeforeIsStillTheSelectedOne) {
    const auto tabs = make<TabSelectBar>(bar());
    tabs->setChangeItemByIndex([&](std::optional<size_t>) {
        calls.push_back("from " + std::to_string(tabs->getSelectIndex()));
        // During the callback tab 1 still counts as selected, so selecting it is no change: it
        // neither calls back again nor stops the move to 2.
        tabs->setSelectByIndex(1);
    });
    tabs->setSelectByIndex(2);
    EXPECT_EQ(calls, (Calls{"1", "from 1"}));
    EXPECT_EQ(titles(*tabs), "ABA");
    EXPECT_EQ(tabs->getSelectIndex(), 2u);
}

TEST_F(TabsTest, RedPointsAndTheirNumbersGoTogether) {
    const auto tabs = make<TabSelectBar>(bar());
    // Tabs without a name answer to their position. Setting a number brings up the red point as
    // well, and hiding the point below hides both.
    tabs->setCircleNumByName(1, 150);
    const TabSelectBtn& tab = *tabs->getBtnByName(1);
    EXPECT_EQ(tab.circle_num->text(), "150");
    // The point sticks out 5 beyond the right edge of the tab, which is 100 wide.
    EXPECT_EQ(tab.circle_icon->boundingBox().right(), 105);
    tabs->setCircleByName(1, false);
    EXPECT_FALSE(tab.circle_icon->isVisible());
    EXPECT_FALSE(tab.circle_num->isVisible());
    log.clear();
    tabs->setCircleByName("shop", true);
    tabs->setCircleNumByName("shop", 1);
    // Both calls use an unknown name, yet together they log a single line.
    EXPECT_EQ(log, (Calls{"icon name==>shopnot found!!!"}));
}

TEST_F(TabsTest, WhatStandsOnATabFollowsItsNewSize) {
    TabSelectBarOptions options = bar();
    options.mirror_last = true;
    const auto tabs = make<TabSelectBar>(options);
    // Tab 1 gets its point before the resize and tab 3 after it. Both must end up in the same
    // place, also on the mirrored last tab.
    tabs->setCircleNumByName(1, 7);
    tabs->resetBtnSize({200, 80});
    tabs->setCircleNumByName(3, 7);
    tabs->setTitleOffset(1, 2);
    for (const size_t position : {1, 3}) {
        const TabSelectBtn& tab = *tabs->getBtnByIndex(position);
        EXPECT_EQ(tab.contentSize(), (Size{200, 80}));
        EXPECT_EQ(tab.unselect_icon->boundingBox().right(), 200);
        // The centre of 200 by 80 plus the offset: 100 + 1 and 40 + 2.
        EXPECT_EQ(tab.label->position(), (Point{101, 42}));
        EXPECT_EQ(tab.circle_icon->boundingBox().right(), 205);
        // The number keeps a fixed offset from its point, wherever that goes.
        EXPECT_EQ(tab.circle_num->position(), (tab.circle_icon->position() + Point{-1, 2}));
    }
}

TEST_F(TabsTest, WhatStandsOnATabKeepsToItsPictureInALargerRoot) {
    const auto tabs = make<TabSelectBar>(bar());
    // The root grows to 140 by 90 while the picture stays 100 by 50. Label and red point go by the
    // picture, hence 50, 25 for its centre and 105 for the point.
    tabs->setBtnRootSize(Size{140, 90});
    tabs->setTitleOffset(0, 0);
    tabs->setCircleByName(1, true);
    const TabSelectBtn& tab = *tabs->getBtnByIndex(1);
    EXPECT_EQ(tab.contentSize(), (Size{140, 90}));
    EXPECT_EQ(tab.label->position(), (Point{50, 25}));
    EXPECT_EQ(tab.circle_icon->boundingBox().right(), 105);
    tabs->resetBtnSize({200, 80});
    EXPECT_EQ(tab.circle_icon->boundingBox().right(), 205);
}

TEST_F(TabsTest, AMirroredTabStaysTheMirrorImageOfTheOthers) {
    TabSelectBarOptions options = bar();
    options.mirror_last = true;
    const auto tabs = make<TabSelectBar>(options);
    tabs->setBtnScale(0.5, 1);
    tabs->setSelectTabPos({4, 2});
    const TabSelectBtn &first = *tabs->getBtnByIndex(1), &last = *tabs->getBtnByIndex(3);
    EXPECT_EQ(first.unselect_icon->boundingBox(), (Rect{0, 0, 50, 50}));
    // Halved in width, the picture covers 0 to 50 of the first tab and so 50 to 100 of the
    // mirrored one.
    EXPECT_EQ(last.unselect_icon->boundingBox(), (Rect{50, 0, 50, 50}));
    EXPECT_EQ(first.select_icon->boundingBox(), (Rect{4, 2, 50, 50}));
    // The shift of 4 to the right becomes one to the left: 100 - 50 - 4 = 46. The height is not
    // mirrored.
    EXPECT_EQ(last.select_icon->boundingBox(), (Rect{46, 2, 50, 50}));
}

TEST_F(TabsTest, ABarSlidesInAndOut) {
    const auto tabs = make<TabSelectBar>(bar());
    tabs->setOpenAction();
    const Ref<TabSelectBtn> second = tabs->getBtnByIndex(2);
    // The tabs start one after another: at this moment the first is on its way and the second
    // still hidden.
    theClock().run(0.15);
    EXPECT_TRUE(tabs->getBtnByIndex(1)->isVisible());
    EXPECT_FALSE(second->isVisible());
    settle();
    EXPECT_TRUE(second->isVisible());
    EXPECT_EQ(second->position().x, 220);
    int ended = 0;
    tabs->setCloseAction([&] { ++ended; });
    settle();
    // The callback runs once for each of the three tabs, not once for the bar.
    EXPECT_EQ(ended, 3);
    // The slide out ends 200 to the left of the tab's place at 220.
    EXPECT_EQ(second->position().x, 20);
}

TEST_F(TabsTest, ATabOfAListTapsItselfOnce) {
    const auto tab = make<CommonTabBtn>();
    panel->addChild(tab);
    tab->addCallBack([this](CommonTabBtn& tapped) { calls.push_back(std::to_string(tapped.getIndex())); });
    // The default index must be known before the data arrives: setData compares its own index with
    // it and taps the tab on a match.
    tab->setExtendData({.tab_name = "guide_tab_", .default_index = 2, .red_offset = {5, 5}});
    EXPECT_EQ(tab->tab_tips->position(), (Point{129, 58})) << "the offset counts only with a size";
    tab->setData({.index = 2, .title = "背包", .notice = "locked"});
    // The same data again must not tap a second time, so a list can refill its items freely.
    tab->setData({.index = 2, .title = "背包", .notice = "locked"});
    EXPECT_EQ(calls, Calls{"2"});
    EXPECT_TRUE(tab->select_bg->isVisible());
    EXPECT_EQ(tab->container->name(), "guide_tab_2");
    // A closed tab shows its notice as a message and does not run the callback.
    tab->setBtnOpenStatus(false);
    tap(tab);
    EXPECT_EQ(calls, (Calls{"2", "locked"}));

    // As a list fills it.
    CommonScrollItem& item = *tab;
    // Through the base type the callback and the records come in as a list passes them. This
    // callback replaces the one set above.
    item.addCallBack([this](CommonScrollItem&) { calls.push_back("list"); });
    item.setExtendData(Table::record({{"default_index", 5}}));
    item.setData(Table::record({{"index", 5}, {"title", "符文"}}), false);
    EXPECT_EQ(calls.back(), "list");
    EXPECT_EQ(tab->title->text(), "符文");
    // Numbers stop at 99, and 0 shows the point without a number.
    for (const auto& [number, text] :
         {std::pair(120, "99"), std::pair(99, "99"), std::pair(3, "3"), std::pair(0, "")}) {
        tab->setRedStatus(true, number);
        EXPECT_TRUE(tab->tab_tips->isVisible());
        EXPECT_EQ(tab->red_num->isVisible() ? tab->red_num->text() : "", text);
    }
    // Without the point the number goes too, even when one is given.
    tab->setRedStatus(false, 5);
    EXPECT_FALSE(tab->red_num->isVisible());
}

TEST_F(TabsTest, ATabOfAListKeepsTheCallersRecord) {
    const Value tab = game.names.get("CommonTabBtn")["New"]();
    panel->addChild(tab.object<Node>());
    // The key "shop" means nothing to the tab but must still be there when the caller reads the
    // data back.
    const auto record = Table::record({{"index", 5}, {"title", "符文"}, {"shop", 7}});
    tab["setData"](tab, record);
    // A call without data keeps the record set before.
    tab["setData"](tab);
    EXPECT_EQ(tab["data"], Value(record));

    tab["DeleteMe"](tab);
    // DeleteMe leaves the node in its parent with its title readable.
    EXPECT_EQ(tab["parent"], Value(panel));
    EXPECT_EQ(tab["title"]["text"], Value("符文"));
}

TEST_F(TabsTest, SegmentsReportTheirOwnIndex) {
    const auto list = make<CommonSubBtnList>(SubBtnListOptions{
        .parent = panel.get(), .on_select = [this](int index) { calls.push_back(std::to_string(index)); }});
    const std::vector<SubBtnInfo> three = {{1, "一"}, {2, "二"}, {3, "三", false, "locked"}};
    list->setData(three);
    // Segments stand 132 apart and the last one takes 129: 2 * 132 + 129 = 393.
    EXPECT_EQ(list->contentSize(), (Size{393, 54}));
    EXPECT_EQ(list->btn_objects[1].btn->position(), (Point{132, 0}));
    // The first segment shows its background mirrored.
    EXPECT_EQ(list->btn_objects[0].normal_bg->scaleX(), -1);
    // The two fills without an index give one report of 1. The two fills with 2 and the tap on the
    // segment already selected give two of 2, not three, and the locked one shows its notice.
    list->setData(three);
    list->setData(three, 2);
    list->setData(three, 2);
    tap(list->btn_objects[1].btn);
    tap(list->btn_objects[2].btn);
    EXPECT_EQ(calls, (Calls{"1", "2", "2", "locked"}));
    EXPECT_EQ(list->cur_index, 2);
    EXPECT_TRUE(list->btn_objects[1].select_bg->isVisible());

    calls.clear();
    // Shorter data reuses the buttons and hides the one left over.
    list->setData({{7, "七"}, {8, "八"}});
    EXPECT_FALSE(list->btn_objects[2].btn->isVisible());
    tap(list->btn_objects[0].btn);
    EXPECT_EQ(calls, Calls{"7"}) << "not that of the data before";
    list->setGuideName("shop_");
    // Guide names go by place, so the second button ends in 2 although its data says 8.
    EXPECT_EQ(list->btn_objects[1].btn->name(), "guide_btn_shop_2");
}

TEST_F(TabsTest, ButtonsOfALayoutBecomeTabs) {
    std::vector<Handle<Button>> buttons;
    for (int place = 0; place < 3; ++place) {
        const auto button = make<Button>(theSheets().frame("tab_normal"));
        // The factor is a double because an int variable may not be narrowed inside the braces.
        button->setPosition({place * 200.0, 0});
        // The panel keeps the buttons alive, since the vector holds mere handles.
        panel->addChild(button);
        buttons.push_back(button);
    }
    std::string looks;
    const auto tabs = make<EditorTab>(buttons, std::vector<std::string>{"tab_normal", "tab_selected"}, 2);
    tabs->setTabStypeCb([&](Button& button) { looks += "+" + std::to_string(button.tag()); }, nullptr);
    tabs->setSelectCallback(
        [this](int index, int last) { calls.push_back(std::to_string(index) + std::to_string(last)); });
    tap(buttons[1]);
    tap(buttons[2]);
    // Each entry is the new tab followed by the one before, with 0 for none: tab 2 after none,
    // then 3 after 2.
    EXPECT_EQ(calls, (Calls{"20", "32"}));
    // The style callback finds the tabs by tag, and the tags match their places counted from 1.
    EXPECT_EQ(looks, "+2+3");
}

TEST_F(TabsTest, ALayoutsButtonKeepsItsOtherPicturesAsATab) {
    Bitmap red(1, 1), target(1, 1);
    red.fill(0xffff0000);
    // Only the third picture, the one for a disabled button, is filled. It is a single red pixel.
    const auto button = make<Button>(Image(), Image(), Image(make<Texture>(std::move(red))));
    make<EditorTab>(std::vector<Handle<Button>>{button},
                    std::vector<std::string>{"tab_normal", "tab_selected"}, 1)
        ->loadBtnTexture(button.get(), true);
    // Loading the tab's textures must leave that third picture in place, so the disabled button
    // still draws red.
    button->setEnabled(false);
    Canvas canvas(target, {});
    button->render(canvas);
    EXPECT_EQ(target.pixel(0, 0), (Colour{255, 0, 0}));
}
