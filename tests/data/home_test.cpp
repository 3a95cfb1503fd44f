/*
 * Checks the tables of the home: furniture and suits, the pet's travels, achievements and badges,
 * milestones and invite tiers. The helpers at the top turn the map's staggered columns and rows
 * into diagonal cells, so that footprints, which are offsets along those axes, can be laid onto
 * the room by plain addition. The other tests follow ids from one table to the next and compare
 * names, amounts and texts at both ends.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using HomeTest = DataTest;

/// A cell on the diagonal axes of the home's grid, along which footprints are told.
using Cell = std::pair<int64_t, int64_t>;

// Odd rows are shifted by half a cell, so columns are first counted in halves. Column 3 of row 5
// gives 7 half cells and the cell (6, -1); column 3 of row 6 gives 6 and the cell (6, 0). The half
// count and the row are both odd or both even, so the divisions leave no remainder.
Cell cellAt(int64_t column, int64_t row) {
    const int64_t half_cells = 2 * column + row % 2;
    return {(half_cells + row) / 2, (row - half_cells) / 2};
}

// Reads the block codes of map 60009 into a map by cell. The caller gets its own copy, in which a
// lookup with [] of a cell outside the room adds it with code 0.
std::map<Cell, int> homeGrid() {
    std::map<Cell, int> grid;
    for (const auto& [row, codes] : entries(table("MapBlock")["get"](60009)))
        for (const auto& [column, code] : entries(codes))
            grid[cellAt(column.integer(), row.integer())] = static_cast<int>(code.number());
    return grid;
}

// The offsets stand in places 1 and 2 of each row. Without an anchor the footprint lies around the
// origin, which is enough to compare shapes.
std::set<Cell> cellsOf(const Value& footprint, Cell anchor = {}) {
    std::set<Cell> cells;
    for (const Value& offset : rows(footprint))
        cells.emplace(anchor.first + offset[1].integer(), anchor.second + offset[2].integer());
    return cells;
}

Rows itemsOfType(int file, int type) {
    return where("type", type, rows(itemFile(file)));
}

}

// Item file 7 leads: each of its items must have a piece with the same description, and the suit
// that the piece names must list it exactly once. The shop is then compared with the pieces.
TEST_F(HomeTest, FurnitureIsTheSameInTheHomeItsSuitItsShopAndTheItems) {
    const Value pieces = table("HomeData.data_home_unit");
    for (const Value& item : rows(itemFile(7))) {
        SCOPED_TRACE(toText(item["id"]));
        const Value piece = pieces[item["id"]];
        EXPECT_EQ(piece["desc"], item["desc"]);
        EXPECT_EQ(std::ranges::count(rows(table("HomeData.data_suit_unit")[piece["set_id"]]), item["id"]), 1);
    }

    // The shop's kinds: wall covering, floor covering, on a wall, on the floor, rug.
    const std::map<int64_t, int64_t> type_of_kind{{1, 4}, {2, 3}, {3, 2}, {4, 1}, {5, 1}};
    for (const Value& offer : rows(table("ExchangeData.data_shop_exchage_furniture"))) {
        SCOPED_TRACE(toText(offer["item_bid"]));
        const Value piece = pieces[offer["item_bid"]];
        EXPECT_EQ(offer["item_name"], piece["name"]);
        EXPECT_EQ(offer["item_desc"].text(), "舒適度+" + toText(piece["soft"]));
        // Kinds 4 and 5 both lead to type 1, since a rug also lies on the floor. A kind missing
        // from the map makes at() throw, so a new one can't pass unnoticed.
        EXPECT_EQ(type_of_kind.at(offer["item_type"].integer()), piece["type"].integer());
    }
}

// Turning a piece swaps its two axes, so the second tile list must be the first with each pair
// exchanged. Types above 2 are skipped, as they are the coverings.
TEST_F(HomeTest, AFootprintHasItsShownSizeAndIsMirroredByTurning) {
    for (const auto& [id, piece] : entries(table("HomeData.data_home_unit"))) {
        if (piece["type"].integer() > 2) continue;
        SCOPED_TRACE(toText(id));
        std::set<Cell> mirrored;
        std::set<int64_t> lines;
        for (const auto& [dx, dy] : cellsOf(piece["tile_list_1"])) {
            mirrored.emplace(dy, dx);
            lines.insert(dy);
        }
        // Every footprint covers its own anchor. This has to stop the test and not just report,
        // because an empty footprint would lead to a division by zero below.
        ASSERT_TRUE(mirrored.contains({0, 0}));
        EXPECT_EQ(cellsOf(piece["tile_list_2"]), mirrored);
        // For a rectangle, the cells divided by the lines give the length of a line: 6 cells in 2
        // lines read as "3 x 2".
        EXPECT_EQ(piece["grid_desc"].text(),
                  toText(mirrored.size() / lines.size()) + " x " + toText(lines.size()));
    }
}

TEST_F(HomeTest, ThePreviewOfASuitFitsIntoTheRoom) {
    constexpr int FLOOR = 20;
    const Value pieces = table("HomeData.data_home_unit");
    auto grid = homeGrid();
    for (const auto& [id, suit] : entries(table("HomeData.data_suit"))) {
        // Remembers which anchor took a cell, anew for each suit. emplace() returns the entry that
        // is already there, so a second piece on the cell is compared with the first one's anchor
        // and passes only if both are the same.
        std::map<Cell, Cell> anchor_of;
        for (const Value& placed : rows(suit["preview"])) {
            // Pieces without a place belong to the suit but take up no cells.
            if (!placed[3]) continue;
            SCOPED_TRACE(toText(placed[1]) + " at " + toText(placed[3]));
            const Value piece = pieces[placed[1]];
            const int64_t facing = placed[2].integer();
            // The place is packed as column times 1000 plus row: 12034 is column 12 of row 34.
            const Cell anchor = cellAt(placed[3].integer() / 1000, placed[3].integer() % 1000);
            for (const Cell& cell : cellsOf(piece[facing == 1 ? "tile_list_1" : "tile_list_2"], anchor)) {
                // Floor pieces need code 20. Those on a wall need the code of the wall they face,
                // 21 for facing 1 and 22 for facing 2. A cell outside the room comes back as 0 and
                // fails here too.
                EXPECT_EQ(grid[cell], piece["type"].integer() == 1 ? FLOOR : FLOOR + facing);
                // Only a table on its rug shares cells, and these two have one anchor.
                EXPECT_EQ(anchor_of.emplace(cell, anchor).first->second, anchor);
            }
        }
    }
}

// Recomputes the comfort shown for a suit from its pieces and the bonus for the set. Pieces
// without a place count as well, unlike in the test of the room.
TEST_F(HomeTest, ThePreviewOfASuitHasEveryPieceAndTheComfortShown) {
    const Value pieces = table("HomeData.data_home_unit");
    for (const auto& [id, suit] : entries(table("HomeData.data_suit"))) {
        SCOPED_TRACE(toText(id));
        std::map<int64_t, int64_t> copies;
        for (const Value& placed : rows(suit["preview"])) ++copies[placed[1].integer()];
        // The last row has the bonus of the complete suit, and all_soft is taken as the total and
        // not summed over the rows.
        int64_t comfort = rows(table("HomeData.data_suit_soft")[id]).back()["all_soft"].integer();
        for (const auto& [bid, count] : copies) {
            EXPECT_EQ(pieces[bid]["set_id"], id);
            // Further copies of a piece stop counting at effect_count: 3 copies with a comfort of
            // 20 and an effect_count of 2 add 40.
            comfort += pieces[bid]["soft"].integer() * std::min(count, pieces[bid]["effect_count"].integer());
        }
        EXPECT_EQ(std::ssize(copies), suit["num"].integer());
        EXPECT_EQ(comfort, suit["comfort"].integer());
    }
}

TEST_F(HomeTest, TheRulesListEveryBandOfIncome) {
    const Value rules = ruleText("HomeData.data_const", "home_value_rule");
    for (const Value& band : rows(table("HomeData.data_home_coin"))) {
        // The "<" at the end closes the number. Without it an income of 100 would also be found in
        // a line that says 1000.
        const std::string line = "舒適度" + toText(band["soft"]) + "：每小時<div fontcolor=65df74>" +
                                 toText(band["home_coin"]) + "<";
        EXPECT_TRUE(mentions(rules, line)) << line;
    }
}

// The key of an event holds its id and its type. 1040203 belongs to id 10402 and, as 1040203 /
// 10000 is 104, to type 4. Events of type 0 follow none of these rules.
TEST_F(HomeTest, ATravelEventNamesThePetOnceAndPaysInOneWay) {
    for (const auto& [key, event] : entries(table("HomePetData.data_event_info"))) {
        if (event["type"].integer() == 0) continue;
        SCOPED_TRACE(toText(key));
        EXPECT_EQ(event["s_id"], key);
        EXPECT_EQ(event["id"].integer(), key.integer() / 100);
        EXPECT_EQ(event["type"].integer(), key.integer() / 10000 - 100);
        // The pet's name is filled in for "%s", so a second percent sign would be read as another
        // placeholder.
        EXPECT_EQ(std::ranges::count(event["desc"].text(), '%'), 1);
        EXPECT_TRUE(mentions(event["desc"], ">%s</div>"));
        // An event pays either through a drop under its own key or through its award list, so with
        // a drop the list must be empty.
        if (const Value drop = event["drop_ids"][1]) {
            EXPECT_EQ(drop, key);
            EXPECT_FALSE(event["award"][1]);
        }
    }
}

TEST_F(HomeTest, TheFirstTripBringsWhatItsEventsPay) {
    Goods paid;
    // The thousands digit of the key tells the trip: 1040203 / 1000 is 1040, which ends in 0 and
    // so belongs to the first. The awards of these events must add up to the goods in place 3 of
    // the initial_sid rows.
    for (const auto& [key, event] : entries(table("HomePetData.data_event_info")))
        if (const bool is_of_first_trip = key.integer() / 1000 % 10 == 0; is_of_first_trip)
            add(paid, event["award"]);
    EXPECT_EQ(goodsOf(rows(setting("HomePetData.data_const", "initial_sid")), 3), paid);
}

TEST_F(HomeTest, TravelEventsAndThePetsItemsKnowEachOther) {
    const std::map<int64_t, int> item_type_of_event{{4, 30}, {5, 33}, {6, 34}, {7, 35}};
    std::set<int64_t> event_types;
    for (const auto& [key, event] : entries(table("HomePetData.data_event_info"))) {
        // The type is noted before unmapped ones are skipped, because the boosts further down may
        // name any type that occurs. insert() returns the element whether it is new or not.
        const int64_t type = *event_types.insert(event["type"].integer()).first;
        if (!item_type_of_event.contains(type)) continue;
        for (const Value& pair : rows(event["award"]))
            EXPECT_EQ(itemRow(pair[1]).type(), item_type_of_event.at(type)) << toText(key);
    }
    for (const auto& [event_type, item_type] : item_type_of_event) {
        EXPECT_TRUE(event_types.contains(event_type));
        // Items of type 30 are in file 7 and the other three types in file 8, so the file has to
        // be chosen along with the type.
        EXPECT_FALSE(itemsOfType(item_type == 30 ? 7 : 8, item_type).empty()) << item_type;
    }
    for (const Value& travel_item : itemsOfType(8, 31))
        for (const Value& boost : rows(travel_item["effect"][1]["val"]))
            EXPECT_TRUE(event_types.contains(boost[1].integer())) << toText(travel_item["id"]);
    for (const int postcard_or_diary : {34, 35})
        for (const Value& item : itemsOfType(8, postcard_or_diary))
            EXPECT_EQ(item["effect"][1]["val"], item["id"]);
}

// Requests of type 2 are weighted separately for each currency they cost. Comparing the whole map
// also catches a third currency or a missing one.
TEST_F(HomeTest, PocketMoneyIsDrawnInThousandthsForEachCurrency) {
    std::map<int64_t, int64_t> weights;
    for (const Value& request : where("type", 2, rows(table("HomePetData.data_interaction_info"))))
        weights[request["expend"][1][1].integer()] += request["pro"].integer();
    EXPECT_EQ(weights, (std::map<int64_t, int64_t>{{1, 1000}, {3, 1000}}));
}

TEST_F(HomeTest, EveryAchievementAndBadgeIsListedOnceWhereItBelongs) {
    const struct {
        const char *rows, *lists, *field;
    } cases[] = {{"RoomFeatData.data_exp_info", "RoomFeatData.data_type_list", "type"},
                 {"RoomFeatData.data_honor_icon_info", "RoomFeatData.data_show_list", "is_show"}};
    // The first field is bound as "all" because a local called "rows" would hide the function
    // rows() that the loop calls.
    for (const auto& [all, lists, field] : cases) {
        size_t listed = 0;
        for (const Value& list : rows(table(lists))) listed += rows(list).size();
        // The total and the check below work together: each row is found once in the list its
        // field names, and equal totals leave no room for an entry that stands in another list as
        // well.
        EXPECT_EQ(listed, rows(table(all)).size()) << lists;
        for (const auto& [id, row] : entries(table(all)))
            EXPECT_EQ(std::ranges::count(column(rows(table(lists)[row[field]]), "id"), id), 1)
                << lists << toText(id);
    }
}

// Starts from the badge, goes to the item that lights it and back through that item's effect. Only
// badges whose text has "歷練：" are earned by an achievement, so only these need one that pays the
// item and whose wording they repeat.
TEST_F(HomeTest, ABadgeIsLitByItsOwnItemAndTellsTheGoalThatPaysIt) {
    const Rows achievements = rows(table("RoomFeatData.data_exp_info"));
    for (const auto& [id, badge] : entries(table("RoomFeatData.data_honor_icon_info"))) {
        SCOPED_TRACE(toText(id));
        const Value item = data_get_data(badge["need_items"][1][1][1]);
        EXPECT_EQ(item["name"], badge["name"]);
        EXPECT_EQ(item["effect"][1]["val"], id);
        if (!mentions(badge["desc1"], "歷練：")) continue;
        const auto paying = std::ranges::find_if(achievements, [&](const Value& achievement) {
            return countOf(item["id"], achievement["commit_rewards"]) > 0;
        });
        // Stops the test if no achievement pays the item, since the next line reads through the
        // iterator.
        ASSERT_NE(paying, achievements.end());
        EXPECT_TRUE(mentions(badge["desc1"], (*paying)["desc"]));
    }
}

TEST_F(HomeTest, EveryNumberOfHonourPointsHasATitle) {
    // Starting at 0 gives a title even to players without any points.
    expectGapless(rows(table("RoomFeatData.data_honor_title_info")), {.first = 0});
}

TEST_F(HomeTest, MilestonesHaveTheirWordingsInARowAndOnePlaceForTheirValue) {
    const Value sentences = table("RoomGrowData.data_growth_way_desc");
    for (const auto& [key, sentence] : entries(sentences)) {
        const int64_t id = key.integer();
        SCOPED_TRACE(id);
        // Ids below 101000 have fixed sentences. All later ones have exactly one "%", and it
        // belongs to a "%s" for the value.
        const bool is_first_day = id < 101000;
        // Ids run on within a series that starts at 1 in the last two digits: 101003 needs 101002,
        // while 101001 needs nothing before it.
        EXPECT_TRUE(id % 100 == 1 || sentences[id - 1]);
        EXPECT_EQ(std::ranges::count(sentence["desc"].text(), '%'), is_first_day ? 0 : 1);
        EXPECT_NE(mentions(sentence["desc"], "%s"), is_first_day);
    }
}

// The number behind "達" must be the one in the condition. Wording and threshold are equal in both
// lists, but the goods are compared as part and whole, so the lists may differ in what they pay.
TEST_F(HomeTest, InviteTiersTellTheirConditionAndAreTheSameInBothLists) {
    const Value tiers = table("InviteCodeData.data_tesk_list");
    for (const Value& tier : rows(tiers))
        EXPECT_TRUE(mentions(tier["desc"], "達" + toText(tier["conds"][1][2]))) << toText(tier["id"]);
    for (const auto& [id, tier] : entries(table("InviteCodeData.data_return_list"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(tier["desc"], tiers[id]["desc"]);
        EXPECT_EQ(tier["conds"][1][2], tiers[id]["conds"][1][2]);
        expectPartOf(tiers[id]["items"], goodsOf(tier["items"]));
    }
}
