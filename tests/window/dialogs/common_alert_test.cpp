/*
 * Opens alert dialogs, taps them at the centre of their buttons and checks what their actions
 * receive. The actions made by note() write into one list, which taken() reads and empties, so
 * each check sees only the calls since the last one. Time moves only when a test runs the clock,
 * which makes countdowns exact. The tests cover plain, typed and item dialogs, a link, the daily
 * tick and the use by name.
 */
#include "window/fixture.h"

#include "services/features.h"
#include "services/game_net.h"
#include "window/dialogs/common_alert.h"

using namespace quest;

namespace {

struct CommonAlertTest : WindowTest {
    /// Notes what the action gets.
    AlertAction note(const char* name) {
        // The action keeps the pointer to the name and the test itself, so both must outlive it;
        // the names here are literals. A dialog as answer is noted as "confirm dialog", anything
        // else by its text, as in "confirm nothing" or "name Anna".
        return [this, name](Args arguments) {
            const Value& answer = arguments[0];
            calls.push_back(name + std::string(answer.object() ? " dialog" : " " + toText(answer)));
        };
    }
    Calls taken() { return std::exchange(calls, {}); }
    // The cast to a reference throws if the child is not a Label, which fails the test.
    static std::string labelOf(const Handle<Node>& button) {
        return dynamic_cast<Label&>(*button->childByName("label")).text();
    }

    Calls calls;
};

}

TEST_F(CommonAlertTest, ShowsWhatItIsGiven) {
    const auto plain = CommonAlert::show({.message = "Done."});
    settle();
    // The open dialog is listed under 1, the first place.
    EXPECT_EQ(BaseView::winTipsMap()->get(1), Value(plain));
    EXPECT_EQ(plain->root_wnd->parent(), ViewManager::getInstance().dialogue_layer.get());
    EXPECT_EQ(plain->title_label->text(), "提示");
    EXPECT_EQ(labelOf(plain->ok_btn), "確定");
    EXPECT_EQ(plain->ok_btn->position().x, plain->WIDTH / 2 + 16);
    // Without a cancel label there is only the one button.
    EXPECT_FALSE(plain->cancel_btn->isVisible() || plain->close_btn->isVisible());
    plain->setTextString("Really done.");
    EXPECT_EQ(plain->alert_panel->children().size(), 1u) << "in place of the first text";

    const auto full = CommonAlert::show({.message = "Leave?",
                                         .confirm_callback = note("confirm"),
                                         .cancel_label = "No",
                                         .cancel_callback = note("cancel"),
                                         .options = {.title = "Team", .extend_list = {{"one"}, {"two"}}}});
    settle();
    EXPECT_EQ(full->title_label->text(), "Team");
    EXPECT_EQ(full->extend_txt_list.size(), 2u);
    // The cancel action gets the dialog itself. Only the tapped dialog closes, and the plain one
    // below stays until closeAllWin().
    tap(full->cancel_btn);
    EXPECT_EQ(taken(), Calls{"cancel dialog"});
    EXPECT_FALSE(full->isOpen());
    EXPECT_TRUE(plain->isOpen());
    CommonAlert::closeAllWin();
    EXPECT_FALSE(plain->isOpen());
    EXPECT_EQ(CommonAlert::map_list()->length(), 0u);
}

TEST_F(CommonAlertTest, CountsDown) {
    auto dialog = CommonAlert::show({.message = "Again?",
                                     .confirm_callback = note("confirm"),
                                     .options = {.timer = 5, .timer_auto_close = TRUE}});
    // A second counter started by opening again would take two off the label each second and break
    // the sequence below.
    dialog->open(); // comes to the front, and still counts once a second
    for (const char* label : {"確定(5)", "確定(4)", "確定(3)", "確定(2)", "確定(1)"}) {
        EXPECT_EQ(labelOf(dialog->ok_btn), label);
        // While the count runs, a tap on this button must neither answer nor close.
        tap(dialog->ok_btn);
        EXPECT_EQ(taken(), Calls());
        theClock().run(1);
    }
    // When the time is up the dialog confirms by itself and closes. The action then gets nothing
    // in place of the dialog, which tells it apart from a tap.
    EXPECT_EQ(taken(), Calls{"confirm nothing"});
    EXPECT_FALSE(dialog->isOpen());

    dialog = CommonAlert::show({.message = "Again?",
                                .confirm_callback = note("confirm"),
                                .options = {.timer = 2, .pk_status = TRUE}});
    settle();
    // With pk_status the button answers during the count: only half a second of the two has
    // passed.
    tap(dialog->ok_btn);
    EXPECT_EQ(taken(), Calls{"confirm dialog"});
    // Runs past the end of the count, which must not confirm a second time after the tap.
    theClock().run(3);
    EXPECT_EQ(taken(), Calls());

    dialog = CommonAlert::show({.message = "Again?", .options = {.timer = 2, .timer_for = false}});
    EXPECT_FALSE(dialog->timer_id) << "there is no button to count on";
}

