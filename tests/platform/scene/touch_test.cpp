/*
 * Drives simulated touches through small scenes and checks which nodes hear of them, in what order
 * and with which ending. Nodes made by the fixture write their name and a phase letter (b, m, e or
 * c) into one shared log. A test sends touches, then takes the log, which also empties it for the
 * next check.
 */
#include "core/clock.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

/// Takes a touch over once the finger has moved ten units, as a scroll view does.
struct Scroller : Node {
    // Exactly ten units are not enough: a touch begun at y 45 stays with the cell at 40 and goes
    // to the view at 30.
    bool takesOver(const Touch& touch) override { return std::abs(touch.position.y - touch.start.y) > 10; }
    bool showsBelow(Point world) const override { return hits(world); }
};

struct TouchTest : testing::Test {
    // Members are built before this body runs, so the scene exists by now.
    TouchTest() { theScreen().run(scene); }

    template<class T = Node>
    Ref<T> add(std::string name, Rect area, Node* parent = nullptr) {
        const auto node = make<T>();
        node->setPosition({area.x, area.y});
        node->setContentSize({area.width, area.height});
        node->setTouchEnabled(true);
        node->on_touch = [this, name](Node&, Touch& touch) { log += name + "bmec"[touch.phase] + " "; };
        (parent ? parent : scene.get())->addChild(node);
        return node;
    }
    std::string taken() { return std::exchange(log, ""); }

    // Members are destroyed in reverse order, so the game outlives the scene.
    Game game;
    Ref<Scene> scene = make<Scene>();
    std::string log;
};

}

TEST_F(TouchTest, ReachTheNodeDrawnLastAndThoseItLetsThemThroughTo) {
    const auto below = add("B", {0, 0, 100, 100}), above = add("A", {0, 0, 100, 100});
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "Ab Ae ");
    above->setSwallowTouches(false);
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "Ab Bb Ae Be ");
    // A higher order puts B on top, and since B swallows touches, A hears nothing although it lets
    // them through.
    below->setOrder(1);
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "Bb Be ");
    // The global order outranks the order among siblings, so A is on top again.
    above->setGlobalOrder(1);
    below->setVisible(false);
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "Ab Ae ");
    above->setEnabled(false);
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "");
}

TEST_F(TouchTest, MissWhatIsScaledToNothing) {
    const auto node = add("A", {0, 0, 100, 100});
    node->setScale(0);
    // At scale 0 the whole node shrinks into this point, which still must not count as a hit.
    theTouches().tap({0, 0});
    theTouches().tap({50, 50});
    EXPECT_EQ(taken(), "");
}

TEST_F(TouchTest, StayWithTheirNodeAndEndOnlyOnIt) {
    add("A", {0, 0, 10, 10});
    theTouches().begin({5, 5});
    theTouches().move({50, 50});
    theTouches().end({50, 50});
    EXPECT_EQ(taken(), "Ab Am Ac ");
    theTouches().begin({5, 5});
    theTouches().move({50, 50});
    // Coming back before the end is enough for e instead of c, and the far corner still belongs to
    // the node.
    theTouches().end({10, 10});
    EXPECT_EQ(taken(), "Ab Am Ae ");
    theTouches().end({5, 5});
    EXPECT_EQ(taken(), "") << "no touch ends that never began";
}

TEST_F(TouchTest, CanBeDeclined) {
    add("B", {0, 0, 10, 10});
    add("A", {0, 0, 10, 10})->on_touch = [&](Node&, Touch& touch) { touch.decline(); };
    theTouches().tap({5, 5});
    EXPECT_EQ(taken(), "Bb Be ");
}

TEST_F(TouchTest, AreTakenOverByAScrollingParent) {
    const auto view = add<Scroller>("V", {0, 0, 50, 50});
    const auto cell = add("C", {0, 40, 50, 50}, view.get());
    // The cell reaches from 40 to 90 but the view ends at 50, so 60 hits the cell in a place that
    // is hidden.
    theTouches().tap({5, 60});
    EXPECT_EQ(taken(), "") << "what the view doesn't show can't be touched";
    theTouches().begin({5, 45});
    theTouches().move({5, 40});
    theTouches().move({5, 30});
    theTouches().move({5, 20});
    theTouches().end({5, 20});
    // The move to 30 cancels the cell, begins the view and moves it at once.
    EXPECT_EQ(taken(), "Cb Cm Cc Vb Vm Vm Ve ");
    cell->setSwallowTouches(false);
    theTouches().begin({5, 45});
    theTouches().move({5, 30});
    theTouches().end({5, 30});
    // The view had its b at the start, so the takeover brings no second one.
    EXPECT_EQ(taken(), "Cb Vb Cc Vm Ve ");
}

TEST_F(TouchTest, SurviveWhatTheirHandlersDo) {
    std::string errors;
    theClock().on_error = [&](const std::exception& error) { errors += error.what(); };
    const auto node = add("A", {0, 0, 10, 10});
    node->on_touch = [&](Node& node, Touch&) {
        node.removeFromParent();
        error("failed");
    };
    theTouches().begin({5, 5});
    theClock().step();
    theTouches().move({6, 6});
    theTouches().end({6, 6});
    // A second call of the handler would make this "failedfailed".
    EXPECT_EQ(errors, "failed");
}
