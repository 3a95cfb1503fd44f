/*
 * Sorts items into kinds by the type and sub-type of their records and offers these tests to
 * scripts as the global CommonGoodsType. Some answers depend on entries that features add to that
 * same table, so member looks them up at each call and askFeature copes with their absence.
 * publishCommonGoodsType creates the table and has to run before anything is added to it, as it
 * sets a new one.
 */
#include "lookups/common_goods_type.h"

#include "core/modules.h"
#include "lookups/item_data.h"
#include "services/features.h"

namespace quest {

namespace {

// Type codes of item records.
constexpr int ORDINARY = 0;
constexpr int EQUIPMENT_FIRST = 1;
constexpr int EQUIPMENT_LAST = 6;
constexpr int ASSET = 7;
constexpr int STAR_FATE_FIRST = 11;
constexpr int SPIRIT_LAST = 20;
// Lies inside the range from 11 to 20, so getGoodsItemType treats it like the rest of that range.
constexpr int FASHION = 12;
constexpr int GIFT = 100;
constexpr int CHOICE_GIFT = 101;
constexpr int HERO_FRAGMENT = 102;
constexpr int ROLE_EQUIPMENT = 4; // a sub-type

// Read from the global table each time, so an entry added or replaced later takes effect at once.
Value member(const char* name) {
    return Game::current().names.get("CommonGoodsType")[name];
}

/// A test that belongs to the features; false where none was added.
bool askFeature(const char* test, const Value& item) {
    const Value answer = member(test);
    return answer.function() && answer(item);
}

// Both ends belong to the range.
bool isBetween(int64_t type, int64_t first, int64_t last) {
    return type >= first && type <= last;
}

}

// The order of the tests decides: type 12 gives BAG_PROP whatever its sub-type, type 0 gives
// BAG_MATERIAL, and type 3 with sub-type 4 gives BAG_EQUIP. Other items give nothing. Only BAG_ALL
// and BAG_MATERIAL are published below, so the other two kinds are nothing until they are added to
// the table.
Value CommonGoodsType::getGoodsItemType(const Value& item) {
    const int64_t type = itemRow(item).type();
    const Value kinds = member("bagItemType");
    if (isBetween(type, STAR_FATE_FIRST, SPIRIT_LAST)) return kinds["BAG_PROP"];
    if (type == ORDINARY) return kinds["BAG_MATERIAL"];
    return type >= 0 && isRoleEquip(item) ? kinds["BAG_EQUIP"] : Value();
}

// One test that agrees is enough. Those of the features count as false while they are missing, so
// gifts and role equipment are recognised even without them.
bool CommonGoodsType::isRoleBagGoods(const Value& item) {
    return askFeature("isBaseItem", item) || isGiftItem(item) || askFeature("isJewelItem", item) ||
           isRoleEquip(item);
}

bool CommonGoodsType::isRoleEquip(const Value& item) {
    return isRolePartnerEquip(item);
}
bool CommonGoodsType::isRolePartnerEquip(const Value& item) {
    return itemRow(item).sub_type() == ROLE_EQUIPMENT;
}

bool CommonGoodsType::isArtifact(const Value& item) {
    const Value type = Game::current().names.get("BackPackConst")["item_type"]["ARTIFACTCHIPS"];
    // The type code comes from a global table; unless it is a number there, no item counts as an
    // artifact.
    return type.isNumber() && itemRow(item).type() == type.integer();
}

Value CommonGoodsType::getQualityByVo(const Value& piece) {
    // The piece names its item under "base_id" or, failing that, under "bid".
    const Value base = piece["base_id"];
    const ItemRow record = itemRow(base.isNothing() ? piece["bid"] : base);
    // An item without a record has quality 1.
    if (!record) return 1;
    // For types 1 to 6 the quality belongs to the single piece; for others it is the same for all
    // of the item and stands in the record.
    return isBetween(record.type(), EQUIPMENT_FIRST, EQUIPMENT_LAST) ? piece["quality"]
                                                                     : record.get<"quality">();
}

bool CommonGoodsType::isMutiBuy(double first, double second) {
    return first == 1 && second != 7;
}

bool CommonGoodsType::isGiftItem(const Value& item) {
    return isBetween(itemRow(item).type(), GIFT, CHOICE_GIFT);
}

bool CommonGoodsType::isCanBatchUse(const Value& item) {
    return item != Value(10220);
}
bool CommonGoodsType::isRemoveItem(const Value& item) {
    return itemRow(item).type() == ORDINARY;
}
bool CommonGoodsType::isAsset(const Value& item) {
    return itemRow(item).type() == ASSET;
}
bool CommonGoodsType::isPartnerPiece(const Value& item) {
    return itemRow(item).type() == HERO_FRAGMENT;
}
bool CommonGoodsType::isPartnerFashion(const Value& item) {
    return itemRow(item).type() == FASHION;
}

// Looks for a frame whose cost the backpack covers, leaving out those whose "base_id" is a key in
// the excluded table. It stops at the first one found, and missing configuration gives false.
bool CommonGoodsType::isHaveActiveGoods(const Value& excluded) {
    const Table* avatars = config("AvatarData");
    const Table* frames = avatars ? avatars->get("data_avatar").table() : nullptr;
    if (!frames) return false;
    for (auto [id, frame] : *frames) {
        // Only the first cost of a frame is looked at: a pair of item id and amount.
        const Value base = frame["base_id"], cost = frame["loss"][1];
        // Incomplete records are passed over, so the numbers can be read below without a further
        // test.
        if (base.isNothing() || !excluded[base].isNothing() || !cost[1].isNumber() || !cost[2].isNumber())
            continue;
        // The backpack must hold more than the amount: for a cost of 10, 11 pieces pass and 10 do
        // not.
        if (BackpackModel::getInstance().getBackPackItemNumByBid(cost[1].number()) > cost[2].number())
            return true;
    }
    return false;
}

void publishCommonGoodsType(Names& names) {
    using namespace CommonGoodsType;
    // Replaces the whole entry, so whatever was added to an earlier table under this name is no
    // longer found.
    names.set("CommonGoodsType",
              Table::record({{"bagItemType", Table::record({{"BAG_ALL", 1}, {"BAG_MATERIAL", 4}})},
                             {"getGoodsItemType", makeFunction(getGoodsItemType)},
                             {"isRoleBagGoods", makeFunction(isRoleBagGoods)},
                             {"isRoleEquip", makeFunction(isRoleEquip)},
                             {"isRolePartnerEquip", makeFunction(isRolePartnerEquip)},
                             {"isArtifact", makeFunction(isArtifact)},
                             {"getQualityByVo", makeFunction(getQualityByVo)},
                             {"isMutiBuy", makeFunction(isMutiBuy)},
                             {"isGiftItem", makeFunction(isGiftItem)},
                             {"isCanBatchUse", makeFunction(isCanBatchUse)},
                             {"isRemoveItem", makeFunction(isRemoveItem)},
                             {"isAsset", makeFunction(isAsset)},
                             {"isPartnerPiece", makeFunction(isPartnerPiece)},
                             {"isPartnerFashion", makeFunction(isPartnerFashion)},
                             {"isHaveActiveGoods", makeFunction(isHaveActiveGoods)}}));
}

}
