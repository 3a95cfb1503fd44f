/*
 * Checks a CustomButton made by createButton(): its captions, its size, its reaction to touches,
 * its red point and its grey state. The fixture puts a fresh button on the UI layer at 300, 300,
 * and the tests either call its methods or touch the screen at that place. Several of them change
 * a state and then change it back, since what was set before, such as the caption's colour, has to
 * return.
 */
#include "window/fixture.h"

#include "runtime/device/audio_manager.h"
#include "window/widgets/custom_button.h"

using namespace quest;

namespace {

struct CustomButtonTest : WindowTest {
    CustomButtonTest() { ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG).addChild(button); }

    // No size is given; the button comes out 160 by 64, which the red point test counts on.
    Ref<CustomButton> button = createButton(
        {.label = "領取", .x = 300, .y = 300, .normal = "button_yellow", .colour = Colour{10, 20, 30}});
};

}

TEST_F(CustomButtonTest, ShowsOneCaptionAtATime) {
    EXPECT_EQ(button->getSize(), (Size{160, 64}));
    EXPECT_EQ(button->getLabel()->textColour(), (Colour{10, 20, 30}));
    // Names each caption that shows, so two at once would give "text image " and fail. The image
    // and rich captions may be null, so they are tested before use.
    const auto shown = [&] {
        std::string all;
        if (button->btn_label->isVisible()) all += "text ";
        if (button->btn_image_label && button->btn_image_label->isVisible()) all += "image ";
        if (button->rich_label && button->rich_label->isVisible()) all += "rich ";
        return all;
    };
    EXPECT_EQ(shown(), "text ");
    button->setImageLabel("common_1093", 1, LOADTEXT_TYPE_PLIST);
    EXPECT_EQ(shown(), "image ");
    button->setRichText({.text = "<div fontcolor=#ff0000>100</div>"});
    EXPECT_EQ(shown(), "rich ");
    button->setBtnLabel("again");
    EXPECT_EQ(shown(), "text ");
    EXPECT_EQ(button->getLabel()->textColour(), (Colour{10, 20, 30}));
}

TEST_F(CustomButtonTest, GrowsWithItsSizeAndStaysCentred) {
    // Larger first and then smaller, so a button that could grow but not shrink would fail. At 300
    // by 80 the inner button's centre is at 150, 40.
    for (const Size size : {Size{300, 80}, Size{100, 40}}) {
        button->setSize(size);
        EXPECT_EQ(button->getSize(), size);
        EXPECT_EQ(button->getButton()->contentSize(), size);
        EXPECT_EQ(button->getButton()->position(), (Point{size.width / 2, size.height / 2}));
    }
}

TEST_F(CustomButtonTest, SwellsCallsBackAndThenClicks) {
    Calls calls;
    const auto sounds = [] { return AudioManager::getInstance().effect_list.size(); };
    button->addTouchEventListener([&](Node&, const Touch& touch) {
        calls.push_back(std::to_string(touch.phase));
        // Runs at both the beginning and the end of the touch, so no sound may have started before
        // either call.
        EXPECT_EQ(sounds(), 0u);
    });
    theTouches().begin({300, 300});
    // Gives the swelling time to start, as the scale is animated.
    theClock().run(0.1);
    EXPECT_GT(button->scaleX(), 1);
    theTouches().end({300, 300});
    settle();
    EXPECT_EQ(button->scaleX(), 1);
    EXPECT_EQ(calls, (Calls{std::to_string(Touch::BEGAN), std::to_string(Touch::ENDED)}));

    button->addTouchEventListener([](Node&, const Touch&) {}, true);
    theTouches().begin({300, 300});
    theClock().run(0.1);
    EXPECT_EQ(button->scaleX(), 1) << "without the press effect";
    // Ends the touch without a tap, so the next one starts clean.
    theTouches().cancel();
    // The button deletes itself from inside its own listener, and the tap that is being handled
    // has to cope with that.
    button->addTouchEventListener([&](Node&, const Touch&) { button->DeleteMe(); });
    tap(button);
}

TEST_F(CustomButtonTest, ARedPointMayHaveANumber) {
    const auto shown = [&]() -> std::string {
        if (!button->red_point->isVisible()) return "none";
        return button->red_num && button->red_num->isVisible() ? button->red_num->text() : "point";
    };
    button->showRedPoint(true);
    EXPECT_EQ(shown(), "point");
    // The point sits flush in the upper right corner of the 160 by 64 button.
    EXPECT_EQ(button->red_point->boundingBox().right(), 160);
    EXPECT_EQ(button->red_point->boundingBox().top(), 64);
    // 120 is shown in full and not shortened.
    for (const double number : {5.0, 120.0}) {
        button->showRedPoint(true, {.number = number});
        EXPECT_EQ(shown(), toText(number));
    }
    // Without a number, the 120 from before must not stay visible.
    button->showRedPoint(true);
    EXPECT_EQ(shown(), "point");
    // Hiding wins over a number given with it.
    button->showRedPoint(false, {.number = 5});
    EXPECT_EQ(shown(), "none");
}

TEST_F(CustomButtonTest, GreyButtonsMayStillBeTapped) {
    int taps = 0;
    // Counts the end of a touch alone, so one tap adds 1 and not 2.
    button->addTouchEventListener([&](Node&, const Touch& touch) { taps += touch.phase == Touch::ENDED; });
    button->setGrayAndUnClick(true, {.stops_touches = FALSE});
    EXPECT_TRUE(button->getLabel()->filter());
    // While grey, the caption falls back to the default colour; its own one is put back when the
    // grey is lifted.
    EXPECT_EQ(button->getLabel()->textColour(), Colour());
    tap(button);
    EXPECT_EQ(taps, 1);
    button->setGrayAndUnClick(true);
    tap(button);
    EXPECT_EQ(taps, 1);
    button->setGrayAndUnClick(false);
    tap(button);
    EXPECT_EQ(taps, 2);
    EXPECT_FALSE(button->getLabel()->filter());
    EXPECT_EQ(button->getLabel()->textColour(), (Colour{10, 20, 30}));

    button->setLabelColor({200, 0, 0});
    // Changes the tint behind the button's back. Lifting the grey then restores the colour from
    // setLabelColor(), even though the button wasn't grey.
    button->getLabel()->setColour({});
    button->setGrayAndUnClick(false);
    EXPECT_EQ(button->getLabel()->colour(), (Colour{200, 0, 0})) << "its tint comes back too";
}
