/*
 * Builds the marks above a unit and keeps its health bars in step with its health. setupUI decides
 * by the kind of unit and battle what is made, and updateNormalHpUI makes two bars, one over the
 * other: the upper jumps to the new percent while the lower drains after it to show the loss.
 * setHpPercent drives both and does nothing until they exist.
 */
#include "battle/spine_renderer.h"

#include "core/events.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_guards.h"
#include "services/event_ids.h"
#include "services/path_tool.h"

#include <algorithm>

// What stands above a unit: health bars, level and resonance.

namespace quest {

namespace {

constexpr Point CENTRE = {0.5, 0.5};

std::string battleFrame(std::string_view name) {
    return PathTool::getResFrame("battle", name);
}

bool isNormalBattle() {
    return BattleController::getInstance().getIsNoramalBattle();
}

}

// height is set even for a hallow or an elf, which get nothing else here. The tests of shadow and
// ui_hp let a repeated call pass without making either twice.
void SpineRenderer::setupUI(const UnitMarks& marks) {
    height = role_height + 20;
    if (!isPerson() || !spine_root || !hp_root) return;
    if (!shadow)
        shadow = createSprite({.image = PathTool::getResFrame("common", "common_30009"),
                               .parent = spine_root.get(),
                               .anchor = CENTRE,
                               .depth = -2});

    // In the normal battle a unit that isn't marked as an enemy ends here with its shadow only, so
    // it gets no boss aura either.
    const bool has_bars = !isNormalBattle() || marks.group == BattleGroupTypeConf::TYPE_GROUP_ENEMY;
    if (!has_bars || ui_hp) return;
    is_init = true;
    updateNormalHpUI(hp_root.get(), 59, 6, marks.group);
    hp_root->setPosition({0, role_height + 26});
    showBossEffect(is_boss == TRUE);
    if (!isNormalBattle()) createLevelPlate(marks);
}

void SpineRenderer::createLevelPlate(const UnitMarks& marks) {
    const auto plate = createSprite(
        {.image = battleFrame("battle_lev_bg"), .x = -18, .y = 8, .parent = hp_root.get(), .anchor = CENTRE});
    plate->setCascadeOpacity(true);
    const auto camp = createSprite({.image = PathTool::getHeroCampTypeIcon(marks.camp),
                                    .x = 5,
                                    .y = 12,
                                    .parent = plate.get(),
                                    .anchor = CENTRE,
                                    .load_type = LOADTEXT_TYPE,
                                    .depth = 3});
    camp->setScale(0.45);
    const auto level = createLabel({.font_size = 14,
                                    .outline_colour = 2,
                                    .x = 21,
                                    .y = 15,
                                    .text = toText(marks.level),
                                    .anchor = {0, 0.5}});
    if (marks.extras.crystal > 0) level->setTextColour({75, 255, 232});
    plate->addChild(level, 99);
}

void SpineRenderer::updateNormalHpUI(Node* parent, double width, double height, std::optional<int> group) {
    if (!parent) return;
    const bool is_normal = isNormalBattle();
    const bool is_enemy =
        group && BattleModel::getInstance().changeGroup(*group) == BattleGroupTypeConf::TYPE_GROUP_ENEMY;
    // A ui_hp_width of 118 for a width of 59 gives 0.5. An unset or zero width gives 1, which
    // avoids dividing by zero.
    const double stretch = ui_hp_width.value_or(0) > 0 ? width / *ui_hp_width : 1;

    const auto frame = createScale9Sprite(battleFrame("battle_hp_bg"), 0, 1, LOADTEXT_TYPE_PLIST, parent);
    frame->setNineSlice(true, Rect{3, 4, 1, 1});
    frame->setContentSize({61, 8});

    const auto addBar = [&](std::string_view image, int order) {
        const auto bar = make<ProgressBar>(findImage(battleFrame(image), LOADTEXT_TYPE_PLIST));
        bar->setAnchor({0, 0.5});
        // In the normal battle the bars fill from the right.
        bar->setPosition({is_normal ? 30.0 : -30.0, 1});
        // The anchor is the left edge, so a negative scale turns the bar over at x 30:
        // unstretched, a health bar 59 wide then reaches to -29.
        bar->setScale(is_normal ? -stretch : stretch, 1);
        parent->addChild(bar, order);
        return bar;
    };
    const auto health = addBar(is_normal && is_enemy ? "battle_enemy_bg" : "battle_hp", 3);
    health->setName("hp_bar");
    health->setCascadeOpacity(true);
    health->setNineSlice(true, Rect{2, 3, 1, 1});
    health->setContentSize({width, height});
    ui_hp = health;
    ui_hp2 = addBar("battle_injury_hp", 2);
}

void SpineRenderer::setHpPercent(double percent, bool at_once) {
    if (!ui_hp || !ui_hp2) return;
    const Ref<SpineRenderer> alive(this); // a listener may end the unit
    ui_hp->setPercent(percent);
    if (is_boss == TRUE)
        GlobalEvent::getInstance().Fire(BattleEvent::Battle_Boss_Hp_Event,
                                        Table::record({{"show_type", 3}, {"percent", percent}}));
    showInjury(percent, at_once);
}

void SpineRenderer::showInjury(double percent, bool at_once) {
    const double lost = ui_hp2->percent() - percent;
    // The loss is measured from what the lower bar shows now. A heal gives 0 or less and leaves
    // nothing to drain, so the bar jumps.
    if (lost <= 0 || at_once) {
        ui_hp2->stopAllActions();
        ui_hp2->setPercent(percent);
        target_percent.reset();
        return;
    }
    // The same target again leaves the drain running; starting it anew would stretch it out.
    if (target_percent == percent) return;
    target_percent = percent;
    // A new hit drains on from the present place: from 80 to 20 the loss of 60 takes 0.3 seconds.
    // The stopped sequence doesn't reach its last step, so it can't clear the new target.
    const double seconds = lost >= 60 ? 0.3 : BattleController::getInstance().getActTime("hp_effect_time");
    ui_hp2->stopAllActions();
    ui_hp2->runAction(
        act::sequence({act::progressTo(seconds, percent), act::call([unit = Handle<SpineRenderer>(this)] {
                           if (unit) unit->target_percent.reset();
                       })}));
}

// 150 of 200 gives 75, and more health than the most gives 100. A most of 0 gives 0 instead of a
// division by zero.
void SpineRenderer::reConnectUpdate(double health, double most) {
    setHpPercent(most > 0 ? std::clamp(100 * health / most, 0.0, 100.0) : 0);
}

// The shadow hangs on the body layer, which hiding hp_root doesn't reach. Icons in the pool aren't
// in buff_list_item and so stay hidden.
void SpineRenderer::showHpRoot(bool shown) {
    if (hp_root) hp_root->setVisible(shown);
    if (shadow) shadow->setVisible(shown);
    for (const auto& [icon_id, item] : buff_list_item)
        if (item.icon) item.icon->setVisible(shown);
}

void SpineRenderer::updateResonate(bool shown) {
    if (!shown) {
        doRemoveFromParent(resonate_icon.get());
        resonate_icon = nullptr;
    } else if (!resonate_icon && hp_root) {
        resonate_icon = createSprite({.image = PathTool::getResFrame("common", "common_2037"),
                                      .x = 7,
                                      .y = 11,
                                      .parent = hp_root.get(),
                                      .anchor = CENTRE});
    }
}

}
