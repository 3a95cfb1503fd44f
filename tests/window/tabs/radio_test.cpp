/*
 * Checks radio buttons and the groups that lay them out and keep one of them selected. Positions
 * are compared with sums of entry sizes and gaps, and callbacks write into a list of calls, so a
 * missing, doubled or misordered notice shows up. Selections arrive by tap, by position and from
 * within a change callback, and a group is also created through its registered name with tables in
 * place of options.
 */
#include "window/fixture.h"

#include "window/tabs/radio_group.h"

using namespace quest;

namespace {

struct RadioTest : WindowTest {
    // Taps need the panel in a shown layer.
    RadioTest() { ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG).addChild(panel); }

    /// Told positions; 0 stands for none.
    ChangeItem note(Calls& calls, std::string name) {
        // The list is captured by reference and must outlive the group, while the name is copied
        // into the callback.
        return [&calls, name](std::optional<size_t> position) {
            calls.push_back(name + std::to_string(position.value_or(0)));
        };
    }
    // Passing empty sizes gives buttons as wide as their differing labels, which the test of
    // uneven entries needs.
    std::vector<RadioEntry> entries(std::optional<double> width = 80, std::optional<double> height = 40) {
        RadioEntry entry = {
            .background = "check_box", .select_path = "check_mark", .width = width, .height = height};
        std::vector<RadioEntry> all(3, entry);
        all[0].label = "短", all[1].label = "很長的名字", all[2].label = "三";
        return all;
    }
    std::vector<Point> places(const RadioGroup& group) {
        std::vector<Point> places;
        for (const auto& button : group.btn_list) places.push_back(button->position());
        return places;
    }

    Ref<Node> panel = make<Node>();
};

}

TEST_F(RadioTest, LabelsStandOnEitherSideOfTheMark) {
    const auto button =
        make<RadioButton>(RadioButtonOptions{.background = "check_box", .mark = "check_mark"});
    button->setString("普通");
    const Size text = button->getLabel()->contentSize();
    // The label counts with half its content width, behind the 40 of the box and a gap of 10.
    EXPECT_EQ(button->contentSize(), (Size{40 + text.width / 2 + 10, 40}));
    EXPECT_EQ(button->getSelectIcon()->position(), (Point{20, 20}));
    EXPECT_EQ(button->getLabel()->position(), (Point{50, 20}));
    // With the label on the left the order turns round: the label starts at 0 and the centre of
    // the mark lies 20 behind the gap.
    button->loadAllTextures({}, {}, {}, RadioButtonDir::LEFT);
    EXPECT_EQ(button->getLabel()->position(), (Point{0, 20}));
    EXPECT_EQ(button->getSelectIcon()->position(), (Point{text.width / 2 + 10 + 20, 20}));
    EXPECT_EQ(button->children().size(), 3u) << "the old parts are gone";
}

TEST_F(RadioTest, GroupsStandInARowOrAColumn) {
    const auto row = make<RadioGroup>(RadioGroupOptions{.parent = panel.get(), .entries = entries()});
    // Each entry takes its 80 and a gap of 10, the last one too, so three make 270.
    EXPECT_EQ(row->contentSize(), (Size{270, 40}));
    EXPECT_EQ(places(*row), (std::vector<Point>{{0, 0}, {90, 0}, {180, 0}}));
    const auto column = make<RadioGroup>(
        RadioGroupOptions{.parent = panel.get(), .direction = RadioGroupDir::vertical, .entries = entries()});
    EXPECT_EQ(column->contentSize(), (Size{80, 150}));
    // Each step is 40 + 10 = 50 and y grows upwards, so the first entry has the highest position.
    EXPECT_EQ(places(*column), (std::vector<Point>{{0, 100}, {0, 50}, {0, 0}}));

    const auto uneven =
        make<RadioGroup>(RadioGroupOptions{.parent = panel.get(), .entries = entries({}, {})});
    for (size_t next = 2; next <= 3; ++next)
        EXPECT_EQ(uneven->getBtnByIndex(next)->position().x,
                  uneven->getBtnByIndex(next - 1)->boundingBox().right() + 10);
}

TEST_F(RadioTest, TellsEachChangeOnce) {
    Calls calls;
    const auto group = make<RadioGroup>(
        RadioGroupOptions{.parent = panel.get(), .entries = entries(), .on_change = note(calls, "change")});
    // Called instead of the change callback when the selected button is chosen again, hence
    // "same2" for the second tap.
    group->curItemByIndex = note(calls, "same");
    tap(group->btn_list[1]);
    tap(group->btn_list[1]);
    // SILENT moves the selection without calling either callback.
    group->setSelectByIndex(3, RadioGroup::SILENT);
    EXPECT_EQ(calls, (Calls{"change1", "change2", "same2"}));
    // An entry without a name is found under its position.
    EXPECT_EQ(group->getSelectedRadio(), group->getBtnByName(3));
    EXPECT_TRUE(group->getBtnByIndex(3)->isSelected());
    EXPECT_FALSE(group->getBtnByIndex(2)->isSelected());

    calls.clear();
    // With the selection cleared, choosing 3 counts as a change again although it was selected
    // before.
    group->unSelectedRadio();
    EXPECT_FALSE(group->getSelectIndex());
    group->setSelectByIndex(3);
    // A position beyond the three buttons is told all the same, and new entries select the first
    // one afresh.
    group->setSelectByIndex(9);
    group->setRadioArray(entries());
    EXPECT_EQ(calls, (Calls{"change3", "change9", "change1"}));
}

TEST_F(RadioTest, ASelectionMadeByTheCallbackStands) {
    const auto group = make<RadioGroup>(RadioGroupOptions{.parent = panel.get(), .entries = entries()});
    group->setChangeItemByIndex([&](std::optional<size_t> position) {
        // Selects again while the selection of 2 is still under way. The inner choice must survive
        // the rest of the outer call, and the test for 2 ends the recursion.
        if (position == 2) group->setSelectByIndex(3);
    });
    group->setSelectByIndex(2);
    EXPECT_EQ(group->getSelectIndex(), 3u);
    EXPECT_FALSE(group->getBtnByIndex(2)->isSelected());
    EXPECT_TRUE(group->getBtnByIndex(3)->isSelected());
}

TEST_F(RadioTest, GroupsAreMadeByNameToo) {
    // Made by name, the group takes plain arguments and a list of tables. The second record is
    // empty and must still give a button.
    const Value made = game.names.get("RadioGroup")["New"](
        panel, 2, 10,
        Table::list({Table::record({{"label", "a"}, {"name", "first"}, {"width", 50}}), Table::record({})}));
    const RadioGroup& group = *made.object<RadioGroup>();
    EXPECT_EQ(group.btn_list.size(), 2u);
    EXPECT_EQ(group.getBtnByName("first"), group.getBtnByIndex(1));
    // Methods reached by name take the object itself as their first argument.
    made["setSelectByIndex"](made, 2, false);
    EXPECT_EQ(made["getSelectIndex"](made), Value(2));
}
