/*
 * Checks the list behind the variable browser without any panel: which keys it offers for a
 * filter, where it stands and how it moves. The fixture opens it on one table with a class, a
 * table of records, a number, a function and a text, so each sort of filter has something to find.
 * Moves change the place, and the names read afterwards are those of the table reached.
 */
#include "gm/inspectors/variable_list.h"

#include "core/modules.h"
#include "gm/helpers/value_texts.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

struct VariableListTest : testing::Test {
    VariableListTest() {
        const auto hero = BaseClass();
        hero->set("New", makeFunction([] { return 1; }));
        hero->set("level", 3);
        table->set("Hero", hero);
        table->set("data_item", Table::record({{10001, Table::record({{"name", "進階石"}})}}));
        table->set("count", 2);
        table->set("reload", makeFunction([] {}));
        table->set("title", "item");
        variables.open(table);
    }

    std::string names(std::string_view filter) {
        std::string text;
        for (const Value& key : variables.entries(filter).keys)
            text += (text.empty() ? "" : " ") + variableText(key);
        return text;
    }

    Game game;
    Ref<Table> table = make<Table>();
    VariableList variables;
};

TEST_F(VariableListTest, FiltersByNameKindBeginningAndField) {
    EXPECT_EQ(names(""), "Hero data_item count reload title");
    EXPECT_EQ(names("t"), "data_item count title");
    EXPECT_EQ(names("@function"), "reload");
    EXPECT_EQ(names("@t"), "Hero data_item reload title"); // "function" and "string" have a t too
    EXPECT_EQ(names("/data"), "data_item");
    // Finds tables by a field within them; only the class has a level.
    EXPECT_EQ(names("#level"), "Hero");
    EXPECT_EQ(names("x@y"), "");
    // Signs with a meaning in patterns have to give an empty list and no error.
    EXPECT_EQ(names("[(%"), "");
    const auto all = variables.entries("");
    EXPECT_EQ(all.functions, 1u);
    EXPECT_EQ(all.tables, 2u);
}

TEST_F(VariableListTest, WalksDownUpAndBack) {
    variables.enter("data_item");
    variables.enter(10001);
    EXPECT_EQ(variables.pathText(), "data_item.10001");
    EXPECT_EQ(names(""), "name");
    variables.toParent();
    EXPECT_EQ(names(""), "10001");
    // Going back follows the places visited and not the levels, so after toParent it leads down
    // again.
    variables.back();
    EXPECT_EQ(names(""), "name");
    variables.back();
    EXPECT_EQ(variables.pathText(), "data_item");
    variables.enter(10001);
    variables.toRoot();
    // This leads to data_item, where the last enter began, and not to the record that toRoot left.
    variables.back();
    EXPECT_EQ(variables.pathText(), "data_item");

    // The path now leads nowhere, so the list falls back to the table it was opened on.
    table->set("data_item", {});
    EXPECT_EQ(variables.table(), Value(table));
    EXPECT_EQ(variables.pathText(), "");
}

TEST_F(VariableListTest, OpensClassesWithTheirMembersAndSingletonsAsTheirInstance) {
    variables.enter("Hero");
    // The class also holds New, which is left out.
    EXPECT_EQ(names(""), "level");
    const auto instance = Table::record({{"gold", 10}});
    const auto single = Table::record({{"Instance", instance}, {"ctor", true}});
    single->set("getInstance", makeFunction([instance](const Value&) { return instance; }));
    table->set("Single", single);
    variables.toRoot();
    variables.enter("Single");
    // The fields are those of what getInstance returns, not of the table that was entered.
    EXPECT_EQ(names(""), "gold");
}

}
}
