/*
 * Checks two kinds of scrolling list: a grid that makes an item for each record, some per frame,
 * and a virtual list that shares one window's worth of cells among all positions. The first tests
 * compare exact places, fill counts and callbacks after a known number of frames. The last part
 * puts both kinds behind one set of functions and lets a random player act on them, while the cell
 * found at a point is compared with the one that plain geometry expects there. Cells carry the id
 * of their record, which makes a stale or misplaced one visible.
 */
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "window/lists/common_scroll_view_layout.h"
#include "window/lists/common_scroll_view_single_layout.h"
#include "window/publish.h"

#include "runtime/fixture.h"

#include <cmath>
#include <random>

using namespace quest;

namespace {

/// Shows the id of a record, and remembers taps.
struct Cell : CommonScrollItem {
    explicit Cell(Size size = {}) {
        // Counts constructions and is not lowered when a cell goes, so it shows whether cells are
        // reused.
        ++made;
        setContentSize(size);
        setTouchEnabled(true);
        // Positions are therefore centres, while shown() reports lower left corners.
        setAnchor({0.5, 0.5});
        setData = [this](const Value& record, bool) {
            id = static_cast<int>(record["id"].integer());
            ++fills;
        };
        addCallBack = [this](const ItemCallback& callback) {
            // Replaces the handler set before, so a reused item reports to the latest callback
            // alone.
            on_touch = [this, callback](Node&, const Touch& touch) {
                if (touch.phase == Touch::ENDED) callback(*this);
            };
        };
        setExtendData = [this](const Value& value) { extend = value; };
        suspendAllActions = [this] { ++suspended; };
    }
    int id = 0, fills = 0, suspended = 0;
    Value extend;
    static inline int made = 0;
};
struct SquareCell : Cell {
    SquareCell() : Cell({115, 115}) {}
};

// Ids run on from first_id: records(2, 21) holds 21 and 22.
Ref<Table> records(int count, int first_id = 1) {
    auto list = make<Table>();
    for (int id = first_id; id < first_id + count; ++id) list->append(Table::record({{"id", id}}));
    return list;
}

struct ListTest : RuntimeTest {
    ListTest() {
        // The counter is static and would otherwise carry over from the test before.
        Cell::made = 0;
        publishWindow(game.names);
        theScreen().run(scene);
    }
    static void frames(int count) {
        while (count-- > 0) theClock().step();
    }
    /// Ids by the places of the lower left corners of what is shown.
    static std::map<std::pair<double, double>, int> shown(const ScrollList& list) {
        std::map<std::pair<double, double>, int> ids;
        // Nodes further left than -5000 count as not shown, just like hidden ones. Each child must
        // be a Cell, because the cast is not checked.
        for (const Ref<Node>& node : list.getContainer()->children())
            if (const Rect box = node->boundingBox(); node->isVisible() && box.x > -5000)
                ids[{box.x, box.y}] = static_cast<Cell&>(*node).id;
        return ids;
    }

    Ref<Scene> scene = make<Scene>();
};

using Places = std::map<std::pair<double, double>, int>;

}

