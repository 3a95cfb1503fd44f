#include "fixture.h"

#include "gm/debug_ui_helper.h"
#include "gm/debug_ui_var.h"
#include "gm/debug_value.h"
#include "gm/node_picking.h"
#include "gm/script.h"
#include "platform/nodes/shapes.h"
#include "platform/scene/keyboard.h"

#include <climits>

namespace quest {
namespace {

void type(EditBox& box, std::string_view text) {
    box.focus();
    box.setText(text);
    theKeyboard().press(KEY_ENTER);
}

/// Those of a kind among the children of a node.
template<class T>
std::vector<T*> partsOf(const Node& node) {
    std::vector<T*> parts;
    for (const Ref<Node>& child : node.children())
        if (auto* part = dynamic_cast<T*>(child.get())) parts.push_back(part);
    return parts;
}

struct NodeInspectorTest : GmTest {
    Ref<Node> add(Node& parent, Size size) {
        const auto node = make<ColourLayer>(Colour(), size);
        parent.addChild(node);
        return node;
    }
    Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
    Node& scene = *ViewManager::getInstance().getMainScene();
};

TEST_F(NodeInspectorTest, PicksASmallNodeInFront) {
    const auto screen = add(layer, {720, 1280});
    const auto panel = add(*screen, {400, 400});
    const auto icon = add(*panel, {50, 50});
    const auto hidden = add(*panel, {20, 20});
    hidden->setVisible(false);
    EXPECT_EQ(matchObj(scene, {10, 10}), icon.get());
    EXPECT_EQ(matchObj(scene, {200, 200}), panel.get());
    EXPECT_EQ(matchObj(scene, {600, 600}), nullptr);
    const auto front = add(*panel, {300, 300});
    front->setGlobalOrder(1);
    EXPECT_EQ(matchObj(scene, {10, 10}), front.get());
}

TEST_F(NodeInspectorTest, TouchesPickAndKeysMoveWhileItIsOpen) {
    const auto panel = add(layer, {200, 100});
    auto& inspector = DebugUIHelper::getInstance(gm().open_button.get());
    inspector.open();
    theTouches().tap({10, 10});
    EXPECT_EQ(inspector.obj.get(), panel.get());
    EXPECT_EQ(inspector.obj_bak.get(), gm().open_button.get());

    const auto moved = [&] { return panel->position().x; };
    theKeyboard().press(KEY_A + 'D' - 'A');
    EXPECT_EQ(moved(), 1);
    theClock().run(0.22);
    EXPECT_EQ(moved(), 2);
    theClock().run(0.9); // at 0.38, 0.54, 0.68, 0.8, 0.9, 0.98, 1.04, 1.08 and 1.1 seconds
    EXPECT_GE(moved(), 10);
    theKeyboard().release(KEY_A + 'D' - 'A');
    const double end = moved();
    theClock().run(1);
    EXPECT_EQ(moved(), end);

    inspector.close();
    theTouches().tap({600, 600});
    EXPECT_EQ(inspector.obj.get(), panel.get());
}

TEST_F(NodeInspectorTest, AppliesOnlyATextThatWasChanged) {
    const auto node = add(layer, {50, 50});
    node->setScale(2);
    EditBox& width = *partsOf<EditBox>(*DebugUIHelper::getInstance(node.get()).container).front();
    type(width, "100"); // as it stands
    EXPECT_EQ(node->contentSize().width, 50);
    type(width, "80");
    EXPECT_EQ(node->contentSize().width, 80);
}

TEST_F(NodeInspectorTest, LeavesItsBorderOnlyWithTheSelection) {
    const auto first = add(layer, {50, 50}), second = add(layer, {50, 50});
    auto& inspector = DebugUIHelper::getInstance(first.get());
    EXPECT_TRUE(first->get("draw_border").object<DrawingNode>());
    inspector.setNewObj(second.get());
    EXPECT_FALSE(first->get("draw_border"));
    EXPECT_TRUE(second->get("draw_border"));
    inspector.close();
    EXPECT_FALSE(second->get("draw_border"));
}

TEST_F(NodeInspectorTest, HasItsRowsWithinItsPanel) {
    const Layout& panel = *DebugUIHelper::getInstance(gm().open_button.get()).container;
    EXPECT_EQ(panel.contentSize(), (Size{320, 460}));
    for (const Label* label : partsOf<Label>(panel)) {
        const Rect box = label->boundingBox();
        EXPECT_TRUE(box.x >= 0 && box.y >= 0 && box.right() <= 320 && box.top() <= 460) << label->text();
    }
}

TEST_F(GmTest, VariableBrowserKeepsItsFilterWhereThereIsNowhereToGo) {
    auto& browser = DebugUIVar::getInstance();
    type(*browser.finder, "Debug");
    for (const Button* way : partsOf<Button>(*browser.container))
        if (!way->children().empty()) tap(*way); // all but the cross, which has no title
    EXPECT_EQ(browser.finder->text(), "Debug");

    browser.variables.enter("Config");
    tap(*partsOf<Button>(*browser.container).front()); // "root"
    EXPECT_EQ(browser.finder->text(), "");
}

TEST_F(GmTest, VariableBrowserEditsTheTableItself) {
    const auto table = Table::record({{"count", 5}, {"title", "a"}});
    auto& browser = DebugUIVar::getInstance();
    browser.open(table);
    const auto& rows = browser.itemContainer->children();
    ASSERT_EQ(rows.size(), 2u);
    for (const Ref<Node>& part : rows[0]->children())
        if (auto* box = dynamic_cast<EditBox*>(part.get())) type(*box, "12");
    EXPECT_EQ(table->get("count"), Value(12));

    browser.open(); // 200 names come a few at a time
    EXPECT_LE(browser.itemContainer->children().size(), 5u);
    theClock().run(5);
    EXPECT_GT(browser.itemContainer->children().size(), 100u);
}

TEST_F(GmTest, DataEditorWritesIntoTheLoadedRow) {
    Table& rows = *config("GmData")->get("data_list").table();
    gm().showConfigPanel();
    auto& editor = *gm().config_panel;
    editor.showSubConfigListByKey("GmData");
    editor.showChangeLayer("data_list");
    editor.showChangeCfgListByKey("3");
    theClock().run(0.5);
    const Node& field = *editor.fields->getCellByIndex(1)->children()[0];
    type(static_cast<EditBox&>(*field.children()[1]), "星級");
    EXPECT_EQ(rows[3]["tips"], Value("星級"));
    type(static_cast<EditBox&>(*field.children()[1]), "");
    EXPECT_EQ(rows[3]["tips"], Value(""));

    const Value list = rows[3]["list"];
    EditBox& untouched = *partsOf<EditBox>(*editor.fields->getCellByIndex(4)->children()[0]).front();
    ASSERT_TRUE(untouched.text().starts_with("{"));
    type(untouched, std::string(untouched.text()));
    EXPECT_EQ(rows[3]["list"], list) << "it is still the same table";

    editor.showChangeCfgListByKey("none");
    EXPECT_EQ(editor.fields->NumberOfCells(), 4u);
}

TEST_F(GmTest, ValuePanelShowsAndSetsLiveValues) {
    double speed = 1;
    DebugValue::add(
        "speed", {}, [&] { return Value(speed); },
        [&](const std::vector<double>& values) { speed = values[0]; }, {{0.5, 2.5, 1}});
    DebugValue::add("SHOW_GM", &game.names);
    const auto panel = DebugValue::create();
    ViewManager::getInstance().getLayerByTag(ViewMgrTag::DEBUG_TAG).addChild(panel);
    theTouches().begin({298, 450});
    theTouches().move({500, 450});
    theTouches().end({500, 450});
    EXPECT_EQ(speed, 2.5);
}

TEST_F(GmTest, SlidersTakeTheirRangesAsLists) {
    auto& script = game.the<Script>();
    script.run(R"(target, holder = {}, Node.New()
                  DebugValue:add("a", target, nil, nil, {{0.5, 2.5, 1}, {}})
                  ViewManager.gm_layer:addChild(DebugValue:create())
                  DebugValue:addSlider(holder, 50, 0, {set_fun = function(values) size = values[1] end}, 1, {2, 4}))");
    theTouches().begin({298, 450});
    theTouches().move({500, 450});
    theTouches().end({500, 450});
    EXPECT_EQ(script.evaluate("table.concat(target.a, ' ')"), Value("2.5 0"));
    script.run("holder.children[1].on_slide(50)");
    EXPECT_EQ(script.evaluate("size .. ' ' .. holder.children[1].num.text"), Value("3 3"));
}

TEST_F(GmTest, ValuesMayComeAndGoWhileTheyAreRead) {
    Ref<DebugValue> panel;
    const auto read = [&] {
        if (panel) panel->clearValue("fickle");
        DebugValue::add("another", &game.names);
        return Value(5);
    };
    DebugValue::add("fickle", {}, read);
    panel = DebugValue::create();
    theClock().run(0.25);
    panel->removeFromParent();
    panel = nullptr;
    EXPECT_NO_THROW(theClock().run(0.25)); // its timer is still there
}

TEST_F(GmTest, ToolsOutliveWhatScriptsDoToThem) {
    auto& script = game.the<Script>();
    script.run("GmCmd.open_button:removeAllChildren()  GmCmd.root_wnd:removeFromParent()");
    theClock().run(0.1);
    script.run("GmCmd:getNodeTotal()  GmCmd:dumpTextureInfo()  GmCmd:net_ping()  GmCmd:log({5})");
    EXPECT_TRUE(gm().gm_editbox->text().starts_with("@[1]"));
    gm().changeGm(INT_MAX);
    gm().panel.toggle();
    gm().messages.handle1198({});
}

}
}
