#pragma once

#include "core/game.h"

namespace quest {

/// What the bag, shop and use windows ask about an item, given its id. An item that does not exist is nothing
/// special. By name these are functions of the table `CommonGoodsType`, to which features add `isBaseItem`
/// and `isJewelItem`, and the bag kinds `BAG_PROP` and `BAG_EQUIP` of its `bagItemType`.
namespace CommonGoodsType {

/// The kind of bag that shows the item, or nothing.
Value getGoodsItemType(const Value& item);
bool isRoleBagGoods(const Value& item);
bool isRoleEquip(const Value& item);
bool isRolePartnerEquip(const Value& item);
bool isArtifact(const Value& item);
/// The quality to show for an owned piece: equipment has its own, anything else that of its item.
Value getQualityByVo(const Value& piece);
bool isMutiBuy(double first, double second);
bool isGiftItem(const Value& item);
bool isCanBatchUse(const Value& item);
bool isRemoveItem(const Value& item);
bool isAsset(const Value& item);
bool isPartnerPiece(const Value& item);
bool isPartnerFashion(const Value& item);
/// Whether the player holds more than enough to activate some avatar frame, those in the set left out.
bool isHaveActiveGoods(const Value& excluded);

}

void publishCommonGoodsType(Names& names);

}
