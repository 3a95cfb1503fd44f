/*
 * Follows a window through its life: loading resources and layout, opening, animating, hearing
 * events, closing and being released. A test view notes each hook as it runs, and the closing
 * event lands in the same list, so most tests compare one sequence of calls. Others close, release
 * or fail the view from inside a hook and then check that it still leaves the window list and its
 * layer. The last tests drive views by name, with methods set at run time, to check that these
 * replace the built-in ones.
 */
#include "window/fixture.h"

#include "core/events.h"
#include "platform/scene/action.h"
#include "services/event_ids.h"
#include "services/features.h"
#include "value/literal.h"

using namespace quest;

namespace {

// Both animations fade "main" over 0.2 seconds. The fade in starts from 0, so a view that has just
// opened is still invisible, and each animation carries a named event frame.
constexpr std::string_view LAYOUT = R"({
    type = "panel", name = "root", size = {720, 1280},
    {type = "panel", name = "main", size = {720, 1280}, {type = "button", name = "ok", at = {360, 640}, size = {100, 50}},
        {type = "label", name = "title"}},
    animations = {
        ui_start = {main = {opacity = {{0, 0}, {0.2, 255}}}, events = {{0.1, "start_frame"}}},
        ui_end = {main = {opacity = {{0, 255}, {0.2, 0}}}, events = {{0.2, "end_frame"}}},
    },
})";

/// Notes the hooks that run.
struct TestView : BaseView {
    // The hooks hold the fixture's list by reference, so they stay valid as long as the fixture
    // does, even if the view goes earlier.
    explicit TestView(Calls& calls) : calls(calls) {
        layout_name = "test/view";
        const auto note = [&calls](const char* name) { return [&calls, name] { calls.push_back(name); }; };
        preLoadLayoutFile = note("preLoadLayoutFile"), loadComplete = note("loadComplete");
        onEnter = note("onEnter"), onExit = note("onExit");
        load_callback = note("load_callback"), open_callback = note("open_callback");
        register_event = note("register_event"), insertFunc = note("insertFunc");
        // Notes its first argument too, which shows which call of open() the window was opened
        // with.
        openRootWnd = [&calls](Args arguments) { calls.push_back("openRootWnd " + toText(arguments[0])); };
        onEnterAnim = note("onEnterAnim"), onExitAnim = note("onExitAnim");
        close_callback = note("close_callback");
        deleteMe = note("deleteMe"), releaseMem = note("releaseMem");
    }
    Calls& calls;
};

struct BaseViewTest : WindowTest {
    BaseViewTest() {
        // The path is the layout name between "csb/" and ".csb".
        putFile("csb/test/view.csb", LAYOUT);
        GlobalEvent::getInstance().Bind(EventId::CLOSE_BASE_VIEW, [this](Args arguments) {
            // The closing event has to carry the view itself, and anything else is noted as "no
            // view".
            calls.push_back(arguments[0].object<BaseView>() ? "CLOSE_BASE_VIEW" : "no view");
        });
    }
    // Hands over the calls so far and empties the list, so that each check sees only what came
    // after the last one.
    Calls taken() { return std::exchange(calls, {}); }

    Calls calls;
};

}

TEST_F(BaseViewTest, RunsItsHooksInOrder) {
    const auto view = make<TestView>(calls);
    view->text_name_list = {{"title", "Mail"}};
    view->open("first");
    EXPECT_EQ(taken(), (Calls{"preLoadLayoutFile", "loadComplete", "onEnter", "load_callback",
                              "open_callback", "register_event", "openRootWnd first", "insertFunc"}));
    EXPECT_EQ(view->getChildByName<Label>("main/title")->text(), "Mail");
    EXPECT_EQ(view->root_wnd->parent(), ViewManager::getInstance().win_layer.get());
    // The window stands in the middle of 720 by 1280.
    EXPECT_EQ(view->root_wnd->position(), (Point{360, 640}));
    EXPECT_EQ(BaseView::winMap()->get(1), Value(view));

    view->setVisible(false);
    view->open("second");
    EXPECT_TRUE(view->isOpen());
    EXPECT_EQ(taken(), Calls()) << "an open view only comes to the front";

    // A handle does not keep the node alive, so it tells when the root is really gone. That takes
    // one more step of the clock after the close.
    const Handle<Node> root = view->root_wnd;
    view->close();
    EXPECT_EQ(taken(), (Calls{"close_callback", "deleteMe", "onExit", "releaseMem", "CLOSE_BASE_VIEW"}));
    theClock().step();
    EXPECT_FALSE(root);
    EXPECT_EQ(BaseView::winMap()->length(), 0u);
    // A closed view can be opened again as the same object.
    view->open("again");
    EXPECT_TRUE(view->isOpen());
}

