/*
 * Opens a BaseView by code, taps its close button and tabs as a player would, and checks what
 * shows and which callbacks ran. The fixture hooks the view's callbacks and the game's message
 * function, so that both write into one list in the order they happen. The view opens once its
 * background has loaded, so the tests finish loading and let animations settle before they tap.
 */
#include "window/fixture.h"

#include "platform/nodes/scroll_view.h"
#include "services/feature_functions.h"

using namespace quest;

namespace {

struct StandardFrameTest : WindowTest {
    StandardFrameTest() {
        FeatureFunctions::getInstance().message = [this](std::string_view text) { calls.emplace_back(text); };
        view->selectedTabCallBack = [this](int index) { calls.push_back("tab " + std::to_string(index)); };
        // Logs a different word if the view has already closed, so expecting "beforeClose" also
        // proves that the callback runs while the view is still open.
        view->beforeClose = [this] { calls.push_back(view->isOpen() ? "beforeClose" : "closed"); };
    }
    void open() {
        view->open();
        finishLoading();
        settle();
    }
    void tapTab(int index) { tap(view->tab_btn_list.at(index)->button); }
    // Empties the list while reading it, so a check sees just the calls since the last one.
    Calls taken() { return std::exchange(calls, {}); }

    Calls calls;
    const Ref<BaseView> view = make<BaseView>();
};

}

TEST_F(StandardFrameTest, ClosesByItsButton) {
    view->title_str = "Bag";
    view->open();
    EXPECT_FALSE(view->isOpen()) << "its background is still loading";
    finishLoading();
    ASSERT_TRUE(view->isOpen());
    EXPECT_TRUE(view->background->isVisible());
    EXPECT_EQ(view->title_label->text(), "Bag");
    settle();
    tap(view->close_btn);
    EXPECT_EQ(taken(), Calls{"beforeClose"});
    EXPECT_FALSE(view->isOpen());
}

TEST_F(StandardFrameTest, MayBeClosedBeforeItCloses) {
    Ref<BaseView> other = make<BaseView>();
    // Drops the test's own Ref while the tap is still being handled; the temporary from
    // std::exchange holds the view until close() returns.
    other->beforeClose = [&] { std::exchange(other, nullptr)->close(); };
    other->open();
    finishLoading();
    settle();
    const Handle<BaseView> gone = other;
    tap(other->close_btn);
    EXPECT_FALSE(gone);
}

TEST_F(StandardFrameTest, ASmallOneClosesByATapBesideIt) {
    view->is_full_screen = false;
    view->show_close_btn = false;
    open();
    EXPECT_FALSE(view->close_btn->isVisible());
    theTouches().tap({360, 640});
    EXPECT_TRUE(view->isOpen());
    theTouches().tap({360, 1270});
    EXPECT_FALSE(view->isOpen());
    // Closing by a tap outside doesn't run beforeClose, which would have logged a word here.
    EXPECT_EQ(taken(), Calls());
}

TEST_F(StandardFrameTest, SelectsTabsByTheirIndex) {
    // With this list the buttons are keyed by the second value, not by place: "Items" is at 3 and
    // "Runes" at 1.
    view->tab_info_list = {{"Items", 3}, {"Runes", 1, false, "too early"}};
    view->tab_info_list2 = {{"ignored", 9}};
    open();
    tapTab(3);
    tapTab(3);
    tapTab(1);
    EXPECT_EQ(taken(), (Calls{"tab 3", "too early"}));
    EXPECT_TRUE(view->cur_selected->select_bg->isVisible());
    EXPECT_FALSE(view->main_panel->descendant("tab_btn_3")->isVisible());

    view->setTabBtnTouchStatus(true, 1);
    tapTab(1);
    EXPECT_EQ(taken(), Calls{"tab 1"});
    EXPECT_FALSE(view->tab_btn_list.at(3)->select_bg->isVisible());
    view->setSelecteTab(7);
    EXPECT_EQ(view->cur_selected->index, 1) << "there is no such tab";

    const TabButton& tab = *view->tab_btn_list.at(3);
    view->setTabTipsII(2, 3);
    EXPECT_TRUE(tab.tips->isVisible() && tab.red_num->isVisible());
    // A negative count hides the badge but leaves the text of the last count in it.
    view->setTabTipsII(-1, 3);
    EXPECT_FALSE(tab.tips->isVisible() || tab.red_num->isVisible());
    EXPECT_EQ(tab.red_num->text(), "2");
}

TEST_F(StandardFrameTest, RowsOfTabsScroll) {
    // With this list the buttons are keyed by place, counted from 1, while the callback gets the
    // second value: a tap on the third button reports "tab 7". "Two", which has neither flag nor
    // message, reports nothing.
    view->tab_info_list2 = {
        {"One", 1, true}, {"Two", 2}, {"Three", 7, true}, {"Four", 4, false, "too early"}, {"Five", 5, true}};
    open();
    tapTab(2);
    tapTab(3);
    tapTab(4);
    EXPECT_EQ(taken(), (Calls{"tab 7", "too early"}));
    const Handle<Node> first = view->tab_btn_list.at(1)->button, third = view->tab_btn_list.at(3)->button;
    const double width = first->contentSize().width;
    EXPECT_EQ(third->position().x, first->position().x + 2 * (width + 5));
    const auto& tabs = dynamic_cast<ScrollView&>(*view->main_panel->childByName("tab_container"));
    // Five tabs with four gaps of 5 between them.
    EXPECT_EQ(tabs.innerSize().width, width + 4 * (width + 5));

    // The part of the row that doesn't fit, which is as far as the content moves left to bring the
    // last tab into view.
    const double hidden = tabs.innerSize().width - tabs.contentSize().width;
    view->setSelecteTab(5);
    settle();
    EXPECT_EQ(tabs.content().position().x, -hidden) << "the selected tab can be read";
    view->setSelecteTab(1);
    settle();
    EXPECT_EQ(tabs.content().position().x, 0);
}
