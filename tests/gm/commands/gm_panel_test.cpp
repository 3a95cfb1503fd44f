/*
 * Works the debug panel by touch: opening lists, sending commands, scrolling and dragging its
 * button, and checks that the captions can be read on the drawn screen. Tests on GmPanelTest begin
 * with the open button already tapped, while those on GmTest must tap it themselves if they need
 * the panel. Colours are compared with pixels of the last frame, so a clock step has to come
 * before contrast is called.
 */
#include "gm/fixture.h"

#include "gm/inspectors/debug_ui_var.h"
#include "gm/inspectors/debug_value.h"
#include "gm/scripting/script.h"
#include "runtime/device/save_local_data.h"
#include "services/feature_functions.h"
#include "window/widgets/custom_combox.h"

#include <cmath>

namespace quest {
namespace {

/// How well a text stands out from what is drawn just inside the left edge of a node: 1 to 21.
double contrast(const Label& text, const Node& behind, double inset = 9) {
    // Brightness is a weighted sum of the linear colour parts plus 0.05. White gives 1.05 and
    // black 0.05, hence the greatest ratio of 21; the added 0.05 also keeps the division away from
    // zero.
    const auto light = [](Colour colour) {
        const auto linear = [](double part) { return std::pow(part / 255, 2.2); };
        return 0.05 + 0.2126 * linear(colour.r) + 0.7152 * linear(colour.g) + 0.0722 * linear(colour.b);
    };
    // The sample lies near the left edge at half height. The inset has to miss both the border and
    // the text, or the text would be compared with something other than its background.
    const Point pixel = theScreen().toPixel(behind.toWorld({inset, behind.contentSize().height / 2}));
    const double ratio =
        light(text.textColour()) / light(theScreen().frame().pixel(int(pixel.x), int(pixel.y)));
    // Turns the ratio over when the text is the darker of the two, so the result is at least 1
    // either way.
    return std::max(ratio, 1 / ratio);
}

struct GmPanelTest : GmTest {
    GmPanelTest() { tap(*gm().open_button); }
    void tapButton(std::string_view title) { tap(*button(title)); }
    // Needs a button whose list has been opened before, because the layout is used without a
    // check.
    bool isListShown(std::string_view title) {
        return button(title)->get("layout").object<Node>()->isVisible();
    }
};

TEST_F(GmPanelTest, RowsSendTheirCommandOrOpenTheirList) {
    tapButton("戰鬥相關");
    EXPECT_TRUE(isListShown("戰鬥相關"));
    tapButton("戰鬥勝利");
    EXPECT_EQ(lastSent(), "10399 戰鬥結果 1");
    // Sending a command from a list leaves that list open; tapping another heading or a command
    // outside it closes the list.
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
    // A heading has the highest count here, yet 鑽石 with 7 must come first: headings do not take
    // part. The ten rows added next have one tap each, giving more candidates than the nine
    // places.
    const auto taps = Table::record({{"戰鬥相關", 9}, {"金幣", 5}, {"鑽石", 7}});
    for (int id = 100; id <= 109; ++id) taps->set(config("GmData")->get("data_list")[id]["tips"], 1);
    // Shares its title with an earlier row. The last check expects this row's info, so the later
    // row wins even with is_show at 0.
    config("GmData")
        ->get("data_list")
        .table()
        ->set(900, Table::record({{"tips", "鑽石"}, {"is_show", 0}, {"info", "the later row"}}));
    SaveLocalData::getInstance().writeLocalData("gm_cmd", taps);
    theClock().run(2);
    // The panel of the fixture was built before the counts were saved, so a second one is built to
    // take them up.
    later.build(*gm().open_button);
    later.toggle();
    // Puts the later panel's view in place of the first, so that the taps below land on the new
    // buttons.
    gm().panel.scroll_view->removeFromParent();
    gm().panel.scroll_view = later.scroll_view;
    tapButton("自己常用");
    const Node& list = *button("自己常用")->get("layout").object<Node>();
    ASSERT_EQ(list.children().size(), 9u);
    EXPECT_EQ(static_cast<Button&>(*list.children()[0]).title().text(), "鑽石");
    EXPECT_EQ(static_cast<Button&>(*list.children()[1]).title().text(), "金幣");
    tap(*list.children()[0]);
    EXPECT_EQ(lastSent(), "10399 the later row");
}

TEST_F(GmPanelTest, AListEndsAtARowThatIsMissing) {
    config("GmData")->get("data_list").table()->set(86, {});
    tapButton("戰鬥相關");
    game.names.set("sender", button("戰鬥相關"));
    EXPECT_EQ(code("sender.is_visible and #sender.button_list"), Value(2));
    // last_sender stays unset while the list is open and names the button once a second tap has
    // closed it.
    EXPECT_FALSE(code("GmCmd.last_sender"));
    tapButton("戰鬥相關");
    EXPECT_EQ(code("GmCmd.last_sender == sender and not sender.is_visible"), Value(true));
}

TEST_F(GmTest, PlaceholdersCanBeRead) {
    const auto values = DebugValue::create();
    gm().root_wnd->addChild(values);
    values->setPosition({0, -150});
    // The third box is found by its place, as the last child in the first inner scroll view.
    // Adding a child after it would make the cast give null or pick another box.
    EditBox* const boxes[] = {
        gm().gm_editbox.get(), DebugUIVar::getInstance().finder.get(),
        dynamic_cast<EditBox*>(static_cast<ScrollView&>(*values->scroll_view->content().children()[0])
                                   .content()
                                   .children()
                                   .back()
                                   .get())};
    theClock().step();
    for (EditBox* box : boxes)
        EXPECT_GT(contrast(box->placeholder(), *box, 5), 4.5) << box->placeholder().text();
    // A space takes the placeholder away without drawing anything at the sampled point, so a fresh
    // label's colour is measured against the bare box.
    gm().gm_editbox->setText(" ");
    theClock().step();
    EXPECT_GT(contrast(*make<Label>(), *gm().gm_editbox), 4.5) << "typed text is white";
}

TEST_F(GmTest, PlainButtonsAreMadeByName) {
    code(R"(phases = 0
            plain = GmCmd:addButton(GmCmd.root_wnd, "plain", 300, 300, nil, function() phases = phases + 1 end)
            other = DebugValue:addButton(GmCmd.root_wnd, "other", 300, 600, function(given) got = given end, 7))");
    tap(*code("plain").object<Node>());
    tap(*code("other").object<Node>());
    // One tap calls the plain button's function twice, hence 2, while the other button hands its
    // function the 7 given last.
    EXPECT_EQ(code("phases .. ' ' .. got"), Value("2 7"));
}

TEST_F(GmPanelTest, EveryCommandOfALongListCanBeReached) {
    tapButton("神裝獲取");
    ScrollView& view = *gm().panel.scroll_view;
    // The wanted command lies at the far end of the list and has to be scrolled into view before
    // it can be tapped.
    view.scrollToPercentVertical(100);
    tapButton("玄護5星");
    EXPECT_TRUE(lastSent().starts_with("10399 獲取物品 14050201 1"));
}

TEST_F(GmPanelTest, CaptionsFitTheirButtonsAndCanBeRead) {
    constexpr double READABLE = 4.5;
    tapButton("基礎功能");
    const auto camps =
        make<CustomCombox>(CustomComboxOptions{.parent = gm().root_wnd.get(), .combox_size = Size{200, 46}});
    camps->setPosition({200, 200});
    camps->setSkinType(1);
    camps->setComboxArray({{"水系"}});
    theClock().step();
    for (const char* caption : {"基礎功能", "修改配置", "軟重啟", "紋理信息"})
        EXPECT_GT(contrast(button(caption)->title(), *button(caption)), READABLE) << caption;
    EXPECT_GT(contrast(*camps->select_label, *camps), READABLE);

    for (const DebugActions::Action& action : DebugActions::LIST)
        EXPECT_LT(button(action.caption)->title().boundingBox().width, GmPanel::button_width - 10)
            << action.caption;
}

TEST_F(GmTest, ThePanelIsThereByName) {
    auto& script = game.the<Script>();
    script.run(R"(GmCmd:init_button()  GmCmd:init_button()
                  local function open(sender) GmCmd:showGmList(sender, {84, {name = "own", fun = function() tapped = true end}}) end
                  GmCmd:addButtonList(GmCmd.scroll_view.content, "more", 509, 490, 0, function(sender)
                      if not sender.layout then open(sender) end
                  end, GmCmd:time2Color(nil, 1)))");
    // Only the last two values come from calls: time2Color gives 100 for both. The pair nil and 1
    // was used for the "more" button, whose text must have palette colour 5.
    EXPECT_EQ(script.evaluate("table.concat({GmCmd.view_width, GmCmd.view_height, GmCmd.view_in_height, "
                              "GmCmd.button_width, GmCmd.button_height, GmCmd:time2Color(3, 1), "
                              "GmCmd:time2Color(nil, 2)}, ' ')"),
              Value("620 360 750 102 59 100 100"));
    tap(*gm().open_button);
    EXPECT_EQ(button("more")->title().textColour(), PaletteColour(5).rgb());
    tap(*button("more"));
    gm().panel.scroll_view->scrollToPercentVertical(50);
    tap(*button("own"));
    EXPECT_EQ(game.names.get("tapped"), Value(true));
    // The list mixes two kinds of entry: the number 84 stands for a configuration row, which sends
    // its command, and the table with fun runs its own function.
    tap(*button("戰鬥勝利"));
    EXPECT_EQ(lastSent(), "10399 戰鬥結果 1");

    const auto filtered = make<Node>();
    gm().root_wnd->addChild(filtered);
    FeatureFunctions::getInstance().filterTest = [=] { return std::vector{filtered}; };
    script.run("GmCmd:lj()  GmCmd:lj()");
    EXPECT_FALSE(filtered->parent());
}

TEST_F(GmPanelTest, AFingerDragsTheButtonOnlyAfterASecond) {
    const Button& button = *gm().open_button;
    // Taken before the button moves, so both drags start from the same point on the screen.
    const Point start = button.position(), world = button.toWorld({60, 30});
    const bool shown = gm().panel.scroll_view->isVisible();
    const auto drag = [&](double seconds) {
        theTouches().begin(world);
        theClock().run(seconds);
        theTouches().move(world + Point{0, -100});
        theTouches().end(world + Point{0, -100});
    };
    // Half a second is too short a hold, so the same movement leaves the button in place; after
    // 1.5 seconds it follows the finger.
    drag(0.5);
    EXPECT_EQ(button.position(), start);
    drag(1.5);
    EXPECT_FALSE(button.position() == start);
    // Dragging must not count as a tap, which would open or close the panel.
    EXPECT_EQ(gm().panel.scroll_view->isVisible(), shown);
}

}
}
