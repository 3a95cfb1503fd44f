/*
 * Turns the frame rate display on and off and measures in the rendered picture how far its lit
 * pixels reach from the left edge.
 */
#include "runtime/diagnostics/frame_rate.h"

#include "core/clock.h"
#include "platform/scene/screen.h"

#include <gtest/gtest.h>

using namespace quest;

TEST(FrameRate, StandsWholeInTheLowerLeftCornerWhileItIsOn) {
    Game game;
    theScreen().run(make<Scene>());
    const auto litWidth = [] {
        theClock().run(0.6);
        const Bitmap& frame = theScreen().frame();
        // The rightmost lit column found so far; it stays 0 when nothing is lit.
        int width = 0;
        for (int y = frame.height() - 50; y < frame.height(); ++y)
            for (int x = width; x < 200; ++x)
                if (frame.pixel(x, y).r > 128) width = x;
        return width;
    };
    showFrameRate(true);
    EXPECT_GT(litWidth(), 45) << "all of \"60 fps\", not only its right half";
    showFrameRate(false);
    EXPECT_EQ(litWidth(), 0);
}
