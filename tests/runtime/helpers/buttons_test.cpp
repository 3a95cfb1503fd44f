/*
 * Plays touches and moves the clock by hand to check tap handling, node search, red points and
 * ready-made motions. The fixture puts one node on a running scene, and the tests call the helpers
 * on it, either directly or by the names under which they are published in game.names. Motions and
 * tap intervals are then read off after a given stretch of clock time.
 */
#include "runtime/fixture.h"

#include "platform/scene/screen.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/marks.h"
#include "runtime/helpers/motions.h"
#include "runtime/helpers/node_search.h"

using namespace quest;

namespace {

struct ButtonsTest : RuntimeTest {
    ButtonsTest() {
        theScreen().run(scene);
        // Gives the bare node an area, so that touches at (50, 50) hit it.
        node->setContentSize({100, 100});
        scene->addChild(node);
    }
    // Counts the callbacks that play causes. The listener is taken off before returning, since it
    // refers to the local count.
    int taps(const TapOptions& options, const std::function<void()>& play) {
        int count = 0;
        registerButtonEventListener(
            node.get(), [&](auto&&...) { ++count; }, options);
        play();
        node->on_touch = nullptr;
        return count;
    }

    Ref<Scene> scene = make<Scene>();
    Ref<Node> node = make<Node>();
};

}

TEST_F(ButtonsTest, TapsCountUnlessTheyAreDragsOrTooQuick) {
    const auto drag = [](double distance) {
        return [distance] {
            theTouches().begin({50, 50});
            theTouches().end({50 - distance, 50});
        };
    };
    // With ignore_drag a finger may move by 20 and still tap, while 21 makes it a drag. Without
    // the option the distance does not matter.
    EXPECT_EQ(taps({}, drag(21)), 1);
    EXPECT_EQ(taps({.ignore_drag = true}, drag(21)), 0);
    EXPECT_EQ(taps({.ignore_drag = true}, drag(20)), 1);

    const auto twice = [](double pause) {
        return [pause] {
            // Ten seconds set the first tap apart from those of the case before, so that just the
            // pause decides whether the second one counts.
            theClock().run(10);
            theTouches().tap({50, 50});
            theClock().run(pause);
            theTouches().tap({50, 50});
        };
    };
    EXPECT_EQ(taps({.interval = 0.5}, twice(0.3)), 1);
    EXPECT_EQ(taps({.interval = 0.5}, twice(0.6)), 2);
    EXPECT_EQ(taps({}, twice(0)), 2);
}

TEST_F(ButtonsTest, ByNameTheCallbackGetsParameterNodeAndTouch) {
    std::vector<Value> got;
    const auto callback =
        makeFunction([&](Args arguments) { got.assign(arguments.begin(), arguments.end()); });
    game.names.get("registerButtonEventListener")(node, callback, true, false, "item 7", 2);
    theTouches().begin({50, 50});
    theClock().run(0.1);
    // While held down, the button grows to 1.1 times the scale given as the last argument: 2 * 1.1
    // = 2.2. After the release it settles at 2.
    EXPECT_DOUBLE_EQ(node->scaleX(), 2.2);
    theTouches().end({50, 50});
    ASSERT_EQ(got.size(), 3);
    EXPECT_EQ(got[0], Value("item 7"));
    EXPECT_EQ(got[1], Value(node));
    EXPECT_EQ(got[2]["position"]["x"], Value(50));
    theClock().run(0.3);
    EXPECT_DOUBLE_EQ(node->scaleX(), 2);
}

TEST_F(ButtonsTest, TheNearestNodeIsFound) {
    const auto add = [](Node& parent, std::string_view name, int tag) {
        const auto child = make<Node>();
        child->setName(name);
        child->setTag(tag);
        parent.addChild(child);
        return child;
    };
    const auto first = add(*node, "first", 1), second = add(*node, "second", 2);
    // This match lies deeper but comes first in child order, so a depth-first search would return
    // it instead of the nearer one.
    add(*add(*first, "middle", 3), "wanted", 4);
    const auto near = add(*second, "wanted", 4);
    EXPECT_EQ(findNodeByName(node.get(), "wanted"), near.get());
    EXPECT_EQ(findNodeByTag(node.get(), 4), near.get());
    EXPECT_EQ(findNodeByName(near.get(), "wanted"), near.get());
    EXPECT_EQ(findNodeByName(node.get(), "missing"), nullptr);
    EXPECT_EQ(findNodeByName(nullptr, "wanted"), nullptr);
}

TEST_F(ButtonsTest, ANodeHasOneRedPoint) {
    addRedPointToNodeByStatus(node.get(), false);
    EXPECT_TRUE(node->children().empty());
    addRedPointToNodeByStatus(node.get(), true, {.x = -5, .y = 2, .kind = 2});
    // The second call neither adds a dot nor moves the first. On a node of 100 by 100 the offsets
    // -5 and 2 give 100 - 5 = 95 and 100 + 2 = 102.
    addRedPointToNodeByStatus(node.get(), true);
    ASSERT_EQ(node->children().size(), 1);
    const Node& dot = *node->children()[0];
    EXPECT_EQ(dot.position(), (Point{95, 102}));
    EXPECT_EQ(dot.scaleX(), 1);
    EXPECT_EQ(node->get("red_point"), Value(node->children()[0]));
    // Hiding keeps the dot among the children, which is why the reference can still be used below.
    addRedPointToNodeByStatus(node.get(), false);
    EXPECT_FALSE(dot.isVisible());
    game.names.get("addRedPointToNodeByStatus")(node, 1);
    EXPECT_FALSE(dot.isVisible()) << "only true shows it";
}

TEST_F(ButtonsTest, HighlightsGoOnAndPanelsComeToRest) {
    breatheShineAction2(node.get());
    // The late readings show that the fading repeats: 0 after 9.9 s and 255 one second later.
    theClock().run(9.9);
    EXPECT_EQ(node->opacity(), 0);
    theClock().run(1);
    EXPECT_EQ(node->opacity(), 255);
    // Each opening starts from whatever the motion before it left on the node. It must make the
    // node invisible before the clock moves and be finished within 0.4 s.
    for (const auto open :
         {commonOpenActionLeftMove, commonOpenActionRightMove, commonOpenActionCentreScale}) {
        open(node.get());
        EXPECT_EQ(node->opacity(), 0);
        theClock().run(0.4);
        EXPECT_EQ(node->position(), (Point{360, 0}));
        EXPECT_EQ(node->opacity(), 255);
        EXPECT_EQ(node->scaleX(), 1);
    }
    breatheShineAction4(node.get());
    theClock().run(0.5);
    // The swing is lowest after 0.5 s and highest after 1.5 s; the tolerance allows for frames
    // that miss the turning point.
    EXPECT_NEAR(node->position().y, -10, 0.5);
    theClock().run(1);
    EXPECT_NEAR(node->position().y, 10, 0.5);
}
