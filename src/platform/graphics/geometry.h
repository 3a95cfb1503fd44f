#pragma once

#include "core/convert.h"

#include <cmath>

namespace quest {

/// Origin lower left, y up.
struct Point {
    double x = 0, y = 0;
    bool operator==(const Point&) const = default;
    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return {x * factor, y * factor}; }
    template<class Visit>
    void members(Visit&& visit) {
        visit("x", x), visit("y", y);
    }
};

struct Size {
    double width = 0, height = 0;
    bool operator==(const Size&) const = default;
    bool isEmpty() const { return width <= 0 || height <= 0; }
    template<class Visit>
    void members(Visit&& visit) {
        visit("width", width), visit("height", height);
    }
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;
    Point origin() const { return {x, y}; }
    double right() const { return x + width; }
    double top() const { return y + height; }
    bool isEmpty() const { return width <= 0 || height <= 0; }
    /// Whether pixels can be counted as far as it lies. What is further out, or no number, is not drawn.
    bool isInReach() const { return std::abs(x) + std::abs(y) + std::abs(width) + std::abs(height) <= 1e9; }
    bool contains(Point point) const {
        return point.x >= x && point.x < right() && point.y >= y && point.y < top();
    }
    Rect grown(double margin) const {
        return {x - margin, y - margin, width + 2 * margin, height + 2 * margin};
    }
    Rect intersection(const Rect& other) const;
    Rect united(const Rect& other) const;
    template<class Visit>
    void members(Visit&& visit) {
        visit("x", x), visit("y", y), visit("width", width), visit("height", height);
    }
};

struct Colour {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    bool operator==(const Colour&) const = default;
    /// Channel by channel, 255 counting as one.
    Colour operator*(Colour by) const {
        const auto times = [](int one, int other) { return static_cast<uint8_t>((one * other + 127) / 255); };
        return {times(r, by.r), times(g, by.g), times(b, by.b), times(a, by.a)};
    }
    template<class Visit>
    void members(Visit&& visit) {
        visit("r", r), visit("g", g), visit("b", b), visit("a", a);
    }
};

/// An affine map: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    bool operator==(const Transform&) const = default;
    Point operator()(Point point) const {
        return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty};
    }
    /// First the inner transform, then this one.
    Transform operator*(const Transform& inner) const;
    /// Whether it maps everything onto a line or a point, as a scale of 0 does.
    bool isFlat() const { return a * d == b * c; }
    /// A flat map has no inverse, and gives one that maps everything to 0.
    Transform inverted() const;
    /// The smallest upright rectangle around the mapped one.
    Rect bounds(const Rect& rect) const;
};

}
