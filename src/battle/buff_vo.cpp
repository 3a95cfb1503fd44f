/*
 * Keeps a buff's fields in one table and merges newer entries into it. initVo() sends effects
 * through setBuffEffect(), turns durations into end times and stores the rest unchanged.
 */
#include "battle/buff_vo.h"

#include "services/game_net.h"

namespace quest {

void BuffVo::initVo(const Ref<Table>& entry) {
    if (!entry) return;
    for (const auto& [field, value] : *entry) {
        // Effects are merged by key and not replaced, so an effect missing from a newer entry
        // stays.
        if (field.isText("effect"))
            setBuffEffect(value.table());
        else if (!field.isText("duration"))
            setBuffValue(field, value);
        else if (value.isNumber())
            setBuffValue(field, value.number() + GameNet::getInstance().getTime());
    }
}

void BuffVo::setBuffEffect(const Ref<Table>& effects) {
    Table* known = getBuffValue("effect").table();
    // Without a table on both sides nothing happens.
    if (!effects || !known) return;
    for (const auto& [position, effect] : *effects)
        if (effect["key"]) known->set(effect["key"], effect["val"]);
}

int BuffVo::getEffectNum() const {
    const Table* effects = getBuffValue("effect").table();
    return effects ? static_cast<int>(effects->size()) : 0;
}

double BuffVo::getBuffEffectByKey(std::string_view key) const {
    return getBuffValue("effect")[key].number();
}

Value BuffVo::get(const Value& key) const {
    const Value member = Object::get(key);
    // Members come first, so a field named like a method cannot cover it.
    return member.isNothing() ? getBuffValue(key) : member;
}

void BuffVo::each(const std::function<void(const Value& key, const Value& value)>& visit) const {
    for (const auto& [field, value] : *fields_) visit(field, value);
}

void publishBuffVo(Names& names) {
    names.type<BuffVo>("BuffVo")
        .constructor<>()
        .method("initVo", &BuffVo::initVo)
        .method("setBuffEffect", &BuffVo::setBuffEffect)
        .method("getEffectNum", &BuffVo::getEffectNum)
        .method("getBuffEffectByKey", &BuffVo::getBuffEffectByKey)
        .method("setBuffValue", &BuffVo::setBuffValue)
        .method("getBuffValue", &BuffVo::getBuffValue);
}

}
