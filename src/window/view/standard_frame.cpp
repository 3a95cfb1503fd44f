/*
 * Fits a view's root with a background, a title, a close button and tabs, all found by their names
 * in the layout. getObjFromCSB runs the steps in order, and the later ones rely on the main_panel
 * it finds first. Tabs of both styles end up in tab_btn_list. A tap and setSelecteTab both lead to
 * selectTab, which moves cur_selected and then runs the callback. The setters for a single tab go
 * through findTab and do nothing for an index it does not know.
 */
#include "platform/nodes/layout_file.h"
#include "platform/nodes/scroll_view.h"
#include "runtime/device/display.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/colours.h"
#include "runtime/helpers/node_filters.h"
#include "services/feature_functions.h"
#include "window/view/action_help.h"
#include "window/view/base_view.h"

// The window that a view gets when it has neither a layout nor a root of its own.

namespace quest {

namespace {

/// Between the lower edge of the screen and the window: room for the main menu.
constexpr double MENU_HEIGHT = 85;
constexpr double TAB_GAP = 5;

template<class T>
T* find(const Ref<Node>& root, std::string_view name) {
    return dynamic_cast<T*>(root->descendant(name));
}

std::string tabName(int place) {
    return "tab_btn_" + std::to_string(place);
}

/// Where there are more tabs than fit.
void bringIntoView(const Handle<Node>& button, ScrollView* tabs) {
    // Tabs that do not stand in a scroll view have nothing to scroll, so the cast in selectTab
    // gives null and the work ends here.
    if (!button || !tabs || button->parent() != &tabs->content()) return;
    const Rect place = button->boundingBox();
    const Point now = tabs->content().position();
    // Moves no further than needed. In a view 300 wide with the content at 0, a button from 310 to
    // 410 gives min(max(0, -310), 300 - 410) = -110, which puts its right edge on the border. A
    // button already in full view gives back now.x.
    const double x = std::min(std::max(now.x, -place.x), tabs->contentSize().width - place.right());
    if (x != now.x) tabs->scrollTo({x, now.y}, 0.2);
}

void setGrey(bool grey, const Handle<Node>& node) {
    setChildUnEnabled(grey, node.get(), PaletteColour(1).rgba());
}

}

void BaseView::getObjFromCSB() {
    if (!root_wnd) return;
    main_container = root_wnd->childByName("main_container");
    main_panel = main_container->childByName("main_panel");
    container = main_panel->childByName("container");
    showBackground();
    // Only a layout with this strip is moved: the strip goes to the lower edge of the screen and
    // the window 85 above it, so an edge at -20 puts the window at 65.
    if (Node* strip = root_wnd->childByName("image_panel")) {
        const double bottom = display().getBottom(root_wnd.get());
        strip->setPosition({strip->position().x, bottom});
        main_container->setPosition({main_container->position().x, bottom + MENU_HEIGHT});
    }
    ActionHelp::itemUpAction(main_container.get());
    title_label = dynamic_cast<Label*>(main_panel->childByName("win_title"));
    changeTitleName(title_str);
    bindCloseButton();
    // Each of the two returns early when its own list is empty, so the lists a view fills decide
    // which style of tab it gets.
    createTabList2();
    createTabList();
}

void BaseView::showBackground() {
    background = dynamic_cast<Layout*>(root_wnd->childByName("background"));
    background->setScale(display().getMaxScale());
    if (!background_path.empty()) background->setBackgroundImage(theTextures().load(background_path));
    // A full-screen view without a picture hides the background; with one, it stays visible.
    if (background_path.empty() && is_full_screen) background->setVisible(false);
    // What follows is for views that do not fill the screen: a tap on the background closes them.
    // It calls close directly, while the close button runs beforeClose first.
    if (is_full_screen) return;
    registerButtonEventListener(background.get(), whileAlive(this, [this](auto&&...) { close(); }),
                                {.sound = REGISTER_BUTTON_SOUND_CLOSED_TYPY, .ignore_drag = true});
}

void BaseView::bindCloseButton() {
    close_btn = main_panel->childByName("close_btn");
    close_btn->setVisible(show_close_btn);
    const auto tapped = whileAlive(this, [this](auto&&...) {
        runHook(*this, beforeClose, "beforeClose");
        // Asked after the hook, because the hook may have closed the view itself; with the root
        // gone, close is not called a second time.
        if (root_wnd) close();
    });
    registerButtonEventListener(close_btn.get(), tapped,
                                {.animation = true, .sound = REGISTER_BUTTON_SOUND_CLOSED_TYPY});
}

void BaseView::createTabList() {
    const std::vector<TabInfo> infos = tab_info_list.items();
    if (infos.empty()) return;
    const Handle<Node> tabs = main_panel->childByName("tab_container");
    // Bounded by the buttons the layout has as well as by tab_max; infos beyond that get no tab.
    const int places = std::min(tab_max, static_cast<int>(tabs->children().size()));
    for (int place = 1; place <= places; ++place) {
        Node* button = tabs->childByName(tabName(place));
        if (!button) continue;
        // With four buttons and two infos, the first two become tabs and the others are hidden.
        const bool is_used = static_cast<size_t>(place) <= infos.size();
        button->setVisible(is_used);
        if (!is_used) continue;
        const TabInfo& info = infos[place - 1];
        // Kept under the index of the info, not the place, so two infos with one index would leave
        // only the later in the map.
        tab_btn_list[info.index] = createTab(*button, info);
    }
}

void BaseView::createTabList2() {
    if (!main_panel) return;
    auto* tabs = dynamic_cast<ScrollView*>(main_panel->childByName("tab_container"));
    if (!tabs || tab_info_list2.empty()) return;
    tabs->setSwallowTouches(false);
    const Ref<LayoutFile> file = LayoutFile::load(PathTool::getTargetCSB("common/common_window_tab2"));
    const Ref<Node> first = tabs->content().childByName(tabName(1));
    // The first tab stands in the layout already and sets the spacing: at a width of 100 the tabs
    // begin 0, 105 and 210 to the right of it.
    const double step = first->contentSize().width + TAB_GAP;
    int place = 0;
    for (const TabInfo& info : tab_info_list2.items()) {
        const Ref<Node> button = place == 0 ? first : file->build(tabName(1));
        button->setPosition(first->position() + Point{place * step, 0});
        if (place > 0) tabs->content().addChild(button);
        // In this style the key is the place, counted from 1, while the callback still gets
        // info.index.
        const auto tab = tab_btn_list[++place] = createTab(*button, info);
        tab->status = info.status;
        // A status of false leaves touches on, since a tap must still bring up the notice. Only a
        // tab without a status takes none.
        button->setTouchEnabled(info.status.has_value());
    }
    // The gap after the last tab is taken off: three tabs of 100 need 3 * 105 - 5 = 310. The inner
    // width never falls below the visible one.
    tabs->setInnerSize(
        {std::max(place * step - TAB_GAP, tabs->contentSize().width), tabs->innerSize().height});
}

Ref<TabButton> BaseView::createTab(Node& button, const TabInfo& info) {
    const auto tab = make<TabButton>(button, info);
    tab->can_touch = info.status.value_or(true);
    if (!tab->can_touch) setGrey(true, tab->button);
    const auto tapped = whileAlive(this, [this, tab = Handle(tab.get())](auto&&...) {
        // Decided at the tap and not when the tab is made, so a later change of can_touch or
        // status counts.
        tab->acceptsTaps() ? selectTab(tab.get()) : message(tab->notice);
    });
    registerButtonEventListener(&button, tapped,
                                {.sound = REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY, .ignore_drag = true});
    return tab;
}

void BaseView::setSelecteTab(int index) {
    // Does not ask acceptsTaps, so code can select a tab that a tap could not.
    if (TabButton* tab = findTab(index)) selectTab(tab);
}

void BaseView::selectTab(Ref<TabButton> tab) {
    // Selecting the current tab again does not run the callback.
    if (cur_selected == tab) return;
    if (cur_selected) cur_selected->setSelected(false);
    tab->setSelected(true);
    bringIntoView(tab->button, dynamic_cast<ScrollView*>(main_panel->childByName("tab_container")));
    // Set before the callback runs, so that code called from there already sees the new tab as the
    // current one. The move empties tab, hence the index is read from cur_selected.
    cur_selected = std::move(tab);
    runHook(*this, selectedTabCallBack, "selectedTabCallBack", cur_selected->index);
}

TabButton* BaseView::findTab(int index) const {
    const auto found = tab_btn_list.find(index);
    return found == tab_btn_list.end() ? nullptr : found->second.get();
}

void BaseView::setTabTips(bool shown, int index) {
    if (TabButton* tab = findTab(index)) tab->setTips(shown);
}

void BaseView::setTabTipsII(int count, int index) {
    if (TabButton* tab = findTab(index)) tab->setCount(count);
}

void BaseView::setTabBtnTouchStatus(bool can_touch, int index) {
    TabButton* tab = findTab(index);
    if (!tab) return;
    setGrey(!can_touch, tab->button);
    // A tab with a status turns grey too, but acceptsTaps goes on following the status.
    tab->can_touch = can_touch;
}

void BaseView::changeTitleName(std::optional<std::string_view> title) {
    // Without a title, the text from the layout stays.
    if (title_label && title) title_label->setText(*title);
}

}
