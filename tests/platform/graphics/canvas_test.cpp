/*
 * Draws small images and shapes through a Canvas and reads the pixels back, to pin down sampling,
 * blending, clipping and the reading of picture files. Most canvas tests share a black target
 * whose matrix turns y upwards, and at() turns it back, so coordinates count from the lower left.
 * Tint, blending and clips stay on the canvas until changed, unless a Saved ends their scope. A
 * last canvas test compares direct drawing with drawTogether, and the Bitmap tests go through
 * encoded bytes.
 */
#include "platform/graphics/canvas.h"
#include "platform/system/files.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

constexpr Colour RED = {255, 0, 0}, GREEN = {0, 255, 0}, BLUE = {0, 0, 255}, WHITE = {255, 255, 255},
                 BLACK = {0, 0, 0};

/// Ten by ten pixels, a unit each, y up.
struct CanvasTest : testing::Test {
    CanvasTest() { target.fill(0xff000000); }
    Colour at(int x, int y) const { return target.pixel(x, 9 - y); }

    // Must stand before the canvas, which is built on it. The matrix gives 10 - y, so y = 4 falls
    // on the edge six pixels from the top.
    Bitmap target{10, 10};
    Canvas canvas{target, {1, 0, 0, -1, 0, 10}};
};

// Red and green in the upper row, blue and white in the lower, so that any turn or mirroring can
// be told from the corners.
Bitmap checks() {
    Bitmap image(2, 2);
    image.row(0)[0] = premultiplied(RED), image.row(0)[1] = premultiplied(GREEN);
    image.row(1)[0] = premultiplied(BLUE), image.row(1)[1] = premultiplied(WHITE);
    return image;
}

}

TEST_F(CanvasTest, CopiesAnUnscaledImageExactly) {
    canvas.draw(checks(), {3, 4, 2, 2});
    EXPECT_EQ(at(3, 5), RED);
    EXPECT_EQ(at(4, 5), GREEN);
    EXPECT_EQ(at(3, 4), BLUE);
    EXPECT_EQ(at(4, 4), WHITE);
    // Also between whole pixels, and wherever it is cut off.
    canvas.draw(checks(), {-1.4, 8.4, 2, 2});
    // The place is rounded to -1 and 8, so only the image's right column falls on the target:
    // white at y = 8, green above it.
    EXPECT_EQ(at(0, 8), WHITE) << "the right column stays in view";
    EXPECT_EQ(at(0, 9), GREEN);
}

TEST_F(CanvasTest, AnImageMayCoverMorePixelsThanItHas) {
    // Reaches from 3.49997 to 5.50007 and so covers the centres 3.5, 4.5 and 5.5: three pixels for
    // two columns of the image. The third must repeat the edge colour instead of reading past it.
    canvas.draw(checks(), {3.49997, 4, 2.0001, 2});
    EXPECT_EQ(at(3, 5), RED);
    EXPECT_EQ(at(5, 5), GREEN);
    EXPECT_EQ(at(6, 5), BLACK);
}

TEST_F(CanvasTest, ScalesTurnsAndMirrors) {
    const Bitmap image = checks();
    canvas.draw(image, {0, 0, 10, 10});
    EXPECT_EQ(at(0, 9), RED);
    EXPECT_EQ(at(9, 0), WHITE);
    // The centre 5.5 lies at 1.1 image pixels, 0.6 of the way from the middle of red to that of
    // green. Linear mixing leaves 0.4 * 255 = 102 of red, within the tolerance.
    EXPECT_NEAR(at(5, 9).r, 115, 30) << "colours run into each other";

    target.fill(0xff000000);
    canvas.enter({0, 1, -1, 0, 5, 5}); // a quarter turn to the left
    canvas.draw(image, {0, 0, 2, 2});
    EXPECT_EQ(at(3, 5), RED);
    EXPECT_EQ(at(3, 6), GREEN);
    EXPECT_EQ(at(4, 5), BLUE);
    // A matrix entered replaces the one entered before and doesn't add to the turn: with the
    // mirror alone the middle of red, (0.5, 1.5), comes to (4.5, 1.5).
    canvas.enter({-1, 0, 0, 1, 5, 0});
    canvas.draw(image, {0, 0, 2, 2});
    EXPECT_EQ(at(4, 1), RED);
    EXPECT_EQ(at(3, 1), GREEN);
}

