/*
 * Checks the developers' printing helpers by comparing the lines they leave in log. One group
 * counts and reveals the nodes of the view layers, another prints values between banners, and the
 * last writes out tables of design data. The tests clear the log before a call where they rely on
 * fixed line positions.
 */
#include "runtime/fixture.h"

#include "runtime/diagnostics/debug_print.h"
#include "runtime/diagnostics/node_counts.h"
#include "runtime/view_manager.h"

using namespace quest;

namespace {

struct DebugPrintTest : RuntimeTest {};

}

TEST_F(DebugPrintTest, CountsTheNodesOfEachLayer) {
    ViewManager& views = ViewManager::getInstance();
    // Two nodes with one Layout each make the 4 that the ui layer reports, so the count goes below
    // the direct children.
    for (int side = 0; side < 2; ++side) {
        const auto node = make<Node>();
        node->addChild(make<Layout>(Size{10, 10}));
        node->children()[0]->setVisible(false);
        node->setVisible(false);
        views.addToLayerByTag(node);
    }
    log.clear();
    childNum();
    EXPECT_EQ(log[0], "scene_layer 層孩子數:1");
    EXPECT_EQ(log[2], "ui_layer    層孩子數:4");
    showAll();
    const Node& node = *views.ui_layer->children()[0];
    // showAll makes the inner Layouts visible but leaves the nodes directly in the layer as they
    // were.
    EXPECT_FALSE(node.isVisible());
    EXPECT_TRUE(node.children()[0]->isVisible());

    for (int count = 0; count < 99; ++count) views.addToLayerByTag(make<Node>());
    log.clear();
    childNum();
    // A crowded layer also gets lines about its children. The 101 are the 2 nodes from above and
    // the 99 new ones; the two Layouts further down aren't in it.
    EXPECT_EQ(log[2], "all_child\t101\tNode\tfalse");
}

TEST_F(DebugPrintTest, DevelopersPrintValuesBetweenBanners) {
    game.names.get("wem")("quiet");
    EXPECT_TRUE(log.empty());
    game.names.get("nev")("a", Value(), Table::list({1}));
    // The trace, two banners, "a" and the table make 5 lines; the empty argument leaves none.
    ASSERT_EQ(log.size(), 5) << "after the calls that led there";
    EXPECT_EQ(log[1], "↓--------nev----print--------↓");
    EXPECT_EQ(log[2], "a");
    EXPECT_EQ(log[3], "{\n [1] = 1,\n}");
    EXPECT_EQ(log[4], "↑--------nev----print--------↑");
}

TEST_F(DebugPrintTest, WritesOutDesignData) {
    // Row 2 holds nothing but an empty table and is left out of the output. In row 1 the nested
    // table loses its key "at" and appears as {x=2, }. The plain number data_map_length gets no
    // section of its own.
    const auto rows = Table::record({{1, Table::record({{"id", 1}, {"at", Table::record({{"x", 2}})}})},
                                     {2, Table::record({{"at", make<Table>()}})},
                                     {3, "plain"}});
    const auto texts = make<Object>();
    texts->set(7, "{7}");
    game.the<Config>().set(
        "MapData", Table::record({{"data_map_length", 3}, {"data_map", rows}, {"data_map_table", texts}}));
    commonDumpConfigData("MapData");
    EXPECT_EQ(log,
              (std::vector<std::string>{"-------------打印表數據: Config.MapData---------------------",
                                        "Config.MapData.data_map = {", "[1] = {id=1, {x=2, }}", "[3] = plain",
                                        "}", "Config.MapData.data_map_table = {", "[7] = {7}", "}"}));
    commonDumpConfigData("Missing");
    EXPECT_EQ(log.back(), "找不到配置名字: Missing");

    const auto endless = make<Table>();
    // The table now contains itself, so printing must stop at some depth instead of recursing
    // without end. The clear() below takes it out again, so that it no longer keeps itself alive.
    endless->append(endless);
    EXPECT_LT(commonGetConfigLine(*endless).size(), 300u);
    endless->clear();
}
