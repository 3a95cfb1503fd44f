/*
 * Two nodes that paint plain colour: one fills its content rectangle, the other keeps a list of
 * shapes and paints them again, in the order they were added, at each draw. Lines, outlines and
 * polygons all go through add, which also widens the drawn area, so the list and the area grow
 * together until clear empties both.
 */
#include "platform/nodes/shapes.h"

#include "platform/graphics/canvas.h"

namespace quest {

ColourLayer::ColourLayer(Colour colour, Size size) {
    setColour(colour);
    setOpacity(colour.a);
    setContentSize(size);
}

void ColourLayer::draw(Canvas& canvas) {
    canvas.fill({0, 0, contentSize().width, contentSize().height}, {});
}

void DrawingNode::clear() {
    if (shapes_.empty()) return;
    shapes_.clear();
    area_ = {};
    changed();
}

void DrawingNode::line(Point from, Point to, double width, Colour colour) {
    add({{from, to}, width, colour});
}

void DrawingNode::outline(const Rect& area, double width, Colour colour) {
    const Point lower_left = {area.x, area.y}, lower_right = {area.right(), area.y};
    const Point upper_left = {area.x, area.top()}, upper_right = {area.right(), area.top()};
    // The first corner comes again at the end, because draw joins only neighbouring corners and
    // would leave the left side open.
    add({{lower_left, lower_right, upper_right, upper_left, lower_left}, width, colour});
}

void DrawingNode::polygon(std::vector<Point> corners, Colour colour) {
    add({std::move(corners), 0, colour});
}

void DrawingNode::add(Shape shape) {
    const double reach = std::max(shape.line_width, 1.0);
    for (const Point corner : shape.corners)
        area_ = area_.united(Rect{corner.x, corner.y, 0, 0}.grown(reach));
    shapes_.push_back(std::move(shape));
    changed();
}

void DrawingNode::draw(Canvas& canvas) {
    for (const Shape& shape : shapes_) {
        if (shape.line_width == 0)
            canvas.fill(shape.corners, shape.colour);
        else
            for (size_t index = 1; index < shape.corners.size(); ++index)
                canvas.line(shape.corners[index - 1], shape.corners[index], shape.line_width, shape.colour);
    }
}

}
