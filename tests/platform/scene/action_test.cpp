/*
 * Runs actions on one node in a running scene and moves the clock by hand, at 60 frames a second.
 * Steps that should happen at a certain moment write a letter into the log, so its text shows both
 * order and number. The tests cover sequences, repeats, stopping from outside and from within,
 * nodes that leave the scene, and errors in callbacks. The scheduler is tested alongside, as it is
 * driven by the same clock.
 */
#include "core/clock.h"
#include "platform/scene/action.h"
#include "platform/scene/scheduler.h"
#include "platform/scene/screen.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

struct ActionTest : testing::Test {
    ActionTest() {
        theScreen().run(make<Scene>());
        theScreen().scene()->addChild(node);
    }
    auto note(std::string text) {
        return act::call([this, text] { log += text; });
    }

    Game game;
    Ref<Node> node = make<Node>();
    std::string log;
};

}

TEST_F(ActionTest, FollowEachOtherOnTime) {
    node->runAction(act::sequence(
        {act::moveTo(0.1, {10, 20}), act::moveBy(0.1, {0, 5}), act::moveTo(0.1, {10, 20}), note("!")}));
    theClock().run(0.1);
    EXPECT_EQ(node->position(), (Point{10, 20}));
    theClock().run(0.1);
    EXPECT_EQ(node->position(), (Point{10, 25}));
    EXPECT_EQ(log, "");
    theClock().run(0.1);
    EXPECT_EQ(node->position(), (Point{10, 20}));
    EXPECT_EQ(log, "!");
}

TEST_F(ActionTest, KeepTheirPaceAfterOthersWereStopped) {
    node->runAction(act::delay(1));
    node->stopAllActions();
    node->runAction(act::moveBy(1, {100, 0}));
    // Half of the second is over, so half of the way is done: the action stopped before must not
    // shift the start of this one.
    theClock().run(0.5);
    EXPECT_NEAR(node->position().x, 50, 2);
}

TEST_F(ActionTest, RunTogetherAndRepeat) {
    node->runAction(act::spawn({act::fadeTo(0.2, 0), act::scaleTo(0.1, 3, ease::backOut)}));
    node->runAction(act::repeat(act::sequence({act::delay(0.05), note("a")}), 3));
    const auto forever = act::repeatForever(note("."));
    forever->tag = 5;
    node->runAction(forever);
    theClock().run(0.1);
    EXPECT_EQ(node->scaleX(), 3);
    EXPECT_NEAR(node->opacity(), 128, 1);
    // In six frames the endless note adds one dot each, though it takes no time itself. The "a"
    // falls due in the third and the sixth frame and comes before the dot, as its action was
    // started earlier.
    EXPECT_EQ(log, "..a...a.");
    node->stopActionByTag(5);
    theClock().run(1);
    EXPECT_EQ(node->opacity(), 0);
    EXPECT_EQ(log, "..a...a.a");
}

TEST_F(ActionTest, EndWithTheirNodeOrWhenStoppedFromWithin) {
    node->runAction(
        act::sequence({act::delay(0.05), act::call([&] { node->stopAllActions(); }), note("late")}));
    theClock().run(1);
    EXPECT_EQ(log, "");

    node->runAction(act::sequence({act::delay(0.05), note("removed")}));
    node->removeFromParent();
    theScreen().scene()->addChild(node);
    theClock().run(1);
    EXPECT_EQ(log, "");

    node->runAction(act::sequence({act::delay(0.05), note("kept")}));
    // With false the node keeps its actions while it is away; the plain call above dropped them.
    node->removeFromParent(false);
    theClock().run(1);
    EXPECT_EQ(log, "") << "out of the scene an action waits";
    theScreen().scene()->addChild(node);
    theClock().run(1);
    EXPECT_EQ(log, "kept");
}

TEST_F(ActionTest, CanBeRunAgainAfterTheyWereStopped) {
    const auto action =
        act::sequence({act::repeat(act::sequence({act::delay(0.05), note("a")}), 2), note("b")});
    node->runAction(action);
    theClock().run(0.05);
    node->stopAction(action.get());
    // Run again, the action starts from the beginning, its count of repeats included: one "a" from
    // the first run, then two and the "b".
    node->runAction(action);
    theClock().run(1);
    EXPECT_EQ(log, "aaab");
}

TEST_F(ActionTest, GoOnAfterAnErrorInACallback) {
    std::string errors;
    theClock().on_error = [&](const std::exception& error) { errors += error.what(); };
    node->runAction(act::sequence({act::call([] { error("oops"); }), note("next")}));
    theScheduler().schedule([](double) { error("!"); });
    theClock().step();
    // Scheduled calls come before the actions of a frame. Each error is handed to the clock's
    // handler, and the sequence goes on to its next step.
    EXPECT_EQ(errors, "!oops");
    EXPECT_EQ(log, "next");
}

TEST_F(ActionTest, SchedulerCallsAtIntervalsOfItsOwnTime) {
    int frames = 0, tenths = 0, once = 0;
    theScheduler().schedule([&](double) { ++frames; });
    const auto id = theScheduler().schedule([&](double) { ++tenths; }, 0.1);
    theScheduler().once(0.5, [&] {
        ++once;
        theScheduler().unschedule(id);
        theScheduler().once(0, [&] { ++once; });
    });
    theScheduler().setTimeScale(0.5);
    // At half speed 0.9 seconds count as 0.45, enough for four tenths, while the call without an
    // interval still comes in each of the 54 frames.
    theClock().run(0.9);
    EXPECT_EQ(frames, 54);
    EXPECT_EQ(tenths, 4);
    EXPECT_EQ(once, 0);
    // Now its time is 0.5: the fifth tenth still runs before the single call that ends the series.
    theClock().run(0.1);
    EXPECT_EQ(tenths, 5);
    EXPECT_EQ(once, 1) << "what starts in a frame runs in the next";
    theClock().run(1);
    EXPECT_EQ(tenths, 5);
    EXPECT_EQ(once, 2);
}
