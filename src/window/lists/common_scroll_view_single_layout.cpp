/*
 * Shows a long list with a small ring of reused cells: a position maps to a slot by its remainder
 * modulo the cache size, so distant positions take turns with one node. A reload empties the
 * slots, asks the owner for the count, sizes the content and works out the range of positions in
 * the window. Scrolling works out that range again, and only positions that have just entered it
 * are handed to the owner for filling. Missing cells are made a few at a time by the first fill,
 * which then serves whichever visible position waits for the slot. Growing the cache changes the
 * mapping, so the slots have to be emptied afterwards.
 */
#include "window/lists/common_scroll_view_single_layout.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace quest {

namespace {

constexpr double OUT_OF_SIGHT = -10000;
// Larger counts from the owner are cut to this, so positions past it can't be reached.
constexpr size_t MOST_POSITIONS = 1'000'000;

}

CommonScrollViewSingleLayout::CommonScrollViewSingleLayout(const SingleScrollListOptions& options)
    : ScrollList(options), setting_(options.setting) {
    // Overrides the delay in the options; a setting given to a later reload brings its own.
    setting_.delay = 1;
    growCache();
    scroll_view->on_scroll = whileAlive(this, [this] {
        checkRectIntersectsRect();
        // Runs on a copy, since the callback may reload with new settings and so replace the
        // function while it is running. The cells are up to date by then.
        if (const auto callback = setting_.checkovercallback) callback();
    });
}

// The count and range are emptied first, so that lookups made while the cells go find nothing. The
// cache is swapped for empty slots of the same number, because `cacheOf` divides by its size.
void CommonScrollViewSingleLayout::DeleteMe() {
    count_ = 0;
    active_ = {};
    for (const Cell& cell : std::exchange(cache_, std::vector<Cell>(cache_.size())))
        if (cell.node) Class::DeleteMe(*cell.node);
    dismantle();
}

void CommonScrollViewSingleLayout::reloadData(const ListReload& options) {
    if (!scroll_view) return;
    if (options.setting) {
        setting_ = *options.setting;
        growCache();
    }
    // Taken before `layOut`, which resizes the content and scrolls it.
    Point place = scroll_view->content().position();
    const double old_height = container_size.height;
    hideCells();
    const size_t count = NumberOfCells ? std::min(NumberOfCells(), MOST_POSITIONS) : 0;
    layOut(count);
    // Set only after the layout: until then a scroll event finds a count of 0 and fills nothing.
    count_ = count;
    if (!count_) return;

    // `time_show_index` survives reloads, so the fill goes on from where it got to and runs only
    // if there are positions beyond that.
    if (time_show_index < count_) startFill(setting_.delay);
    if (options.keeps_position) {
        // The content's origin is at its bottom while rows count from the top, so growth has to be
        // taken off y. In a window of 800, content of 1000 has its top in view at y = -200; grown
        // to 1200, it needs -400.
        if (!isHorizontal() && !startsAtBottom()) place.y -= container_size.height - old_height;
        scroll_view->scrollTo(place, 0);
    } else if (options.select) {
        selectCellByIndex(options.select);
    }
    // `hideCells` emptied the range, so whatever the scrolling above hasn't filled counts as new
    // here.
    checkRectIntersectsRect();
    if (setting_.is_auto_scroll)
        setClickEnabled((isHorizontal() ? container_size.width : container_size.height) > length());
}

// The content.

size_t CommonScrollViewSingleLayout::cellsALine() const {
    // The lower bound matters to callers, which divide by the result; a `col` of 0 counts as 1.
    return isHorizontal() ? 1 : static_cast<size_t>(std::clamp(setting_.col, 1, MOST_ACROSS));
}

// The window shows at most one line more than would fill it.
void CommonScrollViewSingleLayout::growCache() {
    const double pitch =
        isHorizontal() ? setting_.item_width + setting_.space_x : setting_.item_height + setting_.space_y;
    // With 5 columns and 7 lines in the window this gives 40 slots. The cache never shrinks, so
    // cells already made are kept when settings ask for fewer.
    const size_t needed = (linesInWindow(pitch) + 1) * cellsALine();
    if (needed > cache_.size()) cache_.resize(needed);
}

// Nodes stay children of the content and are only moved aside, ready for reuse. Position 0 marks a
// slot as showing nothing, as real positions start at 1.
void CommonScrollViewSingleLayout::hideCells() {
    count_ = 0;
    active_ = {};
    for (Cell& cell : cache_) {
        cell.position = 0;
        if (cell.node) cell.node->setPosition({OUT_OF_SIGHT, cell.node->position().y});
    }
}

