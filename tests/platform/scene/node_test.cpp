/*
 * Checks the rules that nodes keep: the order they are drawn in, where they stand, what they hand
 * down to children, when they enter, leave and are freed, and when they are drawn again. Most
 * tests build a small tree of coloured blocks below the fixture's scene and read pixels or
 * positions from it. The screen has one pixel for each unit, so the expected values follow from
 * plain sums. Two tests at the end make their own game, since they need other screens or handlers.
 */
#include "core/clock.h"
#include "platform/graphics/canvas.h"
#include "platform/scene/screen.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

// Counts how often it is drawn. It fills its area with the default colour, white, so that a pixel
// shows the colour and opacity the node itself lends to its drawing.
struct Block : Node {
    explicit Block(Rect area, Colour colour = {}) {
        setPosition({area.x, area.y});
        setContentSize({area.width, area.height});
        setColour(colour);
    }
    void draw(Canvas& canvas) override {
        ++drawn;
        canvas.fill({0, 0, contentSize().width, contentSize().height}, {});
    }
    int drawn = 0;
};

struct NodeTest : testing::Test {
    NodeTest() {
        theScreen().setFrameSize({20, 20});
        theScreen().setDesignSize({20, 20}, ScalePolicy::EXACT_FIT);
        theScreen().run(scene);
    }
    // Draws before it reads, and turns y around because rows of the frame count from the top.
    Colour at(int x, int y) {
        theScreen().draw();
        return theScreen().frame().pixel(x, 19 - y);
    }

    Game game;
    Ref<Scene> scene = make<Scene>();
};

constexpr Colour RED = {255, 0, 0}, GREEN = {0, 255, 0}, BLUE = {0, 0, 255};

}

TEST_F(NodeTest, DrawsByGlobalThenLocalOrderThenArrival) {
    const auto red = make<Block>(Rect{0, 0, 10, 10}, RED);
    const auto green = make<Block>(Rect{0, 0, 10, 10}, GREEN);
    const auto blue = make<Block>(Rect{0, 0, 5, 5}, BLUE);
    scene->addChild(red);
    scene->addChild(green);
    EXPECT_EQ(at(1, 1), GREEN);
    // The order was 0 before too; setting it still counts as a new arrival.
    red->setOrder(0);
    EXPECT_EQ(at(1, 1), RED) << "set anew, an order brings a node to the front of its equals";
    red->addChild(blue, -1);
    EXPECT_EQ(at(1, 1), RED) << "a negative order lies behind the parent";
    blue->setOrder(0);
    EXPECT_EQ(at(1, 1), BLUE);
    green->setGlobalOrder(1);
    EXPECT_EQ(at(1, 1), GREEN);
    // A negative global order puts green behind the others. Blue ends at 5, so it is red that
    // shows at (8, 8).
    green->setGlobalOrder(-1);
    EXPECT_EQ(at(8, 8), RED);
    red->setVisible(false);
    EXPECT_EQ(at(8, 8), GREEN);
}

TEST_F(NodeTest, PlacesByAnchorScaleAndRotation) {
    const auto parent = make<Block>(Rect{10, 10, 4, 2});
    parent->setAnchor({0.5, 0.5});
    const auto child = make<Block>(Rect{4, 2, 1, 1});
    parent->addChild(child);
    // The parent's middle, (2, 1), stands at (10, 10), so its lower left corner is at (8, 9), and
    // the child's (4, 2) adds up to (12, 11).
    EXPECT_EQ(child->toWorld({0, 0}), (Point{12, 11}));
    parent->setScale(2, 3);
    // Scaling starts from the anchor: the child is (2, 1) away from it, which becomes (4, 3).
    EXPECT_EQ(child->toWorld({0, 0}), (Point{14, 13}));
    EXPECT_EQ(parent->boundingBox(), (Rect{6, 7, 8, 6}));
    parent->setRotation(90); // clockwise: the right side turns down
    // Turned clockwise, the offset (4, 3) becomes (3, -4), which leads to (13, 6).
    EXPECT_NEAR(child->toWorld({0, 0}).x, 13, 1e-9);
    EXPECT_NEAR(child->toWorld({0, 0}).y, 6, 1e-9);
    EXPECT_NEAR(child->toLocal({13, 6}).x, 0, 1e-9);
    EXPECT_TRUE(parent->hits({10, 13}));
    // Lying on its side, the block reaches 3 to each side and 4 up and down, so x = 13.5 is just
    // outside while y = 13 is within.
    EXPECT_FALSE(parent->hits({13.5, 10}));
    child->removeFromParent();
    EXPECT_EQ(child->toWorld({0, 0}), (Point{4, 2}));
}

TEST_F(NodeTest, PassesColourAndOpacityOnWhereTheyCascade) {
    const auto parent = make<Block>(Rect{0, 0, 1, 1}, RED);
    const auto child = make<Block>(Rect{5, 5, 5, 5});
    parent->setOpacity(51);
    parent->addChild(child);
    scene->addChild(parent);
    EXPECT_EQ(at(6, 6), Colour());
    parent->setCascadeOpacity(true);
    // The child is white on black, so an opacity of 51 out of 255 leaves 51 in each channel. The
    // parent's red then takes away the other two.
    EXPECT_EQ(at(6, 6), (Colour{51, 51, 51}));
    parent->setCascadeColour(true);
    EXPECT_EQ(at(6, 6), (Colour{51, 0, 0}));
}

