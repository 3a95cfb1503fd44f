#pragma once

#include "core/modules.h"
#include "core/publish.h"
#include "lookups/item_data.h"
#include "lookups/publish.h"
#include "printing.h"

namespace quest::test {

/// A table of the design data by its full name, such as "ArenaData.data_const". The rows of a row-string
/// table come parsed.
inline Value table(std::string_view name) {
    const size_t point = name.find('.');
    Table* space = config(name.substr(0, point));
    if (space && point == name.npos) return Ref(space);
    const std::string own_name(name.substr(point + 1));
    const Value found = space ? space->get(std::string_view(own_name)) : Value();
    if (found.table()) return found;
    const Object* texts = space ? space->get(std::string_view(own_name + "_table")).object() : nullptr;
    if (!texts) error("there is no table " + std::string(name));
    const auto rows = make<Table>();
    texts->each([&](const Value& key, const Value&) { rows->set(key, found(key)); });
    return rows;
}

/// The keys of a table with their values, in the order in which they are written.
inline std::vector<std::pair<Value, Value>> entries(const Value& table) {
    if (!table.table()) error("a table expected, not " + toText(table));
    std::vector<std::pair<Value, Value>> entries;
    for (const auto [key, value] : *table.table()) entries.emplace_back(key, value);
    return entries;
}

/// The same without the keys.
inline std::vector<Value> rows(const Value& table) {
    std::vector<Value> rows;
    for (const auto& [key, row] : entries(table)) rows.push_back(row);
    return rows;
}

/// How many of an item a list of {item, count} holds.
inline double countOf(const Value& item, const Value& goods) {
    double count = 0;
    for (const Value& pair : rows(goods))
        if (pair[1] == item) count += pair[2].number();
    return count;
}

inline bool mentions(const Value& text, const Value& part) {
    return text.text().find(toText(part)) != std::string_view::npos;
}

/// A game with its own design data.
struct DataTest : testing::Test {
    DataTest() {
        publishCore(game.names);
        publishLookups(game.names);
        theModules().addData(QUEST_ROOT);
    }

    Game game;
};

}
