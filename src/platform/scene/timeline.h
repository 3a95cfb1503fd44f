#pragma once

#include "platform/scene/action.h"

namespace quest {

/// How nodes of a layout change over time, and what else happens meanwhile:
///     seconds = 0.3,                                        # else up to the last moment named
///     main_panel = {scale = {{0, 0.3}, {0.3, 1, "back_out"}}, opacity = {{0, 0}, {0.2, 255}}},
///     events = {{0, "start_frame"}},
/// A moment is {seconds, value}, with the ease of the way to it where that isn't even. The values are those
/// of `at`, `scale`, `rotation` and `opacity`.
struct LayoutAnimation {
    using Apply = void (*)(Node&, Point);
    struct Moment {
        double time;
        Point value;
        Ease ease;
    };
    struct Track {
        std::string node;
        Apply apply;
        std::vector<Moment> moments;

        Point at(double time) const;
    };

    static LayoutAnimation read(const Value& description);

    double seconds = 0;
    std::vector<Track> tracks;
    std::vector<std::pair<double, std::string>> events;
};

using LayoutAnimations = std::unordered_map<std::string, LayoutAnimation>;

/// Plays the animations of a layout on a tree of nodes that was built from it.
class Timeline : public Object {
public:
    Timeline(Node& root, std::shared_ptr<const LayoutAnimations> animations)
        : root_(&root), animations_(std::move(animations)) {}

    bool has(std::string_view animation) const { return animations_->contains(std::string(animation)); }
    /// From its start, in place of what is playing. The root plays it as one of its actions.
    void play(std::string_view animation, bool loop = false);
    void stop();

    std::function<void(std::string_view event)> on_event;

private:
    Handle<Node> root_;
    std::shared_ptr<const LayoutAnimations> animations_;
    Ref<Action> playing_;
};

}
