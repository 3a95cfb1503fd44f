/*
 * Lays item icons out in one row of a scroll view. Icons of an earlier call are filled again at
 * once, and missing ones are made one after the other by delayed calls to Row::add. Those calls
 * share one Row, whose icon table is also what the caller gets back, so the table goes on growing
 * after the return. Positions count from 1 in the table and from 0 in items.
 */
#include "window/lists/item_row.h"

#include "platform/scene/action.h"
#include "runtime/device/display.h"
#include "runtime/helpers/timing.h"
#include "services/constants.h"

namespace quest {

namespace {

constexpr double NAME_SIZE = 24, EFFECT_SCALE = 1.1;
constexpr double BETWEEN = 0.1, JUMP_SCALE = 1.3, JUMP_TIME = 0.1;

/// A row as it is being filled.
struct Row {
    Handle<ScrollView> view;
    Ref<Table> icons;
    std::vector<RowItem> items;
    ItemRowOptions options;
    double start;

    BackPackItem* icon(size_t position) const { return icons->get(position).object<BackPackItem>(); }
    void fill(BackPackItem& icon, size_t position) const;
    void add(size_t position) const;
};

void Row::fill(BackPackItem& icon, size_t position) const {
    const RowItem& item = items[position - 1];
    const double step = options.item_width * options.scale + options.space_x;
    icon.setVisible(true);
    // The icon is anchored at its left edge, so this is where it begins. With a start of 5, a
    // width of 100, a scale of 1 and a space of 5, the third icon lies at 215.
    icon.setPosition({start + (position - 1) * step, view->contentSize().height / 2});
    icon.setBaseData(item.id, item.count, true);
    icon.showOrderWarLock(options.lock, options.lock_pos);
    icon.IsGetStatus(options.is_get_status, {}, options.get_status_res);
    if (options.callback) icon.addCallBack(options.callback);
    if (!item.name.empty()) icon.setGoodsName(item.name, NAME_SIZE);
    icon.setDefaultTip(options.is_tip);
    if (options.show_effect_id)
        icon.showItemEffect(true, *options.show_effect_id, PlayerAction::action_1, true, EFFECT_SCALE);
    if (options.is_show_bg) icon.setIsShowBackground(*options.is_show_bg);
    if (options.is_show_got) icon.setGotIcon(*options.is_show_got);
}

void Row::add(size_t position) const {
    // Runs late: the view may be gone by then, or the position may have been filled.
    if (!view || icon(position)) return;
    const Ref<BackPackItem> icon = BackPackItem::New(true, true);
    icon->setAnchor({0, 0.5});
    icon->setScale(options.scale);
    icon->setSwallowTouches(false);
    view->content().addChild(icon);
    icons->set(position, icon);
    fill(*icon, position);
    if (!options.is_show_action) return;
    // The jump shrinks the icon from 1.3 times its scale. Its place was reckoned with the plain
    // scale and isn't touched.
    icon->setScale(options.scale * JUMP_SCALE);
    icon->runAction(act::scaleTo(JUMP_TIME, options.scale));
}

}

Ref<Table> commonShowSingleRowItemList(ScrollView* view, const Ref<Table>& icons, std::vector<RowItem> items,
                                       const ItemRowOptions& options) {
    // Shared, because the delayed calls below outlive this function.
    const auto row = std::make_shared<Row>(view, icons ? icons : make<Table>(), std::move(items), options,
                                           options.start_x);
    const size_t given = row->icons->length(), count = row->items.size();
    // Hides all first, since there may be fewer items than icons; fill shows the ones in use
    // again. It comes before the return below, so a call without items clears the row.
    for (size_t position = 1; position <= given; ++position)
        if (BackPackItem* icon = row->icon(position)) icon->setVisible(false);
    if (!view || count == 0) return nullptr;

    // Four items of width 100 at scale 1, with start_x and space_x of 5, take 10 + 400 + 15 = 425.
    // The count is at least 1 here, so count - 1 can't wrap.
    const double length =
        2 * options.start_x + count * options.item_width * options.scale + (count - 1) * options.space_x;
    const Size size = view->contentSize();
    view->setInnerSize({std::max(size.width, length), size.height});
    const bool is_fixed = options.max_count && count <= *options.max_count;
    view->setTouchEnabled(!is_fixed);
    // In a view 600 wide that row starts at 87.5. The lower bound of 0 keeps a row longer than the
    // view from starting outside it.
    if (is_fixed && options.is_center) row->start = std::max((size.width - length) / 2, 0.0);

    view->stopAllActions(); // an earlier row may still be waiting for its icons
    for (size_t position = 1; position <= count; ++position) {
        if (BackPackItem* icon = row->icon(position)) {
            row->fill(*icon, position);
            continue;
        }
        // With 2 icons given, positions 3, 4 and 5 wait 1, 2 and 3 turns. A hole among the given
        // ones waits just one.
        const size_t turn = position > given ? position - given : 1;
        delayRun(view, turn * (options.is_show_action ? BETWEEN : 1.0 / Display::DEFAULT_FPS),
                 [row, position] { row->add(position); });
    }
    return row->icons;
}

void publishItemRow(Names& names) {
    names.function("commonShowSingleRowItemList",
                   [](ScrollView* view, const Ref<Table>& icons, std::vector<RowItem> items,
                      const ItemRowOptions& options) {
                       return commonShowSingleRowItemList(view, icons, std::move(items), options);
                   });
}

}
