/*
 * Works on rows of 32-bit pixels, widening two at a time to 16 bits a channel so that products
 * fit. sample() fetches pixels from an image, tint() and mask() scale them in place, and blend()
 * and add() bring them onto another row. Alpha is the fourth byte, and blend() counts on colours
 * already multiplied by it.
 */
#include "platform/spans.h"

#include <algorithm>
#include <cstring>

namespace quest::spans {

namespace {

// Two pixels at a time, which the compiler turns into vector instructions of any processor.
using Bytes [[gnu::vector_size(8)]] = uint8_t;
using Words [[gnu::vector_size(16)]] = uint16_t;

Words widen(uint64_t pair) {
    Bytes bytes;
    std::memcpy(&bytes, &pair, sizeof bytes);
    return __builtin_convertvector(bytes, Words);
}

// Keeps only the low byte of each channel, so values must be at most 255 by now.
uint64_t narrow(Words words) {
    const Bytes bytes = __builtin_convertvector(words, Bytes);
    uint64_t pair;
    std::memcpy(&pair, &bytes, sizeof pair);
    return pair;
}

Words scaled(Words channels, Words by) {
    // Divides by 255 with rounding: 255 * 128 gives 128, and a factor of 255 changes nothing. The
    // largest sum on the way is 65407, which still fits 16 bits.
    const Words product = channels * by + 128;
    return (product + (product >> 8)) >> 8;
}

Words alphas(Words pair) {
    return __builtin_shuffle(pair, Words{3, 3, 3, 3, 7, 7, 7, 7});
}

uint64_t pairOf(uint32_t first, uint32_t second) {
    // Matches loadPair() on little-endian machines, where the first pixel in memory is the low
    // half.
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
    // Of 5 pixels, pairs start at 0 and 2, and the one at 4 comes alone with an empty upper half.
    // The flag tells the operation not to read a second source value, which would lie past the
    // end.
    if (index < count) to[index] = static_cast<uint32_t>(operation(index, to[index], true));
}

uint64_t loadAt(const uint32_t* pixels, int index, bool last) {
    return last ? pixels[index] : loadPair(pixels + index);
}

}

void sample(uint32_t* to, int count, const Bitmap& image, const Path& path) {
    // Colours belong to the middles of pixels.
    int64_t u = path.u - 0x8000, v = path.v - 0x8000;
    // Positions have 16 bits of fraction. A u of 0x20000 becomes 0x18000 after the shift by half a
    // pixel: x is 1 and across is 128, so pixels 1 and 2 count half each. The area of the path
    // must hold at least one pixel, or the clamps have no valid range.
    for (int index = 0; index < count; ++index, u += path.u_step, v += path.v_step) {
        const int x = static_cast<int>(u >> 16), y = static_cast<int>(v >> 16);
        const int left = std::clamp(x, path.left, path.right - 1),
                  right = std::clamp(x + 1, path.left, path.right - 1);
        const uint32_t* upper = image.row(std::clamp(y, path.top, path.bottom - 1));
        const uint32_t* lower = image.row(std::clamp(y + 1, path.top, path.bottom - 1));
        const auto across = static_cast<uint16_t>(u >> 8 & 255), down = static_cast<uint16_t>(v >> 8 & 255);
        // At an edge both sides are the same pixel, and loading a pair there would bring in a
        // neighbour from outside the area.
        const bool inside = right == left + 1;
        const Words above = widen(inside ? loadPair(upper + left) : pairOf(upper[left], upper[right]));
        const Words below = widen(inside ? loadPair(lower + left) : pairOf(lower[left], lower[right]));
        const Words column = (above * static_cast<uint16_t>(256 - down) + below * down) >> 8;
        const auto near = static_cast<uint16_t>(256 - across);
        // Weights add up to 256, so the sum is at most 255 * 256 = 65280 and fits. Swapping the
        // halves adds left and right; the cast then drops the upper copy.
        const Words weighted = column * Words{near, near, near, near, across, across, across, across};
        to[index] = static_cast<uint32_t>(
            narrow((weighted + __builtin_shuffle(weighted, Words{4, 5, 6, 7, 0, 1, 2, 3})) >> 8));
    }
}

void tint(uint32_t* pixels, int count, uint32_t tint) {
    const Words by = widen(pairOf(tint, tint));
    eachPair(pixels, count, [&](int, uint64_t pair, bool) { return narrow(scaled(widen(pair), by)); });
}

void mask(uint32_t* pixels, int count, const uint8_t* coverage) {
    eachPair(pixels, count, [&](int index, uint64_t pair, bool last) {
        // One byte scales all four channels of its pixel, so colours stay multiplied by alpha.
        const uint16_t first = coverage[index], second = last ? 0 : coverage[index + 1];
        return narrow(scaled(widen(pair), Words{first, first, first, first, second, second, second, second}));
    });
}

void blend(uint32_t* to, int count, const uint32_t* from) {
    eachPair(to, count, [&](int index, uint64_t under, bool last) {
        const Words over = widen(loadAt(from, index, last));
        // Colour 100 with alpha 128 over 200 gives 100 + 200 * 127 / 255, rounded to 200. No limit
        // is needed as long as no colour exceeds its alpha; beyond that the sum could wrap round.
        return narrow(over + scaled(widen(under), 255 - alphas(over)));
    });
}

void add(uint32_t* to, int count, const uint32_t* from) {
    eachPair(to, count, [&](int index, uint64_t under, bool last) {
        const Words sum = widen(under) + widen(loadAt(from, index, last));
        // Limits each channel by itself: 200 + 100 becomes 255 instead of wrapping to 44.
        return narrow(sum > 255 ? Words{} + 255 : sum);
    });
}

}