TEST_F(BaseViewTest, LoadsItsResourcesFirst) {
    putImage("resource/test/big.png");
    const auto view = make<TestView>(calls);
    view->res_list = {{"resource/test/big.png"}};
    view->open("first");
    // Opening again during the load does nothing: no hook has run yet, and the window opens later
    // with the first argument.
    view->open("second");
    EXPECT_EQ(taken(), Calls());
    finishLoading();
    // The seventh call, as in the order checked in the test above.
    EXPECT_EQ(taken()[6], "openRootWnd first");
    view->close();

    // One that is closed meanwhile never opens.
    const auto closed = make<TestView>(calls);
    closed->res_list = {{"resource/test/other.png"}};
    putImage("resource/test/other.png");
    closed->open();
    closed->close();
    // Drops whatever the close itself noted, so the next check sees only what the finished load
    // sets off.
    taken();
    finishLoading();
    EXPECT_EQ(taken(), Calls());
}

TEST_F(BaseViewTest, LivesFromItsOpeningToItsRelease) {
    // The only reference ends with this statement, so a view that was never opened is gone at
    // once.
    const Handle<BaseView> view = make<TestView>(calls);
    EXPECT_FALSE(view);
    auto opened = make<TestView>(calls);
    const Handle<BaseView> kept = opened;
    opened->open();
    // From here on nothing in the test owns the view. Being open is what keeps it alive, and
    // closing releases it.
    opened = nullptr;
    ASSERT_TRUE(kept);
    kept->close();
    EXPECT_FALSE(kept);
}

TEST_F(BaseViewTest, MayCloseItselfWhileItOpens) {
    // Pointers to members, so the same steps run with each hook in turn.
    for (const auto& hook : {&BaseView::onEnter, &BaseView::load_callback, &BaseView::open_callback,
                             &BaseView::register_event}) {
        const auto view = make<TestView>(calls);
        (*view).*hook = [&view = *view] { view.close(); };
        view->open();
        // The closing event must be the last call: the opening may not go on with its remaining
        // hooks.
        EXPECT_EQ(taken().back(), "CLOSE_BASE_VIEW");
        EXPECT_FALSE(view->isOpen());
        EXPECT_EQ(BaseView::winMap()->length(), 0u);
    }
}

TEST_F(BaseViewTest, MayCloseItselfWhileItOpensWithAnExitAnimation) {
    for (const auto& hook : {&BaseView::onEnter, &BaseView::open_callback, &BaseView::insertFunc}) {
        const auto view = make<TestView>(calls);
        view->is_csb_action = true;
        (*view).*hook = [&view = *view] { view.close(); };
        view->open();
        // The view leaves the window list at once, while its root stays until the exit animation
        // has ended.
        EXPECT_EQ(BaseView::winMap()->length(), 0u);
        settle();
        EXPECT_EQ(taken().back(), "CLOSE_BASE_VIEW") << "the enter animation must not cut the exit short";
        EXPECT_FALSE(view->root_wnd);
    }
}

TEST_F(BaseViewTest, MayBeReleasedAtTheEndOfItsExitAnimation) {
    auto view = make<TestView>(calls);
    const Handle<BaseView> kept = view;
    view->is_csb_action = true;
    // Captures the view by plain reference, because an owning one inside its own hook would keep
    // the view alive for good.
    view->onExitAnim = [&view = *view] { view.DeleteMe(); };
    view->open();
    // Empties the test's reference before the call, so that releasing the view in the hook can
    // really free it.
    std::exchange(view, nullptr)->close();
    settle();
    EXPECT_FALSE(kept);
}

TEST_F(BaseViewTest, ClosesAtOnceWhereItsExitAnimationCannotPlay) {
    // This node is in no scene, so animations below it would never advance. The close has to
    // finish without waiting, hence no settle() before the checks.
    const auto elsewhere = make<Node>();
    const auto view = make<TestView>(calls);
    view->is_csb_action = true;
    view->setParent(elsewhere.get());
    view->open();
    view->close();
    EXPECT_EQ(taken().back(), "CLOSE_BASE_VIEW");
    EXPECT_TRUE(elsewhere->children().empty());
}

