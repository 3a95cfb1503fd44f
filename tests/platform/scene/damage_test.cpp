/*
 * Checks that redrawing only the changed parts of the screen gives the same picture as drawing
 * everything. A player fills a scene with random nodes, then changes up to three of them before
 * each frame. The frame drawn in parts is copied, the scene is marked stale as a whole and drawn
 * again, and the two pictures are compared channel by channel.
 */
#include "core/clock.h"
#include "platform/nodes/clipping_node.h"
#include "platform/nodes/label.h"
#include "platform/nodes/shapes.h"
#include "platform/nodes/sprite.h"
#include "platform/scene/screen.h"

#include <gtest/gtest.h>

#include <random>

using namespace quest;

namespace {

/// Changes a scene at random, as windows that open, move and close do.
struct Player {
    explicit Player(Scene& scene) : scene(scene) {}

    // Both ends are included: upTo(3) gives 0 to 3, so a test for 0 holds about one time in four.
    // The limit must not be -1, which would divide by zero; any() therefore needs at least one
    // node.
    int upTo(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit + 1)); }
    Node& any() { return *nodes[static_cast<size_t>(upTo(static_cast<int>(nodes.size()) - 1))]; }

    void add() {
        const Colour colour = {uint8_t(upTo(255)), uint8_t(upTo(255)), uint8_t(upTo(255)), 200};
        Ref<Node> node = make<ColourLayer>(colour, Size{double(upTo(40)), double(upTo(40))});
        if (upTo(3) == 0) node = make<Label>("變化 abc", 16);
        if (upTo(5) == 0) node = make<ClippingNode>(make<ColourLayer>(Colour(), Size{30, 30}));
        node->setPosition({double(upTo(100)), double(upTo(100))});
        (nodes.empty() || upTo(2) == 0 ? static_cast<Node&>(scene) : any()).addChild(node, upTo(3) - 1);
        // The list owns each node as well, so one that is taken out of the tree can still be
        // changed and put back later.
        nodes.push_back(node);
    }
    void change() {
        // The node may be out of the scene at this moment; changing it then must not disturb the
        // picture either.
        Node& node = any();
        switch (upTo(12)) {
        case 0:
            return node.setPosition({double(upTo(120)) - 10, upTo(1200) / 10.0 - 10});
        case 1:
            return node.setVisible(!node.isVisible());
        case 2:
            return node.setRotation(upTo(360));
        case 3:
            return node.setScale(upTo(20) / 10.0);
        case 4:
            return node.setOpacity(upTo(255));
        case 5:
            return node.setCascadeOpacity(!node.cascadesOpacity());
        case 6:
            return node.setOrder(upTo(4) - 2);
        case 7:
            return node.setGlobalOrder(upTo(2) - 1);
        case 8:
            return node.setFilter(Filter{static_cast<Filter::Kind>(upTo(4)), {255, 0, 0}, 2});
        case 9:
            return node.setFilter(std::nullopt);
        case 10:
            return node.removeFromParent();
        case 11:
            // Also moves a node that still hangs below another one up to the scene.
            return scene.addChild(&node);
        default:
            return node.setContentSize({double(upTo(50)), double(upTo(50))});
        }
    }

    Scene& scene;
    // The fixed seed gives the same changes in each run, so the step number in a failure can be
    // reached again.
    std::mt19937 random{7};
    std::vector<Ref<Node>> nodes;
};

/// The channels of the frame.
std::vector<uint8_t> picture() {
    // Reads the frame as one run of rows, four bytes a pixel: 150 x 150 pixels make 90000 bytes.
    const auto* bytes = reinterpret_cast<const uint8_t*>(theScreen().frame().row(0));
    return {bytes, bytes + 4 * theScreen().frame().width() * theScreen().frame().height()};
}

}

TEST(Damage, DrawingOnlyWhatChangedGivesTheSamePicture) {
    Game game;
    // One unit is 1.5 pixels, so many edges fall between pixels, where areas rounded too tightly
    // would leave traces.
    theScreen().setFrameSize({150, 150});
    theScreen().setDesignSize({100, 100}, ScalePolicy::EXACT_FIT);
    const auto scene = make<Scene>();
    theScreen().run(scene);
    Player player(*scene);
    for (int count = 0; count < 12; ++count) player.add();
    for (int step = 0; step < 500; ++step) {
        for (int count = player.upTo(2); count >= 0; --count) player.change();
        theScreen().draw();
        // This must be a copy, as the second drawing goes into the same frame.
        const std::vector<uint8_t> partly = picture();
        scene->setStale();
        theScreen().draw();
        // Rounding may depend on where a run of pixels starts.
        ASSERT_TRUE(std::ranges::equal(partly, picture(),
                                       [](int one, int other) { return std::abs(one - other) <= 3; }))
            << "at step " << step;
    }
}