TEST_F(CommonAlertTest, TakesTypedText) {
    // The typed text goes to the action as its answer, starting with the one given as desc. Since
    // auto_close is FALSE the dialog stays, and the second tap can send the changed text.
    const auto dialog = CommonAlert::showInputApply({.message = "At most six characters.",
                                                     .confirm_callback = note("name"),
                                                     .auto_close = FALSE,
                                                     .options = {.desc = "Anna"}});
    settle();
    EXPECT_EQ(dialog->alert_txt->position().y, 105 - 30 - 22);
    tap(dialog->ok_btn);
    settle();
    dialog->input_edit->setText("Bert");
    tap(dialog->ok_btn);
    EXPECT_EQ(taken(), (Calls{"name Anna", "name Bert"}));
    EXPECT_TRUE(dialog->isOpen());
}

TEST_F(CommonAlertTest, ShowsItems) {
    const auto four =
        CommonAlert::showItemApply({.message = "Take them?", .items = {{1, 5}, {-1, 1}, {2, 1}, {3, 1}}});
    // The entry with -1 gets no item, so three are made from four.
    EXPECT_EQ(four->item_list.size(), 3u);
    const double width = BackPackItem::Width * 0.9;
    // The entry without an item still keeps its place in the row, so the first two items are two
    // steps apart rather than one.
    EXPECT_NEAR(four->item_list[1]->position().x - four->item_list[0]->position().x, 2 * (width + 40), 1e-9);
    EXPECT_FALSE(four->item_scroll_view->takesTouches());
    const auto five = CommonAlert::showItemApply({.items = {{1, 5}, {2, 1}, {3, 1}, {4, 1}, {5, 1}}});
    // Four entries fit without scrolling; the fifth turns it on.
    EXPECT_TRUE(five->item_scroll_view->takesTouches());
    CommonAlert::closeAllWin();
    // closeAllWin() does not reach dialogs with items, although it closes plain alerts.
    EXPECT_TRUE(four->isOpen());
}

TEST_F(CommonAlertTest, FollowsTheLinkToThePrivileges) {
    VipController::getInstance().openVipMainWindow = [this](bool open, std::optional<int> tab) {
        // A missing tab is noted as 0, so the expected 2 shows that a tab was really passed.
        calls.push_back("vip " + std::to_string(open) + " " + std::to_string(tab.value_or(0)));
    };
    const auto dialog = CommonAlert::show({.message = "<div href=privilege>privileges</div>",
                                           .cancel_callback = note("cancel"),
                                           .type = AlertText::rich});
    settle();
    // The whole message is the link, so a tap on its centre hits it. The window opens first, then
    // the dialog cancels and closes.
    tap(dialog->alert_txt);
    EXPECT_EQ(taken(), (Calls{"vip 1 2", "cancel dialog"}));
    EXPECT_FALSE(dialog->isOpen());
}

TEST_F(CommonAlertTest, RemembersTheDayOfATick) {
    GameNet::getInstance().setServerTime(1.6e9);
    const auto dialog = CommonAlert::show({.message = "Buy?"});
    // Before there is a check box the answer is empty, which is not the same as unticked; from
    // then on it holds a value to read.
    EXPECT_FALSE(dialog->isSelected());
    dialog->showCheckBox("buy");
    settle();
    EXPECT_FALSE(CommonAlert::countIsToday("buy"));
    tap(dialog->check_box);
    EXPECT_TRUE(*dialog->isSelected());
    EXPECT_TRUE(CommonAlert::countIsToday("buy"));
    // Read again because the clock has moved on since the time was set. One day later the tick no
    // longer counts, back on the same day it does, and ticking it off removes it.
    const double now = GameNet::getInstance().getTime();
    GameNet::getInstance().setServerTime(now + 24 * 3600);
    EXPECT_FALSE(CommonAlert::countIsToday("buy"));
    GameNet::getInstance().setServerTime(now);
    tap(dialog->check_box);
    EXPECT_FALSE(CommonAlert::countIsToday("buy"));
}

TEST_F(CommonAlertTest, IsShownByName) {
    const Value type = game.names.get("CommonAlert");
    const Value answer = makeFunction(note("confirm"));
    // By name the arguments go by place, with nothing for those left out: the confirm action comes
    // third and the options last.
    const Value dialog = type["show"]("Leave?", Value(), answer, "No", Value(), type["type"]["rich"], Value(),
                                      Table::record({{"title", "Team"}}));
    settle();
    EXPECT_EQ(toText(dialog["title"]), "Team");
    EXPECT_EQ(dialog["type"], type["type"]["rich"]);
    EXPECT_EQ(type["WIDTH"], Value(572));
    tap(dialog["ok_btn"].object<Node>());
    EXPECT_EQ(taken(), Calls{"confirm dialog"});
}
