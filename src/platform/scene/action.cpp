/*
 * Runs changes that spread over time on nodes. The clock drives ActionRunner, which hands the
 * seconds of a frame to the actions of each running node. An action answers nothing while it goes
 * on and the seconds it didn't need once it is over; composites pass that rest on, so a chain
 * loses no time between its parts. The functions in act build these objects, and those that alter
 * a node gradually go through change.
 */
#include "platform/scene/action.h"

#include "core/clock.h"
#include "platform/scene/scheduler.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace quest {

namespace ease {

double linear(double part) {
    return part;
}

double sineOut(double part) {
    return std::sin(part * std::numbers::pi / 2);
}

// Half of the time gives 0.875 of the change.
double cubicOut(double part) {
    return 1 - std::pow(1 - part, 3);
}

double backOut(double part) {
    constexpr double OVERSHOOT = 1.70158;
    // This runs from -1 to 0, so the result starts at 0 and ends at 1 but passes 1 on the way: a
    // part of 0.5 gives about 1.09.
    const double left = part - 1;
    return left * left * ((OVERSHOOT + 1) * left + OVERSHOOT) + 1;
}

}

namespace {

class Change : public Action {
public:
    Change(double seconds, Ease ease, std::function<act::Step(Node&)> begin)
        : duration_(seconds), ease_(ease), begin_(std::move(begin)) {}

    void start(Node& node) override {
        elapsed_ = 0;
        // The steps are made anew at each start, so a repeated moveBy goes on from where the last
        // round left the node.
        step_ = begin_ ? begin_(node) : nullptr;
    }

    std::optional<double> advance(Node& node, double seconds) override {
        elapsed_ += seconds;
        const bool over = isDue(duration_, elapsed_);
        // The last step gets exactly 1, whatever the easing or the frame's length, so the change
        // lands on its target.
        if (step_) step_(node, over ? 1 : ease_(elapsed_ / duration_));
        if (!over) return std::nullopt;
        return std::max(0.0, elapsed_ - duration_);
    }

private:
    double duration_;
    double elapsed_ = 0;
    Ease ease_;
    std::function<act::Step(Node&)> begin_;
    act::Step step_;
};

class Call : public Action {
public:
    explicit Call(std::function<void(Node&)> callback) : callback_(std::move(callback)) {}

    std::optional<double> advance(Node& node, double seconds) override {
        theClock().guard([&] { callback_(node); });
        // A call takes no time, so the next part of a sequence gets all the seconds in the same
        // frame.
        return seconds;
    }

private:
    std::function<void(Node&)> callback_;
};

class Composite : public Action {
public:
    explicit Composite(std::vector<Ref<Action>> parts) : parts_(std::move(parts)) {
        // With empty entries gone, the loops can use each part unchecked. A repeat of nothing ends
        // up with no parts, hence its tests for that.
        std::erase(parts_, nullptr);
    }

    void stop() override {
        Action::stop();
        // Parts may be composites with loops of their own, which leave off only when their own
        // flag is set.
        for (const Ref<Action>& part : parts_) part->stop();
    }

protected:
    std::vector<Ref<Action>> parts_;
};

class Sequence : public Composite {
public:
    using Composite::Composite;

    void start(Node& node) override {
        next_ = 0;
        if (!parts_.empty()) parts_[0]->begin(node);
    }

    std::optional<double> advance(Node& node, double seconds) override {
        // One call can pass through several parts: with 0.5 seconds for delays of 0.2 and 0.4, the
        // first leaves 0.3 and the second has 0.1 to go.
        while (next_ < parts_.size() && !isStopped()) {
            const auto left = parts_[next_]->advance(node, seconds);
            if (!left) return std::nullopt;
            seconds = *left;
            // A part may have stopped the sequence just now. Beginning the next one would clear
            // its stopped flag, so that is tested again.
            if (++next_ < parts_.size() && !isStopped()) parts_[next_]->begin(node);
        }
        return seconds;
    }

private:
    size_t next_ = 0;
};

class Spawn : public Composite {
public:
    using Composite::Composite;

    void start(Node& node) override {
        // Finished parts are erased from this copy, while parts_ stays whole for the next start.
        going_ = parts_;
        for (const Ref<Action>& part : parts_) part->begin(node);
    }

    std::optional<double> advance(Node& node, double seconds) override {
        double least = seconds;
        std::erase_if(going_, [&](const Ref<Action>& part) {
            if (isStopped()) return true;
            const auto left = part->advance(node, seconds);
            // The part that ends last leaves the least: rests of 0.3 and 0.1 give 0.1.
            if (left) least = std::min(least, *left);
            return left.has_value();
        });
        if (!going_.empty()) return std::nullopt;
        return least;
    }

private:
    std::vector<Ref<Action>> going_;
};

class Repeat : public Composite {
public:
    // The count is a double so that infinity can stand for an endless repeat.
    Repeat(Ref<Action> action, double times) : Composite({std::move(action)}), times_(times) {}

    void start(Node& node) override {
        done_ = 0;
        if (!parts_.empty()) parts_[0]->begin(node);
    }

