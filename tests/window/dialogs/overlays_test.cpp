/*
 * Checks the smaller windows and overlays, the widgets built from a layout file and the movements
 * of nodes. Most tests open something, tap it or step the clock, and look at the nodes that
 * result. Several of them close or delete twice on purpose, because that must neither call back
 * too often nor release what others still use.
 */
#include "window/fixture.h"

#include "platform/scene/action.h"
#include "services/features.h"
#include "value/literal.h"
#include "window/dialogs/common_explain_window.h"
#include "window/dialogs/error_message.h"
#include "window/dialogs/pop_wait.h"
#include "window/view/action_help.h"
#include "window/view/ui_template.h"

using namespace quest;

using WindowNamesTest = WindowTest;
using ErrorMessageTest = WindowTest;
using PopWaitTest = WindowTest;
using CommonExplainWindowTest = WindowTest;
using UITemplateTest = WindowTest;

TEST_F(WindowNamesTest, EveryWindowIsMadeByName) {
    for (const char* name :
         {"CommonUI", "BaseView", "CommonAlert", "CommonExplainWindow", "PopWait", "UITemplate"}) {
        const Value window = game.names.get(name)["New"]();
        ASSERT_TRUE(window.object()) << name;
        // Walks over the fields without using them, to show that each can be reached on a window
        // that was never opened.
        window.object()->each([](const Value&, const Value&) {});
        // Only some of these have a DeleteMe; it takes the window itself as its argument.
        if (const Value end = window["DeleteMe"]) end(window);
    }
    // Arguments of New end up in fields. The 0 for auto_close must stay a number and not turn into
    // nothing, hence "Team0".
    const Value alert = game.names.get("CommonAlert")["New"](2, "Team", 0);
    EXPECT_EQ(toText(alert["title_str"]) + toText(alert["auto_close"]), "Team0");
}

TEST_F(ErrorMessageTest, ShowsOneMessageAtATime) {
    int closed = 0;
    ErrorMessage* window = ErrorMessage::show("first", true);
    ASSERT_TRUE(window);
    window->setCloseCallBack([&] { ++closed; });
    // The second argument of show() turns scrolling off. It holds for that message only, since the
    // third one scrolls again.
    EXPECT_FALSE(window->scroll_view->takesTouches());
    // While a message is open, a further one is turned down with a null pointer and the text
    // stays.
    EXPECT_FALSE(ErrorMessage::show("second"));
    EXPECT_EQ(window->error_txt->text(), "first");
    tap(window->close_btn);
    EXPECT_FALSE(window->root_wnd->isVisible());
    ASSERT_TRUE(ErrorMessage::show("third"));
    // The pointer from the first message is still good here: closing hides the window, and the
    // next message uses it again.
    EXPECT_TRUE(window->scroll_view->takesTouches());
    window->close();
    // The window was closed twice, but the callback belongs to the first message and runs once.
    EXPECT_EQ(closed, 1);
}

TEST_F(ErrorMessageTest, ScrollsThroughAWholeText) {
    std::string text;
    for (int line = 0; line < 200; ++line)
        text += "a line that is much longer than the window is wide, and so takes two lines of it\n";
    const ErrorMessage& window = *ErrorMessage::show(text);
    const Rect label = window.error_txt->boundingBox();
    EXPECT_EQ(label.width, 570);
    // The label must lie within the scrolled area at both ends, or the first or last lines could
    // not be reached.
    EXPECT_GE(label.y, 0);
    EXPECT_LE(label.top(), window.scroll_view->innerSize().height);
}

TEST_F(PopWaitTest, StopsEveryTouch) {
    const auto below = make<Layout>(Size{720, 1280});
    int touches = 0;
    below->setTouchEnabled(true);
    below->on_touch = [&](Node&, Touch&) { ++touches; };
    Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
    layer.addChild(below);
    for (const bool transparent : {false, true}) {
        const auto wait = make<PopWait>(transparent);
        EXPECT_TRUE(wait->isShow());
        // Added to the same layer after the node below, so it lies on top. Both the dark and the
        // transparent kind must catch the tap.
        wait->show(layer);
        theTouches().tap({10, 10});
        EXPECT_EQ(touches, 0);
        wait->dismiss();
        // The second call must do no harm. By the next step of the clock the overlay has left its
        // parent.
        wait->dismiss();
        EXPECT_FALSE(wait->isShow());
        theClock().step();
        EXPECT_FALSE(wait->parent());
    }
    // The same tap now gets through, which proves that the node could hear touches all along and
    // the zeros above mean something.
    theTouches().tap({10, 10});
    EXPECT_GT(touches, 0);
}

TEST_F(CommonExplainWindowTest, BuildsABlockAFrame) {
    int asked = 0;
    // Declared before it is made because the callback refers to it, and the callback runs only
    // after the assignment.
    Ref<CommonExplainWindow> window;
    window = make<CommonExplainWindow>([&](bool open) {
        EXPECT_FALSE(open);
        ++asked;
        // Closing from within the callback calls back once more and must stop there. The tap asks
        // first and the closing second, so the count ends at 2.
        window->close();
    });
    window->open(readLiteral(
        R"({{id = 1, title = "One", desc = "text"}, {id = 2, title = " ", desc = "text"}, {id = 3, desc = ""}})"));
    EXPECT_EQ(window->title_label->text(), "規則");
    // A title of only a space gives a block without a bar, whereas a missing title still gets one.
    const std::vector<size_t> bars = {1, 0, 1};
    for (size_t blocks = 0; blocks < 3; ++blocks) {
        EXPECT_EQ(window->cache_list.size(), blocks);
        // Each step of the clock adds exactly one block, so a long text does not hold up a single
        // frame.
        theClock().step();
        ASSERT_EQ(window->cache_list.size(), blocks + 1);
        EXPECT_EQ(window->cache_list.back()->children().size(), 1 + bars[blocks]);
    }
    EXPECT_EQ(window->cache_list[0]->position().y, window->scroll_view->innerSize().height);
    // Blocks are placed by their top edge: the next one starts 30 below the bottom of the one
    // before.
    EXPECT_EQ(window->cache_list[1]->position().y,
              window->cache_list[0]->position().y - window->cache_list[0]->contentSize().height - 30);
    tap(window->close_btn);
    EXPECT_FALSE(window->isOpen());
    EXPECT_EQ(asked, 2) << "by the button, and by the closing itself";
}

