/*
 * Paints a list of strokes onto a bitmap in two passes. The first walks from the uppermost stroke
 * down, collects the boxes that opaque strokes will fill and notes for the strokes below which
 * boxes still show. The second walks that result backwards, from the bottom up, and composites
 * what is left through pixman. Surfaces and results only borrow pixels and strokes, so target,
 * images, masks and the stroke list must stay in place until the outer paint returns.
 */
#include "platform/graphics/stroke.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <pixman.h>
#include <ranges>

namespace quest {

namespace {

/// Smaller strokes save less by hiding others than it costs to keep track of them.
constexpr int LEAST_COVER = 64 * 64;

/// Pixels as the library reads and writes them. It owns none of them.
using Surface =
    std::unique_ptr<pixman_image_t, decltype([](pixman_image_t* image) { pixman_image_unref(image); })>;

Surface surfaceOf(const Bitmap& bitmap, const PixelBox& part, pixman_format_code_t format = PIXMAN_a8r8g8b8) {
    // The surface starts at the part's first pixel but steps by the whole bitmap's row, so it is a
    // window and no copy. The cast is there because pixman takes a writable pointer even for
    // sources.
    auto* first = const_cast<uint32_t*>(bitmap.row(part.top)) + part.left;
    return Surface(pixman_image_create_bits(format, part.width(), part.height(), first, bitmap.width() * 4));
}

Surface surfaceOf(const Mask& mask) {
    auto* first = reinterpret_cast<uint32_t*>(const_cast<uint8_t*>(mask.coverage.data()));
    // Pixman wants rows a multiple of four bytes apart, which the mask's rounded stride grants: a
    // width of 5 gives 8.
    return Surface(
        pixman_image_create_bits(PIXMAN_a8, mask.box.width(), mask.box.height(), first, int(mask.stride())));
}

Surface surfaceOf(Colour colour) {
    const uint32_t pixel = premultiplied(colour);
    // Widens 8 bits to 16 so that both ends stay exact: 0 gives 0, and 255 * 257 gives 65535.
    const auto channel = [&](int shift) { return static_cast<uint16_t>((pixel >> shift & 255) * 257); };
    const pixman_color_t wide = {channel(16), channel(8), channel(0), channel(24)};
    return Surface(pixman_image_create_solid_fill(&wide));
}

/// Any set of pixels.
class Region {
public:
    Region() { pixman_region32_init(&region_); }
    ~Region() { pixman_region32_fini(&region_); }
    // The region may own memory that the destructor frees, so a plain copy would free it twice.
    Region(const Region&) = delete;
    Region& operator=(const Region&) = delete;

