#pragma once

#include "platform/scene/node.h"

namespace quest {

/// A rectangle of one colour, its own.
class ColourLayer : public Node {
public:
    explicit ColourLayer(Colour colour = {0, 0, 0}, Size size = {});

protected:
    void draw(Canvas& canvas) override;
};

/// Lines and areas that code draws. They stay until they are cleared.
class DrawingNode : public Node {
public:
    void clear();
    void line(Point from, Point to, double width, Colour colour);
    void outline(const Rect& area, double width, Colour colour);
    void polygon(std::vector<Point> corners, Colour colour);

protected:
    void draw(Canvas& canvas) override;
    Rect drawnArea() const override { return area_; }

private:
    struct Shape {
        std::vector<Point> corners;
        double line_width; // 0 for an area
        Colour colour;
    };
    void add(Shape shape);

    std::vector<Shape> shapes_;
    Rect area_; // of all shapes
};

}
