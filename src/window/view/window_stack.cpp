/*
 * Keeps the open windows and the open tips of the current game in two lists, oldest first. Windows
 * are also linked: top_win is the one a window covers, next_win the one that covers it.
 * openCacheView adds a view, closes a mini window right below it, covers the next one down and,
 * for a full window, hides the main scene. closeCacheView takes the view out, shows what it
 * covered and joins its two neighbours. Tips take no part in the links or the hiding.
 */
#include "core/log.h"
#include "runtime/device/display.h"
#include "runtime/helpers/timing.h"
#include "services/battle_services.h"
#include "services/features.h"
#include "services/tips_format.h"
#include "window/view/base_view.h"
#include "window/view/object_list.h"

// Which views are open, and what their opening and closing does to the others.

namespace quest {

namespace {

using Views = std::vector<Ref<BaseView>>;

struct OpenViews : Object {
    Ref<Table> windows = make<Table>();
    Ref<Table> tips = make<Table>();
};

// Answers with a copy that owns its views, so callers can go on looping while closing changes the
// list.
Views viewsOf(const Ref<Table>& list) {
    return fromValue<Views>(list);
}

Ref<BaseView> viewBelow(const BaseView& view) {
    const Views views = viewsOf(BaseView::winMap());
    const auto found = std::ranges::find(views, &view, &Ref<BaseView>::get);
    // The oldest window, or one that is not in the list, has nothing below it.
    return found == views.end() || found == views.begin() ? nullptr : *std::prev(found);
}

template<class Test>
bool anyWindow(const Test& test) {
    return std::ranges::any_of(viewsOf(BaseView::winMap()), test);
}

void closeAll(const Ref<Table>& list) {
    for (const Ref<BaseView>& view : viewsOf(list)) view->close(true);
    list->clear();
}

void closeOldest() {
    // Needs at least one open window, since front() of an empty vector is undefined.
    const Ref<BaseView> oldest = viewsOf(BaseView::winMap()).front();
    // Out of the list before it closes: should close lead to closeCacheView, removeObject finds
    // nothing there and no window is uncovered.
    removeObject(BaseView::winMap(), *oldest);
    if (oldest->next_win) oldest->next_win->top_win = nullptr;
    oldest->close();
}

/// Shows what lies below all windows, as soon as none covers it.
void restoreScenes() {
    if (BaseView::isFullWinExist()) return;
    auto& battle = BattleController::getInstance();
    const bool is_fighting = battle.isInFight();
    // Outside any fight the main scene comes back, and in a battle the battle scene does. In a
    // drama fight alone, neither is touched.
    if (!is_fighting && !MainuiController::getInstance().checkIsInDramaUIFight())
        MainSceneController::getInstance().handleSceneStatus(true);
    else if (is_fighting)
        battle.handleBattleSceneStatus(true);
}

void logWindow(std::string_view pattern, size_t place, const std::string& name) {
    // A view without a name is left out, but its number is not given to the next.
    if (!name.empty()) game_print(tipsFormat(pattern, {place, name}));
}

}

const Ref<Table>& BaseView::winMap() {
    return Game::current().the<OpenViews>().windows;
}
const Ref<Table>& BaseView::winTipsMap() {
    return Game::current().the<OpenViews>().tips;
}

void BaseView::openCacheView() {
    // A view opened again must not keep links from its last time.
    top_win = next_win = nullptr;
    if (win_type == WinType::Tips) return winTipsMap()->append(this);
    // Makes room before adding, so that the new window is not counted among the candidates for
    // closing.
    if (winMap()->length() >= MOST_WINDOWS) closeOldest();
    winMap()->append(this);
    // Goes before the covering: with A, a mini window M and the new B, M is closed first and B
    // then covers A.
    closeMiniBelow();
    coverWindowBelow();
    needHideMainScene();
}

void BaseView::closeMiniBelow() {
    const Ref<BaseView> below = viewBelow(*this);
    if (!below || below->win_type != WinType::Mini || win_type == WinType::Mini) return;
    removeObject(winMap(), *below);
    // Ties the window under the mini one to this view; the link back is set later by
    // coverWindowBelow.
    if (below->top_win) below->top_win->next_win = this;
    below->close();
}

void BaseView::coverWindowBelow() {
    const Ref<BaseView> below = viewBelow(*this);
    // A window that is already hidden gets no link, so closing this view will not show it.
    if (!below || !below->root_wnd || !below->is_visible) return;
    top_win = below;
    below->next_win = this;
    // A mini window hides nothing. For the rest, the order of the values in WinType decides, so
    // changing that order changes what is hidden.
    if (win_type != WinType::Mini && win_type >= below->win_type) below->setVisible(false);
}

void BaseView::needHideMainScene() {
    if (win_type != WinType::Full) return;
    const auto hide = [this] {
        // Runs about one frame later, when the view may have been hidden or begun to close; the
        // scenes then stay as they are.
        if (!is_visible || is_closeing) return;
        auto& battle = BattleController::getInstance();
        if (battle.isInFight()) battle.handleBattleSceneStatus(false);
        MainSceneController::getInstance().handleSceneStatus(false);
        if (is_show_func_icon == 1) setVisible(true);
    };
    delayOnce(whileAlive(this, hide), 1.0 / Display::DEFAULT_FPS);
}

void BaseView::closeCacheView() {
    if (win_type == WinType::Tips) return void(removeObject(winTipsMap(), *this));
    // A view that was taken out of the list beforehand uncovers nothing, but the scenes are still
    // checked.
    if (removeObject(winMap(), *this)) uncoverWindowBelow();
    restoreScenes();
}

void BaseView::uncoverWindowBelow() {
    if (!top_win) return;
    // With A, B and a full C, closing B leaves A hidden under C; only the links change.
    const bool stays_covered = next_win && next_win->win_type == WinType::Full;
    if (top_win->root_wnd && !stays_covered) {
        // A view closed on behalf of another leaves the window below hidden, though its link is
        // still cleared.
        if (!close_by_other) {
            if (top_win->is_before_battle)
                top_win->enter_battle_status = true;
            else
                top_win->setVisible(true);
        }
        top_win->next_win = nullptr;
    }
    if (!next_win) return;
    // Joins the neighbours: with A, B, C, closing B makes C the next_win of A and A the top_win of
    // C.
    top_win->next_win = next_win;
    next_win->top_win = top_win;
}

bool BaseView::isFullWinExist() {
    return anyWindow(
        [](const Ref<BaseView>& view) { return view->win_type == WinType::Full && !view->is_before_battle; });
}
bool BaseView::isBigWinExist() {
    return anyWindow([](const Ref<BaseView>& view) { return view->win_type == WinType::Big; });
}
bool BaseView::checkWinExist() {
    // Counts a full window even while is_before_battle is set, which isFullWinExist leaves out.
    return anyWindow([](const Ref<BaseView>& view) { return view->win_type == WinType::Full; });
}

void BaseView::closeAllView() {
    closeAll(winMap());
}
void BaseView::closeAllTipsview() {
    closeAll(winTipsMap());
}
void BaseView::closeViewAndTips() {
    closeAllView();
    closeAllTipsview();
}

void BaseView::printWinLog() {
    const Views windows = viewsOf(winMap());
    game_print("当前窗口数量: " + std::to_string(windows.size()));
    for (size_t index = 0; index < windows.size(); ++index) {
        logWindow("第%s个窗口名字: %s", index + 1, windows[index]->layout_name);
        logWindow("第%s个窗口名字: %s", index + 1, windows[index]->check_class_name);
    }
    const Views tips = viewsOf(winTipsMap());
    game_print("当前tips窗口数量: " + std::to_string(tips.size()));
    for (size_t index = 0; index < tips.size(); ++index)
        logWindow("第%s个tips窗口名字: %s", index + 1, tips[index]->layout_name);
}

}
