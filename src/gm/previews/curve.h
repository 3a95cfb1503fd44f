#pragma once

#include "platform/graphics/geometry.h"

#include <vector>

namespace quest {

double factorial(int number);
/// The point of the Bezier curve of the control points at `part`, from 0 at the first to 1 at the last.
Point getBezierPos(const std::vector<Point>& points, double part);
/// The curve as dots, one for every 20 units between its ends, at most 1000. The end itself has none.
std::vector<Point> curveDots(const std::vector<Point>& points);

}
