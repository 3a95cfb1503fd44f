#pragma once

#include "core/modules.h"
#include "lookups/item_data.h"
#include "printing.h"

namespace quest::test {

/// A game with its own design data. helpers/ has what the tests share about bands, goods and texts.
struct DataTest : testing::Test {
    DataTest();

    Game game;
};

using Rows = std::vector<Value>;

/// A table of the design data by its full name, such as "ArenaData.data_const". The rows of a row-string
/// table come parsed. These three raise an error for what isn't there.
Value table(std::string_view name);
/// The `val` of a row in a table of settings.
Value setting(std::string_view settings, const Value& key);
/// The `desc` of a setting or of a rule page.
Value ruleText(std::string_view rules, const Value& key);

/// A key such as "2_15".
Value joined(const Value& first, const Value& second);

/// The keys of a table with their values, in the order in which they are written.
std::vector<std::pair<Value, Value>> entries(const Value& table);
/// The same without the keys.
Rows rows(const Value& table);
/// The rows of a table that stands in groups, however deep, known by a field that each of them has.
Rows rowsWith(const char* field, const Value& groups);

Rows where(const Value& field, const Value& value, Rows rows);
Rows reversed(Rows rows);
/// What each row has in a field, or at a position.
std::vector<Value> column(const Rows& rows, const Value& field);
double sumOf(const Rows& rows, const Value& field);

/// Equal, and of tables: with members that are alike.
bool alike(const Value& one, const Value& other);

}