TEST_F(CanvasTest, PiecesMeetWithoutGapOrOverlap) {
    Bitmap half(4, 4);
    half.fill(premultiplied({255, 255, 255, 128}));
    // The inner edges fall within pixels, at 3.33 and 6.67. A pixel drawn twice would come to
    // about 192 and one left out would stay 0, so 128 everywhere means once each.
    const double third = 10.0 / 3;
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) canvas.draw(half, {column * third, row * third, third, third});
    for (int x = 0; x < 10; ++x)
        for (int y = 0; y < 10; ++y) EXPECT_EQ(at(x, y), (Colour{128, 128, 128})) << x << "," << y;
}

TEST_F(CanvasTest, TintsBlendsAndAdds) {
    // The tint multiplies the colour, and its alpha then blends with black: 255 * 128 / 255 = 128
    // and 128 * 128 / 255 = 64.
    canvas.setTint({255, 128, 0, 128});
    canvas.fill({0, 0, 1, 1}, WHITE);
    EXPECT_EQ(at(0, 0), (Colour{128, 64, 0}));
    canvas.setAdditive(true);
    canvas.fill({0, 0, 1, 1}, WHITE);
    canvas.fill({0, 0, 1, 1}, WHITE);
    // Two more layers are added to the first: red would be 3 * 128 = 384 and stops at 255, green
    // is 3 * 64 = 192.
    EXPECT_EQ(at(0, 0), (Colour{255, 192, 0}));
}

TEST_F(CanvasTest, ClipsToRectanglesPolygonsAndStencils) {
    {
        const Canvas::Saved saved(canvas);
        canvas.clip({2, 2, 4, 4});
        // Clips narrow each other: 2 to 6 and 4 to 8 leave 4 to 6 both ways. The pixel at (3, 4)
        // lies only in the first, (6, 5) only in the second.
        canvas.clip({4, 4, 4, 4});
        canvas.fill({0, 0, 10, 10}, RED);
        EXPECT_EQ(at(4, 4), RED);
        EXPECT_EQ(at(3, 4), BLACK);
        EXPECT_EQ(at(6, 5), BLACK);
    }
    {
        const Canvas::Saved saved(canvas);
        const Point triangle[] = {{0, 0}, {10, 0}, {0, 10}};
        canvas.clip(triangle);
        canvas.fill({0, 0, 10, 10}, GREEN);
        EXPECT_EQ(at(1, 1), GREEN);
        // The slanting edge x + y = 10 cuts this pixel from corner to corner, so half of the green
        // arrives.
        EXPECT_NEAR(at(5, 4).g, 128, 20);
        EXPECT_EQ(at(8, 8), BLACK);
    }
    const Layer stencil = canvas.drawApart({8, 8, 2, 2}, [](Canvas& apart) {
        apart.fill({9, 9, 1, 1}, {0, 0, 0, 60});
        apart.fill({9, 8, 1, 1}, {0, 0, 0, 200});
    });
    EXPECT_EQ(at(9, 8), BLACK) << "a layer of its own";
    // Wherever the stencil has any paint the clip is fully open: an alpha of 60 lets through pure
    // blue, not a part of it. Unpainted places stay shut, inside the stencil's area and outside
    // it.
    canvas.clip(stencil);
    canvas.fill({0, 0, 10, 10}, BLUE);
    EXPECT_EQ(at(9, 8), BLUE);
    EXPECT_EQ(at(9, 9), BLUE) << "however faint the stencil is";
    EXPECT_NE(at(8, 8), BLUE);
    EXPECT_NE(at(5, 5), BLUE);
    canvas.draw(stencil);
    // Black with alpha 200 leaves 55 / 255 of the blue below.
    EXPECT_EQ(at(9, 8), (Colour{0, 0, 55}));
}

TEST_F(CanvasTest, TakesAnyNumbers) {
    const Bitmap image = checks();
    // There is nothing to compare; the calls only have to return. With 1e300 the determinant, odd
    // * odd - 1, overflows to infinity.
    for (const double odd : {1e300, -1e300, 1e9, 0.0, 1e-300}) {
        canvas.enter({odd, 1, 1, odd, odd, -odd});
        canvas.draw(image, {odd, 1, 5, 5});
        canvas.fill({0, 0, odd, 3}, RED);
        canvas.line({0, odd}, {5, 5}, 3, RED);
        canvas.clip({odd, odd, 10, 10});
    }
}

