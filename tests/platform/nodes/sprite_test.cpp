/*
 * Draws sprites, clips and filters on a tiny screen and compares single pixels. The fixture paints
 * a small sheet, writes it to the writable folder together with its list of frames, and adds that
 * folder to the search paths, so the tests load it by name as a game would. Frame and design have
 * the same size, so one unit is one pixel and the expected edges can be worked out by hand. Other
 * tests follow how long images stay loaded and how loading in the background reports back.
 */
#include "core/clock.h"
#include "platform/graphics/canvas.h"
#include "platform/graphics/sheets.h"
#include "platform/nodes/clipping_node.h"
#include "platform/nodes/shapes.h"
#include "platform/nodes/sprite.h"
#include "platform/scene/screen.h"
#include "platform/system/files.h"
#include "platform/system/workers.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

constexpr Colour RED = {255, 0, 0}, GREEN = {0, 255, 0}, BLUE = {0, 0, 255}, BLACK = {0, 0, 0};

/// A sheet of 6 x 3 pixels: the frame "box" is red with a green middle, the frame "bar" is blue.
struct SpriteTest : testing::Test {
    SpriteTest() {
        Bitmap bitmap(6, 3);
        Canvas canvas(bitmap, {});
        canvas.fill({0, 0, 3, 3}, RED);
        canvas.fill({1, 1, 1, 1}, GREEN);
        canvas.fill({3, 0, 3, 3}, BLUE);
        writeFile(theFiles().writablePath() + "sheet.png", bitmap.png());
        writeFile(theFiles().writablePath() + "sheet.plist",
                  "{ # frames\n[\"box\"] = {0, 0, 3, 3},\n[\"bar\"] = {3, 0, 3, 2}}");
        theFiles().addSearchPath(theFiles().writablePath());
        theScreen().setFrameSize({20, 20});
        theScreen().setDesignSize({20, 20}, ScalePolicy::EXACT_FIT);
        theScreen().run(scene);
    }
    // Draws first, so changes made just before are seen. Rows of the frame count from the top and
    // y from the bottom, so y = 0 reads row 19.
    Colour at(int x, int y) {
        theScreen().draw();
        return theScreen().frame().pixel(x, 19 - y);
    }
    Ref<Sprite> add(Image image, Point position = {10, 10}) {
        const auto sprite = make<Sprite>(std::move(image));
        sprite->setPosition(position);
        scene->addChild(sprite);
        return sprite;
    }

    Game game;
    Ref<Scene> scene = make<Scene>();
};

}

TEST_F(SpriteTest, ShowsFilesAndFramesOfSheets) {
    EXPECT_FALSE(theSheets().isLoaded("sheet.plist"));
    ASSERT_TRUE(theSheets().load("sheet.plist"));
    const auto sprite = add(theSheets().frame("bar"));
    EXPECT_EQ(sprite->contentSize(), (Size{3, 2}));
    // A sprite lies around its position: 3 x 2 pixels at (10, 10) cover y from 9 to 11, so row 9
    // is blue and row 11 is free.
    EXPECT_EQ(at(9, 9), BLUE);
    EXPECT_EQ(at(9, 11), BLACK);
    sprite->setImage(theTextures().load("sheet.png"));
    EXPECT_EQ(sprite->contentSize(), (Size{6, 3}));
    EXPECT_EQ(at(7, 9), RED);

    // The sprite still shows this texture, so it counts as used and stays until the sprite gives
    // it up below.
    theTextures().removeUnused();
    EXPECT_TRUE(theTextures().find("sheet.png"));
    EXPECT_NE(theTextures().description().find("\"/res/sheet.png\" 6 x 3"), std::string::npos);
    sprite->setImage({});
    theTextures().removeUnused();
    EXPECT_FALSE(theTextures().find("sheet.png"));
    EXPECT_TRUE(theSheets().frame("box")) << "the image comes back when a frame is shown again";
    theSheets().remove("sheet.plist");
    EXPECT_FALSE(theSheets().has("box"));
}

