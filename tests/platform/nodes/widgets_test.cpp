/*
 * Works the widgets with made-up fingers and keys and looks at their state, their callbacks and
 * the pixels they show. The fixture puts each widget into a running scene; touches and keys go in
 * through the global objects, and steps of the clock let the widgets draw, coast and settle.
 * Images are plain colours, so one pixel tells which image is on top. Callbacks write into lists
 * or short strings, which makes both the order and the number of calls part of what is checked.
 */
#include "core/clock.h"
#include "platform/graphics/canvas.h"
#include "platform/nodes/button.h"
#include "platform/nodes/check_box.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/page_view.h"
#include "platform/nodes/progress_bar.h"
#include "platform/nodes/slider.h"
#include "platform/scene/keyboard.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

Image plain(int width, int height, Colour colour) {
    Bitmap bitmap(width, height);
    // The colour is multiplied by its alpha before it goes into the pixels of the bitmap.
    bitmap.fill(premultiplied(colour));
    return make<Texture>(std::move(bitmap));
}

constexpr Colour RED = {255, 0, 0}, GREEN = {0, 255, 0}, BLUE = {0, 0, 255};

struct WidgetsTest : testing::Test {
    Game game;
    Ref<Scene> scene = make<Scene>();

    WidgetsTest() { theScreen().run(scene); }

    template<class T>
    Ref<T> add(Ref<T> node, Point position) {
        node->setPosition(position);
        scene->addChild(node);
        return node;
    }
    // Steps the clock to get a fresh frame, so each look also lets one frame of time pass. Frame
    // rows count from the top: y = 100 reads row 1179.
    Colour seenAt(Point point) {
        theClock().step();
        return theScreen().frame().pixel(static_cast<int>(point.x), 1279 - static_cast<int>(point.y));
    }
    /// A finger that moves for a while and is then lifted.
    void drag(Point from, Point by, int frames = 10) {
        theTouches().begin(from);
        for (int frame = 1; frame <= frames; ++frame) {
            // Time passes before each move, so the number of frames sets the speed: 100 units in
            // 10 frames are 10 a frame. The finger is lifted right after the last move, while it
            // still has that speed.
            theClock().step();
            theTouches().move(from + by * (double(frame) / frames));
        }
        theTouches().end(from + by);
    }
};

}

TEST_F(WidgetsTest, ButtonShowsItsState) {
    const auto button =
        add(make<Button>(plain(40, 20, RED), plain(40, 20, GREEN), plain(40, 20, BLUE)), {100, 100});
    EXPECT_EQ(seenAt({100, 100}), RED);
    theTouches().begin({100, 100});
    EXPECT_EQ(seenAt({100, 100}), GREEN);
    // The button reaches from x 80 to 120, so at 200 the finger is off it and the button no longer
    // looks pressed, though the touch goes on.
    theTouches().move({200, 100});
    EXPECT_EQ(seenAt({100, 100}), RED);
    theTouches().end({200, 100});
    button->setEnabled(false);
    EXPECT_EQ(seenAt({100, 100}), BLUE);
    theTouches().begin({100, 100});
    EXPECT_EQ(seenAt({100, 100}), BLUE);
    // Without an image for the disabled state, the normal one is shown in grey; the button is
    // still disabled from above.
    button->setImages(plain(40, 20, RED));
    const Colour grey = seenAt({100, 100});
    EXPECT_EQ(grey.r, grey.g);
    EXPECT_EQ(grey.g, grey.b);

    button->setImages(plain(60, 30, RED));
    EXPECT_EQ(button->contentSize(), (Size{60, 30}));
    // Up to here the size followed the image. Once a size is set, later images are fitted into it,
    // and the title stays in its middle.
    button->setContentSize({100, 50});
    button->setImages(plain(40, 20, RED));
    EXPECT_EQ(button->contentSize(), (Size{100, 50}));
    EXPECT_EQ(button->title().position(), (Point{50, 25}));
}

