/*
 * Turns a window written as a table literal into a tree of nodes and a timeline, and checks both
 * against the numbers in the literal. The fixture reads the description, builds the tree and asks
 * the file for a timeline bound to that tree, then hangs the tree into the running scene so that
 * the clock can move it. Events from the timeline gather in one log, which the tests compare as
 * text. The last test reads faulty descriptions and compares the messages of the errors.
 */
#include "core/clock.h"
#include "platform/nodes/button.h"
#include "platform/nodes/layout_file.h"
#include "platform/nodes/scroll_view.h"
#include "platform/scene/screen.h"
#include "value/literal.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

constexpr std::string_view WINDOW = R"({
    type = "panel", name = "root", size = {720, 1280},
    {name = "main", at = {100, 200}, scale = 2, opacity = 51,
        {type = "label", name = "title", text = "Rules", font_size = 30, outline = {{10, 20, 30}, 2}},
        {type = "button", name = "ok", at = {5, 6}, size = {80, 40}, text = "OK"},
    },
    {type = "scroll", name = "list", size = {100, 50}, inner_size = {100, 300}, {name = "row", at = {0, 250}}},
    animations = {
        ui_start = {main = {at = {{0, {0, 0}}, {0.2, {100, 200}}}}, events = {{0, "start_frame"}}},
        ui_end = {seconds = 0.3, events = {{0.1, "end_frame"}}},
    },
})";

struct LayoutFileTest : testing::Test {
    LayoutFileTest() {
        theScreen().run(make<Scene>());
        theScreen().scene()->addChild(root);
        timeline->on_event = [this](std::string_view event) { log += std::string(event) + " "; };
    }

    // Members are made in the order they stand here: the tree needs the file, and the timeline
    // needs both. The game comes first and so also goes last.
    Game game;
    Ref<LayoutFile> file = LayoutFile::read(readLiteral(WINDOW));
    Ref<Node> root = file->build();
    Ref<Timeline> timeline = file->timeline(*root);
    std::string log;
};

}

TEST_F(LayoutFileTest, BuildsTheTreeThatItDescribes) {
    const Node* main = root->childByName("main");
    ASSERT_TRUE(main);
    EXPECT_EQ(main->position(), (Point{100, 200}));
    EXPECT_EQ(main->scaleY(), 2);
    auto& title = dynamic_cast<Label&>(*main->childByName("title"));
    EXPECT_EQ(title.text(), "Rules");
    EXPECT_EQ(title.fontSize(), 30);
    // The opacity of 51 was given to "main", not to this label, so it must have been handed down.
    EXPECT_EQ(title.shownColour().a, 51) << "a window fades as a whole";
    auto& button = dynamic_cast<Button&>(*root->descendant("ok"));
    EXPECT_EQ(button.contentSize(), (Size{80, 40}));
    EXPECT_EQ(button.title().text(), "OK");
    EXPECT_EQ(dynamic_cast<ScrollView&>(*root->childByName("list")).content().children().size(), 1u);

    // Part of the tree can be built by name, even from below the root, and gives a node apart from
    // the one already in the scene.
    const Ref<Node> copy = file->build("ok");
    EXPECT_NE(copy, &button);
    EXPECT_EQ(dynamic_cast<Button&>(*copy).title().text(), "OK");
}

TEST_F(LayoutFileTest, PlaysItsAnimationsAndTellsTheirEvents) {
    EXPECT_TRUE(timeline->has("ui_end"));
    EXPECT_FALSE(timeline->has("other"));
    timeline->play("ui_start");
    // The clock has not moved yet, so play() itself must have applied the key at time 0.
    EXPECT_EQ(root->childByName("main")->position(), (Point{0, 0})) << "no frame shows it as it was";
    theClock().run(0.1);
    EXPECT_EQ(log, "start_frame ");
    EXPECT_NEAR(root->childByName("main")->position().y, 100, 1e-9);
    theClock().run(1);
    EXPECT_EQ(root->childByName("main")->position(), (Point{100, 200}));
    EXPECT_EQ(log, "start_frame ");

    timeline->play("ui_end", true);
    // Played in a loop of 0.3 seconds, the event at 0.1 comes at 0.1, 0.4 and 0.7; the next would
    // be due at 1.0.
    theClock().run(0.75);
    EXPECT_EQ(log, "start_frame end_frame end_frame end_frame ");
    timeline->play("ui_end");
    // The animation runs as an action of the root, so stopping the root's actions silences it
    // before its event at 0.1.
    root->stopAllActions();
    theClock().run(1);
    EXPECT_EQ(log, "start_frame end_frame end_frame end_frame ");
}

TEST_F(LayoutFileTest, PlaysOnWithoutItsTimeline) {
    timeline->play("ui_start");
    // The running animation must hold what it needs to reach its last key. The events do go with
    // the timeline, so the log stays empty.
    timeline = nullptr;
    file = nullptr;
    theClock().run(1);
    EXPECT_EQ(root->childByName("main")->position(), (Point{100, 200}));
    EXPECT_EQ(log, "");
}

TEST(LayoutFile, SaysWhatIsWrongInIt) {
    Game game;
    const std::pair<const char*, const char*> cases[] = {
        {R"({type = "botton"})", "\"botton\" is no type of node"},
        {R"({type = "label", {siez = {1, 2}}})", "a node has no \"siez\""},
        {R"({"text"})", "a node is described by a table"},
        {R"({animations = {a = {gone = {at = {{0, 1}}}}}})",
         "\"gone\" is animated, but no node has that name"},
        {R"({name = "x", animations = {a = {x = {taste = {{0, 1}}}}}})", "no animation changes \"taste\""},
    };
    for (const auto& [text, expected] : cases) {
        try {
            // Nothing is built here: names of types, fields and animated nodes are checked while
            // reading.
            LayoutFile::read(readLiteral(text));
            ADD_FAILURE() << text;
        } catch (const Error& wrong) {
            EXPECT_STREQ(wrong.what(), expected);
        }
    }
    // A file that does not exist gives null and raises no error.
    EXPECT_FALSE(LayoutFile::load("csb/none.csb"));
}
