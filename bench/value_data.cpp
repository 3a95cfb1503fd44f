/*
 * Times readLiteral() on a large table literal and then several ways to get at one field in the
 * result. All benchmarks use the rows from itemRows() and the same options, so their figures can
 * be compared. The field readers differ in which rows they visit and in how many tables they pass
 * on the way.
 */
#include "value/literal.h"
#include "value/table.h"

#include <benchmark/benchmark.h>

#include <fstream>

using namespace quest;

namespace {

constexpr int ROWS = 20000;

/// Ten fields a row, two of them texts and two of them lists: 10 MB of design data.
std::string itemRows() {
    std::string rows = "{\n";
    for (int row = 0; row < ROWS; ++row) {
        const std::string id = std::to_string(10000 + row);
        rows += "[" + id + "] = {id = " + id + ", icon = " + id + ", quality = " + std::to_string(row % 6) +
                ", type = " + std::to_string(row % 40) + ", overlap = 99999, value = 25, name = TI18N(\"" + id +
                "號英雄碎片\"), source = {" + id + ", 2}, effect = {1, 20, 300}, desc = TI18N(\"" + id;
        for (int sentence = 0; sentence < 5; ++sentence) rows += "收集足夠的碎片後可以在召喚神殿中召喚英雄，";
        // A comma after the last row as well, which the literal's syntax has to allow.
        rows += "\")},\n";
    }
    return rows + "}";
}

ReadOptions translated() {
    ReadOptions options;
    // Handles the TI18N(...) texts by returning them as they are, so no dictionary lookup is
    // timed.
    options.translate = [](const Value& text) { return text; };
    return options;
}

size_t residentBytes() {
    size_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * 4096;
}

void readRows(benchmark::State& state) {
    const std::string rows = itemRows();
    const ReadOptions options = translated();
    // Static, since the library may call this function several times while it looks for a good
    // number of rounds.
    static double bytes = 0; // of the first reading: later ones use its memory again
    for (auto _ : state) {
        const size_t before = residentBytes();
        Value table = readLiteral(rows, options);
        state.PauseTiming();
        if (bytes == 0) bytes = static_cast<double>(residentBytes() - before);
        // Freed while the timer stands still, so the time is that of reading alone and no two
        // tables live at once.
        table = {};
        state.ResumeTiming();
    }
    state.counters["source bytes a row"] = static_cast<double>(rows.size()) / ROWS;
    state.counters["bytes a row"] = bytes / ROWS;
}
BENCHMARK(readRows)->Unit(benchmark::kMillisecond);

void readFieldOfRow(benchmark::State& state) {
    const Value rows = readLiteral(itemRows(), translated());
    const Table& table = *rows.table();
    int row = 0;
    for (auto _ : state) {
        // 7919 shares no factor with 20,000, so all rows are visited before one repeats: 7919,
        // 15838, 3757 and so on. The wide jumps make it hard for the processor's cache to help.
        row = (row + 7919) % ROWS;
        benchmark::DoNotOptimize(table.get(10000 + row).table()->get("quality").number());
    }
}
BENCHMARK(readFieldOfRow);

void readFieldOfSameRows(benchmark::State& state) {
    const Value rows = readLiteral(itemRows(), translated());
    const Table& table = *rows.table();
    int row = 0;
    for (auto _ : state) {
        // Stays within ids 10000 to 10063, so the same few rows are read over and over, in
        // contrast to the wide jumps above.
        row = (row + 1) % 64;
        benchmark::DoNotOptimize(table.get(10000 + row).table()->get("quality").number());
    }
}
BENCHMARK(readFieldOfSameRows);

void readByNestedNames(benchmark::State& state) {
    const Value rows = readLiteral(itemRows(), translated());
    // Wraps the rows in the levels that a global name passes through, so each read makes five
    // lookups instead of two.
    const Value names = Table::record({{"Config", Table::record({{"ItemData", Table::record({{"data_item", rows}})}})}});
    int row = 0;
    for (auto _ : state) {
        row = (row + 1) % 64;
        benchmark::DoNotOptimize(names["Config"]["ItemData"]["data_item"][Value(10000 + row)]["quality"]);
    }
}
BENCHMARK(readByNestedNames);

}
