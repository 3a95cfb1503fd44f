/*
 * Draws texts with their effects into a new picture just large enough for them. Glyphs are first
 * placed in whole pixels around the texts' origin, once for each shape needed: fill, outline and
 * glow. The union of their boxes gives the picture's size, and then the layers are painted from
 * back to front. The input counts y upwards and pixels count it downwards, so signs turn on the
 * way in and again for the resulting area.
 */
#include "platform/graphics/text_painter.h"

#include "platform/graphics/stroke.h"
#include "value/utf8.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr int LARGEST_PICTURE = 8192;
constexpr double FURTHEST_PIXEL = 1e8; // in quarters it still fits an int
constexpr double GLOW = 0.12;          // how far a glow reaches, as a share of the font size

/// A glyph at its place; y counts downwards from the origin of the texts.
struct PlacedGlyph {
    // Borrowed from the font, which must keep it until the picture is painted.
    const Glyph* glyph;
    int x, y;

    PixelBox box() const { return {x, y, x + glyph->width, y + glyph->height}; }
};

struct Glyphs {
    std::vector<PlacedGlyph> placed;
    PixelBox box;

    Glyphs(Font& font, std::span<const PlacedText> texts, double size, double scale, double stroke) {
        const double pixel_size = size * scale;
        for (const PlacedText& text : texts) {
            const int base_line = -static_cast<int>(std::lround(text.pen.y * scale));
            // The pen stays unrounded from glyph to glyph, so rounding errors don't add up along
            // the line.
            double pen = text.pen.x * scale;
            for (size_t position = 0; position < text.text.size();) {
                const char32_t character = nextCharacter(text.text, position);
                // Rounds to the nearest phase. With 4 phases, a pen at 10.3 gives 41, which is
                // pixel 10 and phase 1; a pen at -0.3 gives -1, which is pixel -1 and phase 3. The
                // bit mask needs PHASES to be a power of two.
                const int quarter = static_cast<int>(std::floor(pen * Font::PHASES + 0.5));
                pen += font.advance(character) * pixel_size;
                // Blanks and control characters have moved the pen by now but leave no shape.
                if (character <= ' ') continue;
                const int phase = quarter & (Font::PHASES - 1);
                const Glyph& glyph = font.glyph(character, pixel_size, phase, stroke * scale);
                if (glyph.coverage.empty()) continue;
                const PlacedGlyph& at = placed.emplace_back(
                    &glyph, (quarter - phase) / Font::PHASES + glyph.left, base_line - glyph.top);
                box = box.united(at.box());
            }
        }
    }
};

/// Adds the glyph's shape to what the mask has, with the origin of the texts at that pixel.
void stamp(Mask& mask, const PlacedGlyph& placed, int origin_x, int origin_y) {
    // Nothing is clipped here, so the mask's box must contain the whole glyph. Taking the larger
    // value keeps overlapping glyphs from adding up past 255.
    const auto& [glyph, x, y] = placed;
    for (int row = 0; row < glyph->height; ++row) {
        uint8_t* to = mask.at(origin_x + x, origin_y + y + row);
        const uint8_t* from = glyph->coverage.data() + row * glyph->width;
        for (int column = 0; column < glyph->width; ++column) to[column] = std::max(to[column], from[column]);
    }
}

// Gives each glyph a mask and a stroke of its own, moved so that the box's corner becomes the
// picture's first pixel.
void lay(Bitmap& image, const PixelBox& box, const Glyphs& glyphs, Colour colour) {
    std::vector<Stroke> strokes;
    for (const PlacedGlyph& placed : glyphs.placed) {
        const auto mask = std::make_shared<Mask>(placed.box().moved(-box.left, -box.top));
        stamp(*mask, placed, -box.left, -box.top);
        strokes.push_back({.box = mask->box, .colour = colour, .mask = mask});
    }
    paint(image, strokes);
}