void CommonScrollViewSingleLayout::layOut(size_t count) {
    // Rounds up, so a last line that is partly full gets its whole height: 12 cells in 5 columns
    // make 3 lines, which at a height of 115 and a space of 3 take 351 plus margins.
    const auto lines = static_cast<double>((count + cellsALine() - 1) / cellsALine());
    Size size = {setting_.container_width.value_or(0), setting_.container_height.value_or(0)};
    if (isHorizontal() && !setting_.container_width)
        size.width = lines * setting_.item_width + (lines - 1) * setting_.space_x + setting_.start_x +
                     setting_.end_x.value_or(setting_.start_x);
    if (!isHorizontal() && !setting_.container_height)
        size.height = lines * setting_.item_height + (lines - 1) * setting_.space_y + setting_.start_y +
                      setting_.end_y.value_or(setting_.start_y) + setting_.inner_hight_offset;
    setContainerSize(size);
    scrollToPercentHorizontal(0);
}

Point CommonScrollViewSingleLayout::placeOfCell(size_t position) const {
    if (position <= setting_.position_data_list.size()) return setting_.position_data_list[position - 1];
    const size_t line = (position - 1) / cellsALine(), place = (position - 1) % cellsALine();
    return isHorizontal() ? placeOf(setting_, line, 0, {0.5, 0.5})
                          : placeOf(setting_, place, line, {0.5, 0.5});
}

CommonScrollViewSingleLayout::Range CommonScrollViewSingleLayout::window() const {
    const size_t lines = (count_ + cellsALine() - 1) / cellsALine();
    const double half = (isHorizontal() ? setting_.item_width : setting_.item_height) / 2;
    const double start = scrolled(), end = start + length();
    // The distance from the list's start to the middle of a line, judged by the line's first cell
    // alone. Heights are turned round for lists that start at the top.
    const auto middle = [this](size_t line) {
        const Point place = placeOfCell(line * cellsALine() + 1);
        if (isHorizontal()) return place.x;
        return startsAtBottom() ? place.y : container_size.height - place.y;
    };
    const auto find = [&](size_t from, const auto& fits) {
        const auto rest = std::views::iota(from, lines);
        // Places of the owner's own may lie in any order.
        const auto found = setting_.position_data_list.empty()
                               ? std::ranges::partition_point(rest, std::not_fn(fits))
                               : std::ranges::find_if(rest, fits);
        return from + static_cast<size_t>(found - rest.begin());
    };
    const size_t first = find(0, [&](size_t line) { return middle(line) + half >= start; });
    const size_t beyond = find(first, [&](size_t line) { return middle(line) - half > end; });

    // Lines that only touch the window can be one more than there are cells for, and the owner may have
    // dropped data that it hasn't reloaded yet.
    const size_t before = first * cellsALine();
    return {before + 1, std::min({beyond * cellsALine(), before + cache_.size(), count_, NumberOfCells()})};
}

// The cells.

void CommonScrollViewSingleLayout::checkRectIntersectsRect() {
    if (!count_) return;
    // The new range is stored before the owner's handlers run, so they can already ask what is
    // active. Going from 1-40 to 6-45 updates only 41 to 45; with 40 slots, 41 takes over the cell
    // of 1.
    const Range before = std::exchange(active_, window());
    for (size_t position = active_.first; position <= active_.last; ++position)
        if (position < before.first || position > before.last) updateCellAtIndex(position);
}

Node* CommonScrollViewSingleLayout::makeCell(size_t position) {
    // A slot gets its node once. The result is null if there is no maker or it returns nothing, so
    // callers have to check.
    if (cacheOf(position).node || !CreateNewCell) return cacheOf(position).node.get();
    const Ref<Node> cell = CreateNewCell(setting_.item_width, setting_.item_height);
    if (!cell) return nullptr;
    cell->setAnchor({0.5, 0.5});
    cell->setPosition({OUT_OF_SIGHT, 0});
    scroll_view->content().addChild(cell);
    cacheOf(position).node = cell;
    return cell.get();
}

