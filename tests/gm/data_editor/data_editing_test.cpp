#include "gm/data_editor/data_editing.h"

#include "core/modules.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

using Names = std::vector<std::string>;

TEST(DataEditingTest, ListsWhatIsLoadedByFirstLetter) {
    Game game;
    auto& config = game.the<Config>();
    game.names.set("Config", &config);
    for (const char* name : {"city_data", "PartnerData", "ItemData"}) config.set(name, make<Table>());
    EXPECT_EQ(loadedNamespaces({}), (Names{"ItemData", "PartnerData", "city_data"}));
    EXPECT_EQ(loadedNamespaces(Table::record({{"ItemData", true}})), Names{"ItemData"});

    const auto space = Table::record({{"data_item", make<Table>()}, {"data_item_length", 3}});
    space->set("data_get_fun", makeFunction([] {}));
    EXPECT_EQ(namespaceEntries(space), (Names{"data_get_fun", "data_item"}));
}

TEST(DataEditingTest, FindsRowsByTextThenByNumber) {
    Game game;
    const auto row = Table::record({{"price", 20}});
    const auto items = Table::record({{5, row}, {"7", Table::record({})}, {7, row}, {8, "{8, \"text\"}"}});
    EXPECT_EQ(findRow(items, "5"), row);
    EXPECT_FALSE(findRow(items, "7") == row);
    EXPECT_EQ(findRow(items, "8"), nullptr);
    EXPECT_EQ(findRow(items, "none"), nullptr);
    const Value accessor = makeFunction([items](int id) { return items->get(id); });
    EXPECT_EQ(findRow(accessor, "5"), row);
    EXPECT_EQ(findRow(accessor, "five"), nullptr);
}

TEST(DataEditingTest, TheHintEndsWhereItGetsTooLong) {
    Game game;
    const auto table = make<Table>();
    for (int id = 1; id <= 3; ++id) table->set(id * 1000, true);
    EXPECT_EQ(keyHint(table), "可搜索的鍵值:1000、2000、3000、");
    for (int id = 4; id <= 30; ++id) table->set(id * 1000, true);
    EXPECT_TRUE(keyHint(table).ends_with("、..."));
    EXPECT_EQ(keyHint(makeFunction([] {})), "");
}

}
}
