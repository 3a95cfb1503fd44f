#pragma once

#include "platform/graphics/bitmap.h"

#include <vector>

/// The inner loops of all drawing: runs of premultiplied pixels.
namespace quest::spans {

/// Where a run of target pixels lies in an image, in 1/65536 of a pixel.
struct Path {
    int64_t u, v, u_step, v_step;
    int left, top, right, bottom; // the part of the image that may be read
};

/// Reads the image along the path, smoothly between its pixels. The scratch is kept from call to call.
void sample(uint32_t* to, int count, const Bitmap& image, const Path& path, std::vector<uint32_t>& scratch);

/// Multiplies each channel by that of the tint.
void tint(uint32_t* pixels, int count, uint32_t tint);
void mask(uint32_t* pixels, int count, const uint8_t* coverage);

/// Lays the run over what is there.
void blend(uint32_t* to, int count, const uint32_t* from);
/// Adds the run's light to what is there.
void add(uint32_t* to, int count, const uint32_t* from);

}