// The first fill only holds back positions whose cell still has to be made.
void CommonScrollViewSingleLayout::updateCellAtIndex(size_t position) {
    if (position > count_ || (position > time_show_index && !cacheOf(position).node)) return;
    Node* cell = makeCell(position);
    if (!cell) return;
    // Recorded before the owner is called, so that `getCellByIndex` already finds this cell from
    // inside the handler.
    cacheOf(position).position = position;
    cell->setPosition(placeOfCell(position));
    if (UpdateCellByIndex) UpdateCellByIndex(*cell, position);
}

// The comparison of positions keeps a cell that is already filled from being filled twice.
void CommonScrollViewSingleLayout::fillWaiting(size_t position) {
    if (isActiveByIndex(position) && cacheOf(position).position != position) updateCellAtIndex(position);
}

void CommonScrollViewSingleLayout::fillNext() {
    if (!scroll_view) return;
    for (int step = 0; step < setting_.once_num && time_show_index < count_; ++step) {
        makeCell(++time_show_index);
        // Once the player has scrolled ahead, another position waits for this cell.
        const size_t size = cache_.size();
        // Finds the first position from the window's start on that shares the new cell's slot.
        // With 10 slots and a window from 24, cell 7 gives 24 + (7 + 10 - 4) % 10 = 27. The result
        // may lie past the window, which `fillWaiting` checks.
        fillWaiting(active_.first + (time_show_index + size - active_.first % size) % size);
    }
    if (time_show_index >= count_) stopFill();
}

void CommonScrollViewSingleLayout::resetCurrentItems() {
    for (size_t position = active_.first; position <= active_.last; ++position) updateCellAtIndex(position);
}

// A position outside the window needs nothing now, as it is filled afresh when it comes in.
void CommonScrollViewSingleLayout::resetItemByIndex(size_t position) {
    if (isActiveByIndex(position)) updateCellAtIndex(position);
}

// Selection.

void CommonScrollViewSingleLayout::selectCellByIndex(std::optional<size_t> wanted) {
    if (!count_) return;
    const size_t position = wanted && *wanted >= 1 && *wanted <= count_ ? *wanted : 1;
    // Lets cells up to the selected position be made at once instead of waiting for the first
    // fill.
    time_show_index = std::max(time_show_index, position);
    const Point middle = placeOfCell(position);
    Point place = scroll_view->content().position();
    if (isHorizontal()) {
        const double gap = position == 1 ? setting_.start_x : setting_.space_x / 2;
        place.x = gap + setting_.item_width / 2 - middle.x;
    } else {
        const double gap = position == 1 ? setting_.start_y : setting_.space_y / 2;
        // Puts the cell's upper edge `gap` below the window's top. With a length of 800, a height
        // of 80 and a gap of 1.5, its middle comes to 758.5.
        place.y = length() - gap - setting_.item_height / 2 - middle.y;
    }
    scroll_view->scrollTo(place, 0);
    checkRectIntersectsRect();
    // The first fill has leapt ahead, and doesn't come back to those that were in the window already.
    for (size_t passed = active_.first; passed <= active_.last; ++passed) fillWaiting(passed);
    setOnCellTouched(position);
}

void CommonScrollViewSingleLayout::setOnCellTouched(size_t position) {
    if (position < 1 || position > count_) return;
    // Makes the cell even if the first fill hasn't come this far. The reference keeps it alive
    // while the owner's handlers run, even if they delete the list.
    const Ref<Node> cell = makeCell(position);
    if (!cell) return;
    fillWaiting(position);
    cell->set("index", position);
    if (OnCellTouched) OnCellTouched(*cell, position);
}

void CommonScrollViewSingleLayout::jumpToMoveByIndex(size_t position) {
    const auto middle = getCellXYByIndex(position);
    const double hidden = container_size.height - length();
    if (!middle || isHorizontal() || hidden <= 0) return;
    // How much content lies above the window once the cell is centred. With a content of 2000, a
    // window of 800 and a middle at 1000, that is 600 of 1200 hidden, or 50 percent.
    const double above = container_size.height - middle->y - length() / 2;
    scrollToPercentVertical(above * 100 / hidden, 0.8);
}

// What is where.

std::vector<Ref<Node>> CommonScrollViewSingleLayout::getActiveCellList() const {
    std::vector<Ref<Node>> cells;
    for (size_t position = active_.first; position <= active_.last; ++position)
        if (Node* cell = getCellByIndex(position)) cells.push_back(cell);
    return cells;
}

