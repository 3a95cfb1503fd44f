#include "core/modules.h"

#include "printing.h"

using namespace quest;

namespace {

/// The game's own design data.
struct ItemTest : testing::Test {
    ItemTest() { theModules().addData(QUEST_ROOT); }

    static Value item(const Value& id) {
        for (int file = 1; file <= 10; ++file) {
            const Value record = (*config("ItemData" + std::to_string(file)))["data_unit"](id);
            if (record) return record;
        }
        return {};
    }
    /// Holy equipment ends at five stars, while some packs are named after higher ones.
    static bool isHolyPieceAboveFiveStars(int id) {
        return id > 1000000 && id < 15000000 && id / 10000 % 100 > 5;
    }

    Game game;
};

}

TEST_F(ItemTest, EveryRowReadsAsARecordOfItsOwnId) {
    std::map<int, int> file_of;
    for (int file = 1; file <= 10; ++file) {
        Table& space = *config("ItemData" + std::to_string(file));
        space["data_unit_table"].object()->each([&](const Value& id, const Value&) {
            SCOPED_TRACE(toText(id));
            const Value record = space["data_unit"](id);
            EXPECT_EQ(record["id"], id);
            EXPECT_FALSE(record["name"].text().empty());
            // A value too many or too few in a row shifts these.
            EXPECT_TRUE(record["type_desc"].isText());
            EXPECT_TRUE(record["use_desc"].isText() || record["use_desc"].isNothing());
            EXPECT_TRUE(record["can_share"].isNumber());
            const auto [other, is_new] = file_of.emplace(static_cast<int>(id.number()), file);
            EXPECT_TRUE(is_new) << "stands in files " << other->second << " and " << file;
        });
    }
}

TEST_F(ItemTest, PacksAreItemsAndHoldItems) {
    Table& gifts = *config("GiftData");
    const auto check = [](const Value& id) {
        EXPECT_TRUE(item(id) || isHolyPieceAboveFiveStars(static_cast<int>(id.number())))
            << "no item " << toText(id);
    };
    for (const auto& [id, pack] : *gifts["data_gift_data"].table()) {
        SCOPED_TRACE(toText(id));
        const Value type = item(id)["type"];
        EXPECT_TRUE(type == Value(100) || type == Value(101));
        for (const auto& [place, content] : *pack["items"].table()) check(content[1]);
    }
    for (const auto& [id, options] : *gifts["data_choose_gift"].table()) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(item(id)["type"], Value(101));
        for (const auto& [option, row] : *options.table()) check(option);
    }
}

TEST_F(ItemTest, CurrenciesHaveRecordsAndLabelsLeadBackToThem) {
    Table& items = *config("ItemData");
    ASSERT_EQ(items["data_assets_id2label"].table()->length(), 39u);
    for (const auto& [id, label] : *items["data_assets_id2label"].table()) {
        EXPECT_EQ(item(id)["type"], Value(7));
        EXPECT_EQ(items["data_assets_label2id"][label], id);
    }
}

TEST_F(ItemTest, EveryRewardInTheDesignDataNamesItems) {
    const std::set<std::string_view> rewards = {"award", "awards", "reward", "rewards"};
    std::set<double> ids;
    const std::function<void(const Value&, const Value&)> collect = [&](const Value& name,
                                                                        const Value& value) {
        if (!value.table()) return;
        for (const auto& [key, inner] : *value.table()) {
            if (rewards.contains(name.text()) && inner[1].isNumber() && inner[2].isNumber())
                ids.insert(inner[1].number());
            collect(key, inner);
        }
    };
    for (const auto& [name, path] : *theModules().files) {
        if (!name.text().starts_with("Config_")) continue;
        Table& space = *config(name.text().substr(7));
        for (const auto& [table, value] : space) {
            collect(table, value);
            if (!table.text().ends_with("_table") || !value.object()) continue;
            const Value parse = space[table.text().substr(0, table.text().size() - 6)];
            value.object()->each([&](const Value& key, const Value&) { collect(key, parse(key)); });
        }
    }
    EXPECT_GT(ids.size(), 10u);
    for (const double id : ids) EXPECT_TRUE(item(id)) << "no item " << toText(id);
}
