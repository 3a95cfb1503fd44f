#include "runtime/fixture.h"

#include "platform/graphics/sheets.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/spines.h"

using namespace quest;

namespace {

struct BrokenFilesTest : RuntimeTest {
    BrokenFilesTest() {
        theClock().on_error = [this](const std::exception& failure) { reported = failure.what(); };
    }
    std::string reported;
};

}

TEST_F(BrokenFilesTest, TheDefaultModelStandsInForASkeleton) {
    const Rect default_model = createSpineByName({})->reach();
    putImage("spine/H1/action.png");
    // Region a is usable and b is not. The third skeleton below has a bone named b, while the
    // others fail for reasons of their own.
    putFile("spine/H1/action.atlas", "{a = {0, 0, 4, 4}, b = {0, true}}");
    for (const char* skeleton : {
             "{bones = {}, animations = {a = 1}}",
             "{bones = {{name = 'a'}}, animations = {a = {a = {{0, scale_y = -1e308}}}}}",
             "{bones = {{name = 'b'}}, animations = {a = {}}}",
             "{bones = {{name = 'a', parent = 'a'}}, animations = {a = {}}}",
             "{bones = ",
         }) {
        // The path stays the same in each round, so a skeleton that failed must be read again and
        // not remembered.
        putFile("spine/H1/action.json", skeleton);
        EXPECT_EQ(createSpineByName({.name = "H1"})->reach(), default_model) << skeleton;
        EXPECT_TRUE(std::exchange(reported, {}).starts_with("spine/H1/action.json")) << skeleton;
    }
}

TEST_F(BrokenFilesTest, ASheetShowsPlaceholders) {
    putImage("sheet.png");
    // One bad frame spoils the whole sheet: in the second list a is sound, yet it shows the
    // placeholder because b has a negative width. In the first, 3e39 is beyond the range of a
    // float.
    for (const char* list : {"{a = {0, true, 3e39, 1e-300}}", "{a = {0, 0, 4, 4}, b = {0, 0, -4, 4}}", "5"}) {
        putFile("sheet.plist", list);
        theSheets().load("sheet.plist");
        EXPECT_EQ(theSheets().frame("a"), theTextures().missing()) << list;
        EXPECT_TRUE(std::exchange(reported, {}).starts_with("sheet.plist")) << list;
        theSheets().remove("sheet.plist");
    }
}

TEST_F(BrokenFilesTest, APictureIsReportedOnceAndShowsThePlaceholder) {
    putFile("shown.png", "<svg width='30' height='30'/>");
    EXPECT_EQ(theTextures().load("shown.png"), theTextures().missing());
    EXPECT_TRUE(std::exchange(reported, {}).starts_with("shown.png: "));

    // One pixel wider than the limit, so the picture is a valid PNG but still refused.
    putFile("awaited.png", Bitmap(Bitmap::LONGEST_SIDE + 1, 1).png());
    int answered = 0;
    theTextures().loadInBackground("awaited.png", [&] { ++answered; });
    finishLoading();
    EXPECT_TRUE(std::exchange(reported, {}).starts_with("awaited.png: "));

    // Asking again must answer the callback without a second report, and a file that was never
    // there is not reported either. With the first background load this makes 1 + 3 = 4 answers.
    for (const char* path : {"shown.png", "awaited.png", "absent.png"}) {
        theTextures().loadInBackground(path, [&] { ++answered; });
        finishLoading();
        EXPECT_EQ(theTextures().load(path), theTextures().missing());
        EXPECT_EQ(reported, "") << path;
        putImage(path);
        EXPECT_EQ(theTextures().load(path).size(), (Size{4, 4})) << "a sound file has taken its place";
    }
    EXPECT_EQ(answered, 4);
}

TEST_F(BrokenFilesTest, TheErrorOfALayoutNamesIt) {
    int number = 0;
    for (const char* layout : {"{type = 'label', text = 'ab cd', max_width = 50, font_size = 3e9}",
                               "{type = 'label', align = 'above'}"}) {
        // Each layout gets its own path, so the report of the first cannot satisfy the check of
        // the second.
        const std::string path = "csb/" + toText(++number) + ".csb";
        putFile(path, layout);
        theClock().guard([&] { createCSBNote(path); });
        EXPECT_TRUE(reported.starts_with(path)) << reported;
    }
}
