/*
 * Turns the id or key of an attribute into the icon, name and value that players see, and plays a
 * short animation of risen attributes on a node. An id is first changed into a key, so both
 * lookups share one path from there. The animation's panel and labels are made at the first call
 * and kept on the node; later calls only change the texts and start the motion again.
 */
#include "window/widgets/attributes.h"

#include "core/modules.h"
#include "lookups/partner_calculate.h"
#include "platform/scene/action.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"
#include "services/tips_format.h"

namespace quest {

namespace {

constexpr double LINE_HEIGHT = 25;

Value lookUp(std::string_view table, const Value& key) {
    const Table* attributes = config("AttrData");
    // A missing configuration gives nothing, which the lookups below treat like an unknown
    // attribute.
    return attributes ? attributes->get(table)[key] : Value();
}

/// With a label for each line.
Ref<Node> createRise(Node& node, size_t lines, int depth) {
    const auto panel = make<Node>();
    // The panel draws nothing itself, so its fading has to reach the labels.
    panel->setCascadeOpacity(true);
    // The lines are centred on the panel: four of them stand at 37.5, 12.5, -12.5 and -37.5.
    for (size_t line = 0; line < lines; ++line)
        createLabel({.text_colour = Colour{72, 244, 80},
                     .outline_colour = Colour{0, 0, 0},
                     .x = -40,
                     .y = LINE_HEIGHT * ((lines - 1) / 2.0 - line),
                     .parent = panel.get(),
                     .outline_width = 2,
                     .anchor = {0, 0.5}});
    node.addChild(panel, depth);
    node.set("effect_widget", panel);
    // Kept in the order they were made, which showAttrChangeAni relies on when it pairs labels
    // with attributes.
    node.set("level_label_list", toValue(panel->children()));
    return panel;
}

}

std::optional<AttributeInfo> commonGetAttrInfoByIDValue(const Value& id, const Value& value) {
    // An unknown id gives no key, and the call then answers nothing.
    return commonGetAttrInfoByKeyValue(lookUp("data_id_to_key", id), value);
}

std::optional<AttributeInfo> commonGetAttrInfoByKeyValue(const Value& key, const Value& value) {
    if (key.isNothing() || value.isNothing()) return std::nullopt;
    const Value name = lookUp("data_key_to_name", key);
    if (name.isNothing()) return std::nullopt;
    const bool is_per_mille = PartnerCalculate::isShowPerByStr(key.text());
    // A value of 125 per mille becomes 12.5 with a per cent sign; other values pass through
    // unchanged.
    return AttributeInfo{PathTool::getAttrIconByStr(key.text()), toText(name),
                         is_per_mille ? Value(toText(value.number() / 10) + "%") : value};
}

void showAttrChangeAni(Node* node, const AttributeRise& rise, int depth) {
    if (!node) return;
    const std::pair<std::string_view, double> lines[] = {
        {"atk", rise.atk}, {"hp_max", rise.hp_max}, {"def", rise.def}, {"speed", rise.speed}};
    Ref<Node> panel = node->get("effect_widget").object<Node>();
    // The depth counts only here, when the panel is made; later calls with another depth leave it
    // where it is.
    if (!panel) panel = createRise(*node, std::size(lines), depth);
    const Value labels = node->get("level_label_list");
    for (size_t line = 0; line < std::size(lines); ++line)
        if (Label* label = labels[line + 1].object<Label>())
            label->setText(
                tipsFormat("%s + %s", {lookUp("data_key_to_name", lines[line].first), lines[line].second}));

    // A call during a running animation must stop it first, or two sequences would move the same
    // panel. The last run may have ended hidden at (0, 10), so visibility, position and opacity
    // are all set anew.
    panel->stopAllActions();
    panel->setVisible(true);
    panel->setPosition({-80, 0});
    panel->setOpacity(10);
    // Slides in for 0.2 seconds while fading in, rises by 10 over 0.4 seconds, then hides, but
    // stays on the node for the next call.
    panel->runAction(act::sequence({act::spawn({act::moveTo(0.2, {0, 0}), act::fadeIn(0.2)}),
                                    act::moveTo(0.4, {0, 10}, ease::sineOut), act::hide()}));
}

void publishAttributes(Names& names) {
    names.function("commonGetAttrInfoByIDValue", commonGetAttrInfoByIDValue);
    names.function("commonGetAttrInfoByKeyValue", commonGetAttrInfoByKeyValue);
    names.function("showAttrChangeAni", [](Node* node, const Value& rise, std::optional<int> depth) {
        showAttrChangeAni(node, fromValue<AttributeRise>(rise), depth.value_or(2));
    });
}

}
