#pragma once

#include "platform/graphics/geometry.h"

#include <memory>
#include <string>

namespace quest {

/// The colour with its alpha multiplied in, as 0xAARRGGBB.
uint32_t premultiplied(Colour colour);

/// Pixels in memory, top row first, each 0xAARRGGBB with its alpha multiplied in.
class Bitmap {
public:
    Bitmap() = default;
    /// Transparent.
    Bitmap(int width, int height);
    Bitmap(Bitmap&&) = default;
    Bitmap& operator=(Bitmap&&) = default;
    /// The same pixels, not a copy of them.
    Bitmap share() const { return *this; }

    /// That of the largest sheet that a phone could hold.
    static constexpr int LONGEST_SIDE = 8192;
    /// Reads the bytes of a PNG or JPEG file. Empty for a broken one, for one that declares a longer side and
    /// for any other format. Safe on any thread.
    static Bitmap decode(std::string_view bytes);
    /// As the bytes of a PNG file.
    std::string png() const;

    int width() const { return width_; }
    int height() const { return height_; }
    bool isEmpty() const { return !pixels_; }
    uint32_t* row(int y) { return pixels_.get() + size_t(y) * width_; }
    const uint32_t* row(int y) const { return pixels_.get() + size_t(y) * width_; }
    Colour pixel(int x, int y) const;

    void fill(uint32_t pixel);

private:
    Bitmap(const Bitmap&) = default;

    int width_ = 0;
    int height_ = 0;
    std::shared_ptr<uint32_t[]> pixels_;
};

}
