/*
 * Checks how many dots a curve through two or three points gets and where they stand.
 */
#include "gm/previews/curve.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

TEST(CurveTest, DotsStandEvery20UnitsOfTheWay) {
    const auto bent = curveDots({{400, 400}, {500, 700}, {700, 700}});
    ASSERT_EQ(bent.size(), 22u);
    EXPECT_EQ(bent[0], (Point{400, 400}));
    EXPECT_NEAR(bent[1].x, 409.65, 0.01);
    EXPECT_NEAR(bent[1].y, 427.62, 0.01);
    EXPECT_NEAR(bent[21].x, 695.99, 0.01);

    const auto straight = curveDots({{100, 100}, {200, 100}});
    // A way of 100 gives dots at 100 to 180, none at the end.
    ASSERT_EQ(straight.size(), 5u);
    EXPECT_NEAR(straight[4].x, 180, 1e-9);
    // Without any length one dot remains.
    EXPECT_EQ(curveDots({{300, 300}, {300, 300}}).size(), 1u);
    // An enormous way has to stop at a limit.
    EXPECT_LE(curveDots({{0, 0}, {1e300, 0}}).size(), 1001u);
}

}
}
