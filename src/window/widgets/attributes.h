#pragma once

#include "core/names.h"
#include "platform/scene/node.h"

namespace quest {

/// An attribute of a hero, as players read it.
struct AttributeInfo {
    /// A frame of the common sheet.
    std::string icon;
    std::string name;
    /// A text in per cent for some attributes, else the value as it was.
    Value value;
    template<class Visit>
    void members(Visit&& visit) {
        visit("icon", icon), visit("name", name), visit("value", value);
    }
};
/// By the id or by the key of the attribute, such as 101 or "atk". Nothing for one that has no name.
std::optional<AttributeInfo> commonGetAttrInfoByIDValue(const Value& id, const Value& value);
std::optional<AttributeInfo> commonGetAttrInfoByKeyValue(const Value& key, const Value& value);

/// By how much the attributes have risen.
struct AttributeRise {
    double atk = 0, hp_max = 0, def = 0, speed = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("atk", atk), visit("hp_max", hp_max), visit("def", def), visit("speed", speed);
    }
};
/// Shows them rising beside the node.
void showAttrChangeAni(Node* node, const AttributeRise& rise, int depth = 2);

void publishAttributes(Names& names);

}