    void add(const PixelBox& box) {
        pixman_region32_union_rect(&region_, &region_, box.left, box.top, box.width(), box.height());
    }
    /// What it leaves of a box.
    std::vector<PixelBox> gapsIn(const PixelBox& box) const {
        const pixman_box32_t bounds = {box.left, box.top, box.right, box.bottom};
        // Settles the two plain cases first: untouched boxes come back whole, hidden ones as an
        // empty list. Partly hidden boxes alone need the subtraction.
        const pixman_region_overlap_t overlap = pixman_region32_contains_rectangle(&region_, &bounds);
        if (overlap == PIXMAN_REGION_OUT) return {box};
        std::vector<PixelBox> gaps;
        if (overlap == PIXMAN_REGION_IN) return gaps;
        Region rest;
        rest.add(box);
        // With 0 to 10 hidden across the full height, a box from 0 to 20 leaves one gap from 10 to
        // 20. The rectangles belong to `rest`, so they are copied out before it goes.
        pixman_region32_subtract(&rest.region_, &rest.region_, &region_);
        int count = 0;
        const pixman_box32_t* first = pixman_region32_rectangles(&rest.region_, &count);
        for (const pixman_box32_t& gap : std::span(first, size_t(count)))
            gaps.push_back({gap.x1, gap.y1, gap.x2, gap.y2});
        return gaps;
    }

private:
    pixman_region32_t region_;
};

/// Whether the stroke leaves nothing of what lay in that part of its box.
bool covers(const Stroke& stroke, const PixelBox& box) {
    if (!stroke.rows.empty() || stroke.colour.a < 255 || stroke.additive || stroke.mask) return false;
    if (stroke.image.isEmpty()) return true;
    // Smooth sampling also reads neighbouring pixels, so the area read is widened by one pixel on
    // each side. It is then clamped to the part, whose edge pixels stand in for what lies beyond.
    // The part must not be empty, or the clamp has no valid range.
    const Rect read = stroke.to_image.bounds(
        {double(box.left), double(box.top), double(box.width()), double(box.height())});
    const auto column = [&](double x) {
        return int(std::clamp<double>(x, stroke.part.left, stroke.part.right - 1));
    };
    const auto row = [&](double y) {
        return int(std::clamp<double>(y, stroke.part.top, stroke.part.bottom - 1));
    };
    const int left = column(read.x - 1), right = column(read.right() + 1);
    for (int y = row(read.y - 1), bottom = row(read.top() + 1); y <= bottom; ++y) {
        const uint32_t* pixels = stroke.image.row(y);
        // The AND of a row has 255 in its top byte only if each pixel has it there; a single alpha
        // of 254 clears a bit. `right` is the last pixel read, hence the + 1.
        if (std::reduce(pixels + left, pixels + right + 1, ~0u, std::bit_and()) >> 24 != 255) return false;
    }
    return true;
}

/// What is left to paint of a stroke.
struct Visible {
    const Stroke& stroke;
    std::vector<PixelBox> boxes;
    bool hides;
};

/// From the uppermost stroke down.
std::vector<Visible> findVisible(std::span<const Stroke> strokes) {
    std::vector<Visible> visible;
    Region hidden;
    for (const Stroke& stroke : strokes | std::views::reverse) {
        std::vector<PixelBox> gaps = hidden.gapsIn(stroke.box);
        if (gaps.empty()) continue;
        // Testing the gaps is enough, since strokes further up already hide the rest of the box.
        // For the same reason the whole box may then join the hidden region.
        const bool hides =
            stroke.box.width() * stroke.box.height() >= LEAST_COVER &&
            std::ranges::all_of(gaps, [&](const PixelBox& gap) { return covers(stroke, gap); });
        if (hides) hidden.add(stroke.box);
        // A turned image keeps its own rows, even where something above hides them; that is
        // harmless, as the upper strokes are painted afterwards.
        visible.push_back({stroke, stroke.rows.empty() ? std::move(gaps) : stroke.rows, hides});
    }
    return visible;
}

/// The stroke's image, with its origin at 0, 0. Null where it is so small or so far away that no pixel shows
/// it.
Surface imageOf(const Stroke& stroke, bool is_opaque) {
    const Transform& map = stroke.to_image;
    const Point start = map({double(stroke.origin_x), double(stroke.origin_y)});
    // Maps positions counted from the stroke's origin to positions counted from the part's corner:
    // an origin that falls on image column 130.25, with the part starting at 100, gives an offset
    // of 30.25.
    const pixman_f_transform exact = {
        {{map.a, map.c, start.x - stroke.part.left}, {map.b, map.d, start.y - stroke.part.top}, {0, 0, 1}}};
    pixman_transform_t transform;
    // Pixman calculates in 16.16 fixed point, so a factor or offset beyond about 32767 fails here,
    // and paint then skips the stroke.
    if (!pixman_transform_from_pixman_f_transform(&transform, &exact)) return nullptr;
    // The x8 format ignores the alpha byte and counts as opaque. That holds because `covers` has
    // found alpha 255 wherever the visible boxes read.
    Surface image = surfaceOf(stroke.image, stroke.part, is_opaque ? PIXMAN_x8r8g8b8 : PIXMAN_a8r8g8b8);
    pixman_image_set_transform(image.get(), &transform);
    pixman_image_set_filter(image.get(), PIXMAN_FILTER_BILINEAR, nullptr, 0);
    // Repeats the edge pixels outwards; otherwise the filter would mix transparency into the
    // image's border.
    pixman_image_set_repeat(image.get(), PIXMAN_REPEAT_PAD);
    return image;
}

/// A surface, and where on the target its first pixel lies.
struct Placed {
    Surface surface;
    int left = 0, top = 0;
};

void composite(pixman_op_t way, const Placed& source, const Placed& mask, const Placed& target,
               const PixelBox& box) {
    // The box is in target pixels. Taking off where each surface lies keeps all three aligned. An
    // empty mask surface passes null, which means no mask.
    pixman_image_composite32(way, source.surface.get(), mask.surface.get(), target.surface.get(),
                             box.left - source.left, box.top - source.top, box.left - mask.left,
                             box.top - mask.top, box.left - target.left, box.top - target.top, box.width(),
                             box.height());
}

/// A copy of what shows in the box, each channel multiplied by that of the colour.
Placed tinted(const Placed& image, Colour colour, const PixelBox& box) {
    // The memory starts out undefined, so the first composite has to be SRC, which overwrites all
    // of it.
    Placed copy = {
        Surface(pixman_image_create_bits_no_clear(PIXMAN_a8r8g8b8, box.width(), box.height(), nullptr, 0)),
        box.left, box.top};
    const Placed tint = {surfaceOf(colour)};
    // Lets each channel of the tint act on its own channel; without it the tint's alpha would act
    // on all four.
    pixman_image_set_component_alpha(tint.surface.get(), true);
    composite(PIXMAN_OP_SRC, image, {}, copy, box);
    // IN_REVERSE keeps the copy and multiplies it by the source's alpha times the tint.
    composite(PIXMAN_OP_IN_REVERSE, {surfaceOf(Colour())}, tint, copy, box);
    return copy;
}

void paint(const Placed& target, const Visible& visible) {
    const Stroke& stroke = visible.stroke;
    const Colour colour = stroke.colour;
    Placed source = {stroke.image.isEmpty() ? surfaceOf(colour) : imageOf(stroke, visible.hides),
                     stroke.origin_x, stroke.origin_y};
    if (!source.surface) return;
    Placed mask;
    if (stroke.mask) mask = {surfaceOf(*stroke.mask), stroke.mask->box.left, stroke.mask->box.top};
    if (!stroke.image.isEmpty() && colour != Colour()) {
        // A white tint merely fades the image, so its alpha can go in as a mask without a copy.
        // When the stroke has a mask of its own that place is taken, and the tint goes into a
        // copy.
        if (!stroke.mask && colour == Colour{255, 255, 255, colour.a})
            mask = {surfaceOf(colour)};
        else
            source = tinted(source, colour, stroke.box);
    }
    for (const PixelBox& box : visible.boxes)
        composite(stroke.additive ? PIXMAN_OP_ADD : PIXMAN_OP_OVER, source, mask, target, box);
}

}

PixelBox PixelBox::intersection(const PixelBox& other) const {
    // Right and bottom never fall below left and top, so boxes that lie apart give an empty box,
    // not a negative size: 0 to 10 with 20 to 30 gives 20 to 20.
    const int x = std::max(left, other.left), y = std::max(top, other.top);
    return {x, y, std::max(x, std::min(right, other.right)), std::max(y, std::min(bottom, other.bottom))};
}

PixelBox PixelBox::united(const PixelBox& other) const {
    // Without this test a default box would pull the result towards 0, 0.
    if (isEmpty() || other.isEmpty()) return isEmpty() ? other : *this;
    return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
            std::max(bottom, other.bottom)};
}

void paint(Bitmap& target, std::span<const Stroke> strokes) {
    const Placed surface = {surfaceOf(target, {0, 0, target.width(), target.height()})};
    const std::vector<Visible> visible = findVisible(strokes);
    for (const Visible& each : visible | std::views::reverse) paint(surface, each);
}

}
