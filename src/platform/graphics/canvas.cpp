/*
 * Turns drawing calls into strokes: boxes of pixels with a colour or an image and, for turned
 * images, the columns to paint in each row. Shapes are mapped to pixels and cut to the clip box;
 * then put adds tint, blending and mask and either paints at once or, inside drawTogether, gathers
 * the stroke for later. Clips narrow one another, as boxes are intersected and masks multiplied,
 * until a Saved brings the earlier state back.
 */
#include "platform/graphics/canvas.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

// Edges that meet are computed along different ways; this much apart they still count as one.
constexpr double SAME = 1e-5;

/// The first pixel whose middle lies at or behind the edge.
int firstPixel(double edge) {
    // The middle of pixel n is at n + 0.5, so an edge at 2.5 gives 2 and one at 2.6 gives 3. Used
    // for both ends of a range, this lets neighbours share an edge without a gap or an overlap.
    // The clamp keeps the value within what an int holds.
    return static_cast<int>(std::clamp(std::ceil(edge - 0.5 - SAME), -1e9, 1e9));
}

/// Narrows the columns to those where `at + step * column` lies in [low, high).
void narrowColumns(int& first, int& last, double at, double step, double low, double high) {
    // The position hardly changes along the row, so either all columns stay or, with last set to
    // first, none.
    if (std::abs(step) < 1e-9) {
        if (at < low - SAME || at >= high - SAME) last = first;
        return;
    }
    // With a negative step the row enters at the high end, hence the min and max below. The added
    // 0.5 turns a column number into the edge that firstPixel expects: at 0.5, step 1 and the
    // range [2, 5) give 1.5 and 4.5, so columns 2 to 4 remain.
    const double enter = (low - at) / step, leave = (high - at) / step;
    first = std::max(first, firstPixel(std::min(enter, leave) + 0.5));
    last = std::min(last, firstPixel(std::max(enter, leave) + 0.5));
}

/// What a polygon, which may be concave, covers of the box.
Mask maskOf(std::span<const Point> pixels, const PixelBox& box) {
    Mask mask(box);
    if (box.isEmpty()) return mask;
    // Each edge adds the area to its right, line by line; the running sum along a row is the coverage.
    constexpr int LINES = 4;
    const int width = box.width();
    // An edge clamped to the right border writes to entries width and width + 1.
    std::vector<float> edges(static_cast<size_t>(width) + 2);
    for (int y = box.top; y < box.bottom; ++y) {
        std::ranges::fill(edges, 0.0f);
        for (int line = 0; line < LINES; ++line) {
            const double at = y + (line + 0.5) / LINES;
            for (size_t index = 0; index < pixels.size(); ++index) {
                const Point from = pixels[index], to = pixels[(index + 1) % pixels.size()];
                // Only an edge with its ends on different sides of the line counts. A corner on
                // the line is thus not counted twice, and level edges, which would divide by zero
                // below, drop out.
                if ((from.y <= at) == (to.y <= at)) continue;
                // An edge left of the box is moved to its border, as it still covers the pixels to
                // its right.
                const double x =
                    std::clamp(from.x + (at - from.y) / (to.y - from.y) * (to.x - from.x) - box.left, 0.0,
                               double(width));
                // Upward and downward edges have opposite signs, so the second ends what the first
                // began. An edge at 2.25 gives three quarters of its line's share to column 2 and
                // the remaining quarter to column 3, from where on the sum is complete.
                const double part = x - std::floor(x), way = (to.y > from.y ? 1.0 : -1.0) / LINES;
                edges[static_cast<size_t>(x)] += static_cast<float>(way * (1 - part));
                edges[static_cast<size_t>(x) + 1] += static_cast<float>(way * part);
            }
        }
        float sum = 0;
        for (int x = 0; x < width; ++x) {
            // The sign depends on which way round the corners run, so only the size counts; the
            // min caps places that the polygon covers twice.
            sum += edges[static_cast<size_t>(x)];
            *mask.at(box.left + x, y) = static_cast<uint8_t>(std::min(1.0f, std::abs(sum)) * 255 + 0.5f);
        }
    }
    return mask;
}

