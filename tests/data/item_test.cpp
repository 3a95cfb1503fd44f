/*
 * Checks the item files and the tables that depend on them. The tests read the raw records of all
 * files, look up the contents of packs by item id, and follow currency labels back to their ids. A
 * field of the wrong kind points to a row whose values have slipped out of place.
 */
#include "data/fixture.h"
#include "data/helpers/goods.h"

#include <map>

using namespace quest;
using namespace quest::test;

namespace {

using ItemTest = DataTest;

}

TEST_F(ItemTest, EveryRowReadsAsARecordOfItsOwnId) {
    // Remembers the file in which an id was first seen. The map lives across all files, so an id
    // that stands in two of them is reported with both numbers.
    std::map<int64_t, int> file_of;
    for (int file = 1; file <= ITEM_FILES; ++file) {
        for (const auto& [id, record] : entries(itemFile(file))) {
            SCOPED_TRACE(toText(id));
            EXPECT_EQ(record["id"], id);
            EXPECT_FALSE(record["name"].text().empty());
            // A value too many or too few in a row shifts these.
            EXPECT_TRUE(record["type_desc"].isText());
            EXPECT_TRUE(record["use_desc"].isText() || record["use_desc"].isNothing());
            EXPECT_TRUE(record["can_share"].isNumber());
            const auto [other, is_new] = file_of.emplace(id.integer(), file);
            EXPECT_TRUE(is_new) << "stands in files " << other->second << " and " << file;
        }
    }
}

/// The references hold the other way: that the key of a pack's row is an item of its kind.
TEST_F(ItemTest, EveryPackHasItsContents) {
    constexpr int PACK = 100, CHOICE_PACK = 101;
    constexpr int ONLY_SHOWN = 30055; // in the voyage privilege's pack
    for (int file = 1; file <= ITEM_FILES; ++file) {
        for (const auto& [id, record] : entries(itemFile(file))) {
            const int64_t type = record["type"].integer();
            // The item's type decides which gift table must have a row for it, as the two kinds of
            // pack are kept apart.
            if ((type != PACK && type != CHOICE_PACK) || id == Value(ONLY_SHOWN)) continue;
            EXPECT_TRUE(table(type == PACK ? "GiftData.data_gift_data" : "GiftData.data_choose_gift")[id])
                << toText(id);
        }
    }
}

TEST_F(ItemTest, StarLifePacksHoldPiecesOfTheirOwnColour) {
    for (const int id : {30011, 30012, 30013, 30014, 30016, 30017, 30018, 30020, 30021, 30022, 30023})
        for (const Value& piece : rows(table("GiftData.data_gift_data")[id]["items"]))
            EXPECT_EQ(itemRow(piece[1]).quality(), itemRow(id).quality()) << toText(piece[1]);
}

TEST_F(ItemTest, TheLabelsOfCurrenciesLeadBackToThem) {
    // The fixed count comes first because the loop below would also pass over an empty table. It
    // has to be raised along with each new currency.
    ASSERT_EQ(table("ItemData.data_assets_id2label").table()->length(), 39u);
    for (const auto& [id, label] : entries(table("ItemData.data_assets_id2label")))
        EXPECT_EQ(table("ItemData.data_assets_label2id")[label], id);
}