TEST_F(ListTest, GridsPlaceTheirItemsFromTheirStart) {
    const auto place = [&](ScrollItemListOptions options, int count) {
        options.parent = scene.get();
        options.setting.item_class = ItemClass::of<SquareCell>();
        // More than any count used here, so a single batch places all items.
        options.setting.once_num = 100;
        const auto list = make<CommonScrollViewLayout>(options);
        list->setData(records(count));
        frames(3);
        return shown(*list);
    };
    // Items of 115 with a gap of 3 stand 118 apart. Five end at 4 * 118 + 115 = 587 and fit into
    // 600; a sixth would end at 705, so it starts the next row. The y axis points up, which puts
    // the first row at the greater y.
    EXPECT_EQ(place({.size = {600, 200}}, 7), (Places{{{0, 118}, 1},
                                                      {{118, 118}, 2},
                                                      {{236, 118}, 3},
                                                      {{354, 118}, 4},
                                                      {{472, 118}, 5},
                                                      {{0, 0}, 6},
                                                      {{118, 0}, 7}}));
    // The first row lies at 400 - 10 - 115 = 275 and the next one 118 lower.
    EXPECT_EQ(place({.size = {600, 400}, .setting = {.start_x = 7, .start_y = 10, .col = 2}}, 3),
              (Places{{{7, 275}, 1}, {{125, 275}, 2}, {{7, 157}, 3}}));
    // From the bottom, start_y is measured upwards and later rows lie higher.
    EXPECT_EQ(place({.start_pos = ScrollViewStartPos::bottom,
                     .size = {600, 400},
                     .setting = {.start_y = 10, .col = 2}},
                    3),
              (Places{{{0, 10}, 1}, {{118, 10}, 2}, {{0, 128}, 3}}));
    // Sideways, a column is filled from the top down before the next one begins.
    EXPECT_EQ(place({.dir = ScrollViewDir::horizontal, .size = {600, 300}, .setting = {.row = 2}}, 3),
              (Places{{{0, 185}, 1}, {{0, 67}, 2}, {{118, 185}, 3}}));
}

TEST_F(ListTest, TheFirstFillOfAClassTakesSomeFramesAndLaterOnesReuseItsItems) {
    int ends = 0;
    std::vector<size_t> taps;
    const auto list = make<CommonScrollViewLayout>(ScrollItemListOptions{
        .parent = scene.get(),
        .size = {600, 800},
        .setting = {.item_class = ItemClass::of<SquareCell>(), .delay = 2, .once_num = 3}});
    list->addEndCallBack([&](CommonScrollViewLayout&) { ++ends; });
    EXPECT_FALSE(list->getItemList());

    const auto data = records(10);
    list->setData(
        data, [&](CommonScrollItem& item) { taps.push_back(item.tmp_index); }, std::nullopt, "extra");
    // The place of a record is written into the record itself, before any item exists.
    EXPECT_EQ(data->get(10)["_index"], Value(10));
    std::vector<size_t> counts;
    for (int tick = 0; tick < 4; ++tick) {
        EXPECT_EQ(ends, 0);
        frames(2);
        counts.push_back(list->getItemList()->size());
    }
    // A batch of three comes every second frame, and the last one holds the single record that is
    // left.
    EXPECT_EQ(counts, (std::vector<size_t>{3, 6, 9, 10}));
    EXPECT_EQ(ends, 1);
    const auto* seventh = static_cast<Cell*>(list->getTempItemList()->item.at(7).get());
    EXPECT_EQ(seventh->extend, Value("extra"));
    theTouches().tap(seventh->toWorld({50, 50}));
    EXPECT_EQ(taps, std::vector<size_t>{7});

    list->setData(records(8, 101));
    // No frame has passed since: with enough items at hand the list fills at once and reports its
    // end at once.
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(Cell::made, 10);
    EXPECT_EQ(shown(*list).size(), 8u);
    // The eighth item is third in the second row: x is 2 * 118 = 236, y is 800 - 115 - 118 = 567,
    // and its id is 101 + 7.
    EXPECT_EQ((shown(*list)[{236, 567}]), 108);
    list->setData(nullptr);
    EXPECT_TRUE(shown(*list).empty());
    EXPECT_FALSE(list->getItemList());
    EXPECT_EQ(ends, 2);

    list->setData(records(30));
    // Thirty records need more than the ten items there are, so the fill is still under way when
    // the list is deleted.
    list->DeleteMe();
    make<CommonScrollViewLayout>()->setData(records(3));
    frames(5); // nothing goes on filling lists that are gone
    EXPECT_TRUE(scene->children().empty());
}