/// The mean of the bytes within the radius, along lines that start `next_line` apart.
void blurLines(std::vector<uint8_t>& mask, int lines, int next_line, int length, int step, int radius) {
    // The bytes are overwritten in place while the window still needs the old ones, so each line
    // is copied first.
    std::vector<uint8_t> line(length);
    const int window = 2 * radius + 1;
    for (int index = 0; index < lines; ++index) {
        uint8_t* const start = mask.data() + static_cast<size_t>(index) * next_line;
        for (int at = 0; at < length; ++at) line[at] = start[at * step];
        // A running sum keeps the cost the same for any radius. With radius 1, the bytes 0 90 0
        // become 30 30 30.
        int sum = 0;
        for (int at = 0; at < std::min(radius, length); ++at) sum += line[at];
        for (int at = 0; at < length; ++at) {
            if (at + radius < length) sum += line[at + radius];
            if (at > radius) sum -= line[at - radius - 1];
            // Bytes beyond the ends count as 0 but the divisor stays whole, so the shape fades out
            // towards the border.
            start[at * step] = static_cast<uint8_t>(sum / window);
        }
    }
}

/// Lays the glyphs' shape in one colour, moved and blurred.
void laySoft(Bitmap& image, const PixelBox& box, const Glyphs& glyphs, Colour colour, int dx, int dy,
             int radius) {
    const int width = image.width(), height = image.height();
    const auto mask = std::make_shared<Mask>(PixelBox{0, 0, width, height});
    // All glyphs share one mask, so where they overlap the soft colour is not laid twice.
    for (const PlacedGlyph& placed : glyphs.placed) stamp(*mask, placed, dx - box.left, dy - box.top);
    const auto stride = static_cast<int>(mask->stride());
    // Rows, then columns, and all of it twice, which makes the falloff smoother than a single
    // mean. Each pass spreads the shape by one radius, so the box must leave room for two.
    for (int pass = 0; pass < 2 && radius > 0; ++pass) {
        blurLines(mask->coverage, height, stride, width, 1, radius);
        blurLines(mask->coverage, width, 1, height, stride, radius);
    }
    const Stroke stroke = {.box = mask->box, .colour = colour, .mask = mask};
    paint(image, {&stroke, 1});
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
    // Keeps pixel positions within 1e8, so that even four times as much fits an int. The reach is
    // above 0 here because the size is.
    scale = std::min(scale, FURTHEST_PIXEL / reach);
    // Has to come before the first glyph is fetched, since the shapes below hold pointers into the
    // font until the end.
    font.trim();
    const Glyphs fill(font, texts, style.size, scale, 0);
    if (fill.placed.empty()) return {};
    const auto pixels = [scale](double length) { return static_cast<int>(std::lround(length * scale)); };

    std::optional<Glyphs> outline, glow;
    PixelBox box = fill.box;
    if (style.outline > 0)
        box = box.united(outline.emplace(font, texts, style.size, scale, style.outline).box);
    // The shadow is cast by the outlined shape where there is an outline.
    const Glyphs& shape = outline ? *outline : fill;
    // Half the glow's reach, as the blur runs twice: size 50 at scale 1 widens the glyphs by 6 and
    // blurs with radius 3. At least 1 keeps the glow of small text soft.
    const int glow_radius = std::max(1, pixels(style.size * GLOW / 2));
    if (style.glow)
        box = box.united(glow.emplace(font, texts, style.size, scale, style.outline + style.size * GLOW)
                             .box.grown(2 * glow_radius));
    // Halved for the two passes as well: a blur of 8 at scale 1 gives radius 4.
    const int shadow_radius = style.shadow ? pixels(std::clamp(style.shadow->blur, 0.0, style.size) / 2) : 0;
    const int shadow_x = style.shadow ? pixels(style.shadow->offset.x) : 0,
              shadow_y = style.shadow ? -pixels(style.shadow->offset.y) : 0;
    if (style.shadow) box = box.united(shape.box.grown(2 * shadow_radius).moved(shadow_x, shadow_y));

    const int width = box.width(), height = box.height();
    // Starts over at half the scale until the picture fits: 20000 pixels become 10000, then 5000.
    // The area is in units, so the text keeps its size and merely loses detail.
    if (width > LARGEST_PICTURE || height > LARGEST_PICTURE) return paintText(font, texts, style, scale / 2);
    // The box's bottom, with its sign turned, is the lower edge of the area.
    TextPicture picture = {Bitmap(width, height),
                           {box.left / scale, -box.bottom / scale, width / scale, height / scale}};
    // Painted from back to front, so the fill ends up on top.
    if (style.shadow)
        laySoft(picture.image, box, shape, style.shadow->colour, shadow_x, shadow_y, shadow_radius);
    if (glow) laySoft(picture.image, box, *glow, *style.glow, 0, 0, glow_radius);
    if (outline) lay(picture.image, box, *outline, style.outline_colour);
    lay(picture.image, box, fill, style.colour);
    return picture;
}

}