TEST(Canvas, DrawingTogetherLeavesOutOnlyWhatIsHidden) {
    Bitmap holed = checks();
    holed.row(1)[1] = 0;
    const Rect area = {20, 20, 150, 150};
    const Point triangle[] = {{20, 20}, {170, 20}, {20, 170}};
    // Ways to cover a backdrop, fully or so that it still shows: through a hole, a tint, an
    // addition, a slanting edge. Leaving the backdrop out in the wrong case would change the
    // picture.
    const std::pair<const char*, std::function<void(Canvas&)>> covers[] = {
        {"opaque", [&](Canvas& canvas) { canvas.draw(checks(), area); }},
        {"with a hole", [&](Canvas& canvas) { canvas.draw(holed, area); }},
        {"clipped beside its hole",
         [&](Canvas& canvas) {
             // The clip ends at x = 90, short of the half of the area with the hole, which begins
             // at 20 + 150 / 2 = 95.
             canvas.clip(Rect{20, 20, 70, 150}), canvas.draw(holed, area);
         }},
        {"faded",
         [&](Canvas& canvas) {
             canvas.setTint({255, 255, 255, 128}), canvas.draw(checks(), area);
         }},
        {"added", [&](Canvas& canvas) { canvas.setAdditive(true), canvas.fill(area, BLUE); }},
        {"masked", [&](Canvas& canvas) { canvas.clip(triangle), canvas.fill(area, BLUE); }},
        {"turned",
         [&](Canvas& canvas) {
             canvas.enter({0.8, 0.6, -0.6, 0.8, 80, -20}), canvas.draw(checks(), area);
         }},
    };
    for (const auto& [name, cover] : covers) {
        Bitmap at_once(200, 200), together(200, 200);
        const auto drawing = [&cover = cover](Canvas& canvas) {
            canvas.draw(checks(), {0, 0, 200, 200});
            cover(canvas);
        };
        Canvas first(at_once, {}), second(together, {});
        drawing(first);
        second.drawTogether([&] { drawing(second); });
        EXPECT_TRUE(at_once.png() == together.png()) << name;
    }
}

TEST(Bitmap, KeepsItsPictureAsPng) {
    Bitmap image = checks();
    image.row(1)[1] = premultiplied({200, 100, 50, 128});
    const Bitmap read = Bitmap::decode(image.png());
    ASSERT_EQ(read.width(), 2);
    EXPECT_EQ(read.pixel(1, 0), GREEN);
    EXPECT_EQ(read.pixel(1, 1).a, 128);
    // Colours are kept multiplied by their alpha, which costs some precision: 200 becomes 100, and
    // that reads back as about 199.
    EXPECT_NEAR(read.pixel(1, 1).r, 200, 2);
}

TEST(Bitmap, ReadsOnlyPngAndJpegOfASizeThatAPhoneCouldHold) {
    const std::string jpeg = readFile(QUEST_ROOT "/tests/platform/graphics/orange.jpg").value();
    const Bitmap orange = Bitmap::decode(jpeg);
    ASSERT_EQ(std::pair(orange.width(), orange.height()), std::pair(3, 2));
    EXPECT_NEAR(orange.pixel(2, 1).r, 240, 3);
    EXPECT_NEAR(orange.pixel(2, 1).b, 20, 3);
    EXPECT_EQ(orange.pixel(2, 1).a, 255);
    const std::string longest = Bitmap(Bitmap::LONGEST_SIDE, 1).png();
    EXPECT_EQ(Bitmap::decode(longest).width(), 8192);

    // The width in a JPEG's frame header follows the marker (2 bytes), the length (2), the
    // precision (1) and the height (2), hence 7. The bytes put there below, 0x2001, say 8193, one
    // more than is allowed.
    const size_t declared_width = jpeg.find("\xFF\xC0") + 7;
    const std::pair<const char*, std::string> refused[] = {
        {"nothing", ""},
        {"no picture", "no picture"},
        {"a drawing", R"(<svg width="30" height="30"><path d="M0 0L30 0" stroke="red"/></svg>)"},
        {"a plain map of pixels", "P6 1 1 255 abc"},
        {"a wide PNG", Bitmap(Bitmap::LONGEST_SIDE + 1, 1).png()},
        {"a high PNG", Bitmap(1, Bitmap::LONGEST_SIDE + 1).png()},
        {"a wide JPEG", std::string(jpeg).replace(declared_width, 2, "\x20\x01")},
        {"half a PNG", longest.substr(0, longest.size() / 2)},
        {"half a JPEG", jpeg.substr(0, jpeg.size() / 2)},
    };
    // Refused bytes give an empty bitmap, not an exception.
    for (const auto& [name, bytes] : refused) EXPECT_TRUE(Bitmap::decode(bytes).isEmpty()) << name;
}
