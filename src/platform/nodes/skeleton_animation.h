#pragma once

#include "platform/graphics/skeleton.h"
#include "platform/scene/node.h"

#include <map>

namespace quest {

/// A skeleton that moves. It stands with its origin at the node's position, whatever the anchor.
class SkeletonAnimation : public Node {
public:
    explicit SkeletonAnimation(Ref<Skeleton> skeleton);

    /// Plays on the track from the start, in place of what ran there. One that the skeleton lacks is played
    /// by its first animation, so that whoever waits for the end isn't left waiting.
    void setAnimation(int track, std::string_view name, bool loop);
    /// The skeleton stays as it stands.
    void clearTracks() { tracks_.clear(); }
    void setToSetupPose();

    /// On top of the time scale of everything.
    void setTimeScale(double scale) { time_scale_ = scale; }
    double timeScale() const { return time_scale_; }

    /// An animation has come to its end, also one that begins anew.
    std::function<void(std::string_view animation)> on_complete;

protected:
    void entered() override;
    void exited() override;
    void draw(Canvas& canvas) override;
    Rect drawnArea() const override;

private:
    struct Playing {
        std::string name;
        const Skeleton::Animation* animation;
        bool loop;
        double time = 0;
    };
    void advance(double seconds);
    /// From the bone's picture to the node.
    std::vector<Transform> boneTransforms() const;

    Ref<Skeleton> skeleton_;
    std::vector<Skeleton::Pose> poses_;
    std::map<int, Playing> tracks_;
    double time_scale_ = 1;
    uint64_t schedule_ = 0; // in the scheduler, while running
};

}
