/*
 * Counts a unit's buffs under their icons and keeps the icon nodes in step. updataBuffList
 * rebuilds the tables from the full list and then places the icons; removeBuffIcon takes a single
 * buff out of the same tables between rebuilds. An icon that is taken off is hidden and moved to a
 * pool, from which createBuffItem serves the next request before it makes a new node.
 */
#include "battle/spine_renderer.h"

#include "battle/feature_rows.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

#include <algorithm>
#include <unordered_set>

// The buffs of a unit: how many count under each icon, and the icons.

namespace quest {

namespace {

struct BuffRow : Row {
    explicit BuffRow(Row row) : Row(std::move(row)) {}

    /// 0 for a buff that doesn't show.
    double icon() const { return number<"icon">(); }
    const Value& join_type() const { return get<"join_type">(); }
    const Value& group() const { return get<"group">(); }
};

/// Of one group, only the first buff counts.
constexpr int ONE_OF_GROUP = 3;

}

// buff_list_data is sorted by icon id, which decides who gets the four places. The tables are
// refilled even when hp_root has gone.
void SpineRenderer::updataBuffList(const std::vector<BattleBuff>& buffs) {
    constexpr int MOST_ICONS = 4;
    countBuffs(buffs);
    if (!hp_root) return;
    int place = 0;
    for (const auto& [icon, group] : buff_list_data) {
        if (place == MOST_ICONS) break;
        showBuffIcon(group, place++);
    }
}

void SpineRenderer::countBuffs(const std::vector<BattleBuff>& buffs) {
    buff_id_to_icon.clear();
    buff_list_data.clear();
    std::unordered_set<Value> seen; // groups, whatever their icon
    for (const BattleBuff& buff : buffs) {
        const BuffRow row(featureRow("SkillData", "data_get_buff", buff.bid));
        if (row.icon() == 0) continue;
        BuffGroup& shown = buff_list_data[row.icon()];
        shown.res_id = row.icon();
        shown.list.push_back(buff.id);
        buff_id_to_icon[buff.id] = row.icon();

        const bool is_joined = row.join_type() && row.join_type() != Value(ONE_OF_GROUP);
        const bool is_new_group = row.join_type() && row.group() && !seen.contains(row.group());
        // An icon's first buff is counted whatever its type. After that, three buffs of join type
        // 3 in groups 7, 7 and 8 bring the count to 1, 1 and 2: the second meets a group already
        // seen, the third brings a new one. With no join_type the count stays at 1.
        if (shown.num > 0 && !is_joined && !is_new_group) continue;
        ++shown.num;
        if (row.group()) seen.insert(row.group());
    }
}

void SpineRenderer::showBuffIcon(const BuffGroup& group, int place) {
    constexpr int ROW = 3;
    constexpr double STEP = 22;
    const auto [shown, is_new] = buff_list_item.try_emplace(group.res_id);
    BuffIcon& item = shown->second;
    if (is_new) item = createBuffItem(hp_root.get());
    if (!item.icon || !item.label) return;
    item.label->setText(toText(group.num));
    // The column is the remainder and the row the whole quotient: place 2 gives (24, -14), and
    // place 3 starts the second row at (-20, -36).
    item.icon->setPosition({-20 + place % ROW * STEP, -14 - place / ROW * STEP});
    const std::string path = PathTool::getBuffRes(group.res_id);
    if (path == item.path) return;
    item.path = path;
    loadSpriteTexture(item.icon.get(), path, LOADTEXT_TYPE);
}

BuffIcon SpineRenderer::createBuffItem(Node* parent) {
    if (!buff_pool_item.empty()) {
        BuffIcon item = buff_pool_item.front();
        buff_pool_item.erase(buff_pool_item.begin());
        item.num = 0;
        // An empty path makes showBuffIcon load the picture, since the pooled node may still show
        // that of its last icon.
        item.path.clear();
        if (item.icon) item.icon->setVisible(true);
        return item;
    }
    const auto icon = createSprite({.parent = parent, .anchor = Point{0.5, 0.5}, .depth = 5});
    icon->setCascadeOpacity(true);
    const auto label = createLabel({.font_size = 14,
                                    .outline_colour = 2,
                                    .x = 17,
                                    .y = -2,
                                    .text = "0",
                                    .parent = icon.get(),
                                    .anchor = {1, 0}});
    return {.icon = icon, .label = label};
}

void SpineRenderer::removeBuffIcon(double id) {
    const auto icon = buff_id_to_icon.find(id);
    if (icon == buff_id_to_icon.end()) return;
    const auto item = buff_list_item.find(icon->second);
    const auto group = buff_list_data.find(icon->second);
    if (item == buff_list_item.end() || group == buff_list_data.end()) return;
    // These names refer into the map, so the changes below are kept there.
    auto& [num, icon_id, buffs] = group->second;
    const auto buff = std::ranges::find(buffs, id);
    if (buff == buffs.end()) return; // it is off already
    buffs.erase(buff);
    if (--num > 0) {
        if (item->second.label) item->second.label->setText(toText(num));
        return;
    }
    if (item->second.icon) item->second.icon->setVisible(false);
    buff_pool_item.push_back(std::move(item->second));
    buff_list_item.erase(item);
}

// The counts in buff_list_data stay; the next updataBuffList rebuilds them and takes icons from
// the pool.
void SpineRenderer::cleanAllBuffIcon() {
    for (auto& [icon_id, item] : buff_list_item) {
        if (item.icon) item.icon->setVisible(false);
        buff_pool_item.push_back(std::move(item));
    }
    buff_list_item.clear();
}

}
