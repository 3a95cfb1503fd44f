/*
 * Gives data tests their access to the design tables and small tools for working on rows. table
 * finds a table by its full name and parses row-string tables, while setting and ruleText read one
 * field of a row through fieldOf. The other functions take what table returns and turn it into
 * vectors that can be filtered, reversed or summed. The lookups go through config, so a DataTest
 * has to be constructed first to publish the data.
 */
#include "data/fixture.h"

#include "core/publish.h"
#include "lookups/publish.h"

#include <algorithm>

namespace quest::test {

namespace {

// Raises an error for a missing field, so that a mistyped key can't pass as an empty value in a
// comparison.
Value fieldOf(std::string_view name, const Value& key, const char* field) {
    const Value found = table(name)[key][field];
    if (found.isNothing()) error(std::string(name) + " has no " + field + " under " + toText(key));
    return found;
}

}

DataTest::DataTest() {
    publishCore(game.names);
    publishLookups(game.names);
    theModules().addData(QUEST_ROOT);
}

Value table(std::string_view name) {
    const size_t point = name.find('.');
    Table* space = config(name.substr(0, point));
    // A name without a point means the whole space, such as "ArenaData", and not one table in it.
    if (space && point == name.npos) return Ref(space);
    const std::string own_name(name.substr(point + 1));
    const Value found = space ? space->get(std::string_view(own_name)) : Value();
    if (found.table()) return found;
    // For "A.data_x" the raw texts are under "data_x_table", while found is the function that
    // parses one row by its key. The rows are parsed anew on each call.
    const Object* texts = space ? space->get(std::string_view(own_name + "_table")).object() : nullptr;
    if (!texts) error("there is no table " + std::string(name));
    const auto rows = make<Table>();
    texts->each([&](const Value& key, const Value&) { rows->set(key, found(key)); });
    return rows;
}

Value setting(std::string_view settings, const Value& key) {
    return fieldOf(settings, key, "val");
}

Value ruleText(std::string_view rules, const Value& key) {
    return fieldOf(rules, key, "desc");
}

Value joined(const Value& first, const Value& second) {
    return toText(first) + "_" + toText(second);
}

std::vector<std::pair<Value, Value>> entries(const Value& table) {
    if (!table.table()) error("a table expected, not " + toText(table));
    std::vector<std::pair<Value, Value>> entries;
    for (const auto [key, value] : *table.table()) entries.emplace_back(key, value);
    return entries;
}

Rows rows(const Value& table) {
    Rows rows;
    for (const auto& [key, row] : entries(table)) rows.push_back(row);
    return rows;
}

Rows rowsWith(const char* field, const Value& groups) {
    // Going down stops at the first level that has the field, so groups nested inside such a row
    // are not searched.
    if (groups[field]) return {groups};
    Rows found;
    for (const Value& group : rows(groups))
        for (const Value& row : rowsWith(field, group)) found.push_back(row);
    return found;
}

Rows where(const Value& field, const Value& value, Rows rows) {
    std::erase_if(rows, [&](const Value& row) { return row[field] != value; });
    return rows;
}

Rows reversed(Rows rows) {
    std::ranges::reverse(rows);
    return rows;
}

std::vector<Value> column(const Rows& rows, const Value& field) {
    std::vector<Value> values;
    for (const Value& row : rows) values.push_back(row[field]);
    return values;
}

double sumOf(const Rows& rows, const Value& field) {
    double sum = 0;
    for (const Value& row : rows) sum += row[field].number();
    return sum;
}

bool alike(const Value& one, const Value& other) {
    if (!one.table() || !other.table()) return one == other;
    // With equal sizes it is enough to look up the members of one side in the other.
    return one.table()->size() == other.table()->size() &&
           std::ranges::all_of(entries(one),
                               [&](const auto& entry) { return alike(entry.second, other[entry.first]); });
}

}
