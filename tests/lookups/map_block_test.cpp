/*
 * Checks the two lookups of MapBlock, which turn rows of text into grids of numbers: data builds a
 * new grid for each call, while get keeps one and shares it. The fixture replaces the reader of
 * modules, so the text in cells is what gets loaded.
 */
#include "core/modules.h"
#include "lookups/publish.h"
#include "printing.h"
#include "value/error.h"

using namespace quest;

namespace {

struct MapBlockTest : testing::Test {
    MapBlockTest() {
        publishLookups(game.names);
        // Reads cells at the time of the call, whatever the path, so a test can change the text
        // and reload. The member has its first value before this body runs.
        theModules().read = [this](const std::string&) { return "namespace = MapBlock\n" + cells; };
        theModules().require("config/config_map_block");
    }

    static Value data(const Value& id) { return config("MapBlock")->get("data")(id); }
    static Value get(const Value& id) { return config("MapBlock")->get("get")(id); }

    Game game;
    // Blanks may be uneven: the first row reads as 0, 11, 1 and the second as 12, 0, 0.
    std::string cells = R"(cells[101] = {" 0 11  1", "12  0  0 "})";
};

}

TEST_F(MapBlockTest, DataGivesAGridOfOnesOwnAndGetASharedOne) {
    const Value own = data(101);
    EXPECT_EQ(own.table()->length(), 2u);
    EXPECT_EQ(own[2].table()->length(), 3u);
    own[1].table()->set(2, 0);
    EXPECT_EQ(data(101)[1][2], Value(11));
    // A grid from data isn't entered in the namespace; get does enter its own, as the check
    // further down shows.
    EXPECT_TRUE(config("MapBlock")->get(101).isNothing());

    get(101)[2].table()->set(1, 4);
    EXPECT_EQ(get(101)[2][1], Value(4));
    EXPECT_EQ(config("MapBlock")->get(101), get(101));
    EXPECT_EQ(data(101)[2][1], Value(12));
}

TEST_F(MapBlockTest, WhatNamesNoMapGivesNothingAndLeavesNoEntry) {
    // The text "data" is the name of a lookup in that very namespace, and still must not be taken
    // for a map.
    for (const Value& id : {Value(103), Value("101"), Value("data"), Value()}) {
        EXPECT_TRUE(data(id).isNothing()) << toText(id);
        EXPECT_TRUE(get(id).isNothing()) << toText(id);
    }
    EXPECT_EQ(config("MapBlock")->size(), 2u); // the two lookups
}

TEST_F(MapBlockTest, AReloadForgetsTheSharedGrids) {
    get(101);
    cells = R"(cells[101] = {"4"}
               cells[102] = {"0 x 0"})";
    // The reload accepts the row with the x; the error comes only when get(102) reads that grid.
    theModules().reload("config/config_map_block");
    EXPECT_EQ(get(101)[1][1], Value(4));
    EXPECT_THROW(get(102), Error);
}
