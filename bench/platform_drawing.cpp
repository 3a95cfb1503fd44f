/*
 * Times painting of whole windows, of a scene where one icon turns, and of a tree of empty nodes.
 * The helpers build scenes from sheet frames, labels and buttons, and the Windows fixture puts
 * them on the screen. From there the loops change or mark something and call draw(), while the
 * empty tree is rendered straight to a small canvas.
 */
#include "core/clock.h"
#include "platform/graphics/canvas.h"
#include "platform/graphics/sheets.h"
#include "platform/nodes/button.h"
#include "platform/nodes/shapes.h"
#include "platform/nodes/sprite.h"
#include "platform/scene/screen.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

Ref<Sprite> picture(Image image, Rect area) {
    const auto sprite = make<Sprite>(std::move(image));
    sprite->setNineSlice(true);
    sprite->setContentSize({area.width, area.height});
    // With the anchor in the corner, `area` names the lower left corner and not the middle.
    sprite->setAnchor({0, 0});
    sprite->setPosition({area.x, area.y});
    return sprite;
}

/// Rows of cells as an item window has them: a frame, an icon, a name and a button in each.
Ref<Node> windowOf(std::string_view panel, Rect area, int rows, int columns) {
    const auto window = make<Node>();
    window->setPosition({area.x, area.y});
    window->addChild(picture(theSheets().frame(panel), {0, 0, area.width, area.height}));
    // In a window of 720 by 1280 with 10 rows and 5 columns a cell is 144 by 128, and its frame
    // 136 by 120 after the margin of 4 on each side.
    const Size cell = {area.width / columns, area.height / rows};
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const Rect place = {column * cell.width + 4, row * cell.height + 4, cell.width - 8,
                                cell.height - 8};
            const auto frame = picture(theSheets().frame("cell"), place);
            const auto icon = make<Sprite>(theSheets().frame("check_mark"));
            icon->setPosition({place.width / 2, place.height - 30});
            const auto name = make<Label>("英雄之證 " + std::to_string(row * columns + column), 18);
            name->setAnchor({0, 0});
            name->setPosition({8, 30});
            const auto button = make<Button>(theSheets().frame("button_blue"));
            button->setNineSlice(true);
            button->setContentSize({place.width - 16, 26});
            button->setPosition({place.width / 2, 15});
            // The three are placed relative to the frame, so they need no offset for row and
            // column.
            frame->addChild(icon), frame->addChild(name), frame->addChild(button);
            window->addChild(frame);
        }
    }
    return window;
}

/// A full-screen window with a dialog over it, 300 nodes in all.
struct Windows {
    explicit Windows(Size frame) {
        theSheets().load("resource/common/common.plist");
        theScreen().setFrameSize(frame);
        // The design stays 720 wide and takes the frame's proportions: 1080 by 2340 gives 720 by
        // 1560. It must be set before designSize() is read for the layout.
        theScreen().setDesignSize({720, 720 * frame.height / frame.width}, ScalePolicy::NO_BORDER);
        const Size size = theScreen().designSize();
        scene->addChild(
            picture(theTextures().load("resource/bigbg/bigbg_2.png"), {0, 0, size.width, size.height}));
        scene->addChild(windowOf("panel_window", {0, 0, size.width, size.height}, 10, 5));
        // Lies between the two windows, so it darkens the first and leaves the dialog bright.
        scene->addChild(make<ColourLayer>(Colour{0, 0, 0, 150}, size));
        scene->addChild(windowOf("panel_dialog", {60, 340, 600, 600}, 5, 4));
        theScreen().run(scene);
    }
    // Declared before the scene, since members are made in this order and destroyed in reverse:
    // the scene needs a living game at both ends.
    Game game;
    Ref<Scene> scene = make<Scene>();
};

size_t count(const Node& node) {
    size_t nodes = 1;
    for (const Ref<Node>& child : node.children()) nodes += count(*child);
    return nodes;
}

void windowWithDialog(benchmark::State& state) {
    const Windows windows({double(state.range(0)), double(state.range(1))});
    for (auto _ : state) {
        // Has the whole scene painted in each round; the benchmark with the waiting icon leaves
        // this out on purpose, to time a small change.
        windows.scene->setStale();
        theScreen().draw();
    }
    state.counters["nodes"] = static_cast<double>(count(*windows.scene));
}

/// The same windows, but only a waiting icon turns.
void windowWithWaitingIcon(benchmark::State& state) {
    const Windows windows({720, 1280});
    const auto icon = make<Sprite>(theTextures().load("resource/common/common_waiting.png"));
    // The middle of the design area, over the dialog, so what lies beneath the icon has to be
    // painted too.
    icon->setPosition({360, 640});
    windows.scene->addChild(icon);
    for (auto _ : state) {
        icon->setRotation(icon->rotation() + 3);
        theScreen().draw();
    }
}

void idleNodes(benchmark::State& state) {
    Game game;
    const auto scene = make<Scene>();
    // 50 parents with 99 children each make 5,000 nodes, and the scene is one more. None has a
    // picture, so the time is that of walking the tree.
    for (int group = 0; group < 50; ++group) {
        const auto parent = make<Node>();
        for (int child = 0; child < 99; ++child) parent->addChild(make<Node>());
        scene->addChild(parent);
    }
    theScreen().run(scene);
    Bitmap target(16, 16);
    Canvas canvas(target, {});
    for (auto _ : state) scene->render(canvas);
    state.counters["nodes"] = static_cast<double>(count(*scene));
}

}

BENCHMARK(windowWithDialog)->Args({720, 1280})->Args({1080, 2340})->Unit(benchmark::kMillisecond);
BENCHMARK(windowWithWaitingIcon)->Unit(benchmark::kMillisecond);
BENCHMARK(idleNodes)->Unit(benchmark::kMicrosecond);