/// Of each row of the box, those pixels that show the part of the image.
std::vector<PixelBox> rowsShowing(const Rect& part, const Transform& to_image, const PixelBox& box) {
    std::vector<PixelBox> rows;
    for (int y = box.top; y < box.bottom; ++y) {
        PixelBox row = {box.left, y, box.right, y + 1};
        // The map is affine, so the image position at column 0 and the fixed step for each column
        // describe the whole row. Both coordinates narrow the same range.
        const Point start = to_image({0.5, y + 0.5});
        narrowColumns(row.left, row.right, start.x, to_image.a, part.x, part.right());
        narrowColumns(row.left, row.right, start.y, to_image.b, part.y, part.top());
        if (!row.isEmpty()) rows.push_back(row);
    }
    return rows;
}

/// The pixels of an image that a part of it touches; at least one.
PixelBox pixelsOf(const Rect& part, const Bitmap& image) {
    const auto within = [](double value, int least, int most) {
        return static_cast<int>(std::clamp<double>(value, least, most));
    };
    // SAME keeps a part that ends at 8.000001 from touching pixel 8. The image must not be empty,
    // or the limits of the clamp would cross.
    const int left = within(std::floor(part.x + SAME), 0, image.width() - 1);
    const int top = within(std::floor(part.y + SAME), 0, image.height() - 1);
    return {left, top, within(std::ceil(part.right() - SAME), left + 1, image.width()),
            within(std::ceil(part.top() - SAME), top + 1, image.height())};
}

/// An image in its own size stays sharp: it moves to the nearest whole pixel.
void snap(Stroke& stroke, const Rect& part) {
    const auto is = [](double value, double wanted) { return std::abs(value - wanted) < 1e-4; };
    const Transform& map = stroke.to_image;
    // A mirrored image has -1 here and is left alone, as is a part that isn't a whole number of
    // pixels wide.
    if (!is(map.a, 1) || !is(map.d, 1) || !is(part.width, stroke.part.width())) return;
    const Point first = map({stroke.origin_x + 0.5, stroke.origin_y + 0.5});
    // With origin_x 10 and first.x 3.7 the shift is 3 - 10 = -7: the middle of column 10 now maps
    // to 3.5, the middle of image pixel 3.
    stroke.to_image = {1,
                       0,
                       0,
                       1,
                       std::floor(first.x + SAME) - stroke.origin_x,
                       std::floor(first.y + SAME) - stroke.origin_y};
}

}

// The target is held by reference and has to outlive the canvas.
Canvas::Canvas(Bitmap& target, const Transform& base) : target_(target), base_(base) {
    state_.to_pixels = base;
    state_.clip = whole();
}

void Canvas::enter(const Transform& to_world) {
    // Starts from the base again, so spaces entered earlier no longer count; enterInner builds on
    // them.
    state_.to_pixels = base_ * to_world;
}

PixelBox Canvas::pixelBox(const Rect& area) const {
    const Rect pixels = state_.to_pixels.bounds(area);
    if (!pixels.isInReach()) return {};
    return {firstPixel(pixels.x), firstPixel(pixels.y), firstPixel(pixels.right()), firstPixel(pixels.top())};
}

void Canvas::clip(const Rect& area) {
    state_.clip = covered(area);
}

void Canvas::clip(std::span<const Point> polygon) {
    const std::vector<Point> pixels = toPixels(polygon);
    clip(maskOf(pixels, around(pixels)));
}

