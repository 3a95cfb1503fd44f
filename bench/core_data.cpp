/*
 * Times how design data is loaded and read back, for two ways of writing the same rows: tables
 * with named fields, and rows of bare values under one heading of field names. The texts are built
 * in memory and handed to the module loader through its `read` hook, so no file access is timed.
 * The reading benchmarks load once before their loop and then time lookups by typed row, by
 * chained names or by parsing a row's text.
 */
#include "core/modules.h"
#include "core/publish.h"
#include "core/row.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <malloc.h>

using namespace quest;

namespace {

constexpr int ROWS = 20000;
// The ids run from 10000 to 29999, so each has five digits and adds the same length to the source.
constexpr int FIRST_ID = 10000;

std::string description(int row) {
    std::string text = std::to_string(row) + "：";
    for (int sentence = 0; sentence < 5; ++sentence) text += "收集足夠的碎片後可以在神殿中召喚英雄，";
    return text;
}

/// 10 MB of rows with ten fields each, two of them texts and two of them lists.
std::string plainRows() {
    std::string rows;
    for (int row = 0; row < ROWS; ++row) {
        const std::string id = std::to_string(FIRST_ID + row);
        rows += "data_item[" + id + "] = {id = " + id + ", icon = " + id +
                ", quality = " + std::to_string(row % 6) + ", type = " + std::to_string(row % 40) +
                ", overlap = 9999, value = 25, name = TI18N(\"" + id + "號碎片\"), source = {" + id +
                ", 2}, effect = {1, 20, 300}, desc = TI18N(\"" + description(row) + "\")}\n";
    }
    return rows;
}

std::string rowTexts() {
    // This heading gives the order of the values in every row below; the two must change together.
    std::string rows = "data_unit(id, name, icon, quality, type, overlap, value, source, effect, desc)\n";
    for (int row = 0; row < ROWS; ++row) {
        const std::string id = std::to_string(FIRST_ID + row);
        rows += "data_unit_table[" + id + "] = {" + id + ", TI18N(\"" + id + "號碎片\"), " + id + ", " +
                std::to_string(row % 6) + ", " + std::to_string(row % 40) + ", 9999, 25, {" + id +
                ", 2}, {1, 20, 300}, TI18N(\"" + description(row) + "\")}\n";
    }
    return rows;
}

/// A game with one module of design data, which is read from memory.
struct Data {
    explicit Data(const std::string& rows) {
        publishCore(game.names);
        // The text is captured by copy, so it outlives the caller's string. The path is ignored:
        // whatever is asked for, the same rows come back.
        theModules().read = [rows](const std::string&) { return rows; };
    }
    void load() { theModules().reload("config/item_data"); }

    Game game;
};

double residentBytes() {
    // Hands freed heap pages back to the system, which would otherwise still count as resident.
    malloc_trim(0);
    double pages = 0, resident = 0;
    // The first two numbers in statm are the total and the resident size, both in pages.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * 4096;
}

/// What the rows take in memory. Asked first, since later loadings use the memory of earlier ones again.
double bytesARow(const std::string& rows) {
    Data("data_item = {}").load(); // what every module needs
    // Made before the first measurement, so that its copy of the source text is not counted as
    // memory of the rows.
    Data data(rows);
    const double before = residentBytes();
    data.load();
    return (residentBytes() - before) / ROWS;
}

void loadModule(benchmark::State& state, const std::string& rows) {
    static const double bytes_a_row = bytesARow(rows);
    Data data(rows);
    for (auto _ : state) data.load();
    state.counters["source_MB"] = static_cast<double>(rows.size()) / 1e6;
    state.counters["bytes_a_row"] = bytes_a_row;
}
// The rows are built before the timed loop begins, so only load() is measured.
BENCHMARK_CAPTURE(loadModule, plainRows, plainRows())->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(loadModule, rowTexts, rowTexts())->Unit(benchmark::kMillisecond);

int nextRow(int row, int rows) {
    // With 100 rows the walk goes 0, 7, ... 98, 5, and meets every row before it repeats. One
    // subtraction is enough as long as `rows` is at least 7.
    return row + 7 < rows ? row + 7 : row + 7 - rows;
}

void readFieldByType(benchmark::State& state) {
    Data data(plainRows());
    data.load();
    // Looked up once, so the loop times only the row and its field. The reference needs `data` to
    // stay loaded.
    const Table& items = *(*config("ItemData"))["data_item"].table();
    int row = 0;
    for (auto _ : state) {
        row = nextRow(row, static_cast<int>(state.range(0)));
        benchmark::DoNotOptimize(Row(items[FIRST_ID + row]).number<"quality">());
    }
}
BENCHMARK(readFieldByType)->Arg(100)->Arg(ROWS);

void readFieldByName(benchmark::State& state) {
    Data data(plainRows());
    data.load();
    int row = 0;
    for (auto _ : state) {
        row = nextRow(row, static_cast<int>(state.range(0)));
        benchmark::DoNotOptimize(
            data.game.names.get("Config")["ItemData"]["data_item"][FIRST_ID + row]["quality"]);
    }
}
BENCHMARK(readFieldByName)->Arg(100)->Arg(ROWS);

void readRowText(benchmark::State& state) {
    Data data(rowTexts());
    data.load();
    const Value parse = (*config("ItemData"))["data_unit"];
    const Value cache = (*config("ItemData"))["data_unit_cache"];
    int row = 0;
    for (auto _ : state) {
        row = nextRow(row, ROWS);
        benchmark::DoNotOptimize(parse(FIRST_ID + row));
        // Empties the cache entry again, so that a row which comes round a second time is parsed
        // anew.
        cache.table()->set(FIRST_ID + row, Value());
    }
}
BENCHMARK(readRowText);

}
