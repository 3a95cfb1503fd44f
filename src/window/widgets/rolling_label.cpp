/*
 * Sets a label's text and, if that is wider than its place, slides it by the surplus over and
 * over, jumping back to its start between passes.
 */
#include "window/widgets/rolling_label.h"

#include "platform/scene/action.h"
#include "window/rich_text/label_text.h"

namespace quest {

void commonShowRollStr(Node* label, const RollOptions& options) {
    constexpr double PAUSE = 2, SECONDS_A_UNIT = 0.02;
    if (!label) return;
    if (!options.content.empty()) setLabelText(*label, options.content);
    const Point start = {options.start_x.value_or(label->position().x), label->position().y};
    label->stopAllActions();
    label->setPosition(start);
    const double surplus = label->contentSize().width - options.max_width;
    if (surplus <= 0) return;
    // For a width of 150, a max_width of 100 and a dir of 1 this is 50, and the label moves left
    // for 50 * 0.02 = 1 second.
    const double distance = surplus * options.dir;
    const auto back = whileAlive(label, [label, start] { label->setPosition(start); });
    label->runAction(act::repeatForever(act::sequence(
        {act::delay(PAUSE), act::call(back), act::moveBy(std::abs(distance) * SECONDS_A_UNIT, {-distance, 0}),
         act::delay(PAUSE), act::call(back)})));
}

void publishRollingLabel(Names& names) {
    names.function("commonShowRollStr", commonShowRollStr);
}

}
