/*
 * Combines rectangles and affine maps for placing things on a plane with y pointing up.
 */
#include "platform/graphics/geometry.h"

#include <algorithm>

namespace quest {

Rect Rect::intersection(const Rect& other) const {
    // Rectangles that lie apart give a size of 0, not a negative one: from 0 to 10 and from 15 to
    // 20, the width would be -5.
    const double left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(0.0, std::min(right(), other.right()) - left),
            std::max(0.0, std::min(top(), other.top()) - bottom)};
}

Rect Rect::united(const Rect& other) const {
    // An empty rectangle adds nothing, wherever it lies.
    if (isEmpty()) return other;
    if (other.isEmpty()) return *this;
    const double left = std::min(x, other.x), bottom = std::min(y, other.y);
    return {left, bottom, std::max(right(), other.right()) - left, std::max(top(), other.top()) - bottom};
}

Transform Transform::operator*(const Transform& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
}

Transform Transform::inverted() const {
    if (isFlat()) return {0, 0, 0, 0, 0, 0};
    // Flat maps have left already, so this does not divide by 0.
    const double scale = 1 / (a * d - b * c);
    return {
        d * scale, -b * scale, -c * scale, a * scale, (c * ty - d * tx) * scale, (b * tx - a * ty) * scale};
}

Rect Transform::bounds(const Rect& rect) const {
    // Maps one corner and both edges; an edge that points left or down moves the origin. Mirrored
    // by a = -1, a width of 10 at x = 0 gives x = -10, width 10.
    const Point corner = (*this)({rect.x, rect.y});
    const double across = a * rect.width, up = b * rect.width;
    const double aside = c * rect.height, along = d * rect.height;
    return {corner.x + std::min(across, 0.0) + std::min(aside, 0.0),
            corner.y + std::min(up, 0.0) + std::min(along, 0.0), std::abs(across) + std::abs(aside),
            std::abs(up) + std::abs(along)};
}

}