TEST_F(BaseViewTest, ACloseFinishesWhicheverHookFails) {
    for (const auto& hook : {&BaseView::onExitAnim, &BaseView::close_callback, &BaseView::deleteMe,
                             &BaseView::onExit, &BaseView::releaseMem}) {
        for (const bool animated : {false, true}) {
            // Without animations onExitAnim does not run, so there would be no failure to test.
            if (hook == &BaseView::onExitAnim && !animated) continue;
            // The sound view shows that an error in one view does not keep closeAllView from
            // closing the other.
            const auto broken = make<TestView>(calls), sound = make<TestView>(calls);
            broken->is_csb_action = animated;
            (*broken).*hook = [] { error("broken"); };
            broken->open();
            sound->open();
            log.clear();
            BaseView::closeAllView();
            settle();
            EXPECT_EQ(std::ranges::count(taken(), "CLOSE_BASE_VIEW"), 2);
            // The failed view must have lost its root and also its closing mark.
            EXPECT_FALSE(broken->root_wnd || broken->is_closeing);
            EXPECT_TRUE(ViewManager::getInstance().win_layer->children().empty());
            EXPECT_GT(std::ranges::count(log, "broken"), 0);
        }
    }
}

TEST_F(BaseViewTest, ClosedAtOnceItLeavesTheMainSceneShown) {
    bool main_scene = true;
    MainSceneController::getInstance().handleSceneStatus = [&](bool shown) { main_scene = shown; };
    const auto view = make<TestView>(calls);
    view->is_csb_action = true;
    view->open();
    // Closed before the enter animation could finish. Whatever the opening still had to do to the
    // main scene must not come after the close and leave it hidden.
    view->close();
    settle();
    EXPECT_TRUE(main_scene);
}

TEST_F(BaseViewTest, GoesOnAfterAnErrorInItsOpenCallback) {
    const auto view = make<TestView>(calls);
    view->open_callback = [] { error("broken"); };
    view->open();
    EXPECT_TRUE(view->isOpen());
    // insertFunc is the last hook of an opening, so the steps after the failed one did run.
    EXPECT_EQ(calls.back(), "insertFunc");
}

TEST_F(BaseViewTest, PlaysTheAnimationsOfItsLayout) {
    const auto view = make<TestView>(calls);
    view->is_csb_action = true;
    view->open();
    // The first key of the fade applies at once, before any time has passed.
    EXPECT_EQ(view->getChildByName("main")->opacity(), 0);
    taken();
    settle();
    EXPECT_EQ(taken(), Calls{"onEnterAnim"});
    EXPECT_EQ(view->getChildByName("main")->opacity(), 255);

    view->close();
    // A second close during the exit animation is ignored, and the hooks below run once.
    view->close();
    EXPECT_EQ(taken(), Calls());
    // Off the list at once, yet visible until the fade has ended. The closing hooks wait for that.
    EXPECT_EQ(BaseView::winMap()->length(), 0u);
    EXPECT_TRUE(view->getVisible());
    settle();
    EXPECT_EQ(taken(),
              (Calls{"onExitAnim", "close_callback", "deleteMe", "onExit", "releaseMem", "CLOSE_BASE_VIEW"}));
}

TEST_F(BaseViewTest, HearsEventsWhileItIsOpen) {
    const auto view = make<TestView>(calls);
    int heard = 0;
    view->register_event = [&] {
        view->addGlobalEvent("event", [&](Args arguments) { heard += int(arguments[0].integer()); });
        // A second binding of the same event is ignored. Had it replaced the first, heard would
        // turn to -100.
        view->addGlobalEvent("event", [&](Args) { heard = -100; });
    };
    view->open();
    GlobalEvent::getInstance().Fire("event", 3);
    EXPECT_EQ(heard, 3);
    view->close();
    // Closing unbinds the events, so the count stays at 3.
    GlobalEvent::getInstance().Fire("event", 3);
    EXPECT_EQ(heard, 3);
}

