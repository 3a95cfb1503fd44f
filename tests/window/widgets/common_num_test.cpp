/*
 * Checks how a CommonNum turns a value into a row of glyph sprites, and how long it holds the
 * sheet they come from. A number given before the sheet has loaded is drawn when loading finishes;
 * after that, setNum() draws at once. Drawing is checked by comparing the children's images with
 * the frames of the first style, and holding by asking ResourcesCacheMgr.
 */
#include "window/widgets/common_num.h"

#include "platform/graphics/sheets.h"
#include "runtime/fixture.h"
#include "runtime/resources/resources_cache.h"

using namespace quest;

namespace {

struct CommonNumTest : RuntimeTest {
    /// The names of the glyphs that show, without that of their style.
    static std::string glyphs(const CommonNum& number) {
        static constexpr const char* NAMES[] = {"0",    "1",     "2",   "3",           "4",        "5",
                                                "6",    "7",     "8",   "9",           "add",      "sub",
                                                "bias", "point", "mao", "txt_cn_step", "txt_cn_go"};
        std::string shown;
        for (const Ref<Node>& child : number.children())
            for (const char* name : NAMES)
                if (child->isVisible() && dynamic_cast<const Sprite&>(*child).image() ==
                                              theSheets().frame(std::string("type1_") + name))
                    shown += (shown.empty() ? "" : " ") + std::string(name);
        return shown;
    }
};

}

TEST_F(CommonNumTest, DrawsItsCharactersSideBySide) {
    const auto number = make<CommonNum>(CommonNumOptions{.num = 1234});
    finishLoading();
    EXPECT_EQ(glyphs(*number), "1 2 3 4");
    // The whole is 4 wider than its four glyphs together, and as high as the first.
    double width = 4;
    for (const Ref<Node>& glyph : number->children()) width += glyph->contentSize().width;
    EXPECT_EQ(number->contentSize(), (Size{width, number->children()[0]->contentSize().height}));

    // The optional sign puts "add" or "sub" in front, or nothing if it isn't given. In strings,
    // "/" is drawn as "bias", ":" as "mao", "s" as "txt_cn_step" and "g" as "txt_cn_go". The order
    // matters: the empty value keeps the 7 of the row before it, and 3.5 must stay last for the
    // check after the loop.
    const std::tuple<Value, std::optional<bool>, const char*> cases[] = {
        {50, true, "add 5 0"},        {50, false, "sub 5 0"},
        {50, std::nullopt, "5 0"},    {"12/30", {}, "1 2 bias 3 0"},
        {"10:30", {}, "1 0 mao 3 0"}, {"5s", {}, "5 txt_cn_step"},
        {"3g", {}, "3 txt_cn_go"},    {7, {}, "7"},
        {Value(), {}, "7"},           {3.5, {}, "3 point 5"},
    };
    for (const auto& [value, sign, expected] : cases) {
        number->setNum(value, sign);
        EXPECT_EQ(glyphs(*number), expected);
    }
    // The number is still 3.5 here, so child 1 is the point and child 0 the digit 3.
    EXPECT_EQ(number->children()[1]->boundingBox().y, number->children()[0]->boundingBox().y)
        << "the point stands at the foot of the digits";
}

TEST_F(CommonNumTest, ShowsTheLatestNumberOnceItsSheetIsLoaded) {
    int drawn = 0;
    const auto first = make<CommonNum>(CommonNumOptions{.type = 2, .num = 1});
    const auto second = make<CommonNum>(CommonNumOptions{.type = 4, .num = 2});
    const auto freed = make<CommonNum>(CommonNumOptions{.type = 7, .num = 3});
    for (const auto& number : {first, second, freed}) number->setCallBack([&] { ++drawn; });
    // Replaces the 2 before anything is drawn, so 34 is drawn once, with two glyphs.
    second->setNum(34);
    freed->DeleteMe();
    EXPECT_EQ(drawn, 0);
    finishLoading();
    // The first and the second; the one deleted while loading never calls back.
    EXPECT_EQ(drawn, 2);
    EXPECT_EQ(second->children().size(), 2u);
    first->setNum(5);
    EXPECT_EQ(drawn, 3);
}

TEST_F(CommonNumTest, LetsGoOfItsSheet) {
    const ResourcesCacheMgr& cache = ResourcesCacheMgr::getInstance();
    const auto number = make<CommonNum>(CommonNumOptions{.num = 1});
    const auto battle = make<CommonNum>(CommonNumOptions{.type = 2, .num = 1});
    finishLoading();
    // Style 1 has a sheet that goes with its last number, while style 2 draws from one that
    // outlives its numbers until CommonNumClearRes().
    const std::string own = "resource/num/type1.png", shared = "resource/num/battle_num.png";
    EXPECT_TRUE(cache.checkResource(own) && cache.checkResource(shared));
    number->DeleteMe();
    battle->DeleteMe();
    EXPECT_FALSE(cache.checkResource(own));
    EXPECT_TRUE(cache.checkResource(shared));

    auto window = make<Node>();
    // The returned Ref is dropped at once, so the parent alone keeps the number alive.
    make<CommonNum>(CommonNumOptions{.parent = window.get(), .num = 1});
    EXPECT_TRUE(cache.checkResource(own));
    window = nullptr;
    theClock().step();
    EXPECT_FALSE(cache.checkResource(own)) << "a window doesn't free its numbers one by one";

    CommonNumClearRes();
    EXPECT_FALSE(cache.checkResource(shared));
    // Setting a number after DeleteMe() takes hold of the sheet again, with no loading to wait
    // for.
    battle->setNum(2);
    EXPECT_TRUE(cache.checkResource(shared)) << "still in memory, so held again at once";
}
