/*
 * Feeds data files to the module loader as texts and checks the tables, lookups and errors that
 * come out. load() puts a text under a path and requires it; the loader fills a namespace named
 * after the path, so config/shape_data10 becomes ShapeData10, unless the file names another one or
 * is a plain value. Lookups are then called as functions of that namespace. The fixture also
 * collects the log, where missed lookups appear while DATA_DEBUG is on.
 */
#include "core/build_globals.h"
#include "core/log.h"
#include "core/modules.h"

#include "printing.h"

using namespace quest;

namespace {

/// A game whose data files are texts.
struct DataTest : testing::Test {
    DataTest() {
        // A path without a text counts as a missing file.
        theModules().read = [this](const std::string& path) -> std::optional<std::string> {
            const auto file = files.find(path);
            return file == files.end() ? std::nullopt : std::optional(file->second);
        };
        game.the<Log>().write = [this](std::string_view line) { log.emplace_back(line); };
    }

    /// What the file fills, or gives.
    Value load(const std::string& path, const std::string& text) {
        files[path] = text;
        return theModules().require(path);
    }
    // Gives the message of the error, or an empty text if the file loads, which then fails the
    // comparison.
    std::string failure(const std::string& text) {
        try {
            load("config/broken_data", text);
        } catch (const Error& error) {
            return error.what();
        }
        return "";
    }

    Game game;
    std::map<std::string, std::string> files;
    std::vector<std::string> log;
};

}

TEST_F(DataTest, ReadsEveryShapeOfTable) {
    load("config/shape_data10", R"(
# A comment, then a count that is not the number of rows.
data_sort_length = 28
data_sort_fun
data_sort[0] = 3
data_sort[50] = 1
data_sort[50] = 2   # the later row stays
data_sort["50"] = "text"
data_sort[TI18N("莉莉絲")] = 10101
data_group[7][2][5] = {id = 5, [8] = "eight", {1.5, -2}, 'it\'s #1\n'}
data_group[9] = {{16, 5}, {10, 200}}
data_group[9][3] = {1, 1}
data_explain = {}
data_none_fun
)");
    Table& space = *config("ShapeData10");
    const Value sort = space["data_sort"];
    // The length is what the file says, not a count of rows.
    EXPECT_EQ(space["data_sort_length"], Value(28));
    EXPECT_EQ(sort[0], Value(3));
    // The number 50 and the text "50" are separate keys, and of two rows with one key the later
    // wins.
    EXPECT_EQ(sort[50], Value(2));
    EXPECT_EQ(sort["50"], Value("text"));
    EXPECT_EQ(sort["莉莉絲"], Value(10101));
    const Value row = space["data_group"][7][2][5];
    EXPECT_EQ(row["id"], Value(5));
    EXPECT_EQ(row[8], Value("eight"));
    // Values without a key are numbered on their own, past id and [8]: the list is 1 and the text
    // is 2.
    EXPECT_EQ(row[1][2], Value(-2));
    EXPECT_EQ(row[2], Value("it's #1\n"));
    // Two rows come from the list and the third from the line that adds [3].
    EXPECT_EQ(space["data_group"][9].table()->length(), 3u);
    EXPECT_TRUE(space["data_explain"].table()->empty());
    EXPECT_TRUE(space["data_none"].table()->empty());

    EXPECT_EQ(space["data_sort_fun"](0), Value(3));
    EXPECT_TRUE(space["data_none_fun"](Value()).isNothing());
    EXPECT_TRUE(log.empty());
    // Up to here a missed lookup was silent; from now on it is logged with its key.
    build().DATA_DEBUG = true;
    EXPECT_TRUE(space["data_sort_fun"](7).isNothing());
    EXPECT_TRUE(space["data_none_fun"]("a_1").isNothing());
    EXPECT_EQ(log, (std::vector<std::string>{"(Config.ShapeData10.data_sort[7])not found",
                                             "(Config.ShapeData10.data_none[a_1])not found"}));
    // The lookup reads the table at each call, so it finds the new one: its first value is 4.
    space.set("data_sort", Table::list({4})); // as a game master may do
    EXPECT_EQ(space["data_sort_fun"](1), Value(4));
}