TEST_F(ListTest, AGridThatIsSortedAnewKeepsItsItemsInTheirPlaces) {
    const auto list = make<CommonScrollViewLayout>(
        ScrollItemListOptions{.parent = scene.get(),
                              .size = {600, 300},
                              .setting = {.item_class = ItemClass::of<SquareCell>(), .once_num = 9}});
    list->setData(records(5));
    frames(2);
    const auto descending = [](const Value& one, const Value& other) {
        return one["id"].number() > other["id"].number();
    };
    list->resetPosition(descending);
    EXPECT_EQ(shown(*list),
              (Places{{{0, 185}, 5}, {{118, 185}, 4}, {{236, 185}, 3}, {{354, 185}, 2}, {{472, 185}, 1}}));
    // Sorting renumbers the records, so _index keeps agreeing with the place shown.
    EXPECT_EQ(list->data_list->get(1)["_index"], Value(1));
    list->resetAddPosition(records(2, 21), descending);
    // The two new records take the place of the old five, and the three items left over wait in
    // the pool.
    EXPECT_EQ(shown(*list), (Places{{{0, 185}, 22}, {{118, 185}, 21}}));
    EXPECT_EQ(list->getTempItemList()->pool.size(), 3u);
}

TEST_F(ListTest, OwnersMoveAListAndHearWhereItIs) {
    const auto list = make<CommonScrollViewLayout>(
        ScrollItemListOptions{.parent = scene.get(),
                              .size = {600, 300},
                              .setting = {.item_class = ItemClass::of<SquareCell>(), .need_dynamic = true}});
    list->setSpace(5, true);
    list->setData(records(30));
    // Thirty items in rows of five make six rows, each 115 + 5 high.
    EXPECT_EQ(list->getMaxSize(), (Size{600, 6 * 120}));
    double rows_below = 0;
    int bottoms = 0, moves = 0;
    list->addScrollMoveCallBack([&](double rows) { rows_below = rows; });
    list->addScrollToBottomCallBack([&] { ++bottoms; });
    frames(40);

    list->updateMove({70, 100});
    frames(10);
    // The start is at 300 - 720 = -420, and 100 more gives -320. The 70 sideways has no effect on
    // a vertical list.
    EXPECT_EQ(list->getContainer()->position(), (Point{0, -320}));
    // 320 of content lies below the window, which is two whole rows of 120.
    EXPECT_EQ(rows_below, 2);
    list->jumpToMove({0, 1000}, 0.5, [&] { ++moves; });
    // Twenty frames are less than the half second that the move takes, and the fifteen after them
    // carry it past its end.
    frames(20);
    EXPECT_EQ(moves, 0);
    frames(15);
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(list->getCurContainerPosY(), 0) << "not beyond the end";

    theTouches().begin({300, 50});
    theTouches().move({300, 250});
    // A finger can pull the content beyond its end; after letting go it returns to 0.
    EXPECT_GT(list->getCurContainerPosY(), 0);
    theTouches().end({300, 250});
    theClock().run(2);
    // One report in the whole test, although both the jump and the drag came to the end.
    EXPECT_EQ(bottoms, 1);
    EXPECT_EQ(list->getCurContainerPosY(), 0);
}

TEST_F(ListTest, AnOwnerMayEndAListThatTellsItsMove) {
    const auto list = make<CommonScrollViewLayout>(
        ScrollItemListOptions{.parent = scene.get(),
                              .size = {600, 300},
                              .setting = {.item_class = ItemClass::of<SquareCell>(), .need_dynamic = true}});
    list->setData(records(60));
    frames(40);
    // The list is deleted inside its own callback, while scrollToPercentVertical() is still
    // running on it. It is captured by reference, since a counted reference stored in the list
    // would keep the list alive.
    list->addScrollMoveCallBack([&](double) { list->DeleteMe(); });
    list->scrollToPercentVertical(50);
    EXPECT_FALSE(list->getItemList());
    EXPECT_FALSE(list->getContainer());
}