void Canvas::clip(const Layer& stencil, bool inverted) {
    const Bitmap& bitmap = stencil.bitmap;
    const PixelBox there = stencil.box();
    // Inverted, the surroundings of the layer stay visible too, so the mask has to span the whole
    // clip.
    Mask mask(inverted ? state_.clip : state_.clip.intersection(there));
    for (int y = mask.box.top; y < mask.box.bottom; ++y) {
        for (int x = mask.box.left; x < mask.box.right; ++x) {
            // An inverted mask can reach beyond the layer, whose pixels may only be read inside
            // its box.
            const bool inside = x >= there.left && x < there.right && y >= there.top && y < there.bottom;
            const bool covered = inside && bitmap.row(y - there.top)[x - there.left] >> 24 != 0;
            *mask.at(x, y) = covered != inverted ? 255 : 0;
        }
    }
    clip(std::move(mask));
}

// The box must lie within the current clip, because the old mask is read at each of its pixels.
// The callers ensure this by intersecting with the clip first.
void Canvas::clip(Mask mask) {
    state_.clip = mask.box;
    if (state_.mask) {
        for (int y = mask.box.top; y < mask.box.bottom; ++y)
            for (int x = mask.box.left; x < mask.box.right; ++x)
                *mask.at(x, y) = static_cast<uint8_t>(*mask.at(x, y) * *state_.mask->at(x, y) / 255);
    }
    // A new mask replaces the old one, which saved states and gathered strokes may still share.
    state_.mask = std::make_shared<const Mask>(std::move(mask));
}

void Canvas::drawTogether(const std::function<void()>& drawing) {
    gathered_.emplace();
    // Gathered strokes share the pixels of their images, so those must stay unchanged until the
    // drawing ends.
    drawing();
    paint(target_, *std::exchange(gathered_, std::nullopt));
}

Layer Canvas::drawApart(const Rect& area, const std::function<void(Canvas&)>& drawing) const {
    // All of it, also where the target doesn't show it now: what is done to the layer may look at it.
    const PixelBox box = whole().intersection(pixelBox(area));
    // When nothing of the area can be seen, the drawing isn't even called and the layer stays
    // empty.
    if (state_.clip.intersection(box).isEmpty()) return {};
    Layer layer = {Bitmap(box.width(), box.height()), box.left, box.top};
    // For a layer that starts at column 100, column 120 of the target becomes its column 20.
    const Transform move = {1, 0, 0, 1, -double(box.left), -double(box.top)};
    Canvas apart(layer.bitmap, move * state_.to_pixels);
    // The tint goes along, but clip, mask and blending don't: they take effect when the layer is
    // laid over the target.
    apart.state_.tint = state_.tint;
    apart.is_apart_ = true;
    drawing(apart);
    return layer;
}

void Canvas::draw(const Layer& layer) {
    const Bitmap& bitmap = layer.bitmap;
    const Saved saved(*this);
    setTint({}); // the layer was drawn with it
    put({.box = state_.clip.intersection(layer.box()),
         .image = bitmap.share(),
         .part = {0, 0, bitmap.width(), bitmap.height()},
         .to_image = {1, 0, 0, 1, -double(layer.left), -double(layer.top)},
         .origin_x = layer.left,
         .origin_y = layer.top});
}

void Canvas::draw(const Bitmap& image, const Rect& area) {
    draw(image, {0, 0, double(image.width()), double(image.height())}, area);
}

