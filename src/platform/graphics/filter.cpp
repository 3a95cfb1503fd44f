/*
 * Changes the look of a bitmap in place, pixel by pixel, on premultiplied colours with alpha in
 * the top byte. The three tinting kinds share one routine and differ only in colour, light and
 * share of grey; blurring and outlining mix in neighbouring pixels instead. Lengths are given in
 * units and become pixels when the filter is applied. The bitmap keeps its size, so whatever
 * spreads past its edge is lost, and the margin says how much room that takes.
 */
#include "platform/graphics/filter.h"

#include "platform/graphics/canvas.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace quest {

namespace {

constexpr double BLUR_RADIUS = 4;
constexpr double LARGEST_RADIUS = 100; // in pixels

/// Each pixel becomes the colour times its own brightness, mixed with what it was.
void tone(Bitmap& bitmap, Colour colour, double light, int mix) {
    // The factor is in 256ths, so 255 at light 1 gives exactly 256 and leaves a channel as it was.
    // At light 1.15 it gives 294, which brightens.
    const auto part = [&](uint8_t channel) {
        return static_cast<uint32_t>(std::lround(channel * light * 256 / 255));
    };
    const uint32_t red = part(colour.r), green = part(colour.g), blue = part(colour.b);
    // The whole bitmap is walked as one run from its first row, which relies on rows that follow
    // each other without gaps.
    uint32_t* pixels = bitmap.row(0);
    for (size_t index = 0, count = size_t(bitmap.width()) * bitmap.height(); index < count; ++index) {
        const uint32_t pixel = pixels[index], r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255;
        // The weights add up to 256, so white stays at 255.
        const uint32_t grey = (r * 77 + g * 150 + b * 29) >> 8;
        const auto mixed = [&](uint32_t channel, uint32_t by) {
            // A premultiplied channel must not exceed its alpha, which a factor above 256 could
            // cause, so alpha is the limit.
            return std::min((channel * (256 - mix) + grey * mix) / 256 * by / 256, pixel >> 24);
        };
        pixels[index] = (pixel & 0xff000000) | mixed(r, red) << 16 | mixed(g, green) << 8 | mixed(b, blue);
    }
}

/// Replaces each pixel of a line by the mean of those around it.
void blurLine(uint32_t* line, size_t stride, int count, int radius, std::vector<uint32_t>& copy) {
    // The means overwrite the line while pixels further back must still be taken out of the sums,
    // so these come from a copy.
    copy.resize(static_cast<size_t>(count));
    for (int index = 0; index < count; ++index) copy[index] = line[index * stride];
    // Past either end the outermost pixel repeats, so the divisor stays the same along the line.
    const auto at = [&](int index) { return copy[static_cast<size_t>(std::clamp(index, 0, count - 1))]; };
    const uint32_t span = static_cast<uint32_t>(2 * radius + 1);
    uint32_t sums[4] = {};
    const auto add = [&](uint32_t pixel, uint32_t sign) {
        for (int channel = 0; channel < 4; ++channel) sums[channel] += sign * (pixel >> 8 * channel & 255);
    };
    // The sums start with the window around the first pixel. Each step then adds one pixel and
    // drops one, so the cost does not grow with the radius.
    for (int index = -radius; index <= radius; ++index) add(at(index), 1);
    for (int index = 0; index < count; ++index) {
        line[index * stride] =
            sums[0] / span | sums[1] / span << 8 | sums[2] / span << 16 | sums[3] / span << 24;
        add(at(index + radius + 1), 1);
        // Adding the unsigned -1 times a channel wraps around to a subtraction.
        add(at(index - radius), static_cast<uint32_t>(-1));
    }
}

void blur(Bitmap& bitmap, int radius) {
    std::vector<uint32_t> copy;
    const int width = bitmap.width(), height = bitmap.height();
    // Each pass spreads colour by one radius, hence the doubled radius in the margin; the second
    // pass softens the box shape that one leaves.
    for (int pass = 0; pass < 2; ++pass) {
        for (int y = 0; y < height; ++y) blurLine(bitmap.row(y), 1, width, radius, copy);
        for (int x = 0; x < width; ++x)
            blurLine(bitmap.row(0) + x, static_cast<size_t>(width), height, radius, copy);
    }
}

/// Lays copies of the shape around it, in the colour, and the picture over them.
void outline(Bitmap& bitmap, Colour colour, double radius) {
    constexpr int STEPS = 12;
    const int width = bitmap.width(), height = bitmap.height(), reach = static_cast<int>(std::ceil(radius));
    Bitmap line(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            uint32_t alpha = 0;
            // Looks in twelve directions, 30 degrees apart, for the strongest alpha at that
            // distance, and stops early once nothing can be stronger.
            for (int step = 0; step < STEPS && alpha < 255; ++step) {
                const double angle = step * 6.283185307 / STEPS;
                const int from_x = x + static_cast<int>(std::lround(std::cos(angle) * radius));
                const int from_y = y + static_cast<int>(std::lround(std::sin(angle) * radius));
                if (from_x < 0 || from_y < 0 || from_x >= width || from_y >= height) continue;
                alpha = std::max(alpha, bitmap.row(from_y)[from_x] >> 24);
            }
            line.row(y)[x] =
                premultiplied({colour.r, colour.g, colour.b, static_cast<uint8_t>(alpha * colour.a / 255)});
        }
        if (reach == 0) break;
    }
    // The picture is moved into the layer and drawn over the finished line, after which the bitmap
    // takes over the result.
    Canvas(line, {}).draw(Layer{std::move(bitmap)});
    bitmap = std::move(line);
}

}

double Filter::margin() const {
    if (kind == BLUR) return 2 * BLUR_RADIUS;
    return kind == OUTLINE ? std::ceil(width) + 1 : 0;
}

void Filter::apply(Bitmap& bitmap, double pixels_per_unit) const {
    if (bitmap.isEmpty()) return;
    const auto radius = [&](double units) {
        // A radius is at least one pixel, so 4 units at 0.1 pixels each still count as 1.
        return std::min(std::max(1.0, units * pixels_per_unit), LARGEST_RADIUS);
    };
    switch (kind) {
    case GREY:
        return tone(bitmap, colour, 1, 256);
    case DARK:
        return tone(bitmap, colour, 0.5, 0);
    case FROZEN:
        return tone(bitmap,
                    {static_cast<uint8_t>(colour.r * 0.55), static_cast<uint8_t>(colour.g * 0.85), colour.b},
                    1.15, 200);
    case BLUR:
        return blur(bitmap, static_cast<int>(std::lround(radius(BLUR_RADIUS))));
    case OUTLINE:
        return outline(bitmap, colour, radius(width));
    }
}

}
