#include "platform/graphics/canvas.h"

#include "platform/graphics/spans.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

// Edges that meet are computed along different ways; this much apart they still count as one.
constexpr double SAME = 1e-5;

/// The first pixel whose middle lies at or behind the edge.
int firstPixel(double edge) {
    return static_cast<int>(std::clamp(std::ceil(edge - 0.5 - SAME), -1e9, 1e9));
}

/// Narrows the columns to those where `at + step * column` lies in [low, high).
void narrowColumns(int& first, int& last, double at, double step, double low, double high) {
    if (std::abs(step) < 1e-9) {
        if (at < low - SAME || at >= high - SAME) last = first;
        return;
    }
    const double enter = (low - at) / step, leave = (high - at) / step;
    first = std::max(first, firstPixel(std::min(enter, leave) + 0.5));
    last = std::min(last, firstPixel(std::max(enter, leave) + 0.5));
}

/// The part of an image that covers an area: from pixels of the target back to those of the image.
class Source {
public:
    Source(const Bitmap& image, const Rect& part, const Rect& area, const Transform& to_pixels)
        : image_(image), part_(part) {
        const double across = part.width / area.width, down = part.height / area.height;
        to_image_ = Transform{across, 0, 0, -down, part.x - area.x * across, part.y + area.top() * down} *
                    to_pixels.inverted();
        path_.left = std::clamp(static_cast<int>(std::floor(part.x + SAME)), 0, image.width() - 1);
        path_.top = std::clamp(static_cast<int>(std::floor(part.y + SAME)), 0, image.height() - 1);
        path_.right =
            std::clamp(static_cast<int>(std::ceil(part.right() - SAME)), path_.left + 1, image.width());
        path_.bottom =
            std::clamp(static_cast<int>(std::ceil(part.top() - SAME)), path_.top + 1, image.height());
        path_.u_step = std::llround(to_image_.a * 65536);
        path_.v_step = std::llround(to_image_.b * 65536);
        upright_ = to_image_.b == 0 && to_image_.c == 0;
        const auto is = [](double value, double wanted) { return std::abs(value - wanted) < 1e-4; };
        unscaled_ =
            upright_ && is(to_image_.a, 1) && is(to_image_.d, 1) && is(part.width, path_.right - path_.left);
    }

    /// Those that show the image, of a row of the target.
    std::pair<int, int> columns(int y, int first, int last) const {
        if (upright_) return {first, last};
        const Point start = to_image_({0.5, y + 0.5});
        narrowColumns(first, last, start.x, to_image_.a, part_.x, part_.right());
        narrowColumns(first, last, start.y, to_image_.b, part_.y, part_.top());
        return {first, last};
    }

    /// A run of pixels for the target. They stay where they are if nothing changes them.
    const uint32_t* read(int x, int y, int count, std::vector<uint32_t>& run,
                         std::vector<uint32_t>& scratch) const {
        const Point at = to_image_({x + 0.5, y + 0.5});
        // Almost unscaled, an image may cover one more pixel than it has.
        if (unscaled_ && count <= path_.right - path_.left) {
            const int column =
                std::clamp(static_cast<int>(std::floor(at.x + SAME)), path_.left, path_.right - count);
            const int line =
                std::clamp(static_cast<int>(std::floor(at.y + SAME)), path_.top, path_.bottom - 1);
            return image_.row(line) + column;
        }
        spans::Path path = path_;
        path.u = std::llround(at.x * 65536);
        path.v = std::llround(at.y * 65536);
        spans::sample(run.data(), count, image_, path, scratch);
        return run.data();
    }

private:
    const Bitmap& image_;
    Rect part_;
    Transform to_image_;
    spans::Path path_ = {};
    bool upright_;
    bool unscaled_;
};

}

Canvas::Box Canvas::intersection(const Box& a, const Box& b) {
    const int left = std::max(a.left, b.left), top = std::max(a.top, b.top);
    return {left, top, std::max(left, std::min(a.right, b.right)),
            std::max(top, std::min(a.bottom, b.bottom))};
}

Canvas::Canvas(Bitmap& target, const Transform& base) : target_(target), base_(base) {
    state_.to_pixels = base;
    state_.clip = {0, 0, target.width(), target.height()};
    run_.resize(static_cast<size_t>(target.width()) + 1);
}

void Canvas::enter(const Transform& to_world) {
    state_.to_pixels = base_ * to_world;
}