TEST_F(ListTest, AClassMadeWhileTheProgramRunsShowsRecordsToo) {
    const Value item_class = game.names.get("BaseClass")(game.names.get("CommonScrollItem"));
    std::vector<int64_t> ids;
    // The method is set on the class, not on an item, so all three items made from it answer to
    // it.
    item_class.object()->set("setData", makeFunction([&](CommonScrollItem&, const Value& record, bool) {
                                 ids.push_back(record["id"].integer());
                             }));
    // The empty values hold the places of the arguments before the setting.
    const Value list = game.names.get("CommonScrollViewLayout")["New"](
        scene.get(), Value(), Value(), Value(), Value(),
        Table::record({{"item_class", item_class}, {"once_num", 2}}));
    // Methods fetched by name get the list itself as their first argument.
    list["setData"](list, records(3));
    frames(3);
    EXPECT_EQ(ids, (std::vector<int64_t>{1, 2, 3}));
    EXPECT_EQ(list["getItemList"](list).table()->length(), 3u);
}

// The virtual list.

namespace {

// Supplies the functions that the virtual list asks for its cells. They read count afresh at each
// call, so a test changes count and then reloads. A row takes 30 + 5 = 35 in height unless a test
// brings its own setting.
struct VirtualListTest : ListTest {
    static inline const SingleScrollSetting ROWS = {
        .space_y = 5, .item_width = 300, .item_height = 30, .col = 1};
    void build(const SingleScrollSetting& setting = ROWS, double height = 880) {
        list = make<CommonScrollViewSingleLayout>(
            SingleScrollListOptions{.parent = scene.get(), .size = {300, height}, .setting = setting});
        list->NumberOfCells = [this] { return count; };
        list->CreateNewCell = [](double width, double height) { return make<Cell>(Size{width, height}); };
        list->UpdateCellByIndex = [this](Node& cell, size_t position) {
            static_cast<Cell&>(cell).id = static_cast<int>(position);
            ++updates;
        };
        list->OnCellTouched = [this](Node& cell, size_t position) {
            selected.push_back(position);
            selected_cell = &static_cast<Cell&>(cell);
        };
    }
    /// The positions of the uppermost and the lowest cell that the window shows.
    std::pair<size_t, size_t> active() const {
        size_t first = 0, last = 0;
        // Asks about places, not cells: a position inside the window is active even while its cell
        // is still to be made. With no active position both results stay 0.
        for (size_t position = 1; position <= count; ++position)
            if (list->isActiveByIndex(position)) last = position, first = first ? first : position;
        return {first, last};
    }

    Ref<CommonScrollViewSingleLayout> list;
    size_t count = 100;
    int updates = 0;
    std::vector<size_t> selected;
    Handle<Cell> selected_cell;
};

using Positions = std::pair<size_t, size_t>;

}

TEST_F(VirtualListTest, HasCellsForOneWindowAndMakesThemOneAFrame) {
    build();
    // 880 / 35 is a little over 25, so 26 rows touch the window at the start, and the cache has
    // one cell more.
    EXPECT_EQ(list->cacheMaxSize(), 27u);
    list->reloadData();
    EXPECT_EQ(active(), Positions(1, 26));
    EXPECT_EQ(updates, 0);
    // The counts are asserted after each frame, so a frame that fills two cells or none is caught
    // where it happens.
    for (int frame = 1; frame <= 26; ++frame) {
        frames(1);
        ASSERT_EQ(updates, frame);
        ASSERT_EQ(list->getActiveCellList().size(), static_cast<size_t>(frame));
    }
    frames(100);
    EXPECT_EQ(list->time_show_index, 100u);
    // The 27th cell is made as well but not filled, as no position in the window needs it.
    EXPECT_EQ(Cell::made, 27);
    EXPECT_EQ(updates, 26);

    const Node* first = list->getCellByIndex(1);
    list->scrollToPercentVertical(100);
    EXPECT_EQ(list->getCellByIndex(1), nullptr);
    // Positions that are a multiple of 27 apart share a cell: 82 is 1 + 3 * 27. That is also why
    // position 1 has none now.
    EXPECT_EQ(list->getCellByIndex(82), first) << "three caches further down";
    EXPECT_EQ(active(), Positions(75, 100));
    EXPECT_EQ(Cell::made, 27);

    updates = 0;
    list->reloadData();
    EXPECT_EQ(updates, 26) << "at once";
    // The reload went back to the top, so 3 is in view and is filled again, while 50 is out of
    // view and is skipped.
    list->resetItemByIndex(3), list->resetItemByIndex(50);
    EXPECT_EQ(updates, 27);
    count = 0;
    list->reloadData();
    EXPECT_TRUE(shown(*list).empty());
    EXPECT_EQ(active(), Positions());
}