TEST_F(DataTest, KeepsEveryValueAsItIsWritten) {
    load("config/odd_data", R"(
data_names = {[3] = "c", [2] = "b", "a"}
data_dialogue[5] = {{"group", 1}, {"group", 2}, ">=", {}, {{3, 100}, {3, 100}}}
data_chances[4] = {0.0372, -1, 4893000000, "0.29", "05"}
data_warning = "runs   of    blanks "
data_answer = {{'say "no"', "%s #4 && \\"}}
get[1][3] = {npc = TI18N('龍')}
data_hero_info(id, name)
)");
    const Table& space = *config("OddData");
    EXPECT_EQ(space["data_names"].table()->length(), 3u);
    // The value without a key takes the first place, although it is written last.
    EXPECT_EQ(space["data_names"][1], Value("a"));
    const Value line = space["data_dialogue"][5];
    // Equal entries and empty ones all count; nothing is merged or skipped.
    EXPECT_EQ(line.table()->length(), 5u);
    EXPECT_EQ(line[2][2], Value(2));
    EXPECT_TRUE(line[4].table()->empty());
    EXPECT_EQ(line[5].table()->length(), 2u);
    const Value chances = space["data_chances"][4];
    EXPECT_EQ(chances[1], Value(0.0372));
    // Larger than 32 bits can hold.
    EXPECT_EQ(chances[3], Value(4893000000));
    EXPECT_EQ(chances[4], Value("0.29"));
    EXPECT_EQ(chances[5], Value("05"));
    EXPECT_EQ(space["data_warning"], Value("runs   of \u00A0  blanks\u00A0"));
    EXPECT_EQ(space["data_answer"][1][1], Value("say \"no\""));
    EXPECT_EQ(space["data_answer"][1][2], Value("%s #4 && \\"));
    EXPECT_EQ(space["get"][1][3]["npc"], Value("龍"));
    // Declared with its fields but given no rows, it can still be called.
    EXPECT_TRUE(space["data_hero_info"](1).isNothing());
}

TEST_F(DataTest, ParsesARowTextAtItsFirstLookup) {
    // The first line names the fields. Each row stays a text until it is looked up, so loading
    // succeeds even though row 4 is never closed.
    load("config/unit_data", "data_unit(id, name, award, icon)\n"
                             "data_unit_length = 9\n"
                             "data_unit_table[1] = {1, TI18N(\"碎片\"), {{3, -1}, {effect = 'x'}}}\n"
                             "data_unit_table[2] =\n"
                             "data_unit_table[3] = {1, 2, 3, 4, 5}  # one more than there are fields\n"
                             "data_unit_table[4] = {1, 2\n");
    Table& space = *config("UnitData");
    const Value unit = space["data_unit"];
    const Value row = unit(1);
    EXPECT_EQ(row["name"], Value("碎片"));
    EXPECT_EQ(row["award"][1][2], Value(-1));
    EXPECT_EQ(row["award"][2]["effect"], Value("x"));
    // The row has three values for four fields, so the last one stays empty.
    EXPECT_TRUE(row["icon"].isNothing());
    EXPECT_EQ(unit(1), row);
    EXPECT_EQ(space["data_unit_cache"][1], row);
    EXPECT_EQ(space["data_unit_table"][1], Value("{1, TI18N(\"碎片\"), {{3, -1}, {effect = 'x'}}}"));
    EXPECT_TRUE(unit(2).isNothing());
    EXPECT_TRUE(unit(99).isNothing());
    // The fifth value has no field and is dropped.
    EXPECT_EQ(unit(3).table()->size(), 4u);
    // Asked twice, because a failed row must not be remembered as found or empty.
    for (int times = 0; times < 2; ++times) {
        try {
            unit(4);
            ADD_FAILURE() << "a broken row was taken";
        } catch (const Error& error) {
            // The place is that in the file, although the row is parsed later. The text ends after
            // column 26, so the closing brace is missed at 27. The first 41 letters reach up to
            // the colon.
            EXPECT_EQ(std::string(error.what()).substr(0, 41), "config/unit_data.data, line 6, column 27:")
                << error.what();
        }
    }
    // Rows 1 and 3 were parsed; the empty, unknown and broken ones leave nothing here.
    EXPECT_EQ(space["data_unit_cache"].table()->size(), 2u);

    // The earlier miss of row 2 was not kept, so the new text is found.
    space["data_unit_table"].object()->set(2, "{7}");
    EXPECT_EQ(unit(2)["id"], Value(7));
    // This table holds row texts, so a number is refused and row 5 stays unknown.
    EXPECT_THROW(space["data_unit_table"].object()->set(5, 7), Error);
    EXPECT_TRUE(unit(5).isNothing());
}

