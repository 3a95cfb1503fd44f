#pragma once

#include "core/modules.h"
#include "core/row.h"

namespace quest {

/// A row of design data that the game's features supply, as a table or as a function that looks rows up. A
/// missing one reads as a row without fields.
inline Row featureRow(std::string_view space, std::string_view table, double id) {
    const Table* data = config(space);
    if (!data) return {};
    const Value& rows = data->get(table);
    return Row(rows.function() ? rows(id) : rows[Value(id)]);
}

}
