/*
 * Plays a skeleton's animations on numbered tracks and draws the pictures of its bones. While the
 * node is entered, a scheduled callback drives advance, which moves the tracks on and applies them
 * to one set of poses that they share. Drawing and measuring both turn these poses into transforms
 * through boneTransforms.
 */
#include "platform/nodes/skeleton_animation.h"

#include "platform/graphics/canvas.h"
#include "platform/scene/scheduler.h"

#include <algorithm>
#include <numbers>

namespace quest {

namespace {

// The pivot is a fraction of the picture that lands on the bone's origin: 0.5, 0.5 on a 40 by 20
// picture puts the corner at -20, -10.
Rect pictureArea(const Skeleton::Bone& bone) {
    const Size size = bone.image.size();
    return {-bone.pivot.x * size.width, -bone.pivot.y * size.height, size.width, size.height};
}

}

SkeletonAnimation::SkeletonAnimation(Ref<Skeleton> skeleton)
    : skeleton_(std::move(skeleton)), poses_(skeleton_->bones.size()) {}

void SkeletonAnimation::setAnimation(int track, std::string_view name, bool loop) {
    const auto& known = skeleton_->animations;
    const auto animation = std::ranges::find(known, name, &Skeleton::Animation::name);
    Playing& playing = tracks_[track];
    // The name asked for is kept even when the first animation stands in, so on_complete reports
    // the name that the caller knows. The skeleton must have at least one animation.
    playing = {std::string(name), animation == known.end() ? &known.front() : &*animation, loop};
    playing.animation->apply(0, poses_);
    changed();
}

void SkeletonAnimation::setToSetupPose() {
    std::ranges::fill(poses_, Skeleton::Pose());
    changed();
}

void SkeletonAnimation::entered() {
    schedule_ =
        theScheduler().schedule(whileAlive(this, [this](double seconds) { advance(seconds * time_scale_); }));
}

void SkeletonAnimation::exited() {
    theScheduler().unschedule(schedule_);
}

void SkeletonAnimation::advance(double seconds) {
    if (tracks_.empty() || seconds <= 0) return;
    // Names are gathered first and reported after the loop, since a listener may call setAnimation
    // or clearTracks and so change the map.
    std::vector<std::string> completed;
    for (auto entry = tracks_.begin(); entry != tracks_.end();) {
        Playing& playing = entry->second;
        const double length = playing.animation->seconds;
        playing.time += seconds;
        const bool ended = playing.time >= length;
        if (ended) completed.push_back(playing.name);
        // Time past the end carries over: 2.5 seconds into a length of 1 goes on at 0.5. The end
        // is still reported only once for that step.
        if (ended && playing.loop) playing.time = std::fmod(playing.time, length);
        playing.animation->apply(playing.time, poses_);
        entry = ended && !playing.loop ? tracks_.erase(entry) : std::next(entry);
    }
    changed();

    const Ref<Node> alive(this); // a listener may remove the node
    for (const std::string& name : completed)
        if (const auto listener = on_complete) listener(name);
}

std::vector<Transform> SkeletonAnimation::boneTransforms() const {
    std::vector<Transform> transforms;
    for (size_t index = 0; index < poses_.size(); ++index) {
        const Skeleton::Bone& bone = skeleton_->bones[index];
        const Skeleton::Pose& pose = poses_[index];
        const double angle = -(bone.rotate + pose.rotate) * std::numbers::pi / 180;
        const double cosine = std::cos(angle), sine = std::sin(angle);
        const Transform own = {cosine * pose.scale_x, sine * pose.scale_x, -sine * pose.scale_y,
                               cosine * pose.scale_y, bone.at.x + pose.x,  bone.at.y + pose.y};
        // A parent must stand before its children in the list, as its finished transform is read
        // here.
        transforms.push_back(bone.parent ? transforms[*bone.parent] * own : own);
    }
    return transforms;
}

void SkeletonAnimation::draw(Canvas& canvas) {
    const std::vector<Transform> transforms = boneTransforms();
    const Colour tint = canvas.tint();
    for (size_t index = 0; index < poses_.size(); ++index) {
        const Skeleton::Bone& bone = skeleton_->bones[index];
        // Without the limits, a fade of 1.5 on a tint alpha of 255 wouldn't fit into the eight
        // bits below.
        const double fade = std::clamp(poses_[index].fade, 0.0, 1.0);
        if (!bone.image || fade == 0) continue;
        const Canvas::Saved saved(canvas);
        canvas.enterInner(transforms[index]);
        canvas.setTint({tint.r, tint.g, tint.b, static_cast<uint8_t>(std::lround(tint.a * fade))});
        canvas.setAdditive(bone.adds_light);
        bone.image.draw(canvas, pictureArea(bone));
    }
}

Rect SkeletonAnimation::drawnArea() const {
    const std::vector<Transform> transforms = boneTransforms();
    Rect area;
    for (size_t index = 0; index < poses_.size(); ++index)
        if (skeleton_->bones[index].image)
            area = area.united(transforms[index].bounds(pictureArea(skeleton_->bones[index])));
    return area;
}

}
