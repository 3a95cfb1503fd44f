#pragma once

#include "core/game.h"
#include "platform/graphics/bitmap.h"

namespace quest {

class Canvas;

/// An image in memory, shared by all that show it.
class Texture : public Object {
public:
    explicit Texture(Bitmap bitmap) : bitmap(std::move(bitmap)) {}

    const Bitmap bitmap;
    size_t bytes() const { return size_t(bitmap.width()) * bitmap.height() * 4; }
    bool isShared() const { return refs() > 1; }
};

/// What a node shows: a whole texture, or the part of one that is a frame of a sprite sheet.
struct Image {
    Ref<Texture> texture;
    Rect part; // in pixels from the top left

    Image() = default;
    Image(Ref<Texture> texture);
    Image(Ref<Texture> texture, const Rect& part) : texture(std::move(texture)), part(part) {}

    explicit operator bool() const { return static_cast<bool>(texture); }
    bool operator==(const Image& other) const { return texture == other.texture && part == other.part; }
    Size size() const { return {part.width, part.height}; }

    void draw(Canvas& canvas, const Rect& area) const;
    /// Stretches only the centre, given from the top left; the corners keep their size. Without one, the
    /// middle third of the image.
    void drawStretched(Canvas& canvas, const Rect& area, const std::optional<Rect>& centre) const;
};

/// The textures that are loaded, by the paths of their files.
class Textures : public Object {
public:
    /// The texture of an image file, loaded at once where it isn't yet. A missing image shows as a marked
    /// placeholder, or as nothing. So does one that `Bitmap::decode` refuses, which is reported once.
    Image load(std::string_view path);
    /// Loads without holding up a frame; then calls back.
    void loadInBackground(std::string_view path, std::function<void()> done);

    /// Null unless it is loaded.
    Texture* find(std::string_view path) const;
    /// Whoever shows the texture keeps it.
    void remove(std::string_view path);
    void removeUnused();

    /// A line for each texture with its path and size, and one with the totals.
    std::string description() const;

    /// What stands in for a missing image. A shipping build shows nothing.
    Image missing();
    bool marks_missing = true;

private:
    /// The file that is still to be decoded for a path; empty where there is none.
    std::string fileToDecode(const std::string& path) const;
    void addOrRefuse(const std::string& path, Bitmap decoded);

    std::unordered_map<std::string, Ref<Texture>> textures_;
    /// With the size of each file, by which another one in its place is told from it.
    std::unordered_map<std::string, std::optional<uint64_t>> refused_;
    Ref<Texture> placeholder_;
};

inline Textures& theTextures() {
    return Game::current().the<Textures>();
}

}