TEST_F(DataTest, FillsTheNamespaceThatTheFileNames) {
    load("config/partner_event_data", "# comment\n\nnamespace PartnerVideoData\ndata_a = 1\n");
    // The namespace line wins over the path.
    EXPECT_EQ(config("PartnerVideoData")->get("data_a"), Value(1));

    // Assigned outright, so nothing stays of what was there; a lookup written in C++ stands beside the rows.
    theModules().extend("config/config_map",
                        [](Table& space) { space.set("get", makeFunction([] { return 1; })); });
    game.the<Config>().set("Map", Table::record({{"old", 1}}));
    load("config/config_map", "namespace = Map\n[10101] = {w = 5}\n");
    EXPECT_EQ(config("Map")->get(10101)["w"], Value(5));
    EXPECT_EQ(config("Map")->get("get")(), Value(1));
    EXPECT_TRUE(config("Map")->get("old").isNothing());

    // A file that begins with value is handed back by require() and defines no namespace.
    const Value scene = load("config/dungeon_scene_data", "value\nbg = 7\nlist = {1, 2}\n");
    EXPECT_EQ(scene["bg"], Value(7));
    EXPECT_EQ(config("DungeonSceneData"), nullptr);
}

TEST_F(DataTest, SaysWhereAFileIsWrongAndDefinesNothingOfIt) {
    // In the first case x stands in column 14; in the second the stray 2 is in column 12.
    const std::pair<const char*, const char*> CASES[] = {
        {"data_a = 1\ndata_b = {1, x}\n", "line 2, column 14"},
        {"data_a = 1 2\n", "line 1, column 12"},
        {"data_a = 1\ndata_a[1] = 2\n", "line 2"},
        {"data_a\n", "line 1"},
        {"data_a(id,)\n", "line 1"},
        {"= 5\n", "line 1, column 1"},
        {"data_a[1] = {\n", "line"},
    };
    for (const auto& [text, place] : CASES) {
        EXPECT_NE(failure(text).find(std::string("config/broken_data.data, ") + place), std::string::npos)
            << text << failure(text);
        // The good first lines leave no trace either. The same path is loaded for each case, so a
        // failed file must not count as loaded.
        EXPECT_EQ(config("BrokenData"), nullptr);
    }
}

TEST_F(DataTest, ReloadsAFileAndItsLookups) {
    // The function holds on to the table it saw when it was made. It therefore has to be made anew
    // at every reload, or it would go on giving the old row.
    theModules().extend("config/item_data", [](Table& space) {
        space.set("first", makeFunction([rows = space["data_a"]] { return rows[1]; }));
    });
    load("config/item_data", "data_a[1] = 1\n");
    Table& space = *config("ItemData");
    space.set("mine", true);
    EXPECT_EQ(space["first"](), Value(1));

    files["config/item_data"] = "data_a[1] = 2\n";
    theModules().reload("config/item_data");
    EXPECT_EQ(space["first"](), Value(2));
    // What was added to the namespace by hand survives the reload.
    EXPECT_EQ(space["mine"], Value(true));

    files["config/item_data"] = "data_a[1] = 3\ndata_a[2] = (\n";
    EXPECT_THROW(theModules().reload("config/item_data"), Error);
    EXPECT_EQ(space["first"](), Value(2));
}