TEST_F(VirtualListTest, DoesNotLeavePlayersWaitingWhoScrollAheadOfTheFirstFill) {
    count = 100000;
    build();
    list->reloadData();
    frames(3);
    list->scrollToPercentVertical(50);
    // As many frames as the cache has cells. A fill that went on through the positions from the
    // top would need tens of thousands to get here.
    frames(27);
    EXPECT_EQ(list->getActiveCellList().size(), active().second - active().first + 1);
}

TEST_F(VirtualListTest, SelectionBringsACellIntoViewAndReportsItFilled) {
    build();
    list->reloadData({.select = 50});
    // Reported before any frame has passed, so the chosen cell is made and filled ahead of its
    // turn.
    EXPECT_EQ(selected, std::vector<size_t>{50});
    EXPECT_EQ(selected_cell->id, 50);
    EXPECT_EQ(selected_cell->get("index"), Value(50));
    EXPECT_EQ(active().first, 50u);

    list->selectCellByIndex(99);
    EXPECT_EQ(active(), Positions(75, 100)) << "not beyond the end";
    // There is no position 101, so the selection falls back to the first.
    list->selectCellByIndex(101);
    EXPECT_EQ(selected.back(), 1u);
    EXPECT_EQ(active().first, 1u);
    list->setOnCellTouched(20);
    EXPECT_EQ(selected.back(), 20u);
    // Only reports the touch: selecting 20 would have made it the uppermost row.
    EXPECT_EQ(active().first, 1u);

    list->jumpToMoveByIndex(50);
    frames(60);
    const double middle = list->getCellXYByIndex(50)->y + *list->getCurContainerPosY();
    // The jump ends with the cell centred, and 440 is half the height of the window.
    EXPECT_NEAR(middle, 440, 0.5);
}

TEST_F(VirtualListTest, ASelectionDuringTheFirstFillLeavesNoRowBlank) {
    // Eight rows fit into the window as a whole, while thirty need 1045 and have to scroll. In
    // both cases the selected cell comes out of turn, and the fill must still reach all the
    // others.
    for (const auto& [rows, wanted] : {Positions(8, 5), Positions(30, 30)}) {
        count = rows;
        build();
        list->reloadData();
        list->selectCellByIndex(wanted);
        frames(30);
        EXPECT_EQ(list->getActiveCellList().size(), active().second - active().first + 1) << rows;
    }
}

TEST_F(VirtualListTest, AReloadCanLeaveTheWindowOverTheSameRows) {
    build();
    list->reloadData({.keeps_position = true});
    frames(30);
    EXPECT_EQ(active().first, 1u);
    list->selectCellByIndex(40);
    count = 200;
    list->reloadData({.keeps_position = true});
    EXPECT_EQ(active().first, 40u);
    count = 100;
    list->reloadData({.keeps_position = true});
    // Possible with 100 rows, since 75 is the last position that can be uppermost.
    EXPECT_EQ(active().first, 40u);
}

