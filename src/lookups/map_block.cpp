/*
 * Turns the texts of a walk grid into tables of cell codes, either anew for each call or once per
 * map, kept in the namespace's own table.
 */
#include "lookups/map_block.h"

#include "core/convert.h"
#include "core/modules.h"

#include <sstream>

namespace quest {

namespace {

/// A row stands in the file as a text: its codes, with blanks between them.
Value readRow(const Value& text) {
    const auto row = make<Table>();
    std::istringstream codes(fromValue<std::string>(text));
    // Blanks are skipped before the test for the end, so that a trailing blank isn't taken for a
    // code that can't be read.
    while (!(codes >> std::ws).eof()) {
        int code = 0;
        if (!(codes >> code)) error("a row of a walk grid holds only cell codes: " + toText(text));
        row->append(code);
    }
    return row;
}

Value newGrid(const Value& rows) {
    if (!rows.table()) return {};
    const auto grid = make<Table>();
    for (auto [number, text] : *rows.table()) grid->set(number, readRow(text));
    return grid;
}

Value sharedGrid(const Value& id) {
    Table* map_block = config("MapBlock");
    // Grids lie beside the functions in this table, so a text such as "data" would find a function
    // instead of a grid.
    if (!map_block || !id.isNumber()) return {};
    if (const Value& known = map_block->get(id)) return known;
    const Value grid = map_block->get("data")(id);
    if (grid) map_block->set(id, grid);
    return grid;
}

}

void addWalkGridLookups(Table& map_block) {
    const Value cells = map_block.get("cells");
    map_block.set("cells", {});
    map_block.set("data", makeFunction([cells](const Value& id) { return newGrid(cells[id]); }));
    map_block.set("get", makeFunction(sharedGrid));
}

}
