/*
 * Keeps a row or column of tabs and the position of the selected one. setTabArray builds a tab for
 * each entry, measures the bar, places the tabs and may select the first; taps end in
 * setSelectByIndex, which swaps the looks of the old and the new tab, calls back and then records
 * the position. tab_array and btn_list run in parallel, with positions counted from 1 and indices
 * from 0. Titles and colours are read from the entries at each change, so what is set on the tabs
 * alone may be overwritten.
 */
#include "window/tabs/tab_select_bar.h"

#include "core/log.h"
#include "platform/scene/action.h"
#include "runtime/helpers/timing.h"
#include "window/node_methods.h"

namespace quest {

namespace {

constexpr double OUTLINE_WIDTH = 1;

void showTitle(TabSelectBtn& tab, std::optional<Colour> outline, std::optional<Colour> colour,
               const std::optional<std::string>& text) {
    // What an entry leaves out stays as it was: without a select_label the tab goes on showing its
    // label when selected.
    if (outline) tab.enableOutline(*outline, OUTLINE_WIDTH);
    if (colour) tab.setTitleColor(*colour);
    if (text) tab.setString(*text);
}

void reportUnknown(const Value& name) {
    game_print("icon name==>" + toText(name) + "not found!!!");
}

}

TabSelectBar::TabSelectBar(const TabSelectBarOptions& options)
    : direction(options.direction), space_offset(options.spacing), scale(options.scale),
      label_offset_x(options.label_x), label_offset_y(options.label_y), btn_need_scale(options.press_effect),
      is_plist(options.is_plist), last_btn_scale(options.mirror_last),
      is_need_first_select(options.selects_first), changeItemByIndex(options.on_change) {
    setCascadeOpacity(true);
    if (options.parent) options.parent->addChild(this);
    // changeItemByIndex is already set, as selecting the first tab calls it from within the
    // constructor.
    setTabArray(options.tabs);
    setScale(scale);
}

void TabSelectBar::DeleteMe() {
    btn_list.clear();
    removeAllChildren();
    removeFromParent();
}

void TabSelectBar::setTabArray(std::vector<TabEntry> tabs) {
    // Must be complete before the loop, since createTab reads its size for the order of a tab and
    // to know the last one.
    tab_array = std::move(tabs);
    btn_list.clear();
    // Otherwise selecting position 1 in the new list would look like a repeat and be skipped when
    // the old list had its first tab selected.
    per_select_index = std::nullopt;
    // If a callback of setSelectByIndex builds new tabs, this tells the call around it that it is
    // outdated, so it does not record a position of the old list.
    ++selections_;
    removeAllChildren();
    if (tab_array.empty()) return;
    for (const TabEntry& entry : tab_array) btn_list.push_back(createTab(entry, btn_list.size() + 1));
    // Comes before layOut, which starts a column at the height of the bar.
    resize();
    layOut([](size_t) { return true; });
    if (is_need_first_select) setSelectByIndex(1);
}

// A tab gets a fixed size only if its entry has both a width and a height; slotOf uses either one
// alone. Of three tabs the orders are 2, 1 and 0. The tap handler calls into the bar, hence
// whileAlive.
Ref<TabSelectBtn> TabSelectBar::createTab(const TabEntry& entry, size_t position) {
    const auto tab = make<TabSelectBtn>(TabSelectBtnOptions{
        .parent = this,
        .select_path = entry.select_path,
        .unselect_path = entry.unselect_path,
        .icon_path = entry.icon_path,
        .arrow_path = entry.arrow_path,
        .on_tap = whileAlive(this, [this, position] { setSelectByIndex(position); }),
        .font_size = font_size.value_or(24),
        .size =
            entry.width && entry.height ? std::optional<Size>({*entry.width, *entry.height}) : std::nullopt,
        .order = static_cast<int>(tab_array.size() - position), // the first one lies on top
        .press_effect = btn_need_scale,
        .is_plist = is_plist,
        .node_name = entry.extend_name});
    // The middle of the right edge, which is the point layOut reckons with in a row.
    tab->setAnchor({1, 0.5});
    tab->setString(entry.label.value_or(""));
    tab->setTitleOffset(label_offset_x, label_offset_y);
    tab->setTitleColor(entry.unselect_color.value_or(Colour()));
    if (last_btn_scale && position == tab_array.size()) tab->mirror();
    // Without a name the tab answers to its position as a number: the third one to 3.
    tab->setName(entry.name.isNothing() ? Value(position) : entry.name);
    tab->createSelectIcon(entry.select_icon, entry.unselect_icon);
    if (!entry.txt_icon.empty()) tab->createTxtIcon(entry.txt_icon);
    return tab;
}

// Width and height are chosen apart: an entry with only a height of 60 keeps the width of its tab.
Size TabSelectBar::slotOf(size_t index) const {
    const Size size = btn_list[index]->getContentSize();
    return {tab_array.at(index).width.value_or(size.width), tab_array.at(index).height.value_or(size.height)};
}

// Counts every tab, hidden ones too, and a space after each, the last included: heights 40 and 50
// with a space_offset of 5 make 100. Hiding tabs does not come here, so the bar keeps its size.
void TabSelectBar::resize() {
    Size size;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        const Size slot = slotOf(index);
        size = direction == TabSelectBarDirection::vertical
                   ? Size{std::max(size.width, slot.width), size.height + slot.height + space_offset}
                   : Size{size.width + slot.width + space_offset, std::max(size.height, slot.height)};
    }
    setContentSize(size);
}

