/*
 * Times two list views with the same cell type: a single column scrolled at speed, and a grid that
 * gets its records again. The column asks its three callbacks for the number of rows, for new
 * cells and for their content, while the grid makes cells from a class and fills them through
 * `setData`.
 */
#include "core/clock.h"
#include "runtime/helpers/factories.h"
#include "window/lists/common_scroll_view_layout.h"
#include "window/lists/common_scroll_view_single_layout.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

/// A row of a ranking: a number and a name.
struct RankCell : CommonScrollItem {
    RankCell() {
        setContentSize({600, 80});
        // The way in for the grid, which hands over a record; the column calls show() directly.
        // Capturing `this` ties the function to this one cell.
        setData = [this](const Value& rank, bool) { show(rank["_index"].integer()); };
    }
    void show(int64_t position) {
        place->setText(std::to_string(position));
        // Neighbouring rows get quite different names, 7919 and then 15838, so a reused cell has a
        // new text to lay out.
        name->setText("勇者" + std::to_string(position * 7919 % 100000));
    }
    Ref<Label> place = createLabel({.font_size = 26, .x = 20, .y = 25, .parent = this});
    Ref<Label> name = createLabel({.font_size = 26, .x = 120, .y = 25, .parent = this});
};

/// One frame of a fast fling, 100 units long, through so many rows. Nothing is drawn.
void scrollRows(benchmark::State& state) {
    const Game game;
    const auto rows = static_cast<size_t>(state.range(0));
    const auto list = make<CommonScrollViewSingleLayout>(SingleScrollListOptions{
        .size = {600, 800}, .setting = {.item_width = 600, .item_height = 80, .col = 1}});
    list->NumberOfCells = [rows] { return rows; };
    list->CreateNewCell = [](double, double) { return make<RankCell>(); };
    list->UpdateCellByIndex = [](Node& cell, size_t position) {
        static_cast<RankCell&>(cell).show(static_cast<int64_t>(position));
    };
    list->reloadData({.select = rows});
    for (auto _ : state) {
        const double y = *list->getCurContainerPosY() - 100;
        // Back to the start once the next step would pass the end. If 100 rows take 8,000 units, y
        // may go down to -7200.
        list->setContainerXY(std::nullopt, y < 800 - list->getMaxSize().height ? 0 : y);
        theClock().step();
    }
}
BENCHMARK(scrollRows)->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);

void refillGrid(benchmark::State& state) {
    const Game game;
    const auto list = make<CommonScrollViewLayout>(
        ScrollItemListOptions{.size = {600, 800}, .setting = {.item_class = ItemClass::of<RankCell>()}});
    const auto records = make<Table>();
    for (int record = 0; record < 40; ++record) records->append(make<Table>());
    list->setData(records);
    // Gives the grid a second to build its cells, so the loop times only the refilling.
    theClock().run(1);
    for (auto _ : state) list->setData(records);
}
BENCHMARK(refillGrid)->Unit(benchmark::kMicrosecond);

}