TEST_F(BaseViewTest, FindsAndBindsWhatIsInItsLayout) {
    struct BoundView : TestView {
        explicit BoundView(Calls& calls) : TestView(calls) {
            // Maps a path in the layout to pairs of event and method name. No method is set for
            // "onOther", and that entry must not disturb the other.
            BIND_TOUCH_EVENTS = {{"main/ok", {{"click", "onOk"}, {"other", "onOther"}}}};
        }
    };
    const auto view = make<BoundView>(calls);
    view->set("onOk", makeFunction([this](const Value& self, const Value& event) {
                  calls.push_back(toText(event["name"]) + (self.object() ? " ok" : ""));
              }));
    // Binding needs the loaded layout, so it throws on a view that is not open yet.
    EXPECT_THROW(view->createResoueceBinding(view->BIND_TOUCH_EVENTS.items()), Error);
    view->open();
    taken();
    tap(view->getChildByName("main/ok"));
    EXPECT_EQ(taken(), Calls{"ended ok"});

    log.clear();
    // A missing last part of a path is silent, while a missing part on the way to it is logged
    // with the whole path.
    EXPECT_FALSE(view->getChildByName("main/none"));
    EXPECT_EQ(log, Calls());
    EXPECT_FALSE(view->getChildByName("none/ok"));
    EXPECT_EQ(log, Calls{"node: none/ok"});
}

TEST_F(BaseViewTest, CanBeMadeWhileTheProgramRuns) {
    // Derives a class from BaseView at run time. What is set on the type serves as the methods of
    // its instances, with the instance as first argument.
    const Value type = game.names.get("BaseClass")(game.names.get("BaseView"));
    type.object()->set(
        "__init", makeFunction([](const Value& self) { self.object()->set("layout_name", "test/view"); }));
    type.object()->set("openRootWnd", makeFunction([this](const Value& self, const Value& mail) {
                           calls.push_back(toText(self["layout_name"]) + " " + toText(mail));
                       }));
    const Value view = type["New"]();
    view.object()->set("close_callback", makeFunction([this](const Value& self) {
                           // The hook must still find the root window, which goes only after it
                           // has run.
                           calls.push_back(self["root_wnd"].isNothing() ? "no root" : "closing");
                       }));
    view["open"](view, 7);
    EXPECT_EQ(taken(), Calls{"test/view 7"});
    view["close"](view);
    EXPECT_EQ(taken(), (Calls{"closing", "CLOSE_BASE_VIEW"}));
}

TEST_F(BaseViewTest, WhoeverClosesItCallsTheCloseOfItsClass) {
    const Value base = game.names.get("BaseView"), type = game.names.get("BaseClass")(base);
    bool fails = false;
    type.object()->set("close", makeFunction([&](const Value& self, const Value& by_other) {
                           calls.push_back(by_other ? "close by other" : "close");
                           if (fails) error("a slip");
                           // The override has to call the base class's close, for that is what
                           // really closes the window.
                           base["close"](self, by_other);
                       }));
    const auto open = [&](int win_type) {
        const Ref<BaseView> view = type["New"]().object<BaseView>();
        view->is_full_screen = false;
        view->win_type = win_type;
        view->open();
        settle();
        return view;
    };

    // The close button goes through the overridden close, without the mark for being closed by
    // another.
    tap(open(WinType::Big)->close_btn);
    EXPECT_EQ(taken(), (Calls{"close", "CLOSE_BASE_VIEW"}));
    // Opening the big window closes the small one below it, again through the close of its class.
    open(WinType::Mini), open(WinType::Big);
    EXPECT_EQ(taken(), (Calls{"close", "CLOSE_BASE_VIEW"})) << "the small one below";
    BaseView::closeAllView();
    EXPECT_EQ(taken(), (Calls{"close by other", "CLOSE_BASE_VIEW"}));

    // From now on the override throws before it reaches the base class, so the view itself never
    // closes its window. closeAllView must finish the job and go on to the next one.
    fails = true;
    open(WinType::Big), open(WinType::Big);
    BaseView::closeAllView();
    EXPECT_EQ(taken(), (Calls{"close by other", "CLOSE_BASE_VIEW", "close by other", "CLOSE_BASE_VIEW"}))
        << "an error leaves no window open";
}

TEST_F(BaseViewTest, SharesItsListsWithThoseWhoChangeThemByName) {
    putImage("resource/test/big.png");
    const Value view = make<BaseView>();
    // Changes the view's own list in place: the image is loaded only if the view reads this very
    // table.
    view["res_list"].table()->append(Table::record({{"path", "resource/test/big.png"}}));
    const auto tabs = make<Table>();
    view.object()->set("tab_info_list", tabs);
    // Appended after the table was handed over, so a copy taken at that time would miss the tab.
    tabs->append(Table::record({{"label", "Runes"}, {"index", 7}}));
    view["open"](view);
    finishLoading();
    EXPECT_TRUE(theTextures().find("resource/test/big.png"));
    // Tab buttons are stored under the index in their record, here 7, not under their place in the
    // list.
    EXPECT_EQ(view["tab_btn_list"][7]["label"]["text"], Value("Runes"));
}
