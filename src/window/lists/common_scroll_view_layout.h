#pragma once

#include "window/lists/common_scroll_item.h"
#include "window/lists/scroll_list.h"

#include <deque>
#include <map>

namespace quest {

struct ScrollItemSetting {
    ItemClass item_class;
    /// The margins: of a vertical list above and below its rows, of a horizontal one beside its columns.
    double start_x = 0;
    double space_x = 3;
    double start_y = 0;
    double space_y = 3;
    double item_width = 115, item_height = 115;
    /// Items in a column of a horizontal list, and in a row of a vertical one.
    int row = 5, col = 5;
    /// The first fill with a class makes so many items every so many frames.
    int delay = 1;
    int once_num = 1;
    /// Of the items.
    double scale = 1;
    /// Only the items near the window exist. To follow the player's scrolling, a vertical list has to be
    /// built with it; a horizontal one is told by its owner, with `checkRectIntersectsRect`.
    bool need_dynamic = false;
    /// Passed on to the items.
    bool is_hide_effect = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("item_class", item_class);
        visit("start_x", start_x), visit("space_x", space_x), visit("start_y", start_y),
            visit("space_y", space_y);
        visit("item_width", item_width), visit("item_height", item_height), visit("row", row),
            visit("col", col);
        visit("delay", delay), visit("once_num", once_num), visit("scale", scale);
        visit("need_dynamic", need_dynamic), visit("is_hide_effect", is_hide_effect);
    }
};
using ScrollItemListOptions = ScrollListOptions<ScrollItemSetting>;

/// The list of most screens: an item for each record, in a grid. Items are used again from fill to fill.
///
///     const auto list = make<CommonScrollViewLayout>(ScrollItemListOptions{
///         .parent = panel,
///         .size = {600, 800},
///         .setting = {.item_class = ItemClass::of<MailItem>(), .item_width = 600, .col = 1}});
///     list->setData(mails, [](CommonScrollItem& item) { openMail(item.tmp_index); });
///
/// For long lists that change often, see CommonScrollViewSingleLayout.
class CommonScrollViewLayout : public ScrollList {
public:
    explicit CommonScrollViewLayout(const ScrollItemListOptions& options = {});
    void DeleteMe();

    /// Writes its position into each record, as `_index`. No records clear the list. A setting replaces the
    /// one before as a whole.
    void setData(Ref<Table> list, ItemCallback click = nullptr,
                 const std::optional<ScrollItemSetting>& new_setting = std::nullopt,
                 const Value& extend_value = {});
    /// Whether a record comes before another one.
    using Before = std::function<bool(const Value& record, const Value& other)>;
    /// Sorts the list; the items stay and show what is now at their positions.
    void resetPosition(const Before& before = nullptr);
    /// The same with other records, but no more of them.
    void resetAddPosition(Ref<Table> list, const Before& before = nullptr);

    /// The next fill lays out anew.
    void resetSize(std::optional<Size> size);
    void setStart_x(double start_x) { setting.start_x = start_x; }
    /// `is_change` adds a gap below the last row.
    void setSpace(double space_y, bool is_change = false);

    /// Gets the list once all its items are made.
    void addEndCallBack(std::function<void(CommonScrollViewLayout& list)> callback);
    // Of a list that was built dynamic and vertical.
    void addScrollToBottomCallBack(std::function<void()> callback);
    /// Gets how many rows lie below the window.
    void addScrollMoveCallBack(std::function<void(double rows)> callback);

    /// The items that show a record, or nothing between fills.
    std::optional<std::vector<Ref<CommonScrollItem>>> getItemList() const;
    struct ItemPool {
        ItemClass item_class;
        /// By position.
        std::map<size_t, Ref<CommonScrollItem>> item = {};
        /// Hidden ones, the first to be used in front.
        std::deque<Ref<CommonScrollItem>> pool = {};
    };
    /// The items of the current class, or null between fills.
    const ItemPool* getTempItemList() const;

    /// Brings a dynamic list up to date with its scrolling.
    void checkRectIntersectsRect();
    /// How many items a dynamic list has at most: those in the window and two lines to spare.
    size_t max_sum() const;

    /// Of the next fill.
    ScrollItemSetting setting;
    bool is_change = false;
    ItemClass cur_item_class;
    Ref<Table> data_list;
    ItemCallback item_click_callback;
    Value extend;
    std::function<void(CommonScrollViewLayout& list)> end_callback;
    std::function<void()> scrollToBottom_callback;
    std::function<void(double rows)> item_move_callback;

private:
    // Shared, since the hook of an item may end the list.
    std::shared_ptr<ItemPool> findPool(const ItemClass& item_class) const;
    std::shared_ptr<ItemPool> poolOf(const ItemClass& item_class);
    Ref<CommonScrollItem> takeItem(ItemPool& items);

    void clearFill();
    void layOut();
    void fillNext() override;
    void fill(size_t count);
    void showItem(size_t position);
    void hideItem(ItemPool& items, size_t position);
    void showRecords();

    // A line is a row of a vertical list and a column of a horizontal one.
    size_t itemsALine() const;
    double pitch() const;
    void showLine(int64_t line);

    std::vector<std::shared_ptr<ItemPool>> total_cache_list_;
    ScrollItemSetting used_; // by the current fill
    size_t next_ = 1;        // position to fill
};

void publishCommonScrollViewLayout(Names& names);

}
