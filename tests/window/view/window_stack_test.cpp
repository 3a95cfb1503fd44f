/*
 * Opens windows of different types over each other and checks which of them still show, how they
 * are linked, and when the scenes behind them are hidden. The windows get a bare node as their
 * root, so nothing has to load and they are open as soon as open() returns. The fixture keeps the
 * last visibility reported for the main and the battle scene, and reads the window stack through
 * BaseView::winMap(). Hiding a scene takes a moment of clock time, while showing it again is
 * immediate.
 */
#include "window/fixture.h"

#include "services/battle_services.h"
#include "services/features.h"

using namespace quest;

namespace {

struct WindowStackTest : WindowTest {
    WindowStackTest() {
        MainSceneController::getInstance().handleSceneStatus = [this](bool shown) { main_scene = shown; };
        BattleController::getInstance().handleBattleSceneStatus = [this](bool shown) {
            battle_scene = shown;
        };
    }

    Ref<BaseView> open(int win_type, bool is_before_battle = false) {
        const auto view = make<BaseView>();
        view->win_type = win_type;
        view->is_before_battle = is_before_battle;
        // Captures a plain reference, not a Ref: a view whose own callback held a Ref to it would
        // never be freed.
        view->createRootWnd = [&view = *view] { view.root_wnd = make<Node>(); };
        view->is_use_csb = false;
        view->open();
        return view;
    }
    // From the bottom window to the top one, so back() is the one opened last.
    static std::vector<Ref<BaseView>> stack() {
        return fromValue<std::vector<Ref<BaseView>>>(BaseView::winMap());
    }
    using Stack = std::vector<Ref<BaseView>>;

    bool main_scene = true, battle_scene = true;
};

}

TEST_F(WindowStackTest, HidesAndRevealsTheWindowBelow) {
    // What opens over what, and whether the lower one still shows.
    const struct {
        int below, above;
        bool shows;
    } cases[] = {
        {WinType::Big, WinType::Big, false},  {WinType::Full, WinType::Big, true},
        {WinType::Big, WinType::Full, false}, {WinType::Big, WinType::Mini, true},
        {WinType::Mini, WinType::Mini, true}, {WinType::Full, WinType::Tips, true},
    };
    // Each pair is opened twice over: a plain close() of the upper window reveals the lower one,
    // while close(true) leaves it as it was.
    for (const auto& [below, above, shows] : cases) {
        const auto lower = open(below), upper = open(above);
        EXPECT_EQ(lower->isOpen(), shows) << below << " " << above;
        upper->close();
        EXPECT_TRUE(lower->isOpen()) << below << " " << above;
        const auto other = open(above);
        other->close(true);
        EXPECT_EQ(lower->isOpen(), shows) << "told to leave it hidden";
        lower->close();
        // A window left over would change the result of the next pair, so the test stops here.
        ASSERT_EQ(stack(), Stack());
    }
}

TEST_F(WindowStackTest, ClosesASmallWindowUnderABiggerOne) {
    // The big window closes the mini one for good instead of hiding it, and is then linked
    // directly to the full one, which stays visible.
    const auto full = open(WinType::Full), mini = open(WinType::Mini), big = open(WinType::Big);
    EXPECT_FALSE(mini->isOpen());
    EXPECT_EQ(stack(), (Stack{full, big}));
    EXPECT_EQ(full->next_win, big);
    EXPECT_EQ(big->top_win, full);
    EXPECT_TRUE(full->isOpen());
}

TEST_F(WindowStackTest, LinksTheNeighboursOfAClosedWindow) {
    // Closing the middle window reveals the lowest even with a Big one on top, but not with a Full
    // one; the links join the outer two in both cases.
    for (const int last : {WinType::Big, WinType::Full}) {
        const auto a = open(WinType::Big), b = open(WinType::Big), c = open(last);
        b->close();
        EXPECT_EQ(a->isOpen(), last == WinType::Big) << "a full-screen window keeps covering it";
        EXPECT_EQ(a->next_win, c);
        EXPECT_EQ(c->top_win, a);
        BaseView::closeAllView();
        EXPECT_EQ(stack(), Stack());
    }
}

TEST_F(WindowStackTest, HoldsTwelveWindows) {
    const auto oldest = open(WinType::Big), second = open(WinType::Big);
    // Ten more make twelve. The thirteenth then pushes out the oldest, which loses its root node,
    // and the second becomes the bottom with no top_win.
    for (int count = 2; count < 12; ++count) open(WinType::Big);
    EXPECT_TRUE(oldest->root_wnd);
    const auto last = open(WinType::Big);
    EXPECT_FALSE(oldest->root_wnd);
    EXPECT_FALSE(second->top_win);
    EXPECT_EQ(stack().size(), 12u);
    EXPECT_EQ(stack().back(), last);
}

TEST_F(WindowStackTest, HidesTheScenesBelowAFullWindow) {
    const auto brief = open(WinType::Full);
    brief->close();
    // Long enough for the hiding to have happened if close() hadn't called it off.
    theClock().run(0.1);
    EXPECT_TRUE(main_scene) << "closed before the scene was hidden";

    const auto full = open(WinType::Full);
    EXPECT_TRUE(main_scene);
    theClock().run(0.1);
    EXPECT_FALSE(main_scene);
    EXPECT_TRUE(battle_scene);
    full->close();
    EXPECT_TRUE(main_scene);

    bool fights = true;
    // During a fight a full window hides both scenes, but closing it brings back just the battle;
    // the main scene stays hidden behind that.
    BattleController::getInstance().isInFight = [&] { return fights; };
    const auto in_battle = open(WinType::Full);
    theClock().run(0.1);
    EXPECT_FALSE(main_scene);
    EXPECT_FALSE(battle_scene);
    in_battle->close();
    EXPECT_FALSE(main_scene);
    EXPECT_TRUE(battle_scene);
}

TEST_F(WindowStackTest, KeepsWindowsBehindABattle) {
    const auto kept = open(WinType::Full, true), above = open(WinType::Full);
    theClock().run(0.1);
    EXPECT_FALSE(main_scene);
    // With the covering window gone, the one marked is_before_battle isn't revealed. It stays
    // hidden with enter_battle_status set, so it still counts as an existing window but not as a
    // full one, and the main scene shows.
    above->close();
    EXPECT_FALSE(kept->isOpen());
    EXPECT_TRUE(kept->enter_battle_status);
    EXPECT_TRUE(main_scene);
    EXPECT_TRUE(BaseView::checkWinExist());
    EXPECT_FALSE(BaseView::isFullWinExist());
}

TEST_F(WindowStackTest, TellsWhatIsOpen) {
    open(WinType::Big)->check_class_name = "Mail";
    open(WinType::Tips)->layout_name = "tips/item";
    open(WinType::Tips);
    log.clear();
    BaseView::printWinLog();
    // Tips are counted apart from windows. The second has neither check_class_name nor
    // layout_name, so it is counted but gets no line of its own.
    EXPECT_EQ(log, (Calls{"当前窗口数量: 1", "第1个窗口名字: Mail", "当前tips窗口数量: 2",
                          "第1个tips窗口名字: tips/item"}));
    BaseView::closeViewAndTips();
    EXPECT_EQ(BaseView::winTipsMap()->length(), 0u);
}
