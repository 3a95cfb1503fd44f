/*
 * Decodes PNG and JPEG bytes into premultiplied pixels and writes pixels back as PNG. The first
 * bytes choose the decoder, which reads the size from the header and leaves the rest to one shared
 * step: check the size, allocate, let the library fill in plain RGBA, then premultiply in place. A
 * failure on the way gives an empty bitmap or, when writing, an empty text.
 */
#include "platform/graphics/bitmap.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <span>
#include <spng.h>
#include <turbojpeg.h>
#include <vector>

namespace quest {

namespace {

using Png = std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)>;
using Jpeg = std::unique_ptr<void, decltype(&tjDestroy)>;

constexpr std::string_view PNG_START = "\x89PNG";
constexpr std::string_view JPEG_START = "\xFF\xD8";
/// What a PNG holds beside its pixels, such as texts, is packed too.
constexpr size_t MOST_BESIDE_PIXELS = 16 << 20;

// Rounds product / 255 to the nearest whole number without a division, for products up to 255 *
// 255. For 128 * 255 = 32640 it gives 32768 * 257 >> 16 = 128.
constexpr uint32_t divideBy255(uint32_t product) {
    return (product + 128) * 257 >> 16;
}

// Both libraries read and write pixels as the bytes of a `Colour`.
static_assert(sizeof(Colour) == sizeof(uint32_t));

/// Has `decode` fill in the colours, unless the size is refused.
template<class Decode>
Bitmap decodeOfSize(int64_t width, int64_t height, const Decode& decode) {
    // This stands before the allocation, so a header alone can't claim the memory: a side of 8192
    // passes, 8193 doesn't.
    if (std::min(width, height) < 1 || std::max(width, height) > Bitmap::LONGEST_SIDE) return {};
    Bitmap bitmap(static_cast<int>(width), static_cast<int>(height));
    const std::span pixels(bitmap.row(0), static_cast<size_t>(width * height));
    if (!decode(pixels)) return {};
    // Until here each element holds the four bytes of a Colour; now it becomes 0xAARRGGBB.
    for (uint32_t& pixel : pixels) pixel = premultiplied(std::bit_cast<Colour>(pixel));
    return bitmap;
}

Bitmap decodePng(std::string_view bytes) {
    const Png png(spng_ctx_new(0), spng_ctx_free);
    spng_set_chunk_limits(png.get(), MOST_BESIDE_PIXELS, MOST_BESIDE_PIXELS);
    spng_ihdr header;
    // The functions of spng return 0 for success, so anything else ends the decoding.
    if (spng_set_png_buffer(png.get(), bytes.data(), bytes.size()) || spng_get_ihdr(png.get(), &header))
        return {};
    return decodeOfSize(header.width, header.height, [&](std::span<uint32_t> pixels) {
        return !spng_decode_image(png.get(), pixels.data(), pixels.size_bytes(), SPNG_FMT_RGBA8,
                                  SPNG_DECODE_TRNS);
    });
}

Bitmap decodeJpeg(std::string_view bytes) {
    const Jpeg jpeg(tjInitDecompress(), tjDestroy);
    const auto* start = reinterpret_cast<const unsigned char*>(bytes.data());
    // Cameras write files with small flaws, which only give a warning.
    const auto succeeds = [&jpeg](int outcome) {
        return outcome == 0 || tjGetErrorCode(jpeg.get()) == TJERR_WARNING;
    };
    int width = 0, height = 0, sampling = 0, colours = 0;
    if (!succeeds(tjDecompressHeader3(jpeg.get(), start, bytes.size(), &width, &height, &sampling, &colours)))
        return {};
    // The 0 after the width is the pitch and means rows without gaps. TJFLAG_LIMITSCANS gives up
    // on progressive files with an unreasonable number of scans, which would take very long to
    // decode.
    return decodeOfSize(width, height, [&](std::span<uint32_t> pixels) {
        auto* target = reinterpret_cast<unsigned char*>(pixels.data());
        return succeeds(tjDecompress2(jpeg.get(), start, bytes.size(), target, width, 0, height, TJPF_RGBA,
                                      TJFLAG_LIMITSCANS));
    });
}

}

uint32_t premultiplied(Colour colour) {
    return uint32_t(colour.a) << 24 | divideBy255(colour.r * colour.a) << 16 |
           divideBy255(colour.g * colour.a) << 8 | divideBy255(colour.b * colour.a);
}

// A negative side counts as 0. If either side is 0 nothing is allocated, which is what isEmpty
// tests; otherwise make_unique zeroes the pixels, so they start out transparent.
Bitmap::Bitmap(int width, int height) : width_(std::max(width, 0)), height_(std::max(height, 0)) {
    if (width_ && height_) pixels_ = std::make_unique<uint32_t[]>(size_t(width_) * height_);
}

Bitmap Bitmap::decode(std::string_view bytes) {
    if (bytes.starts_with(PNG_START)) return decodePng(bytes);
    if (bytes.starts_with(JPEG_START)) return decodeJpeg(bytes);
    return {};
}

std::string Bitmap::png() const {
    std::vector<Colour> colours;
    colours.reserve(size_t(width_) * height_);
    // PNG keeps colours without the alpha multiplied in, so each pixel is converted back.
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) colours.push_back(pixel(x, y));

    const Png png(spng_ctx_new(SPNG_CTX_ENCODER), spng_ctx_free);
    spng_ihdr header = {uint32_t(width_), uint32_t(height_), 8, SPNG_COLOR_TYPE_TRUECOLOR_ALPHA};
    if (spng_set_option(png.get(), SPNG_ENCODE_TO_BUFFER, 1) || spng_set_ihdr(png.get(), &header) ||
        spng_encode_image(png.get(), colours.data(), colours.size() * sizeof(Colour), SPNG_FMT_PNG,
                          SPNG_ENCODE_FINALIZE))
        return {};
    size_t size = 0;
    int failure = 0;
    // The encoder hands over a buffer from malloc, which has to be released with free.
    const std::unique_ptr<void, void (*)(void*)> file(spng_get_png_buffer(png.get(), &size, &failure),
                                                      std::free);
    return file ? std::string(static_cast<const char*>(file.get()), size) : std::string();
}

// Divides the alpha out again, rounding to the nearest: a channel of 64 under alpha 128 gives (64
// * 255 + 64) / 128 = 128. A channel larger than its alpha stops at 255. The position must lie
// inside the bitmap.
Colour Bitmap::pixel(int x, int y) const {
    const uint32_t pixel = row(y)[x], alpha = pixel >> 24;
    if (alpha == 0) return {0, 0, 0, 0};
    const auto channel = [&](int shift) {
        return uint8_t(std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {channel(16), channel(8), channel(0), uint8_t(alpha)};
}

// Takes the pixel as it is stored, with its alpha already multiplied in.
void Bitmap::fill(uint32_t pixel) {
    std::fill_n(pixels_.get(), size_t(width_) * height_, pixel);
}

}
