/*
 * Drives a combo box in a running scene with simulated taps and compares what its callback reports
 * with what the box shows. The fixture appends each reported row to a shared vector, so missing
 * and surplus calls both show up. Reported rows count from 1 but menu_list counts from 0, so
 * tapping menu_list[2] reports 3.
 */
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "window/publish.h"
#include "window/widgets/custom_combox.h"

#include "runtime/fixture.h"

using namespace quest;

namespace {

struct ComboxTest : RuntimeTest {
    ComboxTest() {
        publishWindow(game.names);
        theScreen().run(scene);
    }
    // The point is in the node's own coordinates, so a tapped node must reach beyond (10, 10) from
    // its origin.
    static void tap(const Handle<Node>& node) { theTouches().tap(node->toWorld({10, 10})); }
    Ref<CustomCombox> build(CustomComboxDirection direction) {
        const auto combox = make<CustomCombox>(
            CustomComboxOptions{.parent = scene.get(), .direction = direction, .combox_size = Size{200, 50}});
        combox->setPosition({300, 600});
        combox->setSkinType(1);
        combox->addCallBack([this](size_t row) { rows.push_back(row); });
        return combox;
    }
    Ref<Scene> scene = make<Scene>();
    std::vector<size_t> rows;
};

using Rows = std::vector<size_t>;

}

TEST_F(ComboxTest, ReportsEachChangeOfSelectionOnce) {
    const auto combox = build(CustomComboxDirection::BOTTOM);
    combox->setComboxArray({{"等級"}, {"戰力"}, {"品質"}});
    EXPECT_EQ(rows, Rows{1});
    EXPECT_EQ(combox->select_label->text(), "等級");
    EXPECT_FALSE(combox->isComboxMenuVisible());

    tap(combox);
    EXPECT_TRUE(combox->isComboxMenuVisible());
    tap(combox->menu_list[2]);
    EXPECT_EQ(rows, (Rows{1, 3}));
    EXPECT_EQ(combox->select_label->text(), "品質");
    EXPECT_FALSE(combox->isComboxMenuVisible());

    tap(combox);
    tap(combox->menu_list[2]);
    EXPECT_EQ(rows, (Rows{1, 3}));
    EXPECT_FALSE(combox->isComboxMenuVisible());
    tap(combox);
    tap(combox);
    EXPECT_FALSE(combox->isComboxMenuVisible());

    combox->setComboxArray({});
    EXPECT_EQ(rows, (Rows{1, 3})) << "there is nothing to select";
    EXPECT_EQ(combox->select_label->text(), "");
}

TEST_F(ComboxTest, MayGetOtherRowsFromItsCallback) {
    const auto combox = build(CustomComboxDirection::BOTTOM);
    combox->setComboxArray({{"等級"}, {"戰力"}});
    // Setting a list selects and reports row 1 too, so the condition keeps the callback from
    // replacing the list again from within itself.
    combox->addCallBack([&](size_t row) {
        if (row == 2) combox->setComboxArray({{"品質"}, {"名字"}});
    });
    combox->changeIndexHander(2);
    EXPECT_EQ(combox->select_label->text(), "品質");
    // The outer selection of row 2 must not be stored after the callback returns, or it would
    // overwrite the 1 that the new list selected.
    EXPECT_EQ(combox->pre_select_index, 1u);
}

TEST_F(ComboxTest, OpensItsMenuBelowOrAboveTheBox) {
    for (const auto direction : {CustomComboxDirection::BOTTOM, CustomComboxDirection::TOP}) {
        const auto combox = build(direction);
        combox->setComboxArray({{"等級"}, {"戰力"}}, {.width = 260});
        const Rect menu = combox->combox_layout->boundingBox();
        const double row = combox->menu_list[0]->contentSize().height;
        EXPECT_EQ(menu.width, 260);
        EXPECT_EQ(combox->select_label->position(), (Point{110, 25})) << "by the width of the menu";
        EXPECT_EQ(menu.height, 2 * row + 10);
        const bool is_above = direction == CustomComboxDirection::TOP;
        // Heights grow upwards: above the 50 high box the menu starts at 50, below it the menu's
        // top edge is at 0.
        EXPECT_EQ(is_above ? menu.y : menu.top(), is_above ? 50 : 0);
        EXPECT_EQ(combox->combox_right->scaleY(), is_above ? -1 : 1);
        // With rows of equal height h the menu is 2h + 10 high: the first row ends at 2h + 5 and
        // the second starts at 5, with no gap between them.
        EXPECT_EQ(combox->menu_list[0]->boundingBox().top(), menu.height - 5);
        EXPECT_EQ(combox->menu_list[1]->boundingBox().y, 5);
    }
}

TEST_F(ComboxTest, IsBuiltByNameToo) {
    const Value combox = game.names.get("CustomCombox")["New"](
        scene.get(), 1, Table::record({{"width", 200}, {"height", 50}}), "common_1048", "common_arrow2");
    // A method fetched by name does not carry its object, so the box goes in as the first
    // argument.
    combox["setComboxArray"](combox, Table::list({Table::record({{"label", "等級"}})}), Value(), 300);
    EXPECT_EQ(combox["combox_layout"]["contentSize"]["width"], Value(300));
    EXPECT_EQ(combox["pre_select_index"], Value(1));
}