Node* CommonScrollViewSingleLayout::getCellByIndex(size_t position) const {
    // The range is checked first, as position 0 would wrap round in `cacheOf`. A cell that has
    // left the window is still found until another position takes its slot.
    if (position < 1 || position > count_ || cacheOf(position).position != position) return nullptr;
    return cacheOf(position).node.get();
}

Node* CommonScrollViewSingleLayout::getActiveCellByIndex(size_t position) const {
    return isActiveByIndex(position) ? getCellByIndex(position) : nullptr;
}

std::optional<Point> CommonScrollViewSingleLayout::getCellXYByIndex(size_t position) const {
    if (position < 1 || position > count_) return std::nullopt;
    return placeOfCell(position);
}

std::optional<Point> CommonScrollViewSingleLayout::getContainerXY() const {
    return scroll_view ? std::optional(scroll_view->content().position()) : std::nullopt;
}

// A coordinate that is left out keeps its present value.
void CommonScrollViewSingleLayout::setContainerXY(std::optional<double> x, std::optional<double> y) {
    if (!scroll_view) return;
    const Point here = scroll_view->content().position();
    scroll_view->content().setPosition({x.value_or(here.x), y.value_or(here.y)});
}

namespace {

using List = CommonScrollViewSingleLayout;

void registerScriptHandlerSingle(List& list, const Value& function, ScrollViewFuncType kind) {
    // The handler's own type decides what the value is converted to, so each kind gets its right
    // signature.
    const auto assign = [&function]<class Handler>(Handler& handler) {
        handler = fromValue<Handler>(function);
    };
    switch (kind) {
    case ScrollViewFuncType::UpdateCellByIndex:
        return assign(list.UpdateCellByIndex);
    case ScrollViewFuncType::CreateNewCell:
        return assign(list.CreateNewCell);
    case ScrollViewFuncType::NumberOfCells:
        return assign(list.NumberOfCells);
    case ScrollViewFuncType::OnCellTouched:
        return assign(list.OnCellTouched);
    }
}

/// By name, a call changes only the settings that it gives.
void reloadByName(List& list, std::optional<size_t> select, const Value& changes, bool keeps_position) {
    // Starts from a copy because `reloadData` replaces the settings as a whole.
    SingleScrollSetting setting = list.setting();
    setting.members([&changes]<class Member>(std::string_view name, Member& member) {
        if (const Value change = changes[name]; !change.isNothing()) member = fromValue<Member>(change);
    });
    list.reloadData({.select = select, .setting = setting, .keeps_position = keeps_position});
}

}

// Here `reloadData` is bound to `reloadByName`, so callers by name pass the selection, the changed
// settings and whether to keep the position as separate arguments.
void publishCommonScrollViewSingleLayout(Names& names) {
    names.set("ScrollViewFuncType",
              Table::record({{"UpdateCellByIndex", toValue(ScrollViewFuncType::UpdateCellByIndex)},
                             {"CreateNewCell", toValue(ScrollViewFuncType::CreateNewCell)},
                             {"NumberOfCells", toValue(ScrollViewFuncType::NumberOfCells)},
                             {"OnCellTouched", toValue(ScrollViewFuncType::OnCellTouched)}}));
    names.type<List, ScrollList>("CommonScrollViewSingleLayout")
        .constructor<SingleScrollListOptions>()
        .property("setting", &List::setting)
        .property("cacheMaxSize", &List::cacheMaxSize)
        .field("time_show_index", &List::time_show_index)
        .method("registerScriptHandlerSingle", registerScriptHandlerSingle)
        .method("reloadData", reloadByName)
        .method("resetCurrentItems", &List::resetCurrentItems)
        .method("resetItemByIndex", &List::resetItemByIndex)
        .method("selectCellByIndex", &List::selectCellByIndex)
        .method("setOnCellTouched", &List::setOnCellTouched)
        .method("jumpToMoveByIndex", &List::jumpToMoveByIndex)
        .method("isActiveByIndex", &List::isActiveByIndex)
        .method("getActiveCellList", &List::getActiveCellList)
        .method("getCellByIndex", &List::getCellByIndex)
        .method("getActiveCellByIndex", &List::getActiveCellByIndex)
        .method("getCellXYByIndex", &List::getCellXYByIndex)
        .method("getContainerXY", &List::getContainerXY)
        .method("setContainerXY", &List::setContainerXY)
        .method("checkRectIntersectsRect", &List::checkRectIntersectsRect)
        .method("DeleteMe", &List::DeleteMe);
}

}
