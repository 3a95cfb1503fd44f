/*
 * Drives a paged view by its arrows, by new data and by touches, and checks which pages are made
 * and when, which are turned to, and how lights and opacity follow. The fixture's two callbacks
 * append page numbers to turned and made, so the order of events can be compared as a list.
 * Nothing moves between the calls that step or run the clock.
 */
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "window/lists/custom_page_view.h"
#include "window/publish.h"

#include "runtime/fixture.h"

using namespace quest;

namespace {

using Pages = std::vector<size_t>;

struct PagesTest : RuntimeTest {
    PagesTest() {
        publishWindow(game.names);
        theScreen().run(scene);
        pages = make<CustomPageView>(
            CustomPageViewOptions{.view_size = {400, 300}, .is_arrow = true, .is_light = true});
        scene->addChild(pages);
        pages->addTurnCallBack([this](size_t page) { turned.push_back(page); });
        pages->addCreatePageCallBack(
            [this](const Ref<Table>&, size_t page, Layout&) { made.push_back(page); });
    }
    static void tap(const Handle<Button>& button) { theTouches().tap(button->toWorld({10, 10})); }
    void show(int count) {
        // Only the number of entries matters here; show(0) hands over an empty table, not null.
        auto list = make<Table>();
        while (count-- > 0) list->append("page");
        pages->setViewData(list);
    }
    // The first light that shines, counted from 1 like the pages, or 0 if all are dark.
    size_t lit() const {
        for (size_t index = 0; index < pages->lights.size(); ++index)
            if (pages->lights[index].shine == true) return index + 1;
        return 0;
    }
    bool leftEnabled() const { return pages->left_btn->takesTouches(); }
    bool rightEnabled() const { return pages->right_btn->takesTouches(); }

    Ref<Scene> scene = make<Scene>();
    Ref<CustomPageView> pages;
    Pages turned, made;
};

}

TEST_F(PagesTest, AreMadeOneAheadOfTheFurthestOneReached) {
    show(5);
    // Page 2 is made together with page 1, before any time has passed.
    EXPECT_EQ(made, (Pages{1, 2}));
    EXPECT_EQ(turned, Pages{1});
    EXPECT_EQ(pages->lights.size(), 5u);
    EXPECT_EQ(lit(), 1u);
    EXPECT_FALSE(leftEnabled());
    EXPECT_TRUE(rightEnabled());
    theClock().run(1);
    EXPECT_EQ(made, (Pages{1, 2}));

    tap(pages->right_btn);
    theClock().run(1);
    EXPECT_EQ(made, (Pages{1, 2, 3}));
    EXPECT_EQ(turned, (Pages{1, 2}));
    EXPECT_EQ(lit(), 2u);
    EXPECT_TRUE(leftEnabled());
    tap(pages->left_btn);
    theClock().run(1);
    EXPECT_EQ(turned, (Pages{1, 2, 1}));
    // Going back makes nothing: page 1 and its neighbour 2 are there already.
    EXPECT_EQ(made.size(), 3u);
}

TEST_F(PagesTest, FollowTheirData) {
    show(5);
    // Each turn gets a second to end before the next tap, so four taps lead from page 1 to 5.
    for (int page = 0; page < 4; ++page) tap(pages->right_btn), theClock().run(1);
    EXPECT_EQ(pages->cur_page, 5u);
    EXPECT_FALSE(rightEnabled());
    show(1);
    EXPECT_EQ(pages->page_view->pageCount(), 1u) << "none is left that has no entry";
    // Counted from 0 here, while cur_page counts from 1.
    EXPECT_EQ(pages->page_view->currentPage(), 0u);
    EXPECT_EQ(pages->lights.size(), 1u);
    EXPECT_EQ(lit(), 1u);
    EXPECT_FALSE(leftEnabled() || rightEnabled());
    made.clear();
    pages->removeAllLayouts();
    show(0);
    // Empty data still gets a first page, though no light.
    EXPECT_EQ(made, Pages{1});
    EXPECT_TRUE(pages->lights.empty());
}

TEST_F(PagesTest, GlideWhileTheNextOneIsMade) {
    show(5);
    tap(pages->right_btn);
    const Node& content = pages->page_view->content();
    for (int frame = 0; frame < 30; ++frame) {
        const double before = content.position().x;
        theClock().step();
        // A page is 400 wide, so a frame that jumps a quarter of it or more would be seen as a
        // jerk.
        EXPECT_LT(before - content.position().x, 100) << frame;
    }
    EXPECT_EQ(content.position().x, -400);
    EXPECT_EQ(made, (Pages{1, 2, 3}));
}

TEST_F(PagesTest, NoneIsMadeForDataThatHasGone) {
    show(5);
    tap(pages->right_btn);
    // The data shrinks while the turn to page 2 is under way, so page 3, which would come next,
    // has no entry any more.
    show(2);
    theClock().run(1);
    EXPECT_EQ(made, (Pages{1, 2}));
}

TEST_F(PagesTest, FadeWhileAFingerMovesThemAndAlwaysComeBack) {
    show(3);
    pages->MoveFadeIn();
    const Point start = pages->toWorld({200, 150});
    theTouches().begin(start);
    EXPECT_EQ(pages->page_view->opacity(), 55);
    theTouches().end(start);
    theClock().run(0.5);
    EXPECT_EQ(pages->page_view->opacity(), 255);

    theTouches().begin(start);
    theTouches().move(start - Point{100, 0});
    theClock().run(0.25);
    // On its way from 55 to 0, which it reaches within the second that the last part waits.
    EXPECT_LT(pages->page_view->opacity(), 55);
    theTouches().end(start - Point{100, 0});
    EXPECT_EQ(pages->page_view->opacity(), 255) << "as soon as the finger lets go";
    theClock().run(1);
    EXPECT_EQ(pages->page_view->opacity(), 255);

    theTouches().begin(start);
    theTouches().move(start - Point{100, 0});
    theClock().run(1);
    EXPECT_EQ(pages->page_view->opacity(), 0) << "while the finger rests";
    theTouches().cancel();
    EXPECT_EQ(pages->page_view->opacity(), 255);
}

TEST_F(PagesTest, AreMadeByNameToo) {
    const auto size = Table::record({{"width", 400}, {"height", 300}});
    const Value type = game.names.get("CustomPageView");
    // The same options by place and by record; the record leaves the arrows out and gets none.
    for (const Value& made : {type["New"](size, false, true),
                              type["New"](Table::record({{"view_size", size}, {"is_light", true}}))}) {
        const CustomPageView& view = *made.object<CustomPageView>();
        EXPECT_EQ(view.view_size, (Size{400, 300}));
        EXPECT_EQ(view.lights.size(), 2u);
        EXPECT_FALSE(view.left_btn);
    }
}
