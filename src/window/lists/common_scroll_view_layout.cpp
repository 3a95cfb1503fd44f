/*
 * Fills a scroll list with items that are reused rather than rebuilt. setData numbers the records,
 * sizes the container and fills it, in batches the first time an item class is used and at once
 * when a pool for it exists. showItem takes an item from the pool or makes one, and hideItem puts
 * it back. A dynamic list holds at most max_sum items, and checkRectIntersectsRect moves them
 * along as it scrolls. Positions count from 1, lines and places from 0. The owner edits setting,
 * while the layout works from used_, the copy taken by the last setData that had records.
 */
#include "window/lists/common_scroll_view_layout.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <list>

namespace quest {

namespace {

// Writes into the owner's records themselves. Records that are neither tables nor objects are left
// without an _index.
void numberRecords(const Table& list) {
    for (size_t position = 1; position <= list.length(); ++position) {
        const Value record = list[position];
        if (record.table()) record.table()->set("_index", position);
        if (record.object()) record.object()->set("_index", position);
    }
}

void sortRecords(Table& list, const CommonScrollViewLayout::Before& before) {
    // Unlike a vector, a list bears an order that contradicts itself.
    std::list<Value> records;
    for (size_t position = 1; position <= list.length(); ++position) records.push_back(list[position]);
    // Records that compare equal keep their order, as this sort is stable. The result goes back
    // into the same table, so its owner sees the new order too.
    records.sort(before);
    size_t position = 0;
    for (const Value& record : records) list.set(++position, record);
}

}

CommonScrollViewLayout::CommonScrollViewLayout(const ScrollItemListOptions& options)
    : ScrollList(options), setting(options.setting), used_(options.setting) {
    // Decided once, from the setting at construction. Other lists get neither the scroll handler
    // nor the bottom callback.
    if (!setting.need_dynamic || isHorizontal()) return;
    scroll_view->on_scroll = whileAlive(this, [this] { checkRectIntersectsRect(); });
    scroll_view->on_bounce = whileAlive(this, [this](ScrollView::Edge edge) {
        if (edge == ScrollView::BOTTOM && scrollToBottom_callback) scrollToBottom_callback();
    });
}

void CommonScrollViewLayout::DeleteMe() {
    // Each container is emptied before its items are deleted, so code that an item's DeleteMe
    // leads to finds no half-deleted items here.
    for (const auto& items : std::exchange(total_cache_list_, {})) {
        for (const auto& [_, item] : std::exchange(items->item, {})) Class::DeleteMe(*item);
        for (const Ref<CommonScrollItem>& item : std::exchange(items->pool, {})) Class::DeleteMe(*item);
    }
    cur_item_class = {};
    dismantle();
}

// Filling.

void CommonScrollViewLayout::setData(Ref<Table> list, ItemCallback click,
                                     const std::optional<ScrollItemSetting>& new_setting,
                                     const Value& extend_value) {
    if (new_setting) setting = *new_setting;
    // Has to come before cur_item_class changes, as it finds the items to put away by the old
    // class. With no records the list just ends up cleared.
    clearFill();
    if (!scroll_view || !list || !list->length()) return;
    numberRecords(*list);
    data_list = std::move(list);
    item_click_callback = std::move(click);
    extend = extend_value;
    used_ = setting;
    layOut();
    cur_item_class = setting.item_class;
    next_ = 1;
    // A pool means that items of this class have been made before, so filling is cheap enough to
    // do in one go. Otherwise the fill is spread out, with fillNext adding once_num positions at a
    // time.
    if (findPool(cur_item_class))
        fill(std::numeric_limits<size_t>::max());
    else
        startFill(setting.delay);
}

// Puts the shown items into their pool, where the next setData with the same class finds them.
// hideItem takes the item out of the map, which is what ends the loop. Without a current class,
// scrolling shows nothing.
void CommonScrollViewLayout::clearFill() {
    stopFill();
    if (const auto items = findPool(cur_item_class))
        while (!items->item.empty()) hideItem(*items, items->item.begin()->first);
    cur_item_class = {};
}

void CommonScrollViewLayout::layOut() {
    // Rounds up, so a part-filled line counts: 7 records with 3 across give (7 + 2) / 3 = 3 lines.
    // They have 2 gaps between them, or 3 in a vertical list with is_change, which adds one at the
    // end.
    const auto lines = static_cast<double>((data_list->length() + itemsALine() - 1) / itemsALine());
    const double gaps = lines - 1 + (is_change && !isHorizontal());
    if (isHorizontal())
        setContainerSize({lines * used_.item_width + 2 * used_.start_x + gaps * used_.space_x, 0});
    else
        setContainerSize({0, lines * used_.item_height + 2 * used_.start_y + gaps * used_.space_y});
    if (used_.need_dynamic) scrollToPercentHorizontal(0); // it is filled from its start
}

void CommonScrollViewLayout::fillNext() {
    if (scroll_view) fill(static_cast<size_t>(used_.once_num));
}

void CommonScrollViewLayout::fill(size_t count) {
    // A dynamic list fills just the first max_sum positions; scrolling brings the others.
    // Positions past the last record are skipped by showItem.
    const size_t last = used_.need_dynamic ? max_sum() : data_list->length();
    for (; count > 0 && next_ <= last; --count) showItem(next_++);
    if (next_ <= last) return;
    // Stops before the callback, so a callback that calls setData can start a new fill without
    // having it stopped here. It is called through a copy because it may replace end_callback.
    stopFill();
    if (const auto callback = end_callback) callback(*this);
}

void CommonScrollViewLayout::showItem(size_t position) {
    const Value record = data_list->get(position);
    if (record.isNothing() || !cur_item_class) return;
    const auto items = poolOf(cur_item_class);
    // The limit matters to checkRectIntersectsRect, which shows the lines in view first so that
    // they get the items.
    if (items->item.contains(position) || (used_.need_dynamic && items->item.size() >= max_sum())) return;

    const Ref<CommonScrollItem> item = takeItem(*items);
    item->tmp_index = position;
    // Entered before the hooks run, so a hook that leads back here for the same position doesn't
    // get a second item.
    items->item[position] = item;
    // The extra data and the callback reach the item before setData, which may need them.
    if (!extend.isNothing()) runHook(*item, item->setExtendData, "setExtendData", extend);
    const size_t line = (position - 1) / itemsALine(), place = (position - 1) % itemsALine();
    item->setPosition(isHorizontal() ? placeOf(used_, line, place, item->anchor())
                                     : placeOf(used_, place, line, item->anchor()));
    if (item_click_callback) runHook(*item, item->addCallBack, "addCallBack", item_click_callback);
    runHook(*item, item->setData, "setData", record, used_.is_hide_effect);
}

// The item that has waited longest is reused first. It still has its old content until setData,
// and its scale was set when it was made.
Ref<CommonScrollItem> CommonScrollViewLayout::takeItem(ItemPool& items) {
    if (!items.pool.empty()) {
        const Ref<CommonScrollItem> item = items.pool.front();
        items.pool.pop_front();
        item->setVisible(true);
        return item;
    }
    const Ref<CommonScrollItem> item = cur_item_class.New();
    item->setScale(used_.scale);
    scroll_view->content().addChild(item);
    return item;
}

void CommonScrollViewLayout::hideItem(ItemPool& items, size_t position) {
    const auto shown = items.item.extract(position);
    if (!shown) return;
    const Ref<CommonScrollItem>& item = shown.mapped();
    items.pool.push_back(item);
    runHook(*item, item->suspendAllActions, "suspendAllActions");
    item->setVisible(false);
}

std::shared_ptr<CommonScrollViewLayout::ItemPool>
CommonScrollViewLayout::findPool(const ItemClass& item_class) const {
    // Classes are equal if they construct by the same function and have the same run-time type, so
    // each class gets one pool.
    for (const auto& items : total_cache_list_)
        if (items->item_class == item_class) return items;
    return nullptr;
}

std::shared_ptr<CommonScrollViewLayout::ItemPool>
CommonScrollViewLayout::poolOf(const ItemClass& item_class) {
    if (const auto items = findPool(item_class)) return items;
    return total_cache_list_.emplace_back(std::make_shared<ItemPool>(item_class));
}

// Sorting.

void CommonScrollViewLayout::resetPosition(const Before& before) {
    resetAddPosition(data_list, before);
}

// Sorts and renumbers the given table in place, then hands its records to the items that are
// shown. The container keeps its size and no items are added; a longer list needs setData for
// that.
void CommonScrollViewLayout::resetAddPosition(Ref<Table> list, const Before& before) {
    if (!list || !list->length()) return;
    if (before) sortRecords(*list, before);
    numberRecords(*list);
    data_list = std::move(list);
    showRecords();
}

void CommonScrollViewLayout::showRecords() {
    const auto items = findPool(cur_item_class);
    if (!items) return;
    // Goes through a copy, because hideItem and the hooks can change the map meanwhile.
    for (const auto& [position, item] : std::map(items->item)) {
        if (!scroll_view) return; // an item has ended the list
        const Value record = data_list->get(position);
        if (record.isNothing()) {
            hideItem(*items, position);
            continue;
        }
        runHook(*item, item->suspendAllActions, "suspendAllActions");
        runHook(*item, item->setData, "setData", record, false);
        item->setVisible(true);
    }
}

// Dynamic lists.

size_t CommonScrollViewLayout::itemsALine() const {
    // At least 1 whatever the setting says, since other methods divide by it.
    return static_cast<size_t>(std::clamp(isHorizontal() ? used_.row : used_.col, 1, MOST_ACROSS));
}

// The distance from one line's start to the next: items 100 high with a space of 10 give 110.
double CommonScrollViewLayout::pitch() const {
    return isHorizontal() ? used_.item_width + used_.space_x : used_.item_height + used_.space_y;
}

size_t CommonScrollViewLayout::max_sum() const {
    // The two extra lines are the spare ones on either side of the view. With 5 lines in the
    // window and 2 across, that makes 14 items.
    return (linesInWindow(pitch()) + 2) * itemsALine();
}

void CommonScrollViewLayout::checkRectIntersectsRect() {
    if (!used_.need_dynamic || !scroll_view || !findPool(cur_item_class)) return;
    // Tells how many whole lines have been scrolled: 2 for an offset of 250 and a pitch of 100.
    if (const auto callback = item_move_callback; callback && !isHorizontal())
        callback(std::floor(std::abs(scroll_view->content().position().y) / pitch()));
    const auto items = findPool(cur_item_class);
    if (!scroll_view || !items) return; // the callback has ended the list

    const double start = scrolled() - (isHorizontal() ? used_.start_x : used_.start_y);
    // No line lies beyond the records, whatever the settings say.
    const auto lineAt = [this](double place) {
        const auto beyond = static_cast<int64_t>(data_list->length()) + 1;
        return std::clamp<int64_t>(Value(std::floor(place / pitch())).integer(), -2, beyond);
    };
    const int64_t first = lineAt(start), last = lineAt(start + length());
    for (const auto& [position, item] : std::map(items->item)) {
        const auto line = static_cast<int64_t>((position - 1) / itemsALine());
        if (line < first - 1 || line > last + 1) hideItem(*items, position);
    }
    // The lines in view come before the spare ones, because showItem refuses more once max_sum
    // items are shown.
    for (int64_t line = first; line <= last; ++line) showLine(line);
    showLine(last + 1);
    showLine(first - 1);
}

void CommonScrollViewLayout::showLine(int64_t line) {
    if (line < 0) return;
    const size_t before = static_cast<size_t>(line) * itemsALine();
    for (size_t place = 1; place <= itemsALine(); ++place) showItem(before + place);
}

// What its owner asks of it.

void CommonScrollViewLayout::resetSize(std::optional<Size> size) {
    // A new size can bring other lines into view, hence the check at the end; without a change
    // there is nothing to do.
    if (!size || *size == contentSize()) return;
    setContentSize(*size);
    if (scroll_view) scroll_view->setContentSize(*size);
    checkRectIntersectsRect();
}

// Takes effect with the next setData, as the current layout uses used_. A setting passed to that
// call replaces this space_y.
void CommonScrollViewLayout::setSpace(double space_y, bool is_change) {
    setting.space_y = space_y;
    this->is_change = is_change;
}

void CommonScrollViewLayout::addEndCallBack(std::function<void(CommonScrollViewLayout& list)> callback) {
    end_callback = std::move(callback);
}

void CommonScrollViewLayout::addScrollToBottomCallBack(std::function<void()> callback) {
    scrollToBottom_callback = std::move(callback);
}

void CommonScrollViewLayout::addScrollMoveCallBack(std::function<void(double rows)> callback) {
    item_move_callback = std::move(callback);
}

// Nothing means that no data is set, while an empty vector means that no item has been made yet.
// The items come in the order of their positions.
std::optional<std::vector<Ref<CommonScrollItem>>> CommonScrollViewLayout::getItemList() const {
    if (!cur_item_class) return std::nullopt;
    std::vector<Ref<CommonScrollItem>> shown;
    if (const auto items = findPool(cur_item_class))
        for (const auto& [_, item] : items->item) shown.push_back(item);
    return shown;
}

// The list still owns the pool, so the pointer must not be kept beyond DeleteMe. Null if there is
// no pool for the current class.
const CommonScrollViewLayout::ItemPool* CommonScrollViewLayout::getTempItemList() const {
    return findPool(cur_item_class).get();
}

void publishCommonScrollViewLayout(Names& names) {
    using List = CommonScrollViewLayout;
    names.type<List, ScrollList>("CommonScrollViewLayout")
        .constructor<ScrollItemListOptions>()
        .field("setting", &List::setting)
        .field("is_change", &List::is_change)
        .field("cur_item_class", &List::cur_item_class)
        .field("data_list", &List::data_list)
        .field("item_click_callback", &List::item_click_callback)
        .field("extend", &List::extend)
        .field("end_callback", &List::end_callback)
        .field("scrollToBottom_callback", &List::scrollToBottom_callback)
        .field("item_move_callback", &List::item_move_callback)
        .property("max_sum", &List::max_sum)
        .method(
            "setData",
            [](List& list, Ref<Table> records, ItemCallback click, std::optional<ScrollItemSetting> setting,
               const Value& extend) { list.setData(std::move(records), std::move(click), setting, extend); })
        .method("resetPosition", &List::resetPosition)
        .method("resetAddPosition", &List::resetAddPosition)
        .method("resetSize", &List::resetSize)
        .method("setStart_x", &List::setStart_x)
        .method("setSpace", &List::setSpace)
        .method("addEndCallBack", &List::addEndCallBack)
        .method("addScrollToBottomCallBack", &List::addScrollToBottomCallBack)
        .method("addScrollMoveCallBack", &List::addScrollMoveCallBack)
        .method("getItemList", &List::getItemList)
        .method("getTempItemList",
                [](List& list) {
                    const List::ItemPool* items = list.getTempItemList();
                    if (!items) return Value();
                    // The shown items keep their positions as keys, so after scrolling the keys
                    // may start at 11, say. The spare ones are simply numbered on.
                    const auto shown = make<Table>(), spare = make<Table>();
                    for (const auto& [position, item] : items->item) shown->set(position, item);
                    for (const Ref<CommonScrollItem>& item : items->pool) spare->append(item);
                    return Value(Table::record({{"item", shown}, {"pool", spare}}));
                })
        .method("checkRectIntersectsRect", &List::checkRectIntersectsRect)
        .method("DeleteMe", &List::DeleteMe);
}

}
