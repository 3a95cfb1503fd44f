/*
 * Checks the size a label takes and the pixels it covers. inked() renders the label on an empty
 * bitmap and measures the box around its paint in units, y up, so that alignment, effects and
 * scale can be tested by numbers instead of stored pictures.
 */
#include "platform/nodes/label.h"

#include "platform/graphics/canvas.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

struct LabelTest : testing::Test {
    Game game;

    /// The box around all pixels that the label covers, on a canvas of one pixel a unit, and more of them for
    /// a larger scale.
    Rect inked(Label& label, double scale = 1) {
        Bitmap bitmap(static_cast<int>(300 * scale), static_cast<int>(200 * scale));
        Canvas canvas(bitmap, {scale, 0, 0, -scale, 0, 200 * scale});
        label.render(canvas);
        // Without any paint these values stay, and the width comes out far below zero; the test of
        // scale 0 relies on that.
        double left = 1e9, bottom = 1e9, right = -1, top = -1;
        for (int y = 0; y < bitmap.height(); ++y) {
            for (int x = 0; x < bitmap.width(); ++x) {
                // Leaves out the faint rims of the letters, which would widen the box.
                if (bitmap.pixel(x, y).a < 64) continue;
                // A pixel reaches from x to x + 1, so a single one gives a width of 1, not 0.
                left = std::min(left, x / scale), right = std::max(right, (x + 1) / scale);
                bottom = std::min(bottom, 200 - (y + 1) / scale), top = std::max(top, 200 - y / scale);
            }
        }
        return {left, bottom, right - left, top - bottom};
    }
};

}

TEST_F(LabelTest, TakesTheSizeOfItsTextUnlessGivenOne) {
    Label label("戰鬥力提升", 20);
    EXPECT_EQ(label.contentSize(), (Size{100, 24}));
    label.setMaxWidth(60);
    EXPECT_EQ(label.contentSize(), (Size{60, 48}));
    label.setLineSpacing(6);
    // The spacing counts only between lines: 2 * 24 + 6 = 54. With one line, below, it adds
    // nothing.
    EXPECT_EQ(label.contentSize(), (Size{60, 54}));
    label.setText("戰");
    EXPECT_EQ(label.contentSize(), (Size{20, 24}));
    // A side of 0 is left to the text, here the height of one line.
    label.setContentSize({80, 0});
    EXPECT_EQ(label.contentSize(), (Size{80, 24}));
    label.setContentSize({80, 70});
    label.setText("");
    EXPECT_EQ(label.contentSize(), (Size{80, 70}));
    EXPECT_EQ(label.lineCount(), 0u);
}

TEST_F(LabelTest, DrawsTheTextWhereItIsAligned) {
    Label label("國", 40);
    label.setAnchor({0, 0});
    label.setPosition({50, 50});
    label.setContentSize({200, 100});
    for (const double scale : {1.0, 1.5}) {
        for (const int align : {0, 1, 2}) {
            label.setAlignment(HorizontalAlign(align), VerticalAlign(align));
            const Rect ink = inked(label, scale);
            const Point middle = {ink.x + ink.width / 2, ink.y + ink.height / 2};
            // The box spans 50 to 250 and the character is 40 wide, so its middle lies at 70, 150
            // or 230. The line is 48 high, which gives 126, 100 or 74 from the top down.
            EXPECT_NEAR(middle.x, 70 + align * 80, 1.5) << align;
            EXPECT_NEAR(middle.y, 126 - align * 26, 1.5) << align;
            EXPECT_NEAR(ink.width, 34, 4);
        }
    }
}

TEST_F(LabelTest, DrawsItsEffectsAroundTheLetters) {
    Label label("國", 40);
    label.setPosition({100, 100});
    const Rect plain = inked(label);
    label.setOutline({0, 0, 0}, 3);
    const Rect outlined = inked(label);
    // The outline adds its 3 units on both sides.
    EXPECT_NEAR(outlined.width, plain.width + 6, 1);
    label.setOutline({}, 0);
    label.setShadow(TextShadow{{0, 0, 0}, {10, -8}});
    const Rect shadowed = inked(label);
    EXPECT_NEAR(shadowed.right(), plain.right() + 10, 1);
    EXPECT_NEAR(shadowed.y, plain.y - 8, 1);
    label.setShadow(std::nullopt);
    // Once the effects are taken away, the box must be exactly the first one again.
    EXPECT_EQ(inked(label), plain);
    label.setGlow(Colour{255, 200, 0});
    EXPECT_GT(inked(label).width, plain.width + 4);
}

TEST_F(LabelTest, IsSeenAtEveryScale) {
    Label label("國", 40);
    label.setPosition({150, 100});
    label.setScale(0);
    EXPECT_LT(inked(label).width, 0);
    for (const double scale : {0.5, 1.0, 2.0}) {
        label.setScale(scale);
        // Drawn several times at each scale, so that a picture wrongly kept from another scale
        // would show in the width.
        for (int frame = 0; frame < 3; ++frame) EXPECT_NEAR(inked(label).width, 34 * scale, 4);
    }
}