// Hidden tabs take no room, and those after them close up. In a column of two tabs 40 high with a
// space_offset of 10 the cursor goes 100, 50, 0, and the tabs stand at y = 70 and y = 20; with the
// first hidden, the second moves to 70. In a row of tabs 80 wide the cursor gives their right
// edges, 90 and 180.
void TabSelectBar::layOut(const std::function<bool(size_t position)>& is_shown) {
    const bool is_vertical = direction == TabSelectBarDirection::vertical;
    double cursor = is_vertical ? contentSize().height : 0;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        if (!btn_list[index]) continue;
        btn_list[index]->setVisible(is_shown(index + 1));
        if (!btn_list[index]->isVisible()) continue;
        const Size slot = slotOf(index);
        cursor += is_vertical ? -slot.height - space_offset : slot.width + space_offset;
        btn_list[index]->setPosition(is_vertical ? Point{slot.width / 2, cursor + slot.height / 2}
                                                 : Point{cursor, slot.height / 2});
    }
}

void TabSelectBar::setSelectByIndex(std::optional<size_t> position) {
    // Tapping the selected tab again ends here, without a callback.
    if (per_select_index == position) return;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        if (!btn_list[index] || !btn_list[index]->isSelected()) continue;
        const TabEntry& entry = tab_array.at(index);
        btn_list[index]->setSelected(false);
        showTitle(*btn_list[index], entry.unselect_outline, entry.unselect_color, entry.label);
    }
    // Nothing, 0 or a position past the end leaves no tab selected, but is passed to the callback
    // all the same.
    if (TabSelectBtn* next = position ? getBtnByIndex(*position) : nullptr) {
        const TabEntry& entry = tab_array.at(*position - 1);
        next->setSelected(true);
        showTitle(*next, entry.select_outline, entry.select_color, entry.select_label);
    }
    const int selection = ++selections_;
    // Called through a copy, since the callback may put another function in the field.
    // getSelectIndex still gives the previous position here.
    if (const ChangeItem callback = changeItemByIndex) callback(position);
    // A selection or a new list made inside the callback has raised selections_, and then its
    // outcome stands instead of this one.
    if (selection == selections_) per_select_index = position;
}

void TabSelectBar::setChangeItemByIndex(ChangeItem callback) {
    if (callback) changeItemByIndex = std::move(callback);
}

TabSelectBtn* TabSelectBar::getBtnByName(const Value& name) const {
    for (const Handle<TabSelectBtn>& tab : btn_list)
        if (tab && tab->getName() == name) return tab.get();
    return nullptr;
}

TabSelectBtn* TabSelectBar::getBtnByIndex(size_t position) const {
    // 0 has to be ruled out before the subtraction, as a size_t would wrap round.
    return position >= 1 && position <= btn_list.size() ? btn_list[position - 1].get() : nullptr;
}

void TabSelectBar::setCircleByName(const Value& name, bool shown) {
    if (TabSelectBtn* tab = getBtnByName(name)) return tab->showCirclePoint(shown);
    reportUnknown(name);
}

void TabSelectBar::setCircleNumByName(const Value& name, double number) {
    // An unknown name passes in silence here, where setCircleByName logs it.
    if (TabSelectBtn* tab = getBtnByName(name)) tab->showCircleLabel(number);
}

void TabSelectBar::showActivityIconByName(const Value& name, std::string_view image, bool shown) {
    if (TabSelectBtn* tab = getBtnByName(name)) return tab->showActivityIcon(shown ? image : "");
    reportUnknown(name);
}

// Settles every tab anew, not only those listed: hiding {2} and then {3} brings tab 2 back, and
// with shown true all appear whatever the list.
void TabSelectBar::setTabButtonVisible(const std::vector<size_t>& positions, bool shown) {
    layOut(
        [&](size_t position) { return shown || std::ranges::find(positions, position) == positions.end(); });
}