TEST_F(NodeTest, TellsWhenItEntersAndLeavesTheRunningScene) {
    std::string log;
    const auto parent = make<Node>(), child = make<Node>();
    const auto tell = [&](Node& node, std::string name) {
        node.on_enter = [&log, name] { log += "+" + name; };
        node.on_exit = [&log, name] { log += "-" + name; };
    };
    tell(*parent, "p"), tell(*child, "c");
    parent->addChild(child);
    EXPECT_EQ(log, "");
    scene->addChild(parent);
    // Parents enter before their children, and below they leave before them too.
    EXPECT_EQ(log, "+p+c");
    theScreen().run(make<Scene>());
    EXPECT_EQ(log, "+p+c-p-c");
    theScreen().run(scene);
    // A hook may take its own node out again.
    child->on_exit = [&] { parent->removeFromParent(); };
    child->removeFromParent();
    EXPECT_FALSE(parent->isRunning());
    EXPECT_TRUE(scene->children().empty());
}

TEST_F(NodeTest, IsFreedAtTheEndOfTheFrameThatLosesIt) {
    // Handles do not keep their nodes alive. The block below ends the local reference, so
    // afterwards only the scene holds the pair.
    Handle<Node> parent, child;
    {
        const auto made = make<Node>();
        made->addChild(make<Node>());
        parent = made, child = made->children()[0];
        scene->addChild(made);
    }
    theClock().step();
    ASSERT_TRUE(parent);
    parent->removeFromParent();
    EXPECT_TRUE(parent) << "never during a call";
    scene->addChild(parent.get());
    theClock().step();
    ASSERT_TRUE(parent) << "found a new owner in time";
    parent->removeFromParent();
    theClock().step();
    EXPECT_FALSE(parent);
    EXPECT_FALSE(child);
}

TEST_F(NodeTest, DrawsAgainOnlyAfterAChange) {
    const auto block = make<Block>(Rect{0, 0, 5, 5}, RED);
    scene->addChild(block);
    theClock().run(0.1);
    // Six frames have passed, but nothing changed after the first.
    EXPECT_EQ(block->drawn, 1);
    // Setting the values a node already has is no change.
    block->setPosition({0, 0});
    block->setOpacity(255);
    theClock().step();
    EXPECT_EQ(block->drawn, 1);
    block->setPosition({1, 0});
    theClock().step();
    EXPECT_EQ(block->drawn, 2);
}

TEST_F(NodeTest, RefusesToBecomeItsOwnChild) {
    const auto parent = make<Node>(), child = make<Node>();
    parent->addChild(child);
    // A node below itself would make a ring, and walking the tree would not end.
    EXPECT_THROW(child->addChild(parent), Error);
    EXPECT_THROW(child->addChild(child), Error);
    const auto other = make<Node>();
    other->addChild(child, 3, 7);
    EXPECT_EQ(other->childByTag(7), child.get()) << "a child moves to its new parent";
    EXPECT_TRUE(parent->children().empty());
}

TEST_F(NodeTest, ATreeIsNeverDeeperThanTheStack) {
    // One chain grows downwards from the scene, the other upwards by putting a new node above a
    // tree that hangs nowhere; both ways of adding depth must meet the limit.
    Ref<Node> lowest = scene, highest = make<Node>();
    const auto nestFurther = [&] {
        const auto below = make<Node>(), above = make<Node>();
        lowest->addChild(below);
        lowest = below;
        above->addChild(highest);
        highest = above;
    };
    EXPECT_THROW(while (true) nestFurther(), Error);
    EXPECT_THROW(lowest->addChild(highest), Error) << "two trees that are too deep together";
    // The tree is now as deep as it may get, and drawing must still manage it.
    theScreen().draw();
}

TEST(Screen, BringsTheDesignOntoFramesOfAnyShape) {
    struct Case {
        ScalePolicy policy;
        Rect visible;
        Point lower_left;
    };
    // The frame allows scales of 2 across and 4 up. Showing all takes 2, which leaves bars of 100
    // pixels, or 50 units, above and below; going without borders takes 4, so only 50 units of the
    // width are seen, from 25 on.
    for (const Case& expected : {Case{ScalePolicy::EXACT_FIT, {0, 0, 100, 100}, {0, 0}},
                                 Case{ScalePolicy::SHOW_ALL, {0, 0, 100, 100}, {0, -50}},
                                 Case{ScalePolicy::NO_BORDER, {25, 0, 50, 100}, {25, 0}}}) {
        Game game;
        theScreen().setFrameSize({200, 400});
        theScreen().setDesignSize({100, 100}, expected.policy);
        EXPECT_EQ(theScreen().visibleArea(), expected.visible);
        // Points of the frame count from the top, so (0, 400) is its lower left corner.
        EXPECT_EQ(theScreen().toWorld({0, 400}), expected.lower_left);
    }
}

TEST(Node, LeavesTheSceneWithAllBelowItWhateverItsHookRaises) {
    Game game;
    int errors = 0;
    theClock().on_error = [&](const std::exception&) { ++errors; };
    theScreen().run(make<Scene>());
    const auto parent = make<Node>(), child = make<Node>();
    parent->addChild(child);
    // The error goes to the clock's handler and not to the caller, and the removal is carried
    // through to the child.
    parent->on_exit = [] { error("a slip"); };
    theScreen().scene()->addChild(parent);
    parent->removeFromParent();
    EXPECT_EQ(errors, 1);
    EXPECT_FALSE(parent->parent());
    EXPECT_FALSE(child->isRunning());
}
