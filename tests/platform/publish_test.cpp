/*
 * Publishes the nodes' types to the table of names and then uses nodes through values, as a script
 * would: reading and setting properties by name, calling methods and making new nodes.
 */
#include "platform/publish.h"

#include "core/game.h"
#include "platform/nodes/label.h"
#include "platform/nodes/page_view.h"

#include <gtest/gtest.h>

using namespace quest;

TEST(PublishPlatform, LetsNodesBeReadAndChangedByName) {
    Game game;
    publishPlatform(game.names);
    const auto parent = make<Node>();
    const auto label = make<Label>("確定", 20);
    parent->addChild(label, 1, 7);

    // A method found by name is not bound to its node, so the node is passed again as first
    // argument.
    const Value found = Value(parent)["childByTag"](parent, 7);
    EXPECT_EQ(found["text"], Value("確定"));
    // Two characters of font size 20 are 40 wide.
    EXPECT_EQ(found["contentSize"]["width"], Value(40));
    label->set("text", "取消了");
    label->set("position", Table::record({{"x", 3}, {"y", 4}}));
    EXPECT_EQ(label->contentSize().width, 60);
    EXPECT_EQ(label->position(), (Point{3, 4}));
    // Lists count from 1, so this is the first child.
    EXPECT_EQ(Value(parent)["children"][1].object(), label.get());
    EXPECT_EQ(game.names.typeOf(*label), Value(game.names.get("Label")).object());

    const auto pages = make<PageView>(Size{100, 100});
    for (int count = 0; count < 2; ++count) pages->addPage(make<Node>());
    const Value view = pages;
    view["scrollToPage"](view, 1); // how long it takes may be left out
    EXPECT_EQ(view["currentPage"], Value(1));

    const Value made = Value(game.names.get("Label"))["New"]("新的", 30, "");
    EXPECT_EQ(made["contentSize"]["width"], Value(60));
}