void TabSelectBar::setTabVisibleState(const std::vector<TabVisibility>& states) {
    const bool is_vertical = direction == TabSelectBarDirection::vertical;
    double cursor = is_vertical ? contentSize().height : 0;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        if (!btn_list[index]) continue;
        // Unlisted tabs are shown, and of two states for one position the first counts.
        const auto state = std::ranges::find(states, index + 1, &TabVisibility::position);
        btn_list[index]->setVisible(state == states.end() || state->shown);
        if (!btn_list[index]->isVisible()) continue;
        if (is_vertical)
            cursor -= slotOf(index).height + space_offset;
        else if (index > 0)
            cursor += tab_array.at(index - 1).width.value_or(btn_list[index]->getContentSize().width) +
                      space_offset;
        btn_list[index]->setPosition(is_vertical ? Point{0, cursor} : Point{cursor, 0});
    }
}

void TabSelectBar::setOpenAction() {
    constexpr double BETWEEN = 0.1, TIME = 0.2, DISTANCE = 100;
    double delay = 0;
    for (const Handle<TabSelectBtn>& tab : btn_list) {
        if (tab) tab->setVisible(false);
        // The tabs start one after another: the third after 0.3, arriving 0.2 later. The handle is
        // tested when the time comes, as the tab may be gone by then.
        delayRun(parent(), delay += BETWEEN, [tab] {
            if (!tab) return;
            // Read only now, so a layout made during the wait is respected.
            const Point place = tab->position();
            tab->setPosition(place - Point{DISTANCE, 0});
            tab->setVisible(true);
            tab->runAction(act::moveTo(TIME, place));
        });
    }
}

void TabSelectBar::setCloseAction(std::function<void()> done) {
    constexpr double TIME = 0.2, DISTANCE = 200;
    forEach([&](TabSelectBtn& tab) {
        // Each tab calls done at the end of its own move: with five tabs it runs five times, with
        // none not at all.
        tab.runAction(act::sequence({act::moveBy(TIME, {-DISTANCE, 0}), act::call([done] {
                                         if (done) done();
                                     })}));
    });
}

void TabSelectBar::forEach(const std::function<void(TabSelectBtn& tab)>& visit) const {
    for (const Handle<TabSelectBtn>& tab : btn_list)
        if (tab) visit(*tab);
}

void TabSelectBar::resetBtnSize(Size size) {
    forEach([&](TabSelectBtn& tab) { tab.setBtnContenSize(size); });
    // Stored in the entries too, so that the next resize or layOut counts with the new size;
    // nothing moves before that.
    for (TabEntry& entry : tab_array) {
        entry.width = size.width;
        entry.height = size.height;
    }
}

void TabSelectBar::setBtnScale(double x, double y) {
    forEach([&](TabSelectBtn& tab) { tab.setIconScale(x, y); });
}

void TabSelectBar::setBtnRootSize(std::optional<Size> size) {
    if (size) forEach([&](TabSelectBtn& tab) { tab.setContentSize(*size); });
}

void TabSelectBar::setTitleColor(Colour colour) {
    // Lasts until a tab is selected or deselected, if its entry has a colour for that state.
    forEach([&](TabSelectBtn& tab) { tab.setTitleColor(colour); });
}

void TabSelectBar::setTitleOffset(double x, double y) {
    // Reaches only the tabs there are; new ones take label_offset_x and label_offset_y, which do
    // not change here.
    forEach([&](TabSelectBtn& tab) { tab.setTitleOffset(x, y); });
}

void TabSelectBar::setTxtIconOffset(double x, double y) {
    forEach([&](TabSelectBtn& tab) { tab.setTxtIconOffset(x, y); });
}

void TabSelectBar::setSelectTabPos(Point position) {
    forEach([&](TabSelectBtn& tab) { tab.setSelectTabPos(position); });
}

void TabSelectBar::setCirclePointOffset(double x, double y) {
    forEach([&](TabSelectBtn& tab) { tab.setCirclePointOffset(x, y); });
}

void TabSelectBar::enableOutline(Colour colour, double width) {
    // The selected tab keeps the outline it has, and with no selection recorded no tab is changed
    // at all.
    if (!per_select_index) return;
    const TabSelectBtn* selected = getBtnByIndex(*per_select_index);
    forEach([&](TabSelectBtn& tab) {
        if (&tab != selected) tab.enableOutline(colour, width);
    });
}

void TabSelectBar::setTextWidth(double width) {
    forEach([&](TabSelectBtn& tab) {
        if (tab.getLabel()) tab.getLabel()->setMaxWidth(width);
    });
}