TEST_F(SpriteTest, MarksAMissingImage) {
    for (const Image& image : {theTextures().load("none.png"), theSheets().frame("none")}) {
        // Whether a file or a frame is missing, a mark with a size of its own stands in, so the
        // gap can be seen.
        EXPECT_FALSE(image.size().isEmpty());
        EXPECT_FALSE(theTextures().find("none.png")) << "the file may still come";
    }
    theTextures().marks_missing = false;
    EXPECT_FALSE(theTextures().load("none.png"));
    EXPECT_FALSE(theTextures().load(""));
}

TEST_F(SpriteTest, LoadsInTheBackground) {
    int done = 0;
    theSheets().loadInBackground("sheet.plist", [&] { ++done; });
    theTextures().loadInBackground("none.png", [&] { ++done; });
    EXPECT_FALSE(theSheets().isLoaded("sheet.plist"));
    // Finished work is not enough: the callbacks arrive with the next step of the clock. The
    // missing file reports too, so a caller that counts its loads is not left waiting.
    theWorkers().finish();
    theClock().step();
    EXPECT_EQ(done, 2);
    EXPECT_TRUE(theSheets().isLoaded("sheet.plist"));
    EXPECT_TRUE(theTextures().find("sheet.png"));
}

TEST_F(SpriteTest, StretchesOnlyTheCentreOfANineSlice) {
    theSheets().load("sheet.plist");
    const auto box = add(theSheets().frame("box"));
    box->setNineSlice(true);
    box->setContentSize({10, 8});
    // At 10 x 8 the box covers x 5 to 15 and y 6 to 14. The red border stays one pixel wide, so
    // the green runs from 6 to 14 and from 7 to 13.
    EXPECT_EQ(at(5, 6), RED);
    EXPECT_EQ(at(6, 7), GREEN);
    EXPECT_EQ(at(13, 12), GREEN);
    EXPECT_EQ(at(14, 13), RED);
    EXPECT_EQ(at(15, 13), BLACK);
    // Two corners side by side need two pixels, more than the box now has.
    box->setContentSize({1, 1});
    EXPECT_EQ(at(11, 10), BLACK) << "corners are squeezed into a smaller area";
}

TEST_F(SpriteTest, ClipsToAStencil) {
    const auto clip = make<ClippingNode>();
    clip->setPosition({5, 5});
    clip->addChild(make<ColourLayer>(RED, Size{20, 20}));
    scene->addChild(clip);
    EXPECT_EQ(at(15, 15), RED);
    const auto stencil = make<ColourLayer>(BLACK, Size{2, 2});
    stencil->setPosition({1, 1});
    clip->setStencil(stencil);
    // The stencil lies at (1, 1) within the node at (5, 5), so it covers 6 to 8 both ways. It
    // gives only its shape: its black is not drawn.
    EXPECT_EQ(at(6, 6), RED);
    EXPECT_EQ(at(5, 5), BLACK);
    EXPECT_EQ(at(8, 8), BLACK);
    clip->setInverted(true);
    EXPECT_EQ(at(6, 6), BLACK);
    EXPECT_EQ(at(15, 15), RED);
}

TEST_F(SpriteTest, FiltersANodeAlone) {
    const auto layer = make<ColourLayer>(RED, Size{4, 4});
    layer->setPosition({4, 4});
    const auto child = make<ColourLayer>(RED, Size{1, 1});
    layer->addChild(child);
    scene->addChild(layer);
    layer->setFilter(Filter{.kind = Filter::GREY});
    const Colour grey = at(6, 6);
    EXPECT_TRUE(grey.r == grey.g && grey.g == grey.b && grey.r > 50);
    // The child lies on the corner from 4 to 5 and keeps its red, as a filter does not reach the
    // nodes below.
    EXPECT_EQ(at(4, 4), RED);
    layer->setFilter(Filter{.kind = Filter::OUTLINE, .colour = BLUE, .width = 1});
    EXPECT_EQ(at(3, 5), BLUE);
    EXPECT_EQ(at(6, 6), RED);
    EXPECT_EQ(at(2, 5), BLACK);
    layer->setFilter(std::nullopt);
    // The outline lay outside the node's own area, so taking the filter off must also redraw the
    // pixels around it.
    EXPECT_EQ(at(3, 5), BLACK);
}
