/*
 * Evaluates a Bezier curve with any number of control points, and samples it into evenly stepped
 * dots.
 */
#include "gm/previews/curve.h"

#include <cmath>

namespace quest {

double factorial(int number) {
    // Zero and one give 1, and a product that overflows to infinity ends the loop early.
    double product = 1;
    for (; number > 1 && std::isfinite(product); --number) product *= number;
    return product;
}

Point getBezierPos(const std::vector<Point>& points, double part) {
    const int last = static_cast<int>(points.size()) - 1;
    Point result;
    for (int index = 0; index <= last; ++index) {
        const double choices = factorial(last) / (factorial(last - index) * factorial(index));
        const double weight = choices * std::pow(1 - part, last - index) * std::pow(part, index);
        result = result + points[static_cast<size_t>(index)] * weight;
    }
    return result;
}

std::vector<Point> curveDots(const std::vector<Point>& points) {
    constexpr double SPACING = 20, SHORTEST_STEP = 0.001;
    const Point way = points.back() - points.front();
    // Ends 80 apart give a step of 0.25, so dots at 0, 0.25, 0.5 and 0.75. Ends that coincide give
    // an infinite step, so one dot.
    const double step = std::max(SPACING / std::hypot(way.x, way.y), SHORTEST_STEP);
    std::vector<Point> dots;
    for (double part = 0; part < 1; part += step) dots.push_back(getBezierPos(points, part));
    return dots;
}

}