void TabSelectBar::setTitleSize(double size) {
    // Kept for tabs built later, which would otherwise get 24.
    font_size = size;
    forEach([&](TabSelectBtn& tab) { tab.setFontSize(size); });
}

void TabSelectBar::setTitleLabel(const std::vector<std::string>& texts) {
    // The shorter list sets the end: two texts for three tabs leave the third as it is.
    for (size_t index = 0; index < std::min(texts.size(), btn_list.size()); ++index) {
        if (btn_list[index]) btn_list[index]->setString(texts[index]);
        // Without this the old text would come back when the tab is deselected.
        tab_array.at(index).label = texts[index];
    }
}

template<>
struct Convert<TabSelectBar::TabVisibility> {
    static TabSelectBar::TabVisibility fromValue(const Value& value) {
        // A pair from a script, the position and then the state: anything but true hides the tab.
        return {quest::fromValue<size_t>(value[1]), value[2] == Value(true)};
    }
};

void publishTabSelectBar(Names& names) {
    names.set("TabSelectBarDirection", Table::record({{"vertical", 1}, {"horizontal", 2}}));
    auto type = names.type<TabSelectBar, Node>("TabSelectBar");
    publishNodeMethods(type);
    type.constructor<TabSelectBarOptions>()
        .property("parent_wnd", &Node::parent)
        .property("tab_bar", [](TabSelectBar& bar) { return &bar; })
        .field("direction", &TabSelectBar::direction)
        .field("space_offset", &TabSelectBar::space_offset)
        .field("scale", &TabSelectBar::scale)
        .field("label_offset_x", &TabSelectBar::label_offset_x)
        .field("label_offset_y", &TabSelectBar::label_offset_y)
        .field("is_plist", &TabSelectBar::is_plist)
        .field("changeItemByIndex", &TabSelectBar::changeItemByIndex)
        .field("last_btn_scale", &TabSelectBar::last_btn_scale)
        .field("btn_need_scale", &TabSelectBar::btn_need_scale)
        .field("is_need_first_select", &TabSelectBar::is_need_first_select)
        .field("tab_array", &TabSelectBar::tab_array)
        .field("btn_list", &TabSelectBar::btn_list)
        .field("per_select_index", &TabSelectBar::per_select_index)
        .field("font_size", &TabSelectBar::font_size)
        .method("setTabArray", &TabSelectBar::setTabArray)
        .method("setSelectByIndex", &TabSelectBar::setSelectByIndex)
        .method("getSelectIndex", &TabSelectBar::getSelectIndex)
        .method("setChangeItemByIndex", &TabSelectBar::setChangeItemByIndex)
        .method("getBtnByName", &TabSelectBar::getBtnByName)
        .method("getBtnByIndex", &TabSelectBar::getBtnByIndex)
        .method("getBtnTabel", &TabSelectBar::getBtnTabel)
        .method("setCircleByName", &TabSelectBar::setCircleByName)
        .method("setCircleNumByName", &TabSelectBar::setCircleNumByName)
        .method("showActivityIconByName",
                [](TabSelectBar& bar, const Value& name, std::optional<std::string> image, bool shown) {
                    bar.showActivityIconByName(name, image.value_or(""), shown);
                })
        .method("setTabButtonVisible",
                [](TabSelectBar& bar, const std::vector<size_t>& positions, const Value& shown) {
                    // Only false hides; any other value counts as shown.
                    bar.setTabButtonVisible(positions, shown != Value(false));
                })
        .method("setTabVisibleState", &TabSelectBar::setTabVisibleState)
        .method("setOpenAction", &TabSelectBar::setOpenAction)
        .method("setCloseAction", &TabSelectBar::setCloseAction)
        .method("resetBtnSize", &TabSelectBar::resetBtnSize)
        .method("setBtnScale", [](TabSelectBar& bar, std::optional<double> x,
                                  std::optional<double> y) { bar.setBtnScale(x.value_or(1), y.value_or(1)); })
        .method("setBtnRootSize", &TabSelectBar::setBtnRootSize)
        .method("setTitleColor", &TabSelectBar::setTitleColor)
        .method("setTitleOffset", &TabSelectBar::setTitleOffset)
        .method("setTxtIconOffset", &TabSelectBar::setTxtIconOffset)
        .method("setSelectTabPos", &TabSelectBar::setSelectTabPos)
        .method("setCirclePointOffset", &TabSelectBar::setCirclePointOffset)
        .method("enableOutline", &TabSelectBar::enableOutline)
        .method("setTextWidth", &TabSelectBar::setTextWidth)
        .method("setTitleSize", &TabSelectBar::setTitleSize)
        .method("setTitleLabel", &TabSelectBar::setTitleLabel)
        .method("DeleteMe", &TabSelectBar::DeleteMe);
}

}
