#pragma once

#include "platform/graphics/bitmap.h"

#include <span>
#include <vector>

namespace quest {

/// A range of pixels, without the last row and column.
struct PixelBox {
    int left = 0, top = 0, right = 0, bottom = 0;

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool isEmpty() const { return left >= right || top >= bottom; }
    PixelBox intersection(const PixelBox& other) const;
    /// The smallest around both; an empty one adds nothing.
    PixelBox united(const PixelBox& other) const;
    PixelBox grown(int by) const { return {left - by, top - by, right + by, bottom + by}; }
    PixelBox moved(int x, int y) const { return {left + x, top + y, right + x, bottom + y}; }
};

/// How much shows of each pixel of the box, 0 to 255.
struct Mask {
    explicit Mask(const PixelBox& box) : box(box), coverage(stride() * size_t(box.height())) {}

    /// Rows begin at whole words.
    size_t stride() const { return (size_t(box.width()) + 3) / 4 * 4; }
    uint8_t* at(int x, int y) { return coverage.data() + size_t(y - box.top) * stride() + x - box.left; }
    const uint8_t* at(int x, int y) const { return const_cast<Mask*>(this)->at(x, y); }

    PixelBox box;
    std::vector<uint8_t> coverage;
};

/// One thing that a canvas brings onto its target, in pixels: a colour, or a part of an image.
struct Stroke {
    PixelBox box;
    /// What a turned image covers of the box, row by row. Without any the stroke covers all of it.
    std::vector<PixelBox> rows;

    Colour colour; // an image is multiplied by it
    bool additive = false;
    std::shared_ptr<const Mask> mask;

    Bitmap image;
    PixelBox part;
    /// From the target to the image.
    Transform to_image;
    /// Where positions are exact; they are rounded by the pixel from there. It lies in the same place however
    /// the stroke is clipped, so that a part that is drawn anew fits what stands around it.
    int origin_x = 0, origin_y = 0;
};

/// Lays each over those before it, but leaves out what a later one hides.
void paint(Bitmap& target, std::span<const Stroke> strokes);

}
