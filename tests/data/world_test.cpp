/*
 * Checks that the game's configuration tables agree with one another. Most tests walk one table
 * with entries or rows, look each id up in a second table and compare the fields both hold, with
 * the id or name attached to a failure. The map test works on shape instead: groundOf turns a grid
 * into a set of cells and walkFrom empties that set as far as it can walk. The first test changes
 * loaded modules and relies on the reload to restore them.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"
#include "value/writer.h"

#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using WorldTest = DataTest;

/// Row and column.
using Cell = std::pair<int, int>;
using Cells = std::set<Cell>;

// Keeps the grid's own keys as coordinates and takes a cell as ground when its code is above 1, so
// codes 0 and 1 are left out.
Cells groundOf(const Value& grid) {
    Cells ground;
    for (const auto& [row, codes] : entries(grid))
        for (const auto& [column, code] : entries(codes))
            if (code.number() > 1) ground.emplace(row.number(), column.number());
    return ground;
}

/// Takes out every cell that a figure can reach from this one. Odd rows lie half a cell to the right.
void walkFrom(Cell start, Cells& ground) {
    // The erase is both the test and the mark: a cell that is not ground or was visited before
    // erases nothing and ends this branch. Without it two neighbours would call each other
    // forever.
    if (!ground.erase(start)) return;
    const auto [row, column] = start;
    // Neighbours lie only in the rows above and below. From row 3, column 5 these are columns 5
    // and 6 of rows 2 and 4; from row 2, column 5 they are columns 5 and 4 of rows 1 and 3. The
    // relation holds both ways, so the result does not depend on the starting cell.
    for (const int next_row : {row - 1, row + 1})
        for (const int next_column : {column, row % 2 ? column + 1 : column - 1})
            walkFrom({next_row, next_column}, ground);
}

}

TEST_F(WorldTest, ModulesWithANameOfTheirOwnLoadByItAndReload) {
    for (const auto& [space, module, size] : {std::tuple("Map", "config_map", 16u),
                                              {"MapBlock", "config_map_block", 2u},
                                              {"MapUnit", "config_map_unit", 0u},
                                              {"WorldUnit", "config_world_unit", 0u},
                                              {"city_data", "main_scene_data", 3u}}) {
        SCOPED_TRACE(space);
        ASSERT_TRUE(config(space));
        EXPECT_EQ(config(space)->size(), size);
        // The extra entry makes the table differ from its source. The table is fetched again by
        // name after the reload, so the last check sees what the name leads to then, not an old
        // copy.
        config(space)->set(99, "left over");
        theModules().reload(std::string("config/") + module);
        EXPECT_EQ(config(space)->size(), size);
    }
    // The module city_data fills CityData, while the name city_data belongs to main_scene_data in
    // the list above. Reloading the one must leave both names with their own rows.
    theModules().reload("config/city_data");
    EXPECT_EQ(table("CityData.data_base")[1]["name"], "商城");
    EXPECT_EQ(table("city_data")[1]["res_id"], "centercity");
}

TEST_F(WorldTest, EveryMapHasAGridOfItsSizeWhoseGroundHangsTogether) {
    for (const auto& [id, map] : entries(table("Map"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(map["bid"], id);
        const Value grid = table("MapBlock")["get"](id);
        EXPECT_EQ(rows(grid).size(), map["rows"].number());
        for (const Value& codes : rows(grid)) EXPECT_EQ(rows(codes).size(), map["cols"].number());

        Cells ground = groundOf(grid);
        // This has to stop the test, since begin() of an empty set must not be dereferenced.
        ASSERT_FALSE(ground.empty());
        // The start is passed by value because walkFrom erases that very element from the set.
        walkFrom(*ground.begin(), ground);
        // What is left could not be reached. Comparing with an empty set, rather than asking
        // whether it is empty, prints the stranded cells on failure.
        EXPECT_EQ(ground, Cells());
    }
}

TEST_F(WorldTest, ALevelAnnouncesAFeatureThatOpensAtTheLevelNamed) {
    const Value levels = table("RoleData.data_role_attr");
    EXPECT_EQ(rows(levels).size(), setting("RoleData.data_role_const", "max_lev").number());
    for (const auto& [level, row] : entries(levels)) {
        if (!mentions(row["ext_desc"], "級開啟")) continue;
        // stoi reads the leading digits and stops at the first other character, so a text such as
        // "20級開啟" gives 20. A text that does not begin with a number throws and fails the test.
        const int opening = std::stoi(toText(row["ext_desc"]));
        EXPECT_GT(opening, level.number());
        EXPECT_EQ(levels[opening]["ext_desc"], "開啟新功能！") << toText(level);
    }
}

TEST_F(WorldTest, ACityLeadsBackToItsProvinceAndItsName) {
    const Value index = table("RoleData.data_city_id_to_province_id");
    size_t listed = 0;
    for (const auto& [id, province] : entries(table("RoleData.data_province_list"))) {
        const Rows cities = rows(table("RoleData.data_city_list")[id]);
        listed += cities.size();
        // Cities are listed from the highest id down: province 3 with four cities must give 304,
        // 303, 302, 301.
        double city_id = id.number() * 100 + cities.size();
        for (const Value& city : cities) {
            SCOPED_TRACE(city_id);
            EXPECT_EQ(city["city_id"].number(), city_id--);
            const Value found = index[city["city_id"]];
            EXPECT_EQ(found["province_id"], id);
            EXPECT_EQ(found["province_name"], province["province_name"]);
            EXPECT_EQ(found["city_name"], city["city_name"]);
        }
    }
    // The loop finds cities missing from the index; the equal count also finds index rows that no
    // province lists.
    EXPECT_EQ(rows(index).size(), listed);
}

TEST_F(WorldTest, TheLimitedTimeIconsRepeatTheirRows) {
    const Value icons = table("FunctionData.data_info"), limited = table("FunctionData.data_limit_action");
    for (const auto& [id, icon] : entries(icons))
        EXPECT_EQ(bool(limited[id]), icon["is_limit_action"] == 1) << toText(id);
    for (const auto& [id, icon] : entries(limited)) EXPECT_EQ(toLiteral(icon), toLiteral(icons[id]));
}

TEST_F(WorldTest, WhatStandsInACitySceneLiesWithinItAndIsAKnownBuilding) {
    for (const Value& scene : rows(table("city_data"))) {
        for (const Value& entry : rows(scene["building_list"])) {
            SCOPED_TRACE(toText(entry["name"]));
            EXPECT_LE(entry["x"].number(), scene["width"].number());
            EXPECT_LE(entry["y"].number(), scene["height"].number());
            EXPECT_LE(entry["layer"].number(), scene["layer_sum"].number());
            // The bounds above hold for every entry, but only type 1 outside the "business" scene
            // has to be a row of CityData.data_base.
            if (entry["type"] != 1 || scene["res_id"] == "business") continue;
            EXPECT_TRUE(table("CityData.data_base")[entry["bid"]]);
        }
    }
}

TEST_F(WorldTest, AnActivityOpensInTheListWhenItOpensItself) {
    const Value list = table("CrossGroundData.data_adventure_activity");
    const char* temples = "ElementTempleData.data_const";
    const char* heaven = "DungeonHeavenData.data_const";
    EXPECT_EQ(countOf("lev", list[3]["activate"]), setting(temples, "join_lev").number());
    EXPECT_EQ(countOf("lev", list[4]["activate"]), setting(heaven, "open_lev").number());
    EXPECT_EQ(countOf("world_lev", list[4]["activate"]), setting(heaven, "open_world_lev").number());
    EXPECT_EQ(countOf("lev", list[4]["activate_2"]), setting(heaven, "open_lev_second").number());
}

TEST_F(WorldTest, ACycleGiftCostsWhatItsProductDoesAndHasOneBandForEveryBuyer) {
    const double shop_change = setting("MiscData.data_const", "hero_store_sign_time").number();
    for (const Value& cycle : rows(table("MiscData.data_cycle_gift_info"))) {
        for (const auto& [id, gift] : entries(cycle)) {
            SCOPED_TRACE(toText(id));
            EXPECT_EQ(gift["val"], priceOf(id));
            const Rows bands = rows(table("MiscData.data_cycle_gift_reward")[id]);
            for (const Value& band : bands)
                EXPECT_EQ(countOf(DIAMONDS, band["reward"]), DIAMONDS_PER_YUAN * priceOf(id));
            // One buyer registered just before the change and one at the very moment of it, so
            // both sides of the boundary are tried.
            for (const double registered : {shop_change - 1, shop_change}) {
                Rows offered = bands;
                // Both ends of a band count as inside. A band whose reg_max is shop_change - 1
                // therefore stays for the first buyer and drops out for the second, and what stays
                // must cover the range up to 9999 without a gap.
                std::erase_if(offered, [&](const Value& band) {
                    return registered < band["reg_min"].number() || registered > band["reg_max"].number();
                });
                expectGapless(offered, {.last = 9999});
            }
        }
    }
}
