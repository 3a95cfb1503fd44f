/*
 * Taps a CommonNumBar and the number pad it opens, and checks the number, its limits and what is
 * reported. Changes of the number and messages to the player go into one list, so their order is
 * checked too; the pad's own actions go to a second handler. The bar sits on the UI layer, and
 * tapping its middle opens the pad.
 */
#include "window/fixture.h"

#include "services/feature_functions.h"
#include "window/widgets/common_num_bar.h"

using namespace quest;

namespace {

constexpr std::string_view MOST_TYPED = "單次輸入已達最大數量";

struct CommonNumBarTest : WindowTest {
    CommonNumBarTest() {
        ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG).addChild(bar);
        bar->setPosition({270, 600});
        bar->addChangeEventListener([this](double num) { calls.push_back(toText(num)); });
        FeatureFunctions::getInstance().message = [this](std::string_view text) { calls.emplace_back(text); };
    }
    void openPad() { theTouches().tap(bar->toWorld({90, 10})); }
    /// The keys by their places, row by row.
    void press(int key) {
        // Maps a key to its button: 1 to 9 are the first nine, so 5 is btn_list[4], while 0 is
        // btn_list[10].
        constexpr int PLACES[] = {10, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 11};
        tap(bar->number_type->btn_list[PLACES[key]]);
    }
    // Plus and minus lie on either side of the middle at 90: offsets of 118 and -118 tap at x 208
    // and -28.
    void tapStep(double offset) { theTouches().tap(bar->toWorld({90 + offset, 25})); }

    Calls calls;
    Ref<CommonNumBar> bar = make<CommonNumBar>();
};

}

TEST_F(CommonNumBarTest, ThePadTypesTheNumber) {
    bar->setMaxSuffix(50);
    bar->suffix_str = 50;
    bar->setNum(7);
    Calls actions;
    bar->registerHandle(
        [&](std::string_view action, double num) { actions.push_back(std::string(action) + toText(num)); });
    openPad();
    // Holding the first pad keeps its address taken, so a new pad couldn't pass for it.
    const Ref<Node> pad = bar->number_type.get();
    openPad();
    EXPECT_EQ(pad, bar->number_type.get()) << "only one at a time";
    // Opening the pad sets the number to 0, so typing starts afresh.
    EXPECT_EQ(calls, (Calls{"7", "0"}));
    EXPECT_EQ(bar->getLabel()->text(), "0/50");

    calls.clear();
    for (const int key : {1, 2, 3, 4}) press(key);
    // 123 is over 50, so the message comes first and the number becomes 50; the 4 then overshoots
    // again.
    EXPECT_EQ(calls, (Calls{"1", "12", std::string(MOST_TYPED), "50", std::string(MOST_TYPED), "50"}));
    // One more than the two digits of 50 need: the number stops at 0. Deleting reports no action,
    // as the list below shows.
    press(Numerickeyboard::DELETE);
    press(Numerickeyboard::DELETE);
    press(Numerickeyboard::DELETE);
    EXPECT_EQ(bar->getLabel()->text(), "0/50");
    press(0);
    press(5);
    press(Numerickeyboard::CONFIRM);
    EXPECT_FALSE(bar->number_type);
    EXPECT_EQ(actions, (Calls{"push1", "push12", "push50", "push50", "push0", "push5", "enter5"}));

    actions.clear();
    openPad();
    // Copied, because the call removes the pad that owns the original.
    const Numerickeyboard::Callback report = bar->number_type->callBack;
    report(Numerickeyboard::CLOSE);
    EXPECT_FALSE(bar->number_type);
    EXPECT_EQ(actions, Calls());
}

TEST_F(CommonNumBarTest, PlusAndMinusKeepToTheLimits) {
    struct Case {
        std::optional<double> most, most_used;
        double from;
        Calls expected;
    };
    const std::string most_used = "單次最大操作數量為5個！", most_typed(MOST_TYPED);
    // Reaching most_used gives its message already at the step from 4 to 5. It counts just when
    // most is set too, and when it lies above most, plus stops at most without a message.
    for (const Case& limits : std::vector<Case>{{10, 5, 4, {most_used, "5"}},
                                                {10, 5, 5, {most_used, "5"}},
                                                {10, 20, 10, {"10"}},
                                                {10, {}, 10, {most_typed, "10"}},
                                                {{}, 5, 5, {"6"}},
                                                {{}, {}, 99, {"100"}}}) {
        bar->max_suffix_num = limits.most;
        bar->max_use_num = limits.most_used;
        bar->setNum(limits.from);
        calls.clear();
        tapStep(118);
        EXPECT_EQ(calls, limits.expected);
    }
    bar->setNum(1);
    tapStep(-118);
    tapStep(-118);
    EXPECT_EQ(bar->getNum(), 0);
    bar->setMinSuffix(1);
    tapStep(-118);
    EXPECT_EQ(bar->getNum(), 1);
}

TEST_F(CommonNumBarTest, ThePadStaysOnTheScreen) {
    const auto pad = make<Numerickeyboard>();
    struct Case {
        Point beside, corner;
    };
    // The corner is normally 10 to the right and 10 below the point: 100, 1200 gives 110, 1190.
    // Near the right edge x goes back to 234 instead of 610, and near the bottom y is raised to
    // 339 instead of 90.
    for (const Case& place :
         {Case{{100, 100}, {110, 339}}, Case{{600, 100}, {234, 339}}, Case{{100, 1200}, {110, 1190}}}) {
        CommonNumBar::adjustTipsPosition(*pad, place.beside);
        EXPECT_EQ(pad->position(), place.corner);
    }
    openPad();
    const Handle<Node> own = bar->number_type;
    // The fixture still holds the bar, so it is leaving the layer that takes the pad away, not the
    // end of the bar.
    bar->removeFromParent();
    theClock().step();
    EXPECT_FALSE(own) << "it goes with its bar";
}
