/*
 * Shows two kinds of rising text over a battle unit: one-off messages and plates with the names of
 * passive skills. A message is built, runs one sequence of actions and removes itself at its end.
 * Skill plates are kept instead: each moves from passive_skill_pool to passive_skill_list while it
 * plays, and recycle brings it back. play_delaytime, shared by play and recycle, spaces out names
 * that start together.
 */
#include "battle/spine_renderer.h"

#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

#include <algorithm>

// Texts that rise from a unit.

namespace quest {

namespace {

constexpr Point CENTRE = {0.5, 0.5};

Ref<Node> createMessage(const FontMessage& message) {
    if (message.is_picture) return createSprite({.image = message.content});
    const auto label = createLabel({.font_size = 36,
                                    .text_colour = PaletteColour(227).rgb(),
                                    .outline_colour = PaletteColour(228).rgb(),
                                    .text = message.content,
                                    .outline_width = 2,
                                    .anchor = CENTRE});
    label->setScale(0.6);
    return label;
}

}

void SpineRenderer::playFontMessage(const FontMessage& message) {
    // root is needed in both cases, while spine_root matters only if the message brings no parent
    // of its own.
    if (!root || (!message.parent && !spine_root)) return;
    const auto node = createMessage(message);
    const Point above = {0, role_height + 10 + message.extra_height};
    node->setOpacity(0);
    // Under a foreign parent the unit's own position has to be added. With root at (200, 300),
    // role_height 120 and no extra height, the text starts at (200, 430), but under spine_root at
    // (0, 130).
    node->setPosition(message.parent ? root->position() + above : above);
    message.parent ? message.parent->addChild(node, BATTLE_VIEW_TOP) : spine_root->addChild(node, 2);
    node->runAction(act::sequence({
        message.delay ? act::delay(*message.delay) : nullptr,
        act::spawn({act::moveBy(0.5, {0, 32}), act::fadeIn(0.2)}),
        act::hide(),
        act::removeFromParent(),
    }));
}

void SpineRenderer::playPassiveSkillName(std::string_view name, std::function<void()> callback) {
    if (!root) return;
    Handle<SkillPlate> plate;
    if (!passive_skill_pool.empty()) {
        plate = passive_skill_pool.front();
        passive_skill_pool.erase(passive_skill_pool.begin());
    }
    // The pool can hand out an empty handle, so this test covers that case as well as an empty
    // pool.
    if (!plate) plate = createSkillPlate();
    passive_skill_list.push_back(plate);
    plate->stopAllActions();
    plate->msg->setText(name);
    plate->setPosition({0, role_height * 0.5});

    // Names that come together follow each other.
    const double delay = play_delaytime++ % 3 * 0.3;
    // The delay cycles through three steps: play_delaytime at 0, 1, 2 and 3 gives 0, 0.3, 0.6 and
    // 0 seconds. The plate stays hidden until then, and callback runs as it appears, not when it
    // is done.
    plate->runAction(act::sequence({
        act::delay(delay),
        act::show(),
        callback ? act::call(std::move(callback)) : nullptr,
        act::spawn({act::scaleTo(0.4, 1.2), act::moveBy(0.4, {0, 50}), act::fadeIn(0.4)}),
        act::spawn({act::scaleTo(1.1, 0.9), act::fadeTo(1.1, 100), act::moveBy(1.1, {0, 75})}),
        act::fadeOut(0.2),
        act::call([unit = Handle<SpineRenderer>(this), plate] {
            // This runs 1.7 seconds after the plate appears, when the unit may be gone, hence the
            // handle and the test.
            if (unit && unit->root) unit->recycle(plate);
        }),
    }));
}

// Needs root, which playPassiveSkillName has checked. The plate starts invisible so that it
// doesn't show during its delay.
Ref<SkillPlate> SpineRenderer::createSkillPlate() {
    const auto plate = make<SkillPlate>(
        findImage(PathTool::getResFrame("battle", "battle_buff_name_bg"), LOADTEXT_TYPE_PLIST));
    plate->setCascadeOpacity(true);
    plate->setOpacity(100);
    plate->setVisible(false);
    plate->setScale(0.6);
    root->addChild(plate, 99);
    plate->msg = createLabel({.text_colour = 217,
                              .outline_colour = 218,
                              .x = plate->contentSize().width / 2,
                              .y = plate->contentSize().height / 2,
                              .parent = plate.get(),
                              .anchor = CENTRE});
    return plate;
}

void SpineRenderer::recycle(const Handle<SkillPlate>& plate) {
    std::erase(passive_skill_list, plate);
    passive_skill_pool.push_back(plate);
    if (plate) plate->setVisible(false);
    // Each returned plate takes back one step, never below zero. After three names the counter is
    // 3, and once all three are back the next name starts without delay.
    play_delaytime = std::max<int64_t>(0, play_delaytime - 1);
}

}
