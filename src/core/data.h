#pragma once

#include "value/table.h"

namespace quest {

/// What one file of design data defines. The file config/item_data fills the namespace ItemData, unless its
/// first line names another one:
///     namespace PartnerVideoData    fills this namespace
///     namespace = Map               assigns this namespace anew
///     value                         no namespace: the module gives its one table
struct DataFile {
    std::string space; // empty: the module gives the table
    bool replaces = false;
    Ref<Table> table;
};

/// Reads a whole file. A fault in it raises an error that names file, line and column; only the texts of
/// row-string tables wait for their first lookup.
DataFile readData(const std::string& path, std::string text);
/// Only what the first line says; its table is empty.
DataFile readDataHeader(const std::string& path, std::string_view text);

/// The function that looks up one row of a table, such as `data_item_sort` of `ItemData`, as the table then
/// stands. While `DATA_DEBUG` is set it tells the log about a missing row.
Ref<Function> rowAccessor(std::string_view space, std::string_view table);

}
