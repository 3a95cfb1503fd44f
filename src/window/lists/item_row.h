#pragma once

#include "platform/nodes/scroll_view.h"
#include "services/back_pack_item.h"

namespace quest {

/// An item in a row: by name {id, count, name}, where the name may be missing.
struct RowItem {
    double id = 0;
    double count = 0;
    std::string name;
};
template<>
struct Convert<RowItem> {
    static Value toValue(const RowItem& item) { return Table::list({item.id, item.count, item.name}); }
    static RowItem fromValue(const Value& value) {
        return {value[1].number(), value[2].number(), std::string(value[3].text())};
    }
};

struct ItemRowOptions {
    double scale = 1;
    double start_x = 5, space_x = 5;
    /// A row of no more items doesn't scroll.
    std::optional<size_t> max_count;
    double item_width = BackPackItem::Width;
    bool lock = false;
    std::optional<Point> lock_pos;
    /// The icons come one after the other, each with a little jump.
    bool is_show_action = false;
    bool is_tip = true;
    /// What a tap on any icon does.
    std::function<void()> callback;
    bool is_get_status = false;
    std::string get_status_res;
    std::optional<bool> is_show_bg, is_show_got;
    /// Whether a row that doesn't scroll stands in the middle.
    bool is_center = false;
    std::optional<int> show_effect_id;
    template<class Visit>
    void members(Visit&& visit) {
        visit("scale", scale), visit("start_x", start_x), visit("space_x", space_x);
        visit("max_count", max_count), visit("item_width", item_width), visit("lock", lock);
        visit("lock_pos", lock_pos), visit("is_show_action", is_show_action), visit("is_tip", is_tip);
        visit("callback", callback), visit("is_get_status", is_get_status);
        visit("get_status_res", get_status_res), visit("is_show_bg", is_show_bg);
        visit("is_show_got", is_show_got), visit("is_center", is_center),
            visit("show_effect_id", show_effect_id);
    }
};

/// Fills a scroll view with a row of item icons, a new one each frame. Answers the list of the icons, which
/// later frames go on filling: keep it, and hand it back for the next items, which then use the same icons.
/// Null without items.
Ref<Table> commonShowSingleRowItemList(ScrollView* view, const Ref<Table>& icons, std::vector<RowItem> items,
                                       const ItemRowOptions& options = {});

void publishItemRow(Names& names);

}
