/*
 * Drives the on-screen tools the way a user or a script would, through simulated taps, drags,
 * keys, typed text and script lines, and then reads their fields and the nodes or tables they act
 * on. The tools are singletons fetched with getInstance, so a test works on the same panel that
 * its script lines reach. Whatever happens over time, such as key repeats, rows that come in
 * portions or values that are read again, moves on only when a test runs the clock. That is why
 * the order of taps and clock runs matters throughout.
 */
#include "gm/fixture.h"

#include "gm/inspectors/debug_ui_helper.h"
#include "gm/inspectors/debug_ui_var.h"
#include "gm/inspectors/debug_value.h"
#include "gm/inspectors/node_picking.h"
#include "gm/scripting/script.h"
#include "platform/nodes/shapes.h"
#include "platform/scene/keyboard.h"

#include <climits>

namespace quest {
namespace {

/// Those of a kind among the children of a node.
template<class T>
std::vector<T*> partsOf(const Node& node) {
    std::vector<T*> parts;
    // The pointers do not own the parts, so they are good only while the node keeps these
    // children.
    for (const Ref<Node>& child : node.children())
        if (auto* part = dynamic_cast<T*>(child.get())) parts.push_back(part);
    return parts;
}

struct NodeInspectorTest : GmTest {
    // No position is given, so nodes added this way overlap at their parent's corner and a single
    // point can hit several of them.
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
    // The hidden node was added last and covers this point too, but an invisible node is not
    // picked.
    EXPECT_EQ(matchObj(scene, {10, 10}), icon.get());
    EXPECT_EQ(matchObj(scene, {200, 200}), panel.get());
    // The point lies within the 720 by 1280 node, which is passed over because it fills the
    // screen.
    EXPECT_EQ(matchObj(scene, {600, 600}), nullptr);
    const auto front = add(*panel, {300, 300});
    // The order decides and not the size: this node is far larger than the icon and is still
    // picked at the icon's place.
    front->setGlobalOrder(1);
    EXPECT_EQ(matchObj(scene, {10, 10}), front.get());
}

TEST_F(NodeInspectorTest, TouchesPickAndKeysMoveWhileItIsOpen) {
    const auto panel = add(layer, {200, 100});
    auto& inspector = DebugUIHelper::getInstance(gm().open_button.get());
    // The tool has to be open before the tap, as touches pick a node only during that time.
    inspector.open();
    theTouches().tap({10, 10});
    EXPECT_EQ(inspector.obj.get(), panel.get());
    // The selection that was replaced is kept, which is what the way back relies on.
    EXPECT_EQ(inspector.obj_bak.get(), gm().open_button.get());

    const auto moved = [&] { return panel->position().x; };
    // The letter keys follow each other, so this is the key three after KEY_A, the one for D,
    // which moves the node to the right.
    theKeyboard().press(KEY_A + 'D' - 'A');
    EXPECT_EQ(moved(), 1);
    theClock().run(0.22);
    EXPECT_EQ(moved(), 2);
    theClock().run(0.9); // at 0.38, 0.54, 0.68, 0.8, 0.9, 0.98, 1.04, 1.08 and 1.1 seconds
    // Two steps were made before and nine more are listed above, which makes 11; asking for 10
    // leaves room for one at the edge of the run.
    EXPECT_GE(moved(), 10);
    theKeyboard().release(KEY_A + 'D' - 'A');
    // The release has to stop the repeats, or the node would go on moving during the next second.
    const double end = moved();
    theClock().run(1);
    EXPECT_EQ(moved(), end);

    inspector.close();
    theTouches().tap({600, 600});
    // After closing, a tap changes nothing and the last selection stays.
    EXPECT_EQ(inspector.obj.get(), panel.get());
}

TEST_F(NodeInspectorTest, PicksAtTheTopOfATallScreen) {
    theScreen().setFrameSize({720, 1800});
    const auto node = add(layer, {50, 50});
    // The node covers 1500 to 1550 of a height of 1800, so a touch is found only if picking
    // reaches up the whole frame. The tap goes to its centre, at 25 and 1525.
    node->setPosition({0, 1500});
    auto& inspector = DebugUIHelper::getInstance(gm().open_button.get());
    theTouches().tap(node->toWorld({25, 25}));
    EXPECT_EQ(inspector.obj.get(), node.get());
}

TEST_F(NodeInspectorTest, WalksTheTreeAndIsThereByName) {
    const auto parent = add(layer, {200, 100}), child = add(*parent, {50, 50});
    // Only the parent gets a vo, so the button for it tells below which of the two nodes is
    // selected.
    parent->set("vo", Table::record({{"id", 5}}));
    game.names.set("child", child);
    auto& inspector = DebugUIHelper::getInstance(child.get());
    // 50 is the child's width and 255 the red of the default colour.
    EXPECT_EQ(code("DebugUIHelper.Instance.width.text .. ' ' .. DebugUIHelper:getObjColor().r"),
              Value("50 255"));
    // Scripts hand over the point as a plain table with x and y.
    EXPECT_EQ(code("DebugUIHelper:matchObj(theScreen.scene, 0, {x = 9, y = 9})"), Value(child));
    // Typing one part of the colour has to leave the other two at 255.
    enter(*inspector.color_g, "7");
    EXPECT_EQ(child->colour(), (Colour{255, 7, 255}));

    // The list of nodes below the selection is built only when it is asked for.
    EXPECT_TRUE(inspector.layer->content().children().empty());
    tap(*inspector.showSub);
    EXPECT_EQ(code("DebugUIHelper.showSub.type"), Value(0));
    EXPECT_FALSE(inspector.layer->content().children().empty());

    // Going back swaps the selection with the one before it. From the parent the first tap on back
    // leads to the child, which has no vo and so no button, and the second leads to the parent
    // again.
    tap(*inspector.parent);
    tap(*inspector.back);
    EXPECT_FALSE(inspector.showVo->isVisible());
    tap(*inspector.back);
    tap(*inspector.showVo);
    EXPECT_EQ(code("DebugUIVar:getTableVar()"), parent->get("vo"));
}

TEST_F(NodeInspectorTest, AppliesOnlyATextThatWasChanged) {
    const auto node = add(layer, {50, 50});
    // The box shows the width as scaled, 50 * 2 = 100. Applying that text unchanged would make the
    // node 100 wide and 200 on the screen, so only a different text may be applied. The 80 then
    // becomes the unscaled width.
    node->setScale(2);
    EditBox& width = *DebugUIHelper::getInstance(node.get()).width;
    enter(width, "100"); // as it stands
    EXPECT_EQ(node->contentSize().width, 50);
    enter(width, "80");
    EXPECT_EQ(node->contentSize().width, 80);
}

TEST_F(NodeInspectorTest, LeavesItsBorderOnlyWithTheSelection) {
    const auto first = add(layer, {50, 50}), second = add(layer, {50, 50});
    auto& inspector = DebugUIHelper::getInstance(first.get());
    // The border is kept in a field of the selected node itself, so each change of selection and
    // the closing have to take it away there.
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
        // The label's text goes with the failure, to tell which row sticks out.
        EXPECT_TRUE(box.x >= 0 && box.y >= 0 && box.right() <= 320 && box.top() <= 460) << label->text();
    }
}

TEST_F(GmTest, VariableBrowserKeepsItsFilterWhereThereIsNowhereToGo) {
    auto& browser = DebugUIVar::getInstance();
    enter(*browser.finder, "Debug");
    // Nothing was entered yet, so none of these buttons leads to another table, and a tap must not
    // empty the filter.
    for (const Button* way : partsOf<Button>(*browser.container))
        if (!way->children().empty()) tap(*way); // all but the cross, which has no title
    EXPECT_EQ(browser.finder->text(), "Debug");

    // Now the root is a different table, and going there clears the filter that was meant for the
    // old one.
    browser.variables.enter("Config");
    tap(*browser.root_btn);
    EXPECT_EQ(browser.finder->text(), "");
}

TEST_F(GmTest, VariableBrowserEditsTheTableItself) {
    const auto table = Table::record({{"count", 5}, {"title", "a"}});
    auto& browser = DebugUIVar::getInstance();
    browser.open(table);
    // This is the live list of rows and no copy, so it is of use only until the browser is opened
    // on something else.
    const auto& rows = browser.itemContainer->children();
    ASSERT_EQ(rows.size(), 2u);
    for (const Ref<Node>& part : rows[0]->children())
        if (auto* box = dynamic_cast<EditBox*>(part.get())) enter(*box, "12");
    // The typed text arrives as a number, the kind that stood there before.
    EXPECT_EQ(table->get("count"), Value(12));

    // Without a table the browser lists the global names. Building all rows at once would hold up
    // a frame, so only up to five are there at first and the clock brings the rest.
    browser.open(); // 200 names come a few at a time
    EXPECT_LE(browser.itemContainer->children().size(), 5u);
    theClock().run(5);
    EXPECT_GT(browser.itemContainer->children().size(), 100u);
}

TEST_F(GmTest, VariableBrowserLoadsAModuleAgainAndForgetsOneThatFails) {
    int runs = 0;
    theModules().add("fickle", {}, [&](Names&) {
        // The first run is the require below, the second the first tap on reload, and the third,
        // at the second tap, fails.
        if (++runs == 3) error("broken");
    });
    theModules().require("fickle");
    // Takes the errors that reach the clock, since the third run fails on purpose.
    theClock().on_error = [](const std::exception&) {};
    auto& browser = DebugUIVar::getInstance();
    browser.open(theModules().loaded);
    enter(*browser.finder, "fickle");
    // The same button is tapped twice, so its row has to outlast the first reload.
    const Button& reload = *button("重載", browser.itemContainer.get());
    tap(reload);
    EXPECT_EQ(runs, 2);
    EXPECT_TRUE(theModules().loaded->get("fickle"));
    tap(reload);
    EXPECT_FALSE(theModules().loaded->get("fickle"));
}

TEST_F(GmTest, BrowserAndInspectorAreBuiltOnceWhicheverCallComesFirst) {
    const size_t before = gm().root_wnd->children().size();
    code("DebugUIVar:open()  DebugUIHelper:open()  GmCmd:ui_var()  GmCmd:ui_debug()  DebugUIHelper:close()");
    // Five calls in mixed order add one node for each of the two tools and no second panel.
    EXPECT_EQ(gm().root_wnd->children().size(), before + 2);
}

TEST_F(GmTest, CurvePanelDrawsTypedPointsAndKeepsThemWhileHidden) {
    gm().actions.showBezierPos();
    AdjustBezierPanel& panel = *gm().actions.bezierPanel;
    const auto shown = [&] {
        return std::ranges::count_if(panel.node_list, [](const auto& dot) { return dot->isShown(); });
    };
    tap(*panel.ok_btn);
    EXPECT_EQ(shown(), 22);
    // In the script + binds tighter than .., so the five numbers go into editbox_2 up to
    // editbox_6.
    code("local panel = GmCmd.bezierPanel  "
         "for box, text in ipairs({100, 100, 200, 100, 0}) do panel['editbox_' .. box + 1].text = text end  "
         "panel:onClickOkBtn()");
    // The way from 100 to 200 has a dot every 20 units, at 100, 120, 140, 160 and 180; the last
    // one is checked next.
    EXPECT_EQ(shown(), 5);
    EXPECT_NEAR(panel.root_wnd->toWorld(panel.node_list[4]->position()).x, 180, 0.001);
    tap(*panel.close_btn);
    EXPECT_EQ(shown(), 0);
    gm().actions.showBezierPos();
    EXPECT_EQ(shown(), 5);
    // The 17 dots not needed are hidden and stay in the list for a longer curve.
    EXPECT_EQ(panel.node_list.size(), 22u);
}

TEST_F(GmTest, ValuesAreSharedOnlyByPanelsMadeAfterOneWasAddedForAll) {
    // The early panel has its own list and shows 1 column. Once a value was added for all, new
    // panels use that common list itself, so what is added to the late panel shows in the third
    // one too: 2 and 2. One child of the content is no column and is taken off.
    code(R"(function columns(panel) panel:init_value()  return #panel.scroll_view.content.children - 1 end
            early = DebugValue.create()  early:add("own", {})
            DebugValue:add("shared", {})
            late = DebugValue.create()  late:add("later", {}))");
    EXPECT_EQ(code("columns(early) .. columns(late) .. columns(DebugValue.create())"), Value("122"));
}

TEST_F(GmTest, ValuePanelShowsAndSetsLiveValues) {
    double speed = 1;
    DebugValue::add({.name = "speed",
                     .get = [&] { return Value(speed); },
                     .set = [&](const std::vector<double>& values) { speed = values[0]; },
                     .ranges = {{0.5, 2.5, 1}}});
    // With a target instead of functions, the value is read and written in that table under its
    // name.
    DebugValue::add({.name = "SHOW_GM", .target = &game.names});
    const auto panel = DebugValue::create();
    ViewManager::getInstance().getLayerByTag(ViewMgrTag::DEBUG_TAG).addChild(panel);
    theTouches().begin({298, 450});
    // The finger goes well past the end of the slider, so the value has to stop at the upper end
    // of its range, 2.5.
    theTouches().move({500, 450});
    theTouches().end({500, 450});
    EXPECT_EQ(speed, 2.5);
}

TEST_F(GmTest, SlidersTakeTheirRangesAsLists) {
    auto& script = game.the<Script>();
    // Two ranges make two sliders, whose values are stored together as a list. Dragging the first
    // to its end writes 2.5, and the one with the empty range gives 0.
    script.run(R"(target, holder = {}, Node.New()
                  DebugValue:add("a", target, nil, nil, {{0.5, 2.5, 1}, {}})
                  ViewManager.gm_layer:addChild(DebugValue:create())
                  DebugValue:addSlider(holder, 50, 0, {set_fun = function(values) size = values[1] end}, 1, {2, 4}))");
    theTouches().begin({298, 450});
    theTouches().move({500, 450});
    theTouches().end({500, 450});
    EXPECT_EQ(script.evaluate("table.concat(target.a, ' ')"), Value("2.5 0"));
    // The slide is in percent: 50 between 2 and 4 is 2 + 2 * 0.5 = 3, for the function and for the
    // number shown.
    script.run("holder.children[1].on_slide(50)");
    EXPECT_EQ(script.evaluate("size .. ' ' .. holder.children[1].num.text"), Value("3 3"));
}

TEST_F(GmTest, ValuesMayComeAndGoWhileTheyAreRead) {
    Ref<DebugValue> panel;
    const auto read = [&] {
        // The panel is null before it is assigned and again after it is dropped, and values may be
        // read at both times. Otherwise the value removes itself and adds another in the middle of
        // the reading.
        if (panel) panel->clearValue("fickle");
        DebugValue::add({.name = "another", .target = &game.names});
        return Value(5);
    };
    DebugValue::add({.name = "fickle", .get = read});
    panel = DebugValue::create();
    theClock().run(0.25);
    panel->removeFromParent();
    panel = nullptr;
    EXPECT_NO_THROW(theClock().run(0.25)); // its timer is still there
}

TEST_F(GmTest, ToolsOutliveWhatScriptsDoToThem) {
    auto& script = game.the<Script>();
    // Takes away nodes that the tools themselves still refer to, before each tool is used again.
    script.run("GmCmd.open_button:removeAllChildren()  GmCmd.root_wnd:removeFromParent()");
    theClock().run(0.1);
    script.run("GmCmd:getNodeTotal()  GmCmd:dumpTextureInfo()  GmCmd:net_ping()  GmCmd:log({5})");
    // The logged table shows up in the box with its single key, 1.
    EXPECT_TRUE(gm().gm_editbox->text().starts_with("@[1]"));
    // An index far beyond the list, which has to be taken without harm.
    gm().changeGm(INT_MAX);
    gm().panel.toggle();
    gm().messages.handle1198({});
}

}
}
