/*
 * Works on rows of premultiplied pixels, four bytes each with alpha in the top one. Sampling
 * fetches a row from an image along a path of fixed-point positions; tinting and masking scale
 * such a row in place; blending and adding lay it over another. Pixels are handled in pairs,
 * widened to 16 bits per channel for the arithmetic and narrowed again, so each step has to keep
 * its results within 16 bits and end at 255 or less.
 */
#include "platform/graphics/spans.h"

#include <algorithm>
#include <cstring>

namespace quest::spans {

namespace {

// Positions have 16 bits below the point, so shifting right by 16 gives the pixel.
constexpr int64_t ONE = 0x10000, HALF = ONE / 2; // a pixel, as positions in an image are counted

// Two pixels at a time, which the compiler turns into vector instructions of any processor.
using Bytes [[gnu::vector_size(8)]] = uint8_t;
using Words [[gnu::vector_size(16)]] = uint16_t;

// Copying the bytes avoids any demand on alignment. Lanes 0 to 3 hold the first pixel and 4 to 7
// the second, with alpha in 3 and 7.
Words widen(uint64_t pair) {
    Bytes bytes;
    std::memcpy(&bytes, &pair, sizeof bytes);
    return __builtin_convertvector(bytes, Words);
}

uint64_t narrow(Words words) {
    const Bytes bytes = __builtin_convertvector(words, Bytes);
    uint64_t pair;
    std::memcpy(&pair, &bytes, sizeof pair);
    return pair;
}

Words scaled(Words channels, Words by) {
    // Divides by 255 with rounding, without a division. 255 times 255 plus 128 is 65153, which
    // still fits in 16 bits; adding its upper byte, 254, gives 65407, and the shift gives 255.
    const Words product = channels * by + 128;
    return (product + (product >> 8)) >> 8;
}

Words alphas(Words pair) {
    return __builtin_shuffle(pair, Words{3, 3, 3, 3, 7, 7, 7, 7});
}

uint64_t pairOf(uint32_t first, uint32_t second) {
    return first | uint64_t(second) << 32;
}

uint64_t loadPair(const uint32_t* pixels) {
    uint64_t pair;
    std::memcpy(&pair, pixels, sizeof pair);
    return pair;
}

/// Runs the operation on each pair of pixels, and on a last single one.
template<class Operation>
void eachPair(uint32_t* to, int count, const Operation& operation) {
    int index = 0;
    for (; index + 1 < count; index += 2) {
        const uint64_t result = operation(index, loadPair(to + index), false);
        std::memcpy(to + index, &result, sizeof result);
    }
    // An odd pixel at the end goes in the lower half with zeros above it. The flag tells the
    // operation not to read a second pixel from its other rows, where there may be none.
    if (index < count) to[index] = static_cast<uint32_t>(operation(index, to[index], true));
}

uint64_t loadAt(const uint32_t* pixels, int index, bool last) {
    return last ? pixels[index] : loadPair(pixels + index);
}

// The upper 8 of the 16 bits below the point are the share in 256ths: 0x18000, one and a half
// pixels, gives 128.
uint16_t fraction(int64_t position) {
    return static_cast<uint16_t>(position >> 8 & 255);
}

/// The first pixel's share in the lower half, the second one's in the upper.
Words shares(uint16_t second) {
    // 256 - x is the complement of x, plus 257.
    constexpr uint16_t ALL = 0xffff;
    // For a share of 64 the lower lanes become 65471 + 257, which wraps around to 192, so both
    // shares add up to 256.
    return ((Words{} + second) ^ Words{ALL, ALL, ALL, ALL, 0, 0, 0, 0}) +
           Words{257, 257, 257, 257, 0, 0, 0, 0};
}

/// Each pixel of a row mixes the same two lines of the image, which are therefore mixed first.
void sampleRow(uint32_t* to, int count, const Bitmap& image, const Path& path, int64_t u, int64_t v,
               std::vector<uint32_t>& scratch) {
    // Positions outside the path's part of the image take its edge pixels, so that neighbouring
    // pictures in the same image do not show.
    const auto column = [&](int64_t position) {
        return std::clamp(static_cast<int>(position >> 16), path.left, path.right - 1);
    };
    const auto line = [&](int64_t position) {
        return std::clamp(static_cast<int>(position >> 16), path.top, path.bottom - 1);
    };
    // The step may be negative, so either end can be the leftmost. One pixel more is taken on the
    // right, as the neighbour to mix with.
    const int64_t end = u + (count - 1) * path.u_step;
    const int first = column(std::min(u, end)), last = column(std::max(u, end) + ONE),
              width = last - first + 1;
    scratch.resize(static_cast<size_t>(width) + 1);
    std::copy_n(image.row(line(v)) + first, width, scratch.data());
    // A row that falls exactly on a line of the image needs no second one.
    if (const uint16_t down = fraction(v)) {
        const uint32_t* below = image.row(line(v + ONE)) + first;
        eachPair(scratch.data(), width, [&](int index, uint64_t above, bool single) {
            // The shares add up to 256, so the sum is at most 255 * 256 = 65280 and fits.
            return narrow((widen(above) * static_cast<uint16_t>(256 - down) +
                           widen(loadAt(below, index, single)) * down) >>
                          8);
        });
    }
    // The middle of a panel is mostly of one colour.
    if (std::all_of(scratch.begin(), scratch.begin() + width,
                    [&](uint32_t pixel) { return pixel == scratch[0]; }))
        return void(std::fill_n(to, count, scratch[0]));

    // The last pixel is doubled, so that loading a pair there stays inside the buffer and mixes
    // the edge with itself.
    scratch[static_cast<size_t>(width)] = scratch[static_cast<size_t>(width) - 1];
    const auto at = [&](int64_t position) {
        // Left of the first pixel, that one fills both places.
        const int x = static_cast<int>(position >> 16) - first;
        const uint64_t pair =
            x < 0 ? pairOf(scratch[0], scratch[0]) : loadPair(scratch.data() + std::min(x, width - 1));
        return widen(pair) * shares(fraction(position));
    };
    int index = 0;
    for (; index + 1 < count; index += 2, u += 2 * path.u_step) {
        const Words one = at(u), other = at(u + path.u_step);
        // Sorts the weighted pixels of two positions into left and right neighbours, so that one
        // addition finishes both results.
        const Words near = __builtin_shuffle(one, other, Words{0, 1, 2, 3, 8, 9, 10, 11});
        const Words far = __builtin_shuffle(one, other, Words{4, 5, 6, 7, 12, 13, 14, 15});
        const uint64_t pair = narrow((near + far) >> 8);
        std::memcpy(to + index, &pair, sizeof pair);
    }
    if (index < count) {
        const Words one = at(u);
        to[index] =
            static_cast<uint32_t>(narrow((one + __builtin_shuffle(one, Words{4, 5, 6, 7, 0, 1, 2, 3})) >> 8));
    }
}

// For paths that also move between lines, so the four neighbours are fetched anew for each pixel.
void sampleAnywhere(uint32_t* to, int count, const Bitmap& image, const Path& path, int64_t u, int64_t v) {
    for (int index = 0; index < count; ++index, u += path.u_step, v += path.v_step) {
        const int x = static_cast<int>(u >> 16), y = static_cast<int>(v >> 16);
        const int left = std::clamp(x, path.left, path.right - 1),
                  right = std::clamp(x + 1, path.left, path.right - 1);
        const uint32_t* upper = image.row(std::clamp(y, path.top, path.bottom - 1));
        const uint32_t* lower = image.row(std::clamp(y + 1, path.top, path.bottom - 1));
        const uint16_t down = fraction(v);
        // Neighbours side by side can be loaded together. At an edge both are the same pixel and
        // have to be put together singly.
        const bool inside = right == left + 1;
        const Words above = widen(inside ? loadPair(upper + left) : pairOf(upper[left], upper[right]));
        const Words below = widen(inside ? loadPair(lower + left) : pairOf(lower[left], lower[right]));
        // The mix of the two lines is brought back to 8 bits before the sideways shares are
        // applied, or the products would not fit.
        const Words weighted =
            ((above * static_cast<uint16_t>(256 - down) + below * down) >> 8) * shares(fraction(u));
        // Swapping the halves and adding puts the sum of both neighbours in the lower half, which
        // is all the cast keeps.
        to[index] = static_cast<uint32_t>(
            narrow((weighted + __builtin_shuffle(weighted, Words{4, 5, 6, 7, 0, 1, 2, 3})) >> 8));
    }
}

}

void sample(uint32_t* to, int count, const Bitmap& image, const Path& path, std::vector<uint32_t>& scratch) {
    // Colours belong to the middles of pixels.
    const int64_t u = path.u - HALF, v = path.v - HALF;
    // Without a vertical step all pixels lie between the same two lines, which allows the quicker
    // way.
    path.v_step == 0 ? sampleRow(to, count, image, path, u, v, scratch)
                     : sampleAnywhere(to, count, image, path, u, v);
}

void tint(uint32_t* pixels, int count, uint32_t tint) {
    // Alpha is scaled like the colours, so the tint has to be premultiplied as well for the result
    // to stay so.
    const Words by = widen(pairOf(tint, tint));
    eachPair(pixels, count, [&](int, uint64_t pair, bool) { return narrow(scaled(widen(pair), by)); });
}

void mask(uint32_t* pixels, int count, const uint8_t* coverage) {
    eachPair(pixels, count, [&](int index, uint64_t pair, bool last) {
        // There is one byte of coverage per pixel, so for a single last pixel the second is not
        // read.
        const uint16_t first = coverage[index], second = last ? 0 : coverage[index + 1];
        return narrow(scaled(widen(pair), Words{first, first, first, first, second, second, second, second}));
    });
}

void blend(uint32_t* to, int count, const uint32_t* from) {
    constexpr uint64_t OPAQUE = 0xff000000ff000000;
    eachPair(to, count, [&](int index, uint64_t under, bool last) {
        const uint64_t pair = loadAt(from, index, last);
        // Two opaque pixels replace what is below, and two empty ones leave it; only mixed pairs
        // need the arithmetic.
        if ((pair & OPAQUE) == OPAQUE) return pair;
        if (pair == 0) return under;
        const Words over = widen(pair);
        // What is below keeps the share that alpha leaves. Premultiplied channels are at most
        // their alpha, so the sum cannot pass 255, which narrowing would cut off.
        return narrow(over + scaled(widen(under), 255 - alphas(over)));
    });
}

void add(uint32_t* to, int count, const uint32_t* from) {
    eachPair(to, count, [&](int index, uint64_t under, bool last) {
        const Words sum = widen(under) + widen(loadAt(from, index, last));
        // Sums reach up to 510 and are held at 255 lane by lane, alpha included; otherwise 200 +
        // 100 would wrap around to 44.
        return narrow(sum > 255 ? Words{} + 255 : sum);
    });
}

}
