/*
 * Writes values and the calls that led to them to the log, under a tag. The published shortcuts
 * named after developers go through the same printing with their name as the tag, or do nothing.
 */
#include "runtime/debug_print.h"

#include "core/log.h"
#include "core/utilities.h"
#include "runtime/save_local_data.h"

namespace quest {

namespace {

constexpr int CALLS_SHOWN = 4;

}

void debug_Print(std::string_view tag, Args values) {
    const std::string banner = std::string(tag) + "----print--------";
    printParent(CALLS_SHOWN);
    game_print("↓--------" + banner + "↓");
    for (const Value& value : values) {
        // Values that are nothing leave no line, so fewer lines than arguments may appear.
        if (value.isNothing()) continue;
        const Table* table = value.table();
        game_print(table ? "{\n" + SaveLocalData::writeTableText(*table, 1) + "}" : toText(value));
    }
    game_print("↑--------" + banner + "↑");
}

void printParent(int levels) {
    std::vector<std::string> calls = Split(stackTrace(), "\n");
    calls.erase(calls.begin()); // this function
    // Cuts only a longer list, because resize would pad a shorter one with empty lines.
    if (calls.size() > static_cast<size_t>(levels)) calls.resize(static_cast<size_t>(levels));
    game_print(Join(calls, "\n"));
}

void publishDebugPrint(Names& names) {
    names.function("debug_Print", [](std::string_view tag, Args values) { debug_Print(tag, values); });
    names.function("printParent", printParent);
    // Each developer has one; that of those who are not looking for anything is silent.
    for (const std::string_view developer : {"nev", "dor", "hul"})
        names.function(developer, [developer](Args values) { debug_Print(developer, values); });
    // These take no values and print nothing, so calls to them can stay in scripts.
    for (const std::string_view developer : {"wem", "tul", "bix", "tob", "rud", "pim", "kas"})
        names.function(developer, [] {});
}

}
