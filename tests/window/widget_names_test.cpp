/*
 * Uses the widgets the way scripts do: looks up a type or function by name in game.names, creates
 * the widget with "New" or "createButton", and calls its methods as values with the widget itself
 * as the first argument. The results are then read partly through those values and partly through
 * the C++ object behind them.
 */
#include "fixture.h"

#include "window/widgets/custom_button.h"
#include "window/widgets/player_head.h"

using namespace quest;

using WidgetNamesTest = WindowTest;

TEST_F(WidgetNamesTest, EveryWidgetIsMadeByName) {
    for (const char* name : {"RadioButton", "RadioGroup", "CustomButton", "TabSelectBtn", "TabSelectBar",
                             "CommonTabBtn", "CommonSubBtnList", "EditorTab", "Numerickeyboard",
                             "CommonNumBar", "PlayerHead", "CommonOptionsListBtn", "CommonOptionsList"}) {
        const Value type = game.names.get(name);
        ASSERT_TRUE(type) << name;
        const Value widget = type["New"]();
        ASSERT_TRUE(widget.object()) << name;
        // The visitor does nothing; the test is that all the fields of a new widget can be walked
        // through.
        widget.object()->each([](const Value&, const Value&) {});
        // Not each widget need have this method, so it is called just when the lookup gives a
        // function.
        const Value end = widget["DeleteMe"];
        if (end.function()) end(widget);
    }
}

TEST_F(WidgetNamesTest, SettingsMayBePositions) {
    Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
    const auto size = Table::record({{"width", 200}, {"height", 60}});
    // The settings come one after another here, where C++ callers fill in a struct with named
    // fields.
    const Value made = game.names.get("createButton")(&layer, "領取", 300, 400, size, "button_yellow", 26);
    const CustomButton& button = *made.object<CustomButton>();
    EXPECT_EQ(button.getSize(), (Size{200, 60}));
    EXPECT_EQ(button.getLabel()->fontSize(), 26);
    // The two empty values keep the places of settings that aren't given, so that 7 lands in the
    // place of the number.
    made["showRedPoint"](made, true, Value(), Value(), 7);
    EXPECT_EQ(button.red_num->text(), "7");
    made["setPosition"](made, 10, 20);
    EXPECT_EQ(button.position(), (Point{10, 20}));

    const Value head = game.names.get("PlayerHead")["New"](2);
    EXPECT_FALSE(head.object<PlayerHead>()->mark_bg);
    head["showHeadwear"](head, 0);
    head["setHeadRes"](head, "resource/common/btn1.png", true);
    EXPECT_TRUE(head.object<PlayerHead>()->icon->image());
}

TEST_F(WidgetNamesTest, WhatOtherNodesHaveAsAFieldMayBeAMethod) {
    for (const auto& [type, set, ask] : {std::tuple("CustomButton", "setVisible", "isVisible"),
                                         std::tuple("RadioButton", "setEnabled", "isEnabled")}) {
        const Value widget = game.names.get(type)["New"]();
        // The first question checks the default, and calling the result shows that the name gives
        // a method and not a plain true or false.
        EXPECT_EQ(widget[ask](widget), Value(true)) << type;
        widget[set](widget, false);
        EXPECT_EQ(widget[ask](widget), Value(false)) << type;
    }
}