    std::optional<double> advance(Node& node, double seconds) override {
        // However much time has passed, a frame makes up for only so many rounds.
        constexpr int MOST_ROUNDS = 100;
        // A round of 0.1 seconds in a frame of 0.25 ends twice, and the third round gets the
        // remaining 0.05.
        for (int round = 1; done_ < times_ && !parts_.empty() && !isStopped(); ++round) {
            const auto left = parts_[0]->advance(node, seconds);
            if (!left) return std::nullopt;
            // The next round begins before the return below, so that the next frame can advance it
            // straight away.
            if (++done_ < times_ && !isStopped()) parts_[0]->begin(node);
            // What takes no time at all runs once a frame, or an endless repeat would never return.
            if ((*left >= seconds || round == MOST_ROUNDS) && done_ < times_) return std::nullopt;
            seconds = *left;
        }
        return seconds;
    }

private:
    double times_;
    double done_ = 0;
};

}

ActionRunner::ActionRunner() {
    theClock().each(Clock::ACTIONS,
                    [this](double seconds) { advance(seconds * theScheduler().timeScale()); });
}

void ActionRunner::run(Node& node, Ref<Action> action) {
    // The flag keeps a node from being listed twice; advance resets it when the node has no
    // actions left.
    if (!std::exchange(node.is_acting_, true)) nodes_.push_back(&node);
    action->started_in_ = theClock().frame();
    Action& running = *action;
    node.actions_.push_back(std::move(action));
    running.begin(node);
}

void ActionRunner::advance(double seconds) {
    // Nodes that get their first action meanwhile wait for the next frame.
    for (size_t index = 0, count = nodes_.size(); index < count; ++index) {
        // The reference keeps the node alive while its actions run, even if one of them removes
        // it. Nodes that aren't running stay listed and wait.
        const Ref<Node> node = nodes_[index].get();
        if (node && node->isRunning()) advance(*node, seconds);
    }
    // Entries go only after the loop, which counts on fixed indices.
    std::erase_if(nodes_, [](const Handle<Node>& node) {
        if (node) node->is_acting_ = !node->actions_.empty();
        return !node || !node->is_acting_;
    });
}

void ActionRunner::advance(Node& node, double seconds) {
    // The loop goes over a copy, since a callback may add or remove actions of this node.
    for (const Ref<Action>& action : std::vector(node.actions_)) {
        // An action begun in this frame waits for the next, or it would be charged for time that
        // passed before it began.
        if (action->isStopped() || action->started_in_ == theClock().frame()) continue;
        if (action->advance(node, seconds)) std::erase(node.actions_, action);
    }
}

namespace act {

Ref<Action> change(double seconds, Ease ease, std::function<Step(Node&)> begin) {
    return make<Change>(seconds, ease, std::move(begin));
}

Ref<Action> delay(double seconds) {
    // Without a begin function there are no steps, and only the time counts.
    return change(seconds, ease::linear, nullptr);
}

Ref<Action> call(std::function<void()> callback) {
    return make<Call>([callback = std::move(callback)](Node&) {
        if (callback) callback();
    });
}

Ref<Action> sequence(std::vector<Ref<Action>> actions) {
    return make<Sequence>(std::move(actions));
}

Ref<Action> spawn(std::vector<Ref<Action>> actions) {
    return make<Spawn>(std::move(actions));
}

Ref<Action> repeat(Ref<Action> action, int times) {
    return make<Repeat>(std::move(action), times);
}

Ref<Action> repeatForever(Ref<Action> action) {
    return make<Repeat>(std::move(action), std::numeric_limits<double>::infinity());
}

Ref<Action> moveTo(double seconds, Point target, Ease ease) {
    return change(seconds, ease, [target](Node& node) -> Step {
        // The start is read when the action begins, not when it is made, so in a sequence it
        // follows from the part before.
        return [from = node.position(), target](Node& node, double part) {
            node.setPosition(from + (target - from) * part);
        };
    });
}

Ref<Action> moveBy(double seconds, Point distance, Ease ease) {
    return change(seconds, ease, [distance](Node& node) -> Step {
        return [from = node.position(), distance](Node& node, double part) {
            // Each step is worked out from the start and not from the current position, so
            // rounding doesn't add up, but two moves at once overwrite each other.
            node.setPosition(from + distance * part);
        };
    });
}

Ref<Action> scaleTo(double seconds, double scale, Ease ease) {
    return scaleTo(seconds, scale, scale, ease);
}

Ref<Action> scaleTo(double seconds, double x, double y, Ease ease) {
    return change(seconds, ease, [target = Point{x, y}](Node& node) -> Step {
        return [from = Point{node.scaleX(), node.scaleY()}, target](Node& node, double part) {
            const Point scale = from + (target - from) * part;
            node.setScale(scale.x, scale.y);
        };
    });
}

Ref<Action> rotateBy(double seconds, double degrees, Ease ease) {
    return change(seconds, ease, [degrees](Node& node) -> Step {
        return [from = node.rotation(), degrees](Node& node, double part) {
            node.setRotation(from + degrees * part);
        };
    });
}

Ref<Action> fadeTo(double seconds, int opacity, Ease ease) {
    return change(seconds, ease, [opacity](Node& node) -> Step {
        return [from = node.opacity(), opacity](Node& node, double part) {
            // Halfway from 255 to 0 is 127.5, which is rounded to 128.
            node.setOpacity(static_cast<int>(std::lround(std::lerp(from, opacity, part))));
        };
    });
}

Ref<Action> show() {
    return make<Call>([](Node& node) { node.setVisible(true); });
}

Ref<Action> hide() {
    return make<Call>([](Node& node) { node.setVisible(false); });
}

Ref<Action> removeFromParent() {
    return make<Call>([](Node& node) { node.removeFromParent(); });
}

}

}
