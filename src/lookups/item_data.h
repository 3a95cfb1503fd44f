#pragma once

#include "core/row.h"

namespace quest {

/// What a player can hold, spend or receive. The record has more fields than code reads; see the item files.
struct ItemRow : Row {
    using Row::Row;

    int64_t id() const { return integer<"id">(); }
    std::string_view name() const { return text<"name">(); }
    const Value& icon() const { return get<"icon">(); }
    /// A type code, such as 7 for an asset or 102 for a hero fragment; -1 where the record has none.
    int64_t type() const { return integer<"type">(-1); }
    int64_t sub_type() const { return integer<"sub_type">(-1); }
    int64_t quality() const { return integer<"quality">(); }
    std::string_view desc() const { return text<"desc">(); }
};

/// The record of an item, whichever of the item files holds it; `data_get_data` of `Config.ItemData`.
Value data_get_data(const Value& id);
inline ItemRow itemRow(const Value& id) {
    return ItemRow(data_get_data(id));
}

}
