/*
 * Short ready-made animations for nodes, also published as a table of functions with default
 * values. The item functions first put the node into its starting state and then animate it to the
 * final one; a null node is ignored.
 */
#include "window/view/action_help.h"

#include "platform/scene/action.h"

namespace quest {

namespace {

constexpr double HOP = 5;

}

// Overshoots upwards by HOP and drops back, so the callback comes 0.2 after the given time. For a
// null node it is not called.
void ActionHelp::MoveAction(Node* node, Point target, double time, std::function<void()> callback) {
    if (!node) return;
    node->runAction(act::sequence({act::moveTo(time, target), act::moveTo(0.1, target + Point{0, HOP}),
                                   act::moveTo(0.1, target), act::call(std::move(callback))}));
}

// Ends at scale 1, whatever scale the node had before.
void ActionHelp::ScaleAction(Node* node, std::function<void()> callback) {
    if (!node) return;
    node->runAction(
        act::sequence({act::scaleTo(0.2, 1.1), act::scaleTo(0.2, 1), act::call(std::move(callback))}));
}

void ActionHelp::itemUpAction(Node* node, double x, double y, double time) {
    if (!node) return;
    // The present place is the goal, so the node must already stand there; a call during an
    // earlier slide would take a point on the way. With x = 400, a node at 500 starts from 100.
    const Point target = node->position();
    node->setOpacity(0);
    node->setPosition(target - Point{x, y});
    node->runAction(act::spawn({act::moveTo(time, target, ease::backOut), act::fadeIn(time - 0.05)}));
}

void ActionHelp::itemScaleAction(Node* node, double from, double to, double time) {
    if (!node) return;
    node->setOpacity(0);
    node->setScale(from);
    // The fade ends 0.1 before the scaling, so time has to be longer than that.
    node->runAction(act::spawn({act::scaleTo(time, to, ease::backOut), act::fadeIn(time - 0.1)}));
}

void ActionHelp::itemOpacityAction(Node* node, int from, double time) {
    if (!node) return;
    node->setOpacity(from);
    node->runAction(act::fadeIn(time));
}

void publishActionHelp(Names& names) {
    using Number = std::optional<double>;
    const auto help = make<Table>();
    // The second argument is ignored but keeps its place, so the target is the third.
    help->set("MoveAction", makeFunction([](Node* node, const Value&, std::optional<Point> target,
                                            Number time, std::function<void()> callback) {
                  ActionHelp::MoveAction(node, target.value_or(Point()), time.value_or(0.1), callback);
              }));
    help->set("ScaleAction", makeFunction(ActionHelp::ScaleAction));
    help->set("itemUpAction", makeFunction([](Node* node, Number x, Number y, Number time) {
                  ActionHelp::itemUpAction(node, x.value_or(400), y.value_or(0), time.value_or(0.2));
              }));
    help->set("itemScaleAction", makeFunction([](Node* node, Number from, Number to, Number time) {
                  ActionHelp::itemScaleAction(node, from.value_or(0.3), to.value_or(1), time.value_or(0.3));
              }));
    help->set("itemOpacityAction", makeFunction([](Node* node, std::optional<int> from, Number time) {
                  ActionHelp::itemOpacityAction(node, from.value_or(0), time.value_or(0.3));
              }));
    names.set("ActionHelp", help);
}

}