Canvas::Box Canvas::pixelBox(const Rect& area) const {
    const Rect pixels = state_.to_pixels.bounds(area);
    return {firstPixel(pixels.x), firstPixel(pixels.y), firstPixel(pixels.right()), firstPixel(pixels.top())};
}

void Canvas::clip(const Rect& area) {
    state_.clip = covered(area);
}

void Canvas::clip(std::span<const Point> polygon) {
    const std::vector<Point> pixels = toPixels(polygon);
    Mask mask(around(pixels));
    scan(pixels, mask.box, [&](int y, std::span<const uint8_t> coverage) {
        std::ranges::copy(coverage, mask.at(mask.box.left, y));
    });
    clip(std::move(mask));
}

void Canvas::clip(const Layer& stencil, double threshold, bool inverted) {
    const Bitmap& bitmap = stencil.bitmap;
    const Box there = {stencil.left, stencil.top, stencil.left + bitmap.width(),
                       stencil.top + bitmap.height()};
    Mask mask(inverted ? state_.clip : intersection(state_.clip, there));
    const auto least = static_cast<uint32_t>(std::clamp(threshold, 0.0, 1.0) * 255);
    for (int y = mask.box.top; y < mask.box.bottom; ++y) {
        for (int x = mask.box.left; x < mask.box.right; ++x) {
            const bool inside = x >= there.left && x < there.right && y >= there.top && y < there.bottom;
            const bool covered = inside && bitmap.row(y - there.top)[x - there.left] >> 24 > least;
            *mask.at(x, y) = covered != inverted ? 255 : 0;
        }
    }
    clip(std::move(mask));
}

void Canvas::clip(Mask mask) {
    state_.clip = mask.box;
    if (state_.mask) {
        size_t index = 0;
        for (int y = mask.box.top; y < mask.box.bottom; ++y)
            for (int x = mask.box.left; x < mask.box.right; ++x, ++index)
                mask.coverage[index] =
                    static_cast<uint8_t>(mask.coverage[index] * *state_.mask->at(x, y) / 255);
    }
    state_.mask = std::make_shared<const Mask>(std::move(mask));
}

Layer Canvas::drawApart(const Rect& area, const std::function<void(Canvas&)>& drawing) const {
    // All of it, also where the target doesn't show it now: what is done to the layer may look at it.
    const Box box = intersection({0, 0, target_.width(), target_.height()}, pixelBox(area));
    if (intersection(state_.clip, box).isEmpty()) return {};
    Layer layer = {Bitmap(box.right - box.left, box.bottom - box.top), box.left, box.top};
    const Transform move = {1, 0, 0, 1, -double(box.left), -double(box.top)};
    Canvas apart(layer.bitmap, move * state_.to_pixels);
    apart.state_.tint = state_.tint;
    drawing(apart);
    return layer;
}

void Canvas::draw(const Layer& layer) {
    const Bitmap& bitmap = layer.bitmap;
    const Box box = intersection(
        state_.clip, {layer.left, layer.top, layer.left + bitmap.width(), layer.top + bitmap.height()});
    const Colour tint = std::exchange(state_.tint, Colour());
    for (int y = box.top; y < box.bottom && box.left < box.right; ++y) {
        put(box.left, y, box.right - box.left, bitmap.row(y - layer.top) + box.left - layer.left);
    }
    state_.tint = tint;
}

void Canvas::draw(const Bitmap& image, const Rect& area) {
    draw(image, {0, 0, double(image.width()), double(image.height())}, area);
}

void Canvas::draw(const Bitmap& image, const Rect& part, const Rect& area) {
    if (image.isEmpty() || part.isEmpty() || area.isEmpty() || state_.tint.a == 0) return;
    const Box box = covered(area);
    const Source source(image, part, area, state_.to_pixels);
    for (int y = box.top; y < box.bottom; ++y) {
        const auto [first, last] = source.columns(y, box.left, box.right);
        if (first < last) put(first, y, last - first, source.read(first, y, last - first, run_, scratch_));
    }
}

void Canvas::fill(const Rect& area, Colour colour) {
    if (area.isEmpty() || colour.a == 0 || state_.tint.a == 0) return;
    if (state_.to_pixels.b != 0 || state_.to_pixels.c != 0) {
        const Point corners[] = {
            {area.x, area.y}, {area.right(), area.y}, {area.right(), area.top()}, {area.x, area.top()}};
        return fill(corners, colour);
    }
    const Box box = covered(area);
    const int count = box.right - box.left;
    if (count <= 0) return;
    std::fill_n(run_.data(), count, premultiplied(colour));
    for (int y = box.top; y < box.bottom; ++y) put(box.left, y, count, run_.data());
}

