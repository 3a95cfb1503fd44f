/*
 * Builds two sorts of motion from the scene's actions: highlights that repeat for ever, and the
 * short entrance of a panel. Highlights go through repeat, which adds to whatever the node is
 * already running. Entrances go through open, which stops all of the node's actions first,
 * highlights included; a highlight on a panel must therefore be started after its entrance.
 */
#include "runtime/helpers/motions.h"

#include "platform/scene/action.h"

namespace quest {

namespace {

constexpr double CENTRE = 360;
constexpr double RIGHT = 720;
constexpr double OPENING = 0.3;
constexpr double FADING = 0.25;

// The steps run again from wherever they left the node, so a list must end in the state in which
// it began, or the node drifts.
void repeat(Node* node, std::vector<Ref<Action>> actions) {
    if (node) node->runAction(act::repeatForever(act::sequence(std::move(actions))));
}

// Earlier actions are stopped before the start state is set, as they could otherwise go on
// changing it. The fade and the motion run side by side; the fade takes 0.25 s and is over before
// the motion's 0.3 s. Only x is set, so the panel keeps its height.
void open(Node* node, double x, Ref<Action> motion) {
    node->stopAllActions();
    node->setPosition({x, node->position().y});
    node->setOpacity(0);
    node->runAction(act::spawn({std::move(motion), act::fadeIn(FADING)}));
}

void openFrom(Node* node, double x) {
    // The easing carries the panel a little past the centre before it settles there.
    if (node) open(node, x, act::moveTo(OPENING, {CENTRE, node->position().y}, ease::backOut));
}

}

void breatheShineAction(Node* node, double fade_in, double fade_out) {
    repeat(node, {act::fadeIn(fade_in), act::fadeOut(fade_out)});
}

void breatheShineAction2(Node* node, double pause_before, double pause_after, double fade_in,
                         double fade_out) {
    if (!node) return;
    // Without this the first pause would show the node. With the defaults a round lasts 10 + 0.7 +
    // 5 + 0.4 = 16.1 s.
    node->setOpacity(0);
    repeat(node,
           {act::delay(pause_before), act::fadeIn(fade_in), act::delay(pause_after), act::fadeOut(fade_out)});
}

void breatheShineAction3(Node* node, double scale, double time) {
    // Both scales are absolute: a node whose own scale is not 1 is left at 1 after the first
    // round.
    repeat(node, {act::scaleTo(time, scale), act::scaleTo(time, 1)});
}

void breatheShineAction4(Node* node, double time, double distance) {
    // The offsets add up to zero: with a distance of 10 the node goes to -10, then +10, then back
    // to 0, in four times the given time.
    repeat(node, {act::moveBy(time, {0, -distance}), act::moveBy(2 * time, {0, 2 * distance}),
                  act::moveBy(time, {0, -distance})});
}

void commonOpenActionLeftMove(Node* node) {
    openFrom(node, 0);
}
void commonOpenActionRightMove(Node* node) {
    openFrom(node, RIGHT);
}

void commonOpenActionCentreScale(Node* node) {
    if (!node) return;
    // The starting size has to be set before the action runs, since scaleTo grows from the present
    // scale.
    node->setScale(0.3);
    open(node, CENTRE, act::scaleTo(OPENING, 1, ease::backOut));
}

void publishMotions(Names& names) {
    using Number = std::optional<double>;
    names.function("breatheShineAction", [](Node* node, Number fade_in, Number fade_out) {
        // Arguments left out by name arrive empty, so the header's defaults do not apply and are
        // repeated here; the two sets must be kept in step.
        breatheShineAction(node, fade_in.value_or(0.7), fade_out.value_or(0.4));
    });
    names.function("breatheShineAction2",
                   [](Node* node, Number pause_before, Number pause_after, Number fade_in, Number fade_out) {
                       breatheShineAction2(node, pause_before.value_or(10), pause_after.value_or(5),
                                           fade_in.value_or(0.7), fade_out.value_or(0.4));
                   });
    names.function("breatheShineAction3", [](Node* node, Number scale, Number time) {
        breatheShineAction3(node, scale.value_or(1.05), time.value_or(0.6));
    });
    names.function("breatheShineAction4", [](Node* node, Number time, Number distance) {
        breatheShineAction4(node, time.value_or(0.5), distance.value_or(10));
    });
    names.function("commonOpenActionLeftMove", commonOpenActionLeftMove);
    names.function("commonOpenActionRightMove", commonOpenActionRightMove);
    names.function("commonOpenActionCentreScale", commonOpenActionCentreScale);
}

}
