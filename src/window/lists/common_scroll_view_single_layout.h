#pragma once

#include "window/lists/scroll_list.h"

namespace quest {

struct SingleScrollSetting {
    /// The margins at both ends; `end_x` and `end_y` are the same as `start_x` and `start_y` if they are left
    /// out.
    double start_x = 0;
    std::optional<double> end_x;
    double start_y = 0;
    std::optional<double> end_y;
    double space_x = 3, space_y = 3;
    double item_width = 115, item_height = 115;
    /// Cells in a row of a vertical list; a horizontal one has a single row.
    int col = 5;
    /// The first fill makes so many cells every so many frames. A new list starts with a delay of 1.
    int once_num = 1;
    int delay = 1;
    /// After every move of the content.
    std::function<void()> checkovercallback;
    /// Whether players can scroll only if there is something to scroll.
    bool is_auto_scroll = false;
    /// The middles of the first cells, in place of those that the grid has for them.
    std::vector<Point> position_data_list;
    /// The size of the content, in place of the one that follows from the cells.
    std::optional<double> container_width, container_height;
    /// Added to the height that follows from the cells.
    double inner_hight_offset = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("start_x", start_x), visit("end_x", end_x), visit("start_y", start_y), visit("end_y", end_y);
        visit("space_x", space_x), visit("space_y", space_y);
        visit("item_width", item_width), visit("item_height", item_height);
        visit("col", col), visit("once_num", once_num), visit("delay", delay);
        visit("checkovercallback", checkovercallback), visit("is_auto_scroll", is_auto_scroll);
        visit("position_data_list", position_data_list);
        visit("container_width", container_width), visit("container_height", container_height);
        visit("inner_hight_offset", inner_hight_offset);
    }
};
using SingleScrollListOptions = ScrollListOptions<SingleScrollSetting>;

/// What a reload does besides showing the data anew.
struct ListReload {
    /// Brings the position into view and selects it; the first one if there is none of that number.
    std::optional<size_t> select;
    /// Replaces all settings; to change a few of them, begin with those that the list has.
    std::optional<SingleScrollSetting> setting;
    /// Leaves the window over the same rows. Otherwise it goes to the start of the list.
    bool keeps_position = false;
};

/// By which handlers are registered by name.
enum class ScrollViewFuncType { UpdateCellByIndex = 1, CreateNewCell, NumberOfCells, OnCellTouched };

/// The list for many rows: it has cells for one window only, and its owner fills them as they come into view.
///
///     const auto list = make<CommonScrollViewSingleLayout>(SingleScrollListOptions{
///         .parent = panel,
///         .size = {600, 800},
///         .setting = {.item_width = 600, .item_height = 80, .col = 1}});
///     list->NumberOfCells = [this] { return ranks_.size(); };
///     list->CreateNewCell = [](double, double) { return make<RankCell>(); };
///     list->UpdateCellByIndex = [this](Node& cell, size_t position) {
///         static_cast<RankCell&>(cell).show(ranks_[position - 1]);
///     };
///     list->reloadData();
class CommonScrollViewSingleLayout : public ScrollList {
public:
    explicit CommonScrollViewSingleLayout(const SingleScrollListOptions& options = {});
    void DeleteMe();

    // What the owner supplies. Positions count from 1.
    std::function<size_t()> NumberOfCells;
    std::function<Ref<Node>(double width, double height)> CreateNewCell;
    std::function<void(Node& cell, size_t position)> UpdateCellByIndex;
    /// A position was selected. Cells handle their own taps.
    std::function<void(Node& cell, size_t position)> OnCellTouched;

    /// To be called when the data has changed.
    void reloadData(const ListReload& options = {});
    /// The same for active cells, those in the window.
    void resetCurrentItems();
    void resetItemByIndex(size_t position);

    void selectCellByIndex(std::optional<size_t> position);
    /// Selects without scrolling. The cell may be showing another position if this one is out of the window.
    void setOnCellTouched(size_t position);
    /// Scrolls a vertical list until the position is in the middle, as far as the ends allow.
    void jumpToMoveByIndex(size_t position);

    bool isActiveByIndex(size_t position) const {
        return position >= active_.first && position <= active_.last;
    }
    std::vector<Ref<Node>> getActiveCellList() const;
    /// The cell that shows the position; null if there is none.
    Node* getCellByIndex(size_t position) const;
    Node* getActiveCellByIndex(size_t position) const;
    /// The middle of its cell.
    std::optional<Point> getCellXYByIndex(size_t position) const;
    std::optional<Point> getContainerXY() const;
    void setContainerXY(std::optional<double> x, std::optional<double> y);

    /// Fills the cells that have come into the window.
    void checkRectIntersectsRect();

    const SingleScrollSetting& setting() const { return setting_; }
    /// How many cells there are at most. Positions that are so far apart share one.
    size_t cacheMaxSize() const { return cache_.size(); }
    /// How many positions the first fill has come to.
    size_t time_show_index = 0;

private:
    struct Cell {
        Ref<Node> node;
        size_t position = 0; // what it shows; 0: nothing
    };
    /// From the first to the last position.
    struct Range {
        size_t first = 1, last = 0;
    };

    size_t cellsALine() const;
    Point placeOfCell(size_t position) const;
    void growCache();
    void hideCells();
    void layOut(size_t count);
    Range window() const;

    Cell& cacheOf(size_t position) { return cache_[(position - 1) % cache_.size()]; }
    const Cell& cacheOf(size_t position) const { return cache_[(position - 1) % cache_.size()]; }
    Node* makeCell(size_t position);
    void updateCellAtIndex(size_t position);
    /// Fills the cell if the position is in the window and still waits for it.
    void fillWaiting(size_t position);
    void fillNext() override;

    SingleScrollSetting setting_;
    std::vector<Cell> cache_;
    size_t count_ = 0; // of positions, at the last reload
    Range active_;
};

void publishCommonScrollViewSingleLayout(Names& names);

}
