/*
 * Makes the battle's unit view and the buff record reachable by name for code that looks things up
 * as text. publishBattle() registers two modules with their publishing functions; the one for
 * units opens a single type and passes it through four helpers, for state, body, marks and slots.
 * Most entries tie a name straight to a member. Where a caller's loose values do not fit the C++
 * signature, a small lambda converts them, with itemsOf() for lists coming in and asTable() for
 * maps going out.
 */
#include "battle/publish.h"

#include "battle/buff_vo.h"
#include "battle/spine_renderer.h"
#include "core/modules.h"

namespace quest {

namespace {

using Unit = SpineRenderer;

/// A list that the battle may also keep under keys of its own.
template<class T>
std::vector<T> itemsOf(const Value& table) {
    // Only the items are kept: their keys are dropped, and they come in the order in which the
    // table is walked. Items under 3 and 7 end up at places 0 and 1.
    std::vector<T> items;
    // Anything that is not a table, a missing argument included, gives an empty list and no error.
    if (table.table())
        for (const auto& [key, item] : *table.table()) items.push_back(fromValue<T>(item));
    return items;
}

// Takes a pointer to one of the unit's maps and returns a reader for it, so that one template
// serves the maps of buff icons, buff data and icon ids. The item type is deduced from the member.
template<class Item>
auto asTable(std::map<double, Item> Unit::*field) {
    return [field](Unit& unit) {
        // A new table at every reading. It is a copy of the map at that moment, so adding or
        // removing entries in it does not change the unit, and a caller who wants the current
        // state has to read the property again.
        auto table = make<Table>();
        // The map's number stays the key, so the item under 7 is found under 7 and not by its
        // position.
        for (const auto& [key, item] : unit.*field) table->set(key, toValue(item));
        return table;
    };
}

/// What the view knows of its unit and its body.
void publishState(Publishing<Unit>& unit) {
    // The string is what callers look up, and the compiler checks only the member beside it.
    // Spellings such as `tiem_scale` therefore belong to the interface: renaming the member is
    // harmless, while changing the string breaks whoever reads it.
    unit.field("root", &Unit::root)
        .field("spine_root", &Unit::spine_root)
        .field("hp_root", &Unit::hp_root)
        .field("top_effect_root", &Unit::top_effect_root)
        .field("bottom_effect_root", &Unit::bottom_effect_root)
        .field("spine", &Unit::spine)
        .field("role_effect", &Unit::role_effect)
        .field("boss_effect", &Unit::boss_effect)
        .field("encircle_effect", &Unit::encircle_effect)
        .field("ghost", &Unit::ghost)
        .field("screen_pos", &Unit::screen_pos)
        .field("scale", &Unit::scale)
        .field("spine_scale2", &Unit::spine_scale2)
        .field("career", &Unit::career)
        .field("group", &Unit::group)
        .field("spine_type", &Unit::spine_type)
        .field("is_boss", &Unit::is_boss)
        .field("unit_is_boss", &Unit::unit_is_boss)
        .field("id", &Unit::id)
        .field("body_spine_name", &Unit::body_spine_name)
        .field("body_action_name", &Unit::body_action_name)
        .field("base_action_name", &Unit::base_action_name)
        .field("action_name", &Unit::action_name)
        .field("action_res", &Unit::action_res)
        .field("spine_name", &Unit::spine_name)
        .field("encircle_effect_path", &Unit::encircle_effect_path)
        .field("isRun", &Unit::isRun)
        .field("is_die", &Unit::is_die)
        .field("black_type", &Unit::black_type)
        .field("rev_value", &Unit::rev_value)
        .field("role_height", &Unit::role_height)
        .field("height", &Unit::height)
        .field("active", &Unit::active)
        .field("hit", &Unit::hit)
        .field("is_in_action", &Unit::is_in_action)
        .field("is_call_ready", &Unit::is_call_ready)
        .field("cache_act_list", &Unit::cache_act_list)
        .field("effect_list", &Unit::effect_list)
        .field("dir", &Unit::dir)
        .field("role_num", &Unit::role_num)
        .field("is_ScaleX", &Unit::is_ScaleX)
        .field("tiem_scale", &Unit::tiem_scale)
        .field("buff_icon_height", &Unit::buff_icon_height)
        .field("ui_boss_width", &Unit::ui_boss_width);
}

void publishBody(Publishing<Unit>& unit) {
    // Lambdas stand where a member cannot be bound as it is. createSpine() belongs to the class
    // and not to a unit, so its lambda accepts the unit and ignores it. reverse() without an
    // argument turns to -1. The effect switches take a raw Value and convert it themselves, and
    // createEncircleEffect() passes on whatever text() makes of its argument.
    unit.method("DeleteMe", &Unit::DeleteMe)
        .method("playActionOnce", &Unit::playActionOnce)
        .method("doRun", &Unit::doRun)
        .method("doStand", &Unit::doStand)
        .method("createBody", &Unit::createBody)
        .method("createSpine", [](Unit&, const std::string& model, const std::string& action,
                                  bool loop) { return Unit::createSpine(model, action, loop); })
        .method("removeBody", &Unit::removeBody)
        .method("_createSpineByName", &Unit::_createSpineByName)
        .method("setActionName", &Unit::setActionName)
        .method("getActionName", &Unit::getActionName)
        .method("getActionRes", &Unit::getActionRes)
        .method("getSpineName", &Unit::getSpineName)
        .method("setPosByGrid", &Unit::setPosByGrid)
        .method("getPosition", &Unit::getPosition)
        .method("addToLayer", &Unit::addToLayer)
        .method("reverse", [](Unit& unit, std::optional<int> facing) { unit.reverse(facing.value_or(-1)); })
        .method("setScale", &Unit::setScale)
        .method("runAction", &Unit::runAction)
        .method("addChild", &Unit::addChild)
        .method("setVisible", &Unit::setVisible)
        .method("showSpineModel", &Unit::showSpineModel)
        .method("setColor", &Unit::setColor)
        .method("setOpacity", &Unit::setOpacity)
        .method("setBlack", &Unit::setBlack)
        .method("setBlack2", &Unit::setBlack2)
        .method("setBlackDie", &Unit::setBlackDie)
        // Only true itself counts as true here.
        .method("showEffect", [](Unit& unit, const Value& shown) { unit.showEffect(shown.boolean()); })
        .method("showBossEffect",
                [](Unit& unit, const Value& shown) { unit.showBossEffect(shown.boolean()); })
        .method("handleGuiHunStatus",
                [](Unit& unit, const Value& shown) { unit.handleGuiHunStatus(shown.boolean()); })
        .method("createEncircleEffect",
                [](Unit& unit, const Value& name) { unit.createEncircleEffect(name.text()); })
        .method("showTargetEffect", &Unit::showTargetEffect)
        .method("playSkillDeath", &Unit::playSkillDeath)
        .method("release", &Unit::release)
        .method("realrelease", &Unit::realrelease);
}

void publishMarks(Publishing<Unit>& unit) {
    // The three maps go out as properties through asTable(), since they are keyed by number and
    // have to be turned into tables; the other members are published as plain fields.
    // updateResonate() compares its flag with TRUE, so a value that merely counts as true, but is
    // not equal to it, switches the mark off.
    unit.field("shadow", &Unit::shadow)
        .field("resonate_icon", &Unit::resonate_icon)
        .field("ui_hp", &Unit::ui_hp)
        .field("ui_hp2", &Unit::ui_hp2)
        .field("ui_hp_width", &Unit::ui_hp_width)
        .field("target_percent", &Unit::target_percent)
        .field("is_init", &Unit::is_init)
        .property("buff_list_item", asTable(&Unit::buff_list_item))
        .field("buff_pool_item", &Unit::buff_pool_item)
        .property("buff_list_data", asTable(&Unit::buff_list_data))
        .property("buff_id_to_icon", asTable(&Unit::buff_id_to_icon))
        .field("passive_skill_list", &Unit::passive_skill_list)
        .field("passive_skill_pool", &Unit::passive_skill_pool)
        .field("play_delaytime", &Unit::play_delaytime)
        .method("setupUI", &Unit::setupUI)
        .method("updateNormalHpUI", &Unit::updateNormalHpUI)
        .method("setHpPercent", &Unit::setHpPercent)
        .method("reConnectUpdate", &Unit::reConnectUpdate)
        .method("showHpRoot", &Unit::showHpRoot)
        .method("updateResonate",
                [](Unit& unit, const Value& flag) { unit.updateResonate(flag == Value(TRUE)); })
        .method("updataBuffList",
                [](Unit& unit, const Value& buffs) {
                    // A call without a table is ignored and leaves the icons as they are. An empty
                    // table does get through, as an empty list. The check is needed because
                    // itemsOf() would turn both into the same thing.
                    if (buffs.table()) unit.updataBuffList(itemsOf<BattleBuff>(buffs));
                })
        .method("removeBuffIcon", &Unit::removeBuffIcon)
        .method("cleanAllBuffIcon", &Unit::cleanAllBuffIcon)
        .method("createBuffItem", &Unit::createBuffItem)
        .method("playFontMessage", &Unit::playFontMessage)
        .method("playPassiveSkillName", &Unit::playPassiveSkillName);
}

void publishSlots(Publishing<Unit>& unit) {
    // Holds the entries for the hallows display and the elfin icons. Their lambdas fill in missing
    // numbers and turn tables into typed vectors before the unit sees them.
    unit.field("hallows_round_info", &Unit::hallows_round_info)
        .field("hallows_progress", &Unit::hallows_progress)
        .field("hallows_round_max", &Unit::hallows_round_max)
        .field("elfin_node", &Unit::elfin_node)
        .field("elfin_list", &Unit::elfin_list)
        .field("all_elfin_data", &Unit::all_elfin_data)
        .method("createHallowsStage", &Unit::createHallowsStage)
        .method("showHallowsState", &Unit::showHallowsState)
        .method("setHallowsRound",
                [](Unit& unit, std::optional<int> round, std::optional<int> most) {
                    // A missing round counts as 0, but a missing maximum is passed on as missing,
                    // so setHallowsRound() can tell it from a maximum of 0.
                    unit.setHallowsRound(round.value_or(0), most);
                })
        .method("createElfinList", &Unit::createElfinList)
        .method("showElfinSkillIcon",
                [](Unit& unit, const Value& elfins, const Value& cooldowns) {
                    // The two lists are converted independently, and neither is checked first:
                    // unlike with the buffs, an argument that is no table reaches the unit as an
                    // empty list.
                    unit.showElfinSkillIcon(itemsOf<Elfin>(elfins), itemsOf<SkillCooldown>(cooldowns));
                })
        .method("updateElfinSkillState",
                [](Unit& unit, const Value& cooldowns) {
                    // Takes the cooldowns alone, in the same form as the second list of
                    // showElfinSkillIcon().
                    unit.updateElfinSkillState(itemsOf<SkillCooldown>(cooldowns));
                })
        .method("showElfinSkillIconAni", &Unit::showElfinSkillIconAni)
        .method("getElfinDataByPos", &Unit::getElfinDataByPos)
        .method("onClickElfinIcon", &Unit::onClickElfinIcon);
}

}

void publishSpineRenderer(Names& names) {
    // Names Sprite as the base and adds just the one field of its own.
    names.type<SkillPlate, Sprite>("SkillPlate").field("msg", &SkillPlate::msg);
    // Callers construct a unit from a place and its options. The helpers below take this object by
    // reference and add to the same type, so a new member only needs a line in the helper that
    // suits it.
    auto unit = names.type<Unit>("SpineRenderer").constructor<Point, UnitOptions>();
    publishState(unit);
    publishBody(unit);
    publishMarks(unit);
    publishSlots(unit);
}

void publishBattle(Names&) {
    // Hands over the function without calling it here, together with the module's path and the
    // name it provides. That name has to match the one given to names.type() in the function.
    // SkillPlate is published there too but is not listed.
    theModules().add("common/spine_renderer", {"SpineRenderer"}, publishSpineRenderer);
    theModules().add("common/buff_vo", {"BuffVo"}, publishBuffVo);
}

}