TEST_F(WidgetsTest, CheckBoxAndSliderFollowTheFinger) {
    const auto box = add(make<CheckBox>(plain(40, 40, RED), plain(20, 20, GREEN)), {100, 100});
    std::vector<double> heard;
    box->on_change = [&](bool selected) { heard.push_back(selected); };
    theTouches().tap({100, 100});
    EXPECT_EQ(seenAt({100, 100}), GREEN);
    theTouches().tap({100, 100});
    EXPECT_EQ(seenAt({100, 100}), RED);
    // Only a finger is reported; a change made by code is not, so the list keeps its two entries.
    box->setSelected(true);
    EXPECT_EQ(heard, (std::vector<double>{1, 0}));

    const auto slider =
        add(make<Slider>(plain(200, 10, RED), plain(200, 10, GREEN), plain(20, 20, BLUE)), {200, 300});
    heard.clear();
    slider->on_slide = [&](int percent) { heard.push_back(percent); };
    // The slider spans x 100 to 300, so 150 is 25 percent, 151 is 25.5 and rounds to 26, and 201
    // rounds to 51. Beyond the end it stops at 100, and lifting the finger there adds no call.
    theTouches().begin({150, 300});
    theTouches().move({151, 300});
    theTouches().move({201, 300});
    theTouches().move({900, 300});
    theTouches().end({900, 300});
    EXPECT_EQ(heard, (std::vector<double>{25, 26, 51, 100}));
    slider->setPercent(50);
    EXPECT_EQ(seenAt({150, 300}), GREEN);
    EXPECT_EQ(seenAt({200, 300}), BLUE);
    EXPECT_EQ(seenAt({250, 300}), RED);
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(WidgetsTest, NineSliceSpriteKeepsItsSizeWithAnotherImage) {
    Sprite sprite(plain(40, 20, RED));
    sprite.setImage(plain(30, 10, RED));
    EXPECT_EQ(sprite.contentSize(), (Size{30, 10}));
    sprite.setNineSlice(true);
    sprite.setContentSize({100, 50});
    sprite.setImage(plain(40, 20, RED));
    EXPECT_EQ(sprite.contentSize(), (Size{100, 50}));
}

TEST_F(WidgetsTest, ProgressBarShowsItsPart) {
    const auto bar = add(make<ProgressBar>(plain(100, 40, RED)), {100, 100});
    const auto shown = [&](Point point) { return seenAt(point) == RED; };
    bar->setPercent(30);
    // The bar spans x 50 to 150, so 30 percent fills it up to 80, or from 120 on when it grows
    // from the right.
    EXPECT_TRUE(shown({78, 100}));
    EXPECT_FALSE(shown({82, 100}));
    bar->setGrowth({1, 0});
    EXPECT_FALSE(shown({118, 100}));
    EXPECT_TRUE(shown({122, 100}));
    // The second argument turns the growth upright: 30 percent of the height of 40 is 12, so the
    // bar is filled from y 80 to 92.
    bar->setGrowth({0, 0}, {0, 1});
    EXPECT_TRUE(shown({100, 90}));
    EXPECT_FALSE(shown({100, 94}));
    bar->runAction(act::progressTo(1, 90));
    theClock().run(0.5);
    EXPECT_NEAR(bar->percent(), 60, 2);
    theClock().run(0.6);
    EXPECT_EQ(bar->percent(), 90);
}

TEST_F(WidgetsTest, ScrollViewCoastsAndComesBack) {
    const auto view = add(make<ScrollView>(Size{200, 300}), {100, 100});
    int moves = 0;
    std::vector<ScrollView::Edge> bounces;
    view->setInnerSize({200, 2000});
    // The list starts at its top: the content hangs down by 300 - 2000 = -1700, and at 0 its
    // bottom is shown.
    EXPECT_EQ(view->content().position(), (Point{0, -1700}));
    view->on_scroll = [&] { ++moves; };
    view->on_bounce = [&](ScrollView::Edge edge) { bounces.push_back(edge); };

    drag({200, 200}, {50, 100});
    EXPECT_NEAR(view->content().position().y, -1600, 15);
    // The finger also moved 50 sideways, but the content is no wider than the view and stays in
    // its column.
    EXPECT_EQ(view->content().position().x, 0);
    EXPECT_GT(moves, 5);
    theClock().run(3);
    // The finger gave only 100, to about -1600; the rest is the coasting after it was lifted.
    EXPECT_GT(view->content().position().y, -1450);
    EXPECT_FALSE(view->isScrolling());

    drag({200, 350}, {0, -2000});
    theClock().run(3);
    EXPECT_EQ(view->content().position().y, -1700);
    view->scrollToPercentVertical(100);
    // At the bottom already, the content can still be pulled past its edge. Once let go it returns
    // to 0 and reports one bounce.
    drag({200, 200}, {0, 100}, 30);
    EXPECT_GT(view->content().position().y, 20);
    theClock().run(1);
    EXPECT_EQ(view->content().position().y, 0);
    EXPECT_EQ(bounces, (std::vector{ScrollView::TOP, ScrollView::BOTTOM}));

    // Half of the way from -1700 to 0 is -850. With a time given, the list moves there and counts
    // as scrolling until it arrives.
    view->scrollToPercentVertical(50, 0.5);
    theClock().run(0.25);
    EXPECT_TRUE(view->isScrolling());
    theClock().run(0.3);
    EXPECT_EQ(view->content().position().y, -850);
}

TEST_F(WidgetsTest, ScrollViewTakesDragsFromItsButtons) {
    const auto view = add(make<ScrollView>(Size{200, 300}), {100, 100});
    view->setInnerSize({200, 1000});
    std::string log;
    const auto button = make<Button>(plain(200, 1000, RED));
    button->setAnchor({0, 0});
    // One letter for each phase: begin, move, end and cancel.
    button->on_touch = [&](Node&, Touch& touch) { log += "bmec"[touch.phase]; };
    view->content().addChild(button);

    theTouches().tap({200, 200});
    EXPECT_EQ(log, "be");
    drag({200, 200}, {0, 100});
    // Once the drag counts as scrolling, the view takes the touch over and the button hears a
    // cancel, so it does not act as if it had been tapped.
    EXPECT_EQ(log.back(), 'c');
    EXPECT_TRUE(view->isScrolling());
    log.clear();
    theTouches().tap({200, 200}); // only stops the list
    EXPECT_EQ(log.find('e'), std::string::npos);
    EXPECT_FALSE(view->isScrolling());
    log.clear();
    // The drag has lifted the button past y = 450, but the view ends at 100 + 300 = 400, and a
    // touch outside it must not reach the button.
    theTouches().tap({200, 450}); // the button reaches beyond the view
    drag({200, 200}, {100, 0});
    // The view scrolls only up and down here, so a sideways drag stays with the button. The log
    // starting with "bmm" also shows that the tap before left nothing in it.
    EXPECT_EQ(log.substr(0, 3), "bmm");
}

TEST_F(WidgetsTest, PageViewRestsOnAPage) {
    const auto view = add(make<PageView>(Size{300, 200}), {100, 100});
    std::vector<size_t> turned;
    view->on_turn = [&] { turned.push_back(view->currentPage()); };
    for (int page = 0; page < 3; ++page) view->addPage(make<Layout>(Size{300, 200}));
    // A slow drag over a third of the page falls back to it. The next one is shorter but quick,
    // and that turns the page.
    drag({300, 200}, {-100, 0}, 60);
    theClock().run(1);
    EXPECT_EQ(view->content().position().x, 0);
    drag({300, 200}, {-80, 0}, 5);
    theClock().run(1);
    EXPECT_EQ(view->content().position().x, -300);
    drag({150, 200}, {200, 0}, 60);
    theClock().run(1);
    view->scrollToPage(2);
    // Pages count from 0, so there is no page 3; the call leaves the way to page 2 as it is.
    view->scrollToPage(3);
    theClock().run(1);
    EXPECT_EQ(view->content().position().x, -600);
    EXPECT_EQ(turned, (std::vector<size_t>{1, 0, 2}));
    // Pages take the new width, and the view stays on page 2: 2 x 200 = 400.
    view->setContentSize({200, 200});
    EXPECT_EQ(view->content().position().x, -400);
    EXPECT_EQ(view->page(1)->position().x, 200);
    view->removePage(2);
    EXPECT_EQ(view->currentPage(), 1u);
    const Node* shown = view->page(1);
    // A page before the shown one goes, so the index drops from 1 to 0 while the same page stays
    // in view.
    view->removePage(0);
    EXPECT_EQ(view->page(view->currentPage()), shown);
    view->removeAllPages();
    EXPECT_EQ(view->currentPage(), 0u);
}

TEST_F(WidgetsTest, EditBoxTakesWhatIsTyped) {
    const auto box = add(make<EditBox>(Size{300, 40}), {200, 100});
    std::string log;
    box->on_event = [&](EditBox&, EditBox::Event event) { log += "bcer"[event]; };
    // Characters are counted, not bytes: each Chinese one takes three bytes in UTF-8.
    box->setMaxLength(4);
    box->placeholder().setText("名稱");
    theKeyboard().type("nobody listens");
    theTouches().tap({200, 100});
    theKeyboard().compose("ㄓ");
    // The line break is dropped, which leaves three characters. The cursor then steps before the
    // last one, and backspace takes the "a".
    theKeyboard().type("戰a\n士");
    theKeyboard().press(KEY_LEFT);
    theKeyboard().press(KEY_BACKSPACE);
    // Two characters are there and four are allowed, so only the first two of these go in, at the
    // cursor.
    theKeyboard().type("鬥bcd");
    EXPECT_EQ(box->text(), "戰鬥b士");
    theKeyboard().press(KEY_HOME);
    theKeyboard().press(KEY_DELETE);
    EXPECT_EQ(box->text(), "鬥b士");
    // Typing twice and deleting twice make four changes; the composed sign, not yet settled, makes
    // none.
    EXPECT_EQ(log, "bcccc");
    theKeyboard().press(KEY_ENTER);
    EXPECT_EQ(log, "bcccce"
                   "r");
    EXPECT_FALSE(box->isFocused());

    box->focus();
    theTouches().tap({600, 600});
    EXPECT_FALSE(box->isFocused());
    box->focus();
    // Leaving the scene gives up the focus as well, so keys pressed later no longer reach the box.
    box->removeFromParent();
    EXPECT_FALSE(box->isFocused());
    theKeyboard().type("x");
    EXPECT_EQ(box->text(), "鬥b士");
}