TEST_F(VirtualListTest, SettingsLayOutTheContent) {
    count = 3;
    build({.start_y = 10,
           .end_y = 100,
           .space_y = 5,
           .item_width = 300,
           .item_height = 30,
           .col = 1,
           .once_num = 9,
           .is_auto_scroll = true,
           .position_data_list = {{150, 20}},
           .inner_hight_offset = 7},
          200);
    list->reloadData();
    // 10 above, three rows of 30 with two gaps of 5, 100 below and the offset of 7 make 217.
    EXPECT_EQ(list->getMaxSize(), (Size{300, 217}));
    EXPECT_TRUE(list->scroll_view->takesTouches());
    frames(1);
    // The list of positions has one entry, so the first cell follows it and the second goes by the
    // normal layout: one row of 35 down, then half a cell to its centre.
    EXPECT_EQ(*list->getCellXYByIndex(1), (Point{150, 20}));
    EXPECT_EQ(*list->getCellXYByIndex(2), (Point{150, 217 - 10 - 35 - 15}));

    const Value by_name = list;
    by_name["reloadData"](by_name, Value(), Table::record({{"end_y", 0}, {"container_height", 100}}));
    // What is left of the content is lower than the window, so it is raised to the window's 200.
    // With nothing to scroll, touches are turned off.
    EXPECT_EQ(list->getMaxSize(), (Size{300, 200}));
    EXPECT_EQ(list->setting().start_y, 10) << "left as it was";
    EXPECT_FALSE(list->scroll_view->takesTouches());
}

// A player who drags, flings, taps and lets go at any moment, while the data changes under the finger.

namespace {

// One kind of list to play with. size is the length of the window in the direction of scrolling,
// and a_line is the number of cells side by side across it.
struct ListShape {
    const char* name;
    bool is_virtual;
    ScrollViewDir dir;
    ScrollViewStartPos start_pos;
    double size, gap;
    size_t a_line;
};

// Plays with a grid or a virtual list through the same members: list, refill, jump and most_cells.
// build() sets them for the shape, so the actions and checks below need not know which kind they
// handle.
struct ImpatientPlayer : ListTest, testing::WithParamInterface<ListShape> {
    static constexpr double CELL = 80, WIDTH = 400;

    void build() {
        const bool is_horizontal = shape.dir == ScrollViewDir::horizontal;
        const Size size = is_horizontal ? Size{shape.size, WIDTH} : Size{WIDTH, shape.size};
        const int a_line = static_cast<int>(shape.a_line);
        if (shape.is_virtual) {
            const auto rows =
                make<CommonScrollViewSingleLayout>(SingleScrollListOptions{.parent = scene.get(),
                                                                           .pos = {100, 100},
                                                                           .dir = shape.dir,
                                                                           .start_pos = shape.start_pos,
                                                                           .size = size,
                                                                           .setting = {.space_x = shape.gap,
                                                                                       .space_y = shape.gap,
                                                                                       .item_width = CELL,
                                                                                       .item_height = CELL,
                                                                                       .col = a_line}});
            rows->NumberOfCells = [this] { return count; };
            rows->CreateNewCell = [this](double width, double height) {
                const auto cell = make<Cell>(Size{width, height});
                // A plain pointer, because the function is stored in the cell and a counted one
                // would keep the cell alive for good.
                cell->on_touch = [this, cell = cell.get()](Node&, const Touch& touch) {
                    if (touch.phase == Touch::ENDED) tapped = cell->id;
                };
                return cell;
            };
            rows->UpdateCellByIndex = [this](Node& cell, size_t position) {
                // Positions count from 1: with first_id 7001, position 3 shows 7003.
                static_cast<Cell&>(cell).id = first_id + static_cast<int>(position) - 1;
            };
            refill = [rows] { rows->reloadData(); };
            // Needs at least one record, which the caller checks.
            jump = [this, rows] { rows->selectCellByIndex(any(count) + 1); };
            most_cells = [rows] { return rows->cacheMaxSize(); };
            list = rows;
            return;
        }
        // The item class is given as a type without arguments, so the size has to be fixed in the
        // constructor.
        struct Item : Cell {
            Item() : Cell({CELL, CELL}) {}
        };
        const auto grid = make<CommonScrollViewLayout>(
            ScrollItemListOptions{.parent = scene.get(),
                                  .pos = {100, 100},
                                  .dir = shape.dir,
                                  .start_pos = shape.start_pos,
                                  .size = size,
                                  .setting = {.item_class = ItemClass::of<Item>(),
                                              .space_x = shape.gap,
                                              .space_y = shape.gap,
                                              .item_width = CELL,
                                              .item_height = CELL,
                                              .row = a_line,
                                              .col = a_line,
                                              .need_dynamic = true}});
        // Here the test itself ties the check of what is in the window to scrolling sideways.
        if (is_horizontal)
            grid->scroll_view->on_scroll = [grid = grid.get()] { grid->checkRectIntersectsRect(); };
        refill = [this, grid] {
            grid->setData(records(static_cast<int>(count), first_id),
                          [this](CommonScrollItem& item) { tapped = static_cast<Cell&>(item).id; });
        };
        jump = [this, grid] {
            // Measured from the original length, so repeated jumps do not add up: 500 becomes 700
            // or 400.
            const double length = shape.size + (any(2) ? 200 : -100);
            grid->resetSize(is_horizontal_() ? Size{length, WIDTH} : Size{WIDTH, length});
        };
        // The limit can fall when the window shrinks, but the count of cells made does not, so the
        // greatest limit so far applies.
        most_cells = [this, grid] { return most = std::max(most, grid->max_sum()); };
        list = grid;
    }
    bool is_horizontal_() const { return shape.dir == ScrollViewDir::horizontal; }

