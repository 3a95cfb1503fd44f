#include "platform/graphics/text_painter.h"

#include "value/utf8.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace quest {

namespace {

constexpr int LARGEST_PICTURE = 8192;
constexpr double FURTHEST_PIXEL = 1e8; // in quarters it still fits an int
constexpr double GLOW = 0.12;          // how far a glow reaches, as a share of the font size

struct PixelBox {
    int left = INT32_MAX, top = INT32_MAX, right = INT32_MIN, bottom = INT32_MIN;

    bool isEmpty() const { return left >= right || top >= bottom; }
    void unite(const PixelBox& other) {
        if (other.isEmpty()) return;
        left = std::min(left, other.left), top = std::min(top, other.top);
        right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
    }
    PixelBox grown(int by) const { return {left - by, top - by, right + by, bottom + by}; }
    PixelBox moved(int x, int y) const { return {left + x, top + y, right + x, bottom + y}; }
};

/// A glyph at its place; y counts downwards from the origin of the texts.
struct PlacedGlyph {
    const Glyph* glyph;
    int x, y;
};

struct Glyphs {
    std::vector<PlacedGlyph> placed;
    PixelBox box;

    Glyphs(Font& font, std::span<const PlacedText> texts, double size, double scale, double stroke) {
        const double pixel_size = size * scale;
        for (const PlacedText& text : texts) {
            const int base_line = -static_cast<int>(std::lround(text.pen.y * scale));
            double pen = text.pen.x * scale;
            for (size_t position = 0; position < text.text.size();) {
                const char32_t character = nextCharacter(text.text, position);
                const int quarter = static_cast<int>(std::floor(pen * Font::PHASES + 0.5));
                pen += font.advance(character) * pixel_size;
                if (character <= ' ') continue;
                const int phase = quarter & (Font::PHASES - 1);
                const Glyph& glyph = font.glyph(character, pixel_size, phase, stroke * scale);
                if (glyph.coverage.empty()) continue;
                const PlacedGlyph& at = placed.emplace_back(
                    &glyph, (quarter - phase) / Font::PHASES + glyph.left, base_line - glyph.top);
                box.unite({at.x, at.y, at.x + glyph.width, at.y + glyph.height});
            }
        }
    }
};

/// Each channel of a pixel times 0 to 255.
uint32_t scaled(uint32_t pixel, uint32_t by) {
    uint32_t odd = (pixel >> 8 & 0xFF00FF) * by + 0x800080, even = (pixel & 0xFF00FF) * by + 0x800080;
    odd = (odd + (odd >> 8 & 0xFF00FF)) & 0xFF00FF00;
    even = (even + (even >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    return odd | even;
}

void cover(uint32_t* to, const uint8_t* coverage, int count, uint32_t colour) {
    for (int index = 0; index < count; ++index) {
        if (coverage[index] == 0) continue;
        const uint32_t over = scaled(colour, coverage[index]);
        to[index] = over + scaled(to[index], 255 - (over >> 24));
    }
}

void lay(Bitmap& image, const PixelBox& box, const Glyphs& glyphs, Colour colour) {
    const uint32_t pixel = premultiplied(colour);
    for (const auto& [glyph, x, y] : glyphs.placed) {
        for (int row = 0; row < glyph->height; ++row)
            cover(image.row(y - box.top + row) + x - box.left, glyph->coverage.data() + row * glyph->width,
                  glyph->width, pixel);
    }
}

/// The mean of the bytes within the radius, along lines that start `next_line` apart.
void blurLines(std::vector<uint8_t>& mask, int lines, int next_line, int length, int step, int radius) {
    std::vector<uint8_t> line(length);
    const int window = 2 * radius + 1;
    for (int index = 0; index < lines; ++index) {
        uint8_t* const start = mask.data() + static_cast<size_t>(index) * next_line;
        for (int at = 0; at < length; ++at) line[at] = start[at * step];
        int sum = 0;
        for (int at = 0; at < std::min(radius, length); ++at) sum += line[at];
        for (int at = 0; at < length; ++at) {
            if (at + radius < length) sum += line[at + radius];
            if (at > radius) sum -= line[at - radius - 1];
            start[at * step] = static_cast<uint8_t>(sum / window);
        }
    }
}

/// Lays the glyphs' shape in one colour, moved and blurred.
void laySoft(Bitmap& image, const PixelBox& box, const Glyphs& glyphs, Colour colour, int dx, int dy,
             int radius) {
    const int width = image.width(), height = image.height();
    std::vector<uint8_t> mask(static_cast<size_t>(width) * height);
    for (const auto& [glyph, x, y] : glyphs.placed) {
        for (int row = 0; row < glyph->height; ++row) {
            uint8_t* to =
                mask.data() + static_cast<size_t>(y + dy - box.top + row) * width + x + dx - box.left;
            const uint8_t* from = glyph->coverage.data() + row * glyph->width;
            for (int column = 0; column < glyph->width; ++column)
                to[column] = std::max(to[column], from[column]);
        }
    }
    for (int pass = 0; pass < 2 && radius > 0; ++pass) {
        blurLines(mask, height, width, width, 1, radius);
        blurLines(mask, width, 1, height, width, radius);
    }
    for (int row = 0; row < height; ++row)
        cover(image.row(row), mask.data() + static_cast<size_t>(row) * width, width, premultiplied(colour));
}

/// How far from their origin the texts reach at most, with their effects.
double reachOf(const Font& font, std::span<const PlacedText> texts, const TextStyle& style) {
    double reach = style.size + std::abs(style.outline);
    if (style.shadow) reach += std::hypot(style.shadow->offset.x, style.shadow->offset.y);
    for (const PlacedText& text : texts)
        reach += std::hypot(text.pen.x, text.pen.y) + font.width(text.text, style.size);
    return reach;
}

}

TextPicture paintText(Font& font, std::span<const PlacedText> texts, const TextStyle& style, double scale) {
    const double reach = reachOf(font, texts, style);
    if (style.size <= 0 || !std::isfinite(reach)) return {};
    scale = std::min(scale, FURTHEST_PIXEL / reach);
    font.trim();
    const Glyphs fill(font, texts, style.size, scale, 0);
    if (fill.placed.empty()) return {};
    const auto pixels = [scale](double length) { return static_cast<int>(std::lround(length * scale)); };

    std::optional<Glyphs> outline, glow;
    PixelBox box = fill.box;
    if (style.outline > 0) box.unite(outline.emplace(font, texts, style.size, scale, style.outline).box);
    const Glyphs& shape = outline ? *outline : fill;
    const int glow_radius = std::max(1, pixels(style.size * GLOW / 2));
    if (style.glow)
        box.unite(glow.emplace(font, texts, style.size, scale, style.outline + style.size * GLOW)
                      .box.grown(2 * glow_radius));
    const int shadow_radius = style.shadow ? pixels(std::clamp(style.shadow->blur, 0.0, style.size) / 2) : 0;
    const int shadow_x = style.shadow ? pixels(style.shadow->offset.x) : 0,
              shadow_y = style.shadow ? -pixels(style.shadow->offset.y) : 0;
    if (style.shadow) box.unite(shape.box.grown(2 * shadow_radius).moved(shadow_x, shadow_y));

    const int width = box.right - box.left, height = box.bottom - box.top;
    if (width > LARGEST_PICTURE || height > LARGEST_PICTURE) return paintText(font, texts, style, scale / 2);
    TextPicture picture = {Bitmap(width, height),
                           {box.left / scale, -box.bottom / scale, width / scale, height / scale}};
    if (style.shadow)
        laySoft(picture.image, box, shape, style.shadow->colour, shadow_x, shadow_y, shadow_radius);
    if (glow) laySoft(picture.image, box, *glow, *style.glow, 0, 0, glow_radius);
    if (outline) lay(picture.image, box, *outline, style.outline_colour);
    lay(picture.image, box, fill, style.colour);
    return picture;
}

}