TEST_F(CommonExplainWindowTest, LinksTheSummonPoolsToTheirPreview) {
    std::vector<double> opened;
    SeerpalaceController::getInstance().openSeerpalacePreviewWindow = [&](bool, double id, int) {
        opened.push_back(id);
    };
    const auto window = make<CommonExplainWindow>([](bool) {}, "Summon", true);
    window->open(readLiteral(
        R"({{id = 1, title = "a", desc = ""}, {id = 5, title = "b", desc = ""}, {id = 6, title = "c", desc = ""}})"));
    // Long enough for all three blocks, which come one to a frame.
    theClock().run(0.1);
    const auto barOf = [&](int block) { return window->cache_list[block]->children().back(); };
    EXPECT_EQ(barOf(0)->children().size(), 1u);
    // Of the three only the block with id 5 gets an icon beside its title.
    ASSERT_EQ(barOf(1)->children().size(), 2u);
    EXPECT_EQ(barOf(2)->children().size(), 1u);
    const Ref<Node> icon = barOf(1)->children().back();
    tap(icon);
    // The icon and the node inside it each open the preview, so the id is noted twice.
    tap(icon->children().front());
    EXPECT_EQ(opened, (std::vector<double>{5, 5}));
}

TEST_F(UITemplateTest, SharesWhatWasReadFromTheLayout) {
    const auto put = [&](std::string_view name) {
        putFile("csb/test.csb", R"({name = ")" + std::string(name) + R"("})");
    };
    const auto parent = make<Node>();
    const auto create = [&] {
        const auto widget = make<UITemplate>();
        widget->InitTemplateInfo(parent.get(), "csb/test.csb");
        return widget;
    };
    put("old");
    const auto first = create();
    put("new");
    const auto second = create();
    // The file has changed, but the first widget still holds what was read, so the second gets the
    // old content with nodes of its own.
    EXPECT_EQ(second->root_wnd->name(), "old");
    EXPECT_NE(first->root_wnd, second->root_wnd);
    EXPECT_EQ(parent->children().size(), 2u);
    first->DeleteMe();
    // Deleting twice may give up only one hold. If it counted twice, the second widget's hold
    // would be lost and the next one would read "new".
    first->DeleteMe();
    EXPECT_EQ(create()->root_wnd->name(), "old") << "the second one is still there";
    second->DeleteMe();
}

TEST_F(UITemplateTest, RemembersWhetherItWasEnabled) {
    putFile("csb/test.csb", "{}");
    const auto widget = make<UITemplate>();
    widget->InitTemplateInfo(nullptr, "csb/test.csb");
    for (const bool enabled : {true, false}) {
        widget->setEnabled(enabled);
        widget->setVisible(false);
        // Hiding also disables the widget, and showing it again must bring back the state set
        // before rather than always enable it.
        EXPECT_FALSE(widget->root_wnd->isEnabled());
        widget->setVisible(true);
        EXPECT_EQ(widget->root_wnd->isEnabled(), enabled);
    }
}

// Follows each movement at chosen moments. The times given to after() add up, so 0.15 and then
// 0.05 look at the node 0.2 seconds after the start.
TEST(ActionHelp, MovesNodes) {
    Game game;
    const auto scene = make<Scene>();
    theScreen().run(scene);
    const auto node = make<Node>();
    scene->addChild(node);
    node->setPosition({100, 50});
    const auto after = [&](double seconds) {
        theClock().run(seconds);
        return node->position();
    };

    ActionHelp::itemUpAction(node.get());
    // The node jumps 400 to the left and turns invisible at once, then fades in and slides back to
    // where it stood.
    EXPECT_EQ(node->position(), (Point{-300, 50}));
    EXPECT_EQ(node->opacity(), 0);
    after(0.15);
    EXPECT_EQ(node->opacity(), 255);
    EXPECT_EQ(after(0.05), (Point{100, 50}));

    bool called = false;
    ActionHelp::MoveAction(node.get(), {10, 20}, 0.1, [&] { called = true; });
    EXPECT_EQ(after(0.1), (Point{10, 20}));
    // After reaching its goal the node hops up by 5 and comes back, and the callback has run by
    // the end of that.
    EXPECT_EQ(after(0.1), (Point{10, 25}));
    EXPECT_EQ(after(0.1), (Point{10, 20}));
    EXPECT_TRUE(called);

    ActionHelp::itemScaleAction(node.get());
    EXPECT_EQ(node->scaleX(), 0.3);
    after(0.2);
    EXPECT_EQ(node->opacity(), 255);
    after(0.1);
    // The scale is reached by adding up steps, so it is compared with a small tolerance.
    EXPECT_NEAR(node->scaleX(), 1, 1e-9);
    // A null node must be accepted without a crash.
    ActionHelp::itemOpacityAction(nullptr);
}
