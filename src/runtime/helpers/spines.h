#pragma once

#include "platform/nodes/skeleton_animation.h"
#include "services/constants.h"

namespace quest {

// Animated heroes, units and effects, by the names of their models. While the files of one have not been
// downloaded, or are broken, the default model stands in for it.

/// What a model's pictures are asked for in; they are always kept in full colour.
enum class PixelFormat { RGBA8888, RGBA4444 };
PixelFormat getPixelFormat(std::string_view name);

Ref<SkeletonAnimation> spSkeletonAnimationCreate(std::string_view skeleton, std::string_view atlas,
                                                 PixelFormat format = PixelFormat::RGBA4444);

struct SpineOptions {
    std::string name = "H99999";
    std::optional<std::string> action;
    Node* parent = nullptr;
    int depth = 0;
    /// Counts only if it is a number.
    Value scale;
    std::optional<PixelFormat> format;
    template<class Visit>
    void members(Visit&& visit) {
        visit("name", name), visit("action", action), visit("parent", parent), visit("depth", depth);
        visit("scale", scale), visit("format", format);
    }
};
/// Stands still until it is given an animation.
Ref<SkeletonAnimation> createSpineByName(const SpineOptions& options);
/// From any folder of skeletons; null when it isn't there.
Ref<SkeletonAnimation> createSpineByJson(std::string_view folder, std::string_view file, double scale = 1);

/// The name of the model that an effect id stands for; empty for an unknown one.
std::string effectName(int id);

struct EffectOptions {
    std::string name = "E88888";
    Point position;
    Point anchor = {0.5, 0.5};
    bool loop = true;
    std::string action{PlayerAction::action};
    std::function<void(std::string_view animation)> on_complete;
    std::optional<PixelFormat> format;
    /// Given, whatever its value, the effect waits to be started.
    Value dont_play;
    template<class Visit>
    void members(Visit&& visit) {
        visit("name", name), visit("position", position), visit("anchor", anchor), visit("loop", loop);
        visit("action", action), visit("on_complete", on_complete), visit("format", format);
        visit("dont_play", dont_play);
    }
};
Ref<SkeletonAnimation> createEffectSpine(const EffectOptions& options);

/// The body of a battle unit, at the speed of the battle.
Ref<SkeletonAnimation> createArmature(std::string_view name,
                                      std::optional<std::string> action = std::nullopt);

/// For the game-master tools: names of skeletons, and the folders that were asked for on test and shipping
/// builds.
struct SpineLists : Object {
    Ref<Table> spine_list = make<Table>();
    Ref<Table> down_spine_list = make<Table>();
};

void publishSpines(Names& names);

}
