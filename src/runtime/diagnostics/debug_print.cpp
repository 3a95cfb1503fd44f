/*
 * Prints values, calls and configuration tables for developers. debug_Print frames its values with
 * a banner and puts the calls that led to it in front, using printParent. commonDumpConfigData
 * goes through one configuration space table by table and prints a line for each row by way of
 * printRow and configLine. publishDebugPrint offers these by name, together with a printing or
 * silent function for each developer.
 */
#include "runtime/diagnostics/debug_print.h"

#include "core/log.h"
#include "core/modules.h"
#include "core/strings.h"
#include "runtime/device/save_local_data.h"
#include "value/writer.h"

namespace quest {

namespace {

constexpr int CALLS_SHOWN = 4;

// An empty table counts as well, so printRow leaves out empty rows too.
bool holdsOnlyTables(const Table& row) {
    for (const auto [key, value] : row)
        if (!value.table()) return false;
    return true;
}

// Fields are written as "key=value, ", while a nested table appears without its key: an id of 1
// and a table with a of 2 give "{id=1, {a=2, }}". Tables below the deepest level are left out.
std::string configLine(const Table& row, int depth) {
    constexpr int DEEPEST = 100; // a table may hold itself
    std::string line = "{";
    for (const auto [key, value] : row) {
        if (!value.table())
            line += toText(key) + "=" + toText(value) + ", ";
        else if (depth < DEEPEST)
            line += configLine(*value.table(), depth + 1);
        // Called after each field, because the depth alone doesn't bound the length: a table that
        // holds itself twice would double the text at each level.
        limitWritten(line);
    }
    return line + "}";
}

void printRow(const Value& key, const Value& row) {
    const Table* fields = row.table();
    if (fields && holdsOnlyTables(*fields)) return;
    print("[" + toText(key) + "] = " + (fields ? commonGetConfigLine(*fields) : toText(row)));
}

}

void debug_Print(std::string_view tag, Args values) {
    const std::string banner = std::string(tag) + "----print--------";
    printParent(CALLS_SHOWN);
    print("↓--------" + banner + "↓");
    for (const Value& value : values) {
        // Empty values leave no line, so fewer lines than arguments may appear between the
        // banners.
        if (value.isNothing()) continue;
        const Table* table = value.table();
        print(table ? "{\n" + SaveLocalData::writeTableText(*table, 1) + "}" : toText(value));
    }
    print("↑--------" + banner + "↑");
}

void printParent(int levels) {
    std::vector<std::string> calls = Split(stackTrace(), "\n");
    calls.erase(calls.begin()); // this function
    // Counted after the removal above, so 4 means four callers. The test keeps resize from padding
    // a short list with empty lines; a negative number turns into a huge one and shows all calls.
    if (calls.size() > static_cast<size_t>(levels)) calls.resize(static_cast<size_t>(levels));
    print(Join(calls, "\n"));
}

void commonDumpConfigData(const std::string& space) {
    const Table* tables = config(space);
    if (!tables) return print("找不到配置名字: " + space);
    print("-------------打印表數據: Config." + space + "---------------------");
    for (const auto [name, table] : *tables) {
        // A table's rows come either as a plain table or as an object that hands them out through
        // each; an entry that is neither is passed over.
        const Object* texts = table.object(); // rows that are read at their first lookup
        if (!table.table() && !texts) continue;
        print("Config." + space + "." + toText(name) + " = {");
        if (texts) texts->each(printRow);
        if (table.table())
            for (const auto [key, row] : *table.table()) printRow(key, row);
        print("}");
    }
}

std::string commonGetConfigLine(const Table& row) {
    return configLine(row, 0);
}

void publishDebugPrint(Names& names) {
    names.function("debug_Print", [](std::string_view tag, Args values) { debug_Print(tag, values); });
    names.function("printParent", printParent);
    // Each developer has one; that of those who are not looking for anything is silent.
    for (const std::string_view developer : {"nev", "dor", "hul"})
        names.function(developer, [developer](Args values) { debug_Print(developer, values); });
    // These names accept any call and print nothing; moving a name to the list above turns its
    // output on.
    for (const std::string_view developer : {"wem", "tul", "bix", "tob", "rud", "pim", "kas"})
        names.function(developer, [] {});
    names.function("commonDumpConfigData", commonDumpConfigData);
    // commonGetConfigLine needs a table, so a null row is answered here with an empty text.
    names.function("commonGetConfigLine",
                   [](const Ref<Table>& row) { return row ? commonGetConfigLine(*row) : ""; });
}

}