    // From 0 to below - 1. below must not be 0, as the subtraction would wrap round to a huge
    // number.
    size_t any(size_t below) { return std::uniform_int_distribution<size_t>(0, below - 1)(random); }
    /// Never on the edge of a cell.
    Point anyPoint() {
        const Size size = list->contentSize();
        return {static_cast<double>(any(static_cast<size_t>(size.width))) + 0.3,
                static_cast<double>(any(static_cast<size_t>(size.height))) + 0.3};
    }

    /// The id that belongs at that point of the window, or 0 where there is no cell.
    int expected(Point point) const {
        const Point content = list->getContainer()->position();
        // Both are distances inside the content, from its upper and its left edge, so scrolling is
        // already taken into account.
        const double top = content.y + list->getMaxSize().height - point.y, left = point.x - content.x;
        const double along = is_horizontal_()                             ? left
                             : shape.start_pos == ScrollViewStartPos::top ? top
                                                                          : point.y - content.y;
        const double across = is_horizontal_() ? top : left;
        const double pitch = CELL + shape.gap;
        // Before the first line, where a finger has pulled the content away from its start, or in
        // the gap after a cell.
        if (along < 0 || std::fmod(along, pitch) >= CELL || std::fmod(across, pitch) >= CELL) return 0;
        const auto line = static_cast<size_t>(along / pitch), place = static_cast<size_t>(across / pitch);
        const size_t position = line * shape.a_line + place + 1;
        // The window may be wider than its cells: 340.3 across would be place 4 of a line that
        // ends with place 3. The last line may also be incomplete.
        return place < shape.a_line && position <= count ? first_id + static_cast<int>(position) - 1 : 0;
    }
    /// The id that the window shows there, or 0 if there is none.
    int found(Point point) const {
        int id = 0;
        for (const Ref<Node>& node : list->getContainer()->children()) {
            if (!node->isVisible() || !node->boundingBox().contains(point - list->getContainer()->position()))
                continue;
            // Ids start at 1, so 0 is free to mean that nothing has been found yet.
            EXPECT_EQ(id, 0) << "two cells in one place";
            id = static_cast<Cell&>(*node).id;
        }
        return id;
    }

    void frame() {
        theClock().step();
        for (int look = 0; look < 10; ++look) {
            const Point point = anyPoint();
            const int id = found(point);
            // During the first two seconds a place may still be blank, but a cell with the wrong
            // id fails even then.
            const bool is_first_fill = theClock().time() < 2;
            ASSERT_TRUE(id == expected(point) || (!id && is_first_fill)) << id << " for " << expected(point);
        }
        // Counts all cells made since the test began, so replacing cells instead of reusing them
        // soon exceeds the limit.
        ASSERT_LE(static_cast<size_t>(Cell::made), most_cells());
    }
    // Hides the simpler one of the base, so frames passed in these actions are checked too. A
    // failed ASSERT leaves only frame(), hence the look at HasFatalFailure().
    void frames(size_t count) {
        while (count-- > 0 && !HasFatalFailure()) frame();
    }