void Canvas::fill(std::span<const Point> polygon, Colour colour) {
    const std::vector<Point> pixels = toPixels(polygon);
    const Box box = around(pixels);
    scan(pixels, box, [&](int y, std::span<const uint8_t> coverage) {
        const int count = static_cast<int>(coverage.size());
        std::fill_n(run_.data(), count, premultiplied(colour));
        spans::mask(run_.data(), count, coverage.data());
        put(box.left, y, count, run_.data());
    });
}

void Canvas::line(Point from, Point to, double width, Colour colour) {
    const Point way = to - from;
    const double length = std::hypot(way.x, way.y);
    if (length == 0 || width <= 0) return;
    const Point side = Point{-way.y, way.x} * (width / 2 / length);
    const Point corners[] = {from + side, to + side, to - side, from - side};
    fill(corners, colour);
}

std::vector<Point> Canvas::toPixels(std::span<const Point> polygon) const {
    std::vector<Point> pixels;
    for (const Point corner : polygon) pixels.push_back(state_.to_pixels(corner));
    return pixels;
}

Canvas::Box Canvas::around(std::span<const Point> pixels) const {
    if (pixels.empty()) return {};
    const auto [left, right] = std::ranges::minmax(pixels, {}, &Point::x);
    const auto [top, bottom] = std::ranges::minmax(pixels, {}, &Point::y);
    const auto whole = [](double value) {
        return static_cast<int>(std::clamp(std::floor(value), -1e9, 1e9));
    };
    return intersection(state_.clip, {whole(left.x), whole(top.y), whole(right.x) + 1, whole(bottom.y) + 1});
}

template<class Row>
void Canvas::scan(std::span<const Point> pixels, const Box& box, const Row& row) {
    if (box.isEmpty()) return;
    // Each edge adds the area to its right, line by line; the running sum along a row is the coverage.
    constexpr int LINES = 4;
    const int width = box.right - box.left;
    std::vector<float> edges(static_cast<size_t>(width) + 2);
    std::vector<uint8_t> coverage(static_cast<size_t>(width));
    for (int y = box.top; y < box.bottom; ++y) {
        std::ranges::fill(edges, 0.0f);
        for (int line = 0; line < LINES; ++line) {
            const double at = y + (line + 0.5) / LINES;
            for (size_t index = 0; index < pixels.size(); ++index) {
                const Point from = pixels[index], to = pixels[(index + 1) % pixels.size()];
                if ((from.y <= at) == (to.y <= at)) continue;
                const double x =
                    std::clamp(from.x + (at - from.y) / (to.y - from.y) * (to.x - from.x) - box.left, 0.0,
                               double(width));
                const double part = x - std::floor(x), way = (to.y > from.y ? 1.0 : -1.0) / LINES;
                edges[static_cast<size_t>(x)] += static_cast<float>(way * (1 - part));
                edges[static_cast<size_t>(x) + 1] += static_cast<float>(way * part);
            }
        }
        float sum = 0;
        for (int x = 0; x < width; ++x) {
            sum += edges[static_cast<size_t>(x)];
            coverage[static_cast<size_t>(x)] =
                static_cast<uint8_t>(std::min(1.0f, std::abs(sum)) * 255 + 0.5f);
        }
        row(y, std::span<const uint8_t>(coverage));
    }
}

void Canvas::put(int x, int y, int count, const uint32_t* pixels) {
    if (state_.tint != Colour() || state_.mask) {
        changed_.assign(pixels, pixels + count);
        if (state_.tint != Colour()) spans::tint(changed_.data(), count, premultiplied(state_.tint));
        if (state_.mask) spans::mask(changed_.data(), count, state_.mask->at(x, y));
        pixels = changed_.data();
    }
    uint32_t* to = target_.row(y) + x;
    state_.additive ? spans::add(to, count, pixels) : spans::blend(to, count, pixels);
}

double Canvas::pixelScale() const {
    return std::hypot(state_.to_pixels.a, state_.to_pixels.b);
}

bool Canvas::isVisible(const Rect& area) const {
    return !covered(area).isEmpty();
}

}
