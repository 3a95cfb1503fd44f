#pragma once

#include "platform/graphics/texture.h"

namespace quest {

/// Pictures that hang on each other, and how they move. The skeleton's file says how, its atlas lists where
/// each picture lies in the image beside it, as that of a sprite sheet does:
///     {
///         bones = { # drawn in this order
///             {name = "hip", at = {0, 40}},
///             # shows the picture "body", turns around the pivot
///             {name = "body", parent = "hip", pivot = {0.5, 0.1}},
///         },
///         animations = {
///             stand = {seconds = 1, smooth = true,
///                      body = {{0, rotate = -2}, {0.5, rotate = 2}, {1, rotate = -2}}},
///         },
///     }
class Skeleton : public Object {
public:
    static Ref<Skeleton> read(const std::string& skeleton_path, const std::string& atlas_path);

    /// How a bone differs from its place at rest.
    struct Pose {
        double x = 0, y = 0;
        double rotate = 0; // clockwise, in degrees
        double scale_x = 1, scale_y = 1;
        double fade = 1;
        bool operator==(const Pose&) const = default;
    };
    struct Bone {
        std::string name;
        std::optional<size_t> parent;
        Image image;
        Point at;
        Point pivot = {0.5, 0.5};
        double rotate = 0;
        bool adds_light = false;
    };
    struct Key {
        double time;
        Pose pose;
    };
    struct Track {
        size_t bone;
        std::vector<Key> keys;
    };
    struct Animation {
        std::string name;
        double seconds = 1;
        bool smooth = false; // slow at every key
        std::vector<Track> tracks;

        void apply(double time, std::vector<Pose>& poses) const;
    };

    std::vector<Bone> bones;
    std::vector<Animation> animations;

private:
    void readBones(const Value& list, const Value& atlas, const Ref<Texture>& texture);
    void readAnimations(const Value& list);
    size_t boneNamed(std::string_view name) const;
};

/// The skeletons that are loaded.
class Skeletons : public Object {
public:
    Ref<Skeleton> load(const std::string& skeleton_path, const std::string& atlas_path);
    /// What is on screen keeps its own.
    void clear() { skeletons_.clear(); }
    bool hasPrefix(std::string_view prefix) const;

private:
    std::unordered_map<std::string, Ref<Skeleton>> skeletons_;
};

inline Skeletons& theSkeletons() {
    return Game::current().the<Skeletons>();
}

}