    void drag() {
        Point finger = anyPoint();
        theTouches().begin(list->toWorld(finger));
        // From -100 to 99 a move and the same in both directions, so the finger goes diagonally
        // and the list has to pick its own part of the movement.
        const double speed = static_cast<double>(any(200)) - 100;
        // May be no move at all, which makes the drag a touch in one place.
        for (size_t move = any(10); move > 0; --move) {
            finger = finger + Point{speed, speed};
            theTouches().move(list->toWorld(finger));
            frames(1);
            if (any(20) == 0) refill();
        }
        theTouches().end(list->toWorld(finger));
    }
    void tap() {
        // Half of the taps wait for the list to come to rest; the others may meet it moving.
        if (any(2)) frames(100);
        // Has to be read before the tap, which may itself stop the list.
        const bool is_moving = list->scroll_view->isScrolling();
        const Point point = anyPoint();
        const int id = found(point);
        tapped = 0;
        theTouches().tap(list->toWorld(point));
        // A tap on a moving list must not reach a cell. On a resting one it reaches the cell seen
        // there, or none in a gap.
        ASSERT_EQ(tapped, is_moving ? 0 : id);
    }
    void changeData() {
        // One time in four there are 0 to 9 records, which covers empty lists and those shorter
        // than the window.
        count = any(4) ? any(300) + 1 : any(10);
        // Ids start at 1, 1001, 2001 and so on with at most 300 records, so data from different
        // starts shares no id and a cell that was not refilled gives itself away.
        first_id = static_cast<int>(any(1000)) * 1000 + 1;
        refill();
    }

    const ListShape shape = GetParam();
    // The fixed seed repeats the same actions in each run, so the action number in a failure's
    // trace can be found again.
    std::mt19937 random{7};
    Ref<ScrollList> list;
    std::function<void()> refill, jump;
    std::function<size_t()> most_cells;
    size_t count = 200, most = 0;
    int first_id = 1, tapped = 0;
};

}

TEST_P(ImpatientPlayer, AlwaysFindsTheRightCellUnderTheFinger) {
    build();
    refill();
    for (int action = 0; action < 100 && !HasFatalFailure(); ++action) {
        SCOPED_TRACE(action);
        switch (any(6)) {
        case 0:
            tap();
            break;
        case 1:
            changeData();
            break;
        case 2:
            count ? jump() : refill();
            break;
        case 3:
            list->scrollToPercentVertical(static_cast<double>(any(101)), any(2) ? 0.5 : 0);
            break;
        default:
            drag();
        }
        // Often too few frames for a glide or a fill to end, so the next action interrupts it.
        frames(any(20));
    }
}

// Lengths of 480 without gaps hold exactly six cells of 80, while 500 with a pitch of 83 cuts
// through a line. The names become part of the test names, so they must differ and contain no
// spaces.
INSTANTIATE_TEST_SUITE_P(
    Lists, ImpatientPlayer,
    testing::Values(
        ListShape{"Grid", false, ScrollViewDir::vertical, ScrollViewStartPos::top, 500, 3, 4},
        ListShape{"GridFromBelow", false, ScrollViewDir::vertical, ScrollViewStartPos::bottom, 480, 0, 3},
        ListShape{"GridSideways", false, ScrollViewDir::horizontal, ScrollViewStartPos::top, 500, 3, 2},
        ListShape{"Rows", true, ScrollViewDir::vertical, ScrollViewStartPos::top, 480, 0, 1},
        ListShape{"RowsOfFour", true, ScrollViewDir::vertical, ScrollViewStartPos::top, 500, 3, 4},
        ListShape{"RowsFromBelow", true, ScrollViewDir::vertical, ScrollViewStartPos::bottom, 480, 0, 2},
        ListShape{"Columns", true, ScrollViewDir::horizontal, ScrollViewStartPos::top, 480, 0, 1}),
    [](const auto& info) { return info.param.name; });