void Canvas::draw(const Bitmap& image, const Rect& part, const Rect& area) {
    if (image.isEmpty() || part.isEmpty() || area.isEmpty() || state_.tint.a == 0) return;
    // The unclipped corner becomes the stroke's origin, so that snapping doesn't depend on how
    // much of the image is clipped away.
    const PixelBox unclipped = whole().intersection(pixelBox(area)),
                   box = state_.clip.intersection(unclipped);
    if (box.isEmpty()) return;
    const double across = part.width / area.width, down = part.height / area.height;
    // Read from the right: target pixels go back to the entered space and then to the image, whose
    // rows count down while y grows upwards. With an area from y 10 to 30 and a part 40 high from
    // row 0, down is 2, so y 30 gives row 0 and y 10 gives row 40.
    const Transform to_image =
        Transform{across, 0, 0, -down, part.x - area.x * across, part.y + area.top() * down} *
        state_.to_pixels.inverted();
    if (!part.isInReach() || !to_image.bounds({0, 0, 1, 1}).isInReach()) return;
    Stroke stroke = {.box = box,
                     .image = image.share(),
                     .part = pixelsOf(part, image),
                     .to_image = to_image,
                     .origin_x = unclipped.left,
                     .origin_y = unclipped.top};
    if (to_image.b == 0 && to_image.c == 0) {
        snap(stroke, part);
    } else {
        stroke.rows = rowsShowing(part, to_image, box);
        if (stroke.rows.empty()) return;
    }
    put(std::move(stroke));
}

void Canvas::fill(const Rect& area, Colour colour) {
    if (area.isEmpty() || colour.a == 0 || state_.tint.a == 0) return;
    // In a turned or skewed space the rectangle is no longer a box of pixels and is filled as a
    // polygon, with smooth edges.
    if (state_.to_pixels.b != 0 || state_.to_pixels.c != 0) {
        const Point corners[] = {
            {area.x, area.y}, {area.right(), area.y}, {area.right(), area.top()}, {area.x, area.top()}};
        return fill(corners, colour);
    }
    put({.box = covered(area), .colour = colour});
}

void Canvas::fill(std::span<const Point> polygon, Colour colour) {
    // The polygon only serves as a mask for a filled box, and has to be gone again afterwards.
    const Saved saved(*this);
    clip(polygon);
    put({.box = state_.clip, .colour = colour});
}

void Canvas::line(Point from, Point to, double width, Colour colour) {
    const Point way = to - from;
    const double length = std::hypot(way.x, way.y);
    if (length == 0 || width <= 0) return;
    // The way turned by a right angle, at half the width: from (0, 0) to (3, 4) with width 2 it is
    // (-0.8, 0.6).
    const Point side = Point{-way.y, way.x} * (width / 2 / length);
    const Point corners[] = {from + side, to + side, to - side, from - side};
    fill(corners, colour);
}

std::vector<Point> Canvas::toPixels(std::span<const Point> polygon) const {
    std::vector<Point> pixels;
    for (const Point corner : polygon) pixels.push_back(state_.to_pixels(corner));
    return pixels;
}

PixelBox Canvas::around(std::span<const Point> pixels) const {
    const auto isInReach = [](Point corner) { return Rect{corner.x, corner.y}.isInReach(); };
    if (pixels.empty() || !std::ranges::all_of(pixels, isInReach)) return {};
    const auto [left, right] = std::ranges::minmax(pixels, {}, &Point::x);
    const auto [top, bottom] = std::ranges::minmax(pixels, {}, &Point::y);
    const auto floor = [](double value) { return static_cast<int>(std::floor(value)); };
    // The box excludes its last column and row, so the added 1 keeps the pixel that holds the
    // farthest corner: 7.3 gives 8.
    return state_.clip.intersection({floor(left.x), floor(top.y), floor(right.x) + 1, floor(bottom.y) + 1});
}

void Canvas::put(Stroke stroke) {
    if (stroke.box.isEmpty()) return;
    // Taken from the state now, since it may change before a gathered stroke is painted.
    stroke.colour = stroke.colour * state_.tint;
    stroke.additive = state_.additive;
    stroke.mask = state_.mask;
    gathered_ ? gathered_->push_back(std::move(stroke)) : paint(target_, {&stroke, 1});
}

double Canvas::pixelScale() const {
    // The length on the target of one unit along x; other directions may be scaled differently.
    return std::hypot(state_.to_pixels.a, state_.to_pixels.b);
}

bool Canvas::isVisible(const Rect& area) const {
    // Only the clip box is asked, so this can be true for an area that the mask hides.
    return !covered(area).isEmpty();
}

}
