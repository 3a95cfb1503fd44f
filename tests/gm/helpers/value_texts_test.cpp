/*
 * Values are compared through their text: a table is written, read back and written again, so no
 * deep comparison of tables is needed. Two written forms are covered, a compact one with single
 * quotes and a spaced one with double quotes and every key named, beside the reading of text typed
 * into a field. The other cases hold the writers to an end on tables that contain themselves, nest
 * deeply or share their parts.
 */
#include "gm/helpers/value_texts.h"

#include "value/error.h"
#include "value/literal.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

TEST(ValueTextsTest, EditorFormLeavesOutTheKeysOfAListAndReadsBack) {
    const Value record =
        Table::record({{"id", 5}, {"name", "it's\n"}, {"list", Table::list({10, 20.5, true})}});
    EXPECT_EQ(GmToStringEx(record), "{['id']=5,['name']='it\\'s\\\n',['list']={10,20.5,true}}");
    EXPECT_EQ(GmToStringEx(GmStrToTable(GmToStringEx(record))), GmToStringEx(record));
    const auto shifted = Table::record({{2, "b"}, {1, "a"}, {3, "c"}});
    // Key 3 stands third and is left out, while 2 and 1 are not at their own places and have to be
    // written.
    EXPECT_EQ(GmTableToStr(shifted), "{[2]='b',[1]='a','c'}");
    EXPECT_EQ(GmTableToStr({}), "");
    EXPECT_EQ(GmStrToTable("Config.ItemData"), Value());
}

TEST(ValueTextsTest, TablesThatHoldThemselvesComeToAnEnd) {
    const auto table = make<Table>();
    table->append(table);
    EXPECT_EQ(GmTableToStr(table), "{{}}");
    EXPECT_FALSE(checkVarLen(*table));
    // The table holds a reference to itself, so without this its count would never fall to zero.
    table->clear();

    auto deep = make<Table>();
    for (int depth = 0; depth < 100'000; ++depth) deep = Table::list({deep});
    EXPECT_LE(GmTableToStr(deep).size(), 250u);
    auto many = make<Table>();
    // Only some 60 tables exist, but written out they would be 2^60, so the writer has to give up
    // with an error.
    for (int depth = 0; depth < 60; ++depth) many = Table::list({many, many});
    EXPECT_THROW(GmTableToStr(many), Error);
}

TEST(ValueTextsTest, SmallTablesAreCountedOverAllLevels) {
    // Ten entries on both levels together, eight here and two within, still give 0; the eleventh
    // gives no count.
    const auto ten = Table::list({1, 2, 3, 4, 5, 6, 7, Table::list({8, 9})});
    EXPECT_EQ(checkVarLen(*ten), 0);
    ten->append(10);
    EXPECT_EQ(checkVarLen(*ten), std::nullopt);
    EXPECT_EQ(checkVarLen(*Table::list({make<Function>([](Args) { return Value(); })})), std::nullopt);
}

TEST(ValueTextsTest, BrowserFormNamesEveryKeyAndReadsBack) {
    const Value small = Table::record({{1, 5}, {2, true}, {"a\"b", "x\\\n"}, {"inner", make<Table>()}});
    EXPECT_EQ(variableText(small), "{[1] = 5,[2] = true,[\"a\\\"b\"] = \"x\\\\\\\n\",[\"inner\"] = {},}");
    EXPECT_EQ(variableText(readLiteral(variableText(small))), variableText(small));
    EXPECT_EQ(variableText("a text"), "a text");
}

TEST(ValueTextsTest, TypedTextKeepsTheKindOfWhatItReplaces) {
    using enum Value::Type;
    EXPECT_EQ(readTyped("12", NUMBER), Value(12));
    // A table may not take the place of a number, though the next line lets a number replace a
    // table.
    EXPECT_EQ(readTyped("{1}", NUMBER), Value());
    EXPECT_EQ(readTyped("7", TABLE), Value(7));
    EXPECT_EQ(readTyped("Config", TABLE), Value());
    EXPECT_EQ(readTyped("7", TEXT), Value("7"));
}

}
}
