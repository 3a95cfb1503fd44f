#include "platform/graphics/bitmap.h"

#include <SDL_image.h>
#include <algorithm>

namespace quest {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

constexpr uint32_t divideBy255(uint32_t product) {
    return (product + 128) * 257 >> 16;
}

}

uint32_t premultiplied(Colour colour) {
    return uint32_t(colour.a) << 24 | divideBy255(colour.r * colour.a) << 16 |
           divideBy255(colour.g * colour.a) << 8 | divideBy255(colour.b * colour.a);
}

Bitmap::Bitmap(int width, int height) : width_(std::max(width, 0)), height_(std::max(height, 0)) {
    if (width_ && height_) pixels_ = std::make_unique<uint32_t[]>(size_t(width_) * height_);
}

Bitmap Bitmap::decode(std::string_view bytes) {
    SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    const Surface decoded(reader ? IMG_Load_RW(reader, 1) : nullptr, SDL_FreeSurface);
    if (!decoded) return {};
    const Surface surface(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_ARGB8888, 0),
                          SDL_FreeSurface);
    if (!surface) return {};
    Bitmap bitmap(surface->w, surface->h);
    for (int y = 0; y < bitmap.height_; ++y) {
        const auto* line = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) +
                                                             size_t(y) * surface->pitch);
        std::transform(line, line + bitmap.width_, bitmap.row(y), [](uint32_t pixel) {
            return premultiplied(
                {uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel), uint8_t(pixel >> 24)});
        });
    }
    return bitmap;
}

std::string Bitmap::png() const {
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width_, height_, 32, SDL_PIXELFORMAT_ARGB8888),
                          SDL_FreeSurface);
    if (!surface) return {};
    for (int y = 0; y < height_; ++y) {
        auto* line =
            reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) + size_t(y) * surface->pitch);
        for (int x = 0; x < width_; ++x) {
            const Colour colour = pixel(x, y);
            line[x] = uint32_t(colour.a) << 24 | colour.r << 16 | colour.g << 8 | colour.b;
        }
    }
    // A PNG of noise is a little longer than its pixels.
    std::string bytes(size_t(width_) * height_ * 5 + 4096, '\0');
    SDL_RWops* writer = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    const bool written = IMG_SavePNG_RW(surface.get(), writer, 0) == 0;
    bytes.resize(written ? static_cast<size_t>(SDL_RWtell(writer)) : 0);
    SDL_RWclose(writer);
    return bytes;
}

Colour Bitmap::pixel(int x, int y) const {
    const uint32_t pixel = row(y)[x], alpha = pixel >> 24;
    if (alpha == 0) return {0, 0, 0, 0};
    const auto channel = [&](int shift) {
        return uint8_t(std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {channel(16), channel(8), channel(0), uint8_t(alpha)};
}

void Bitmap::fill(uint32_t pixel) {
    std::fill_n(pixels_.get(), size_t(width_) * height_, pixel);
}

}
