#pragma once

#include "platform/scene/node.h"

namespace quest {

/// How a change spreads over its time: maps 0 to 1 onto the part of the change that is done.
using Ease = double (*)(double part);

namespace ease {

double linear(double part);
/// Slows down towards the end.
double sineOut(double part);
double cubicOut(double part);
/// Shoots over the end a little and settles back.
double backOut(double part);

}

/// Something that a node does over time, see Node::runAction. Make them with the functions below.
class Action : public Object {
public:
    int tag = -1;

    /// Starts from the beginning, also after it was stopped.
    void begin(Node& node) {
        stopped_ = false;
        start(node);
    }
    /// Goes on for that many seconds. Once the action is over, answers how many of them it left.
    virtual std::optional<double> advance(Node& node, double seconds) = 0;
    /// Nothing of the action runs after this, even when one of its own callbacks stops it.
    virtual void stop() { stopped_ = true; }
    bool isStopped() const { return stopped_; }

protected:
    /// Called anew each time the action begins, also within a repeat.
    virtual void start(Node&) {}

private:
    friend class ActionRunner;
    bool stopped_ = false;
    uint64_t started_in_ = 0; // the frame
};

/// Runs the actions of all nodes. Those of a node that is not in the running scene wait.
class ActionRunner : public Object {
public:
    ActionRunner();

    void run(Node& node, Ref<Action> action);

private:
    void advance(double seconds);
    void advance(Node& node, double seconds);

    std::vector<Handle<Node>> nodes_; // with actions
};

namespace act {

using Step = std::function<void(Node&, double part)>;

Ref<Action> delay(double seconds);
Ref<Action> call(std::function<void()> callback);
Ref<Action> sequence(std::vector<Ref<Action>> actions);
/// All at once; over when the last one is.
Ref<Action> spawn(std::vector<Ref<Action>> actions);
Ref<Action> repeat(Ref<Action> action, int times);
Ref<Action> repeatForever(Ref<Action> action);

Ref<Action> moveTo(double seconds, Point target, Ease ease = ease::linear);
Ref<Action> moveBy(double seconds, Point distance, Ease ease = ease::linear);
Ref<Action> scaleTo(double seconds, double scale, Ease ease = ease::linear);
Ref<Action> scaleTo(double seconds, double x, double y, Ease ease = ease::linear);
Ref<Action> rotateBy(double seconds, double degrees, Ease ease = ease::linear);
Ref<Action> fadeTo(double seconds, int opacity, Ease ease = ease::linear);
inline Ref<Action> fadeIn(double seconds) {
    return fadeTo(seconds, 255);
}
inline Ref<Action> fadeOut(double seconds) {
    return fadeTo(seconds, 0);
}
Ref<Action> show();
Ref<Action> hide();
Ref<Action> removeFromParent();

/// Any change over time: `begin` looks at the node when the action starts and gives the steps from there.
Ref<Action> change(double seconds, Ease ease, std::function<Step(Node&)> begin);

}

}
