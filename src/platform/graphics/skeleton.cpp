/*
 * Reads skeletons from their files and works out poses at a given time. Bones come first, because
 * animations refer to them by name and store their index instead. Applying an animation writes the
 * pose of each bone it has a track for and leaves the others as they were. Loaded skeletons are
 * shared through a cache, and clearing it only drops the cache's own references.
 */
#include "platform/graphics/skeleton.h"

#include "platform/graphics/drawing_file.h"

#include <algorithm>
#include <numbers>

namespace quest {

namespace {

Value readFileLiteral(const std::string& path) {
    const Value literal = readDrawingFile(path);
    // An absent file reads as nothing, which would otherwise look like a file without content.
    if (literal.isNothing()) error("there is no file " + path);
    return literal;
}

Point pointOr(const Value& pair, Point fallback) {
    return pair ? Point{pair[1].number(), pair[2].number()} : fallback;
}

Skeleton::Pose readPose(const Value& key) {
    // The common scale is the default for both axes, so a scale of 2 with a scale_y of 1 stretches
    // only sideways.
    const double scale = key["scale"].number(1);
    return {key["x"].number(),
            key["y"].number(),
            key["rotate"].number(),
            key["scale_x"].number(scale),
            key["scale_y"].number(scale),
            key["fade"].number(1)};
}

Skeleton::Pose between(const Skeleton::Pose& from, const Skeleton::Pose& to, double part) {
    // Angles are mixed as plain numbers and do not take the shorter way round: halfway from 350 to
    // 10 lies 180.
    const auto mix = [part](double a, double b) { return a + (b - a) * part; };
    return {mix(from.x, to.x),
            mix(from.y, to.y),
            mix(from.rotate, to.rotate),
            mix(from.scale_x, to.scale_x),
            mix(from.scale_y, to.scale_y),
            mix(from.fade, to.fade)};
}

}

Ref<Skeleton> Skeleton::read(const std::string& skeleton_path, const std::string& atlas_path) {
    const Value file = readFileLiteral(skeleton_path);
    const Image image = theTextures().load(atlas_path.substr(0, atlas_path.rfind('.')) + ".png");
    const Value atlas = readFileLiteral(atlas_path);
    auto skeleton = make<Skeleton>();
    namingFile(skeleton_path, [&] {
        skeleton->readBones(file["bones"], atlas, image.texture);
        skeleton->readAnimations(file["animations"]);
    });
    return skeleton;
}

void Skeleton::readBones(const Value& list, const Value& atlas, const Ref<Texture>& texture) {
    if (!list.table()) error("a skeleton needs bones");
    for (const auto& [position, given] : *list.table()) {
        Bone bone = {std::string(given["name"].text())};
        // Only the bones read so far are searched, so a parent must stand before its children. It
        // therefore has the lower index, and no bone can hang on itself, even through others.
        if (const Value& parent = given["parent"]) bone.parent = boneNamed(parent.text());
        // The picture goes by the bone's own name unless another is given. Without an entry in the
        // atlas the bone has no image but can still carry others.
        if (const Value part = atlas[given["image"] ? given["image"] : given["name"]])
            bone.image = {texture, readFrame(part)};
        bone.at = pointOr(given["at"], bone.at);
        bone.pivot = pointOr(given["pivot"], bone.pivot);
        bone.rotate = given["rotate"].number();
        bone.adds_light = given["adds_light"].boolean();
        bones.push_back(std::move(bone));
    }
}

void Skeleton::readAnimations(const Value& list) {
    if (!list.table() || list.table()->empty()) error("a skeleton needs an animation");
    for (const auto& [name, given] : *list.table()) {
        if (!given.table()) error("the animation " + toText(name) + " is no table");
        // The length is kept above 0, at 0.01 seconds or more.
        Animation animation = {std::string(name.text()), std::max(given["seconds"].number(1), 0.01),
                               given["smooth"].boolean()};
        for (const auto& [bone, keys] : *given.table()) {
            // The settings of the animation stand in the same table as its tracks, and are passed
            // over because they are not tables.
            if (!keys.table()) continue;
            Track track = {boneNamed(bone.text())};
            // The first number of a key is its time. Keys must be listed by rising time, since
            // they are later searched as a sorted list.
            for (const auto& [position, key] : *keys.table())
                track.keys.push_back({key[1].number(), readPose(key)});
            // A track without keys is left out, because applying one takes its first or last key.
            if (!track.keys.empty()) animation.tracks.push_back(std::move(track));
        }
        animations.push_back(std::move(animation));
    }
}

size_t Skeleton::boneNamed(std::string_view name) const {
    // Of several bones with the same name, the first is found.
    const auto bone = std::ranges::find(bones, name, &Bone::name);
    if (bone == bones.end()) error("the skeleton has no bone \"" + std::string(name) + "\" up to here");
    return bone - bones.begin();
}

void Skeleton::Animation::apply(double time, std::vector<Pose>& poses) const {
    for (const auto& [bone, keys] : tracks) {
        // Finds the first key later than the time. Before the first key and from the last one on,
        // that key's pose holds.
        const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
        if (next == keys.begin() || next == keys.end()) {
            poses[bone] = next == keys.begin() ? keys.front().pose : keys.back().pose;
            continue;
        }
        const Key& last = *std::prev(next);
        // The next key is later than the time and the last one is not, so the divisor is above 0.
        // With keys at 0.5 and 1, time 0.6 gives 0.2; smoothing turns that into about 0.095, which
        // starts and ends each stretch slowly.
        const double part = (time - last.time) / (next->time - last.time);
        poses[bone] =
            between(last.pose, next->pose, smooth ? (1 - std::cos(part * std::numbers::pi)) / 2 : part);
    }
}

Ref<Skeleton> Skeletons::load(const std::string& skeleton_path, const std::string& atlas_path) {
    // The skeleton's path alone is the key, so the atlas path counts only when the skeleton is
    // first read.
    if (const auto known = skeletons_.find(skeleton_path); known != skeletons_.end()) return known->second;
    const Ref<Skeleton> skeleton = Skeleton::read(skeleton_path, atlas_path);
    // If reading fails, the error leaves before this line, and the next call tries again.
    return skeletons_[skeleton_path] = skeleton;
}

bool Skeletons::hasPrefix(std::string_view prefix) const {
    return std::ranges::any_of(skeletons_,
                               [prefix](const auto& entry) { return entry.first.starts_with(prefix); });
}

}
