/*
 * Reads animations from tables and plays them as actions on the root of a layout. read() turns
 * each property of a node into a track of moments, and the action sets every track's value for the
 * current time, then tells the events that have come due. Timeline starts and stops that action
 * and passes events to its hook. Tracks and events must be in order of time, since both are
 * searched from the front.
 */
#include "platform/scene/timeline.h"

#include "core/clock.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

// Each value arrives as a point; rotation and opacity use only its x. Opacity loses its fraction,
// so 127.5 becomes 127.
LayoutAnimation::Apply applyOf(std::string_view property) {
    if (property == "at") return [](Node& node, Point value) { node.setPosition(value); };
    if (property == "scale") return [](Node& node, Point value) { node.setScale(value.x, value.y); };
    if (property == "rotation") return [](Node& node, Point value) { node.setRotation(value.x); };
    if (property == "opacity")
        return [](Node& node, Point value) { node.setOpacity(static_cast<int>(value.x)); };
    error("no animation changes \"" + std::string(property) + "\"");
}

Ease easeOf(const Value& name) {
    if (name.isNothing()) return ease::linear;
    if (name.text() == "sine_out") return ease::sineOut;
    if (name.text() == "back_out") return ease::backOut;
    error("\"" + std::string(name.text()) + "\" is no ease");
}

// One number serves both axes: 0.3 becomes {0.3, 0.3}.
Point pointOf(const Value& value) {
    if (value.isNumber()) return {value.number(), value.number()};
    return {value[1].number(), value[2].number()};
}

Table& tableOf(const Value& value, std::string_view what) {
    if (!value.table()) error("a table expected for " + std::string(what));
    return *value.table();
}

LayoutAnimation::Track readTrack(std::string_view node, std::string_view property, const Value& moments) {
    LayoutAnimation::Track track = {std::string(node), applyOf(property), {}};
    // Moments stay in the order of the table and aren't sorted. Track::at() needs their times to
    // rise, and read() takes the last one for the latest.
    for (const auto& [_, moment] : tableOf(moments, property))
        track.moments.push_back({moment[1].number(), pointOf(moment[2]), easeOf(moment[3])});
    if (track.moments.empty()) error("no moments for " + std::string(property));
    return track;
}

/// Goes through an animation on the root of the layout.
class Playing : public Action {
public:
    Playing(std::shared_ptr<const LayoutAnimation> animation, bool loop,
            std::function<void(std::string_view)> tell)
        : animation_(std::move(animation)), loop_(loop), tell_(std::move(tell)) {}

    void start(Node& root) override {
        // Entries match the tracks by index, so a track without a node still needs its empty
        // entry, which show() skips. The root is compared by itself, ahead of the search below it.
        nodes_.clear();
        for (const auto& track : animation_->tracks)
            nodes_.push_back(root.name() == track.node ? &root : root.descendant(track.node));
        time_ = 0;
        next_event_ = 0;
        show();
    }

    // Gives nothing while it goes on, else the seconds left over after the end. Nodes are moved
    // before events are told, so a listener sees them as they are at that time.
    std::optional<double> advance(Node&, double seconds) override {
        time_ += seconds;
        for (;;) {
            const bool over = isDue(animation_->seconds, time_);
            show();
            // A listener may stop the action, so that is asked before each event. The index has
            // already moved on when the listener runs.
            while (next_event_ < animation_->events.size() &&
                   isDue(animation_->events[next_event_].first, time_) && !isStopped())
                tell_(animation_->events[next_event_++].second);
            if (!over) return std::nullopt;
            const double left = std::max(0.0, time_ - animation_->seconds);
            if (!loop_ || isStopped()) return left;
            // With 0.3 seconds in a loop and time_ at 0.7, 0.4 is left and time_ becomes 0.1: the
            // next pass shows that and tells the events up to 0.1. The full round in between is
            // passed over with its events.
            next_event_ = 0;
            time_ = animation_->seconds > 0 ? std::fmod(left, animation_->seconds) : 0;
            // Without this, an animation of length 0 would go round here forever. The end stays in
            // view until the next call.
            if (time_ == 0) return std::nullopt;
        }
    }

private:
    void show() {
        for (size_t index = 0; index < nodes_.size(); ++index)
            if (nodes_[index])
                animation_->tracks[index].apply(*nodes_[index], animation_->tracks[index].at(time_));
    }

    const std::shared_ptr<const LayoutAnimation> animation_; // it may play on without its timeline
    bool loop_;
    std::function<void(std::string_view)> tell_;
    std::vector<Handle<Node>> nodes_; // one a track
    double time_ = 0;
    size_t next_event_ = 0;
};

}

Point LayoutAnimation::Track::at(double time) const {
    // Finds the first moment still to come. Of several moments at the same time the last one
    // counts, which allows jumps.
    const auto next =
        std::ranges::find_if(moments, [time](const Moment& moment) { return !isDue(moment.time, time); });
    if (next == moments.end()) return moments.back().value;
    if (next == moments.begin()) return next->value;
    const Moment& last = *std::prev(next);
    // Never divides by 0, as one moment is due and the other isn't. From 0.3 at 0 seconds to 1 at
    // 0.3 seconds, time 0.15 gives part 0.5 and, with an even ease, 0.65. The ease is that of the
    // moment ahead.
    const double part = (time - last.time) / (next->time - last.time);
    return last.value + (next->value - last.value) * next->ease(std::clamp(part, 0.0, 1.0));
}

LayoutAnimation LayoutAnimation::read(const Value& description) {
    LayoutAnimation animation;
    for (const auto& [name, value] : tableOf(description, "an animation")) {
        if (name == Value("seconds")) continue;
        if (name == Value("events")) {
            for (const auto& [_, event] : tableOf(value, "events"))
                animation.events.emplace_back(event[1].number(), event[2].text());
        } else {
            for (const auto& [property, moments] : tableOf(value, name.text()))
                animation.tracks.push_back(readTrack(name.text(), property.text(), moments));
        }
    }
    // Has to come before the length is worked out, which takes the last event for the latest.
    // Events of equal time keep the order of the table.
    std::ranges::stable_sort(animation.events, {}, &std::pair<double, std::string>::first);
    for (const Track& track : animation.tracks)
        animation.seconds = std::max(animation.seconds, track.moments.back().time);
    if (!animation.events.empty())
        animation.seconds = std::max(animation.seconds, animation.events.back().first);
    animation.seconds = description["seconds"].number(animation.seconds);
    return animation;
}

void Timeline::play(std::string_view animation, bool loop) {
    const auto found = animations_->find(std::string(animation));
    // An unknown name leaves what is playing alone, as this comes before stop().
    if (!root_ || found == animations_->end()) return;
    stop();
    // The action may outlive the timeline, so it holds only a handle. The hook is copied because
    // it may replace on_event while it runs.
    const auto tell = [self = Handle<Timeline>(this)](std::string_view event) {
        if (!self || !self->on_event) return;
        const auto hook = self->on_event;
        theClock().guard([&] { hook(event); });
    };
    // This pointer shares ownership of the whole map but points at one animation in it, so the map
    // lives as long as the action does.
    playing_ = make<Playing>(std::shared_ptr<const LayoutAnimation>(animations_, &found->second), loop, tell);
    root_->runAction(playing_);
}

void Timeline::stop() {
    if (root_ && playing_) root_->stopAction(playing_.get());
    playing_ = nullptr;
}

}
