/*
 * Plays script lines that misuse the game and checks that it carries on: late calls stay silent,
 * endless or impossible work ends in an error, and strange but legal shapes are borne. A line is
 * evaluated under the clock's guard, then garbage is collected and some frames run, so trouble
 * that comes later is caught as well. Errors gather in one string through the clock's handler, and
 * type() hands it out and empties it. Where a test asks isDrawn(), a coloured mark must still
 * reach the frame.
 */
#include "fixture.h"

#include "core/log.h"
#include "gm/commands/command_line.h"
#include "gm/scripting/script.h"
#include "platform/nodes/shapes.h"
#include "platform/scene/scheduler.h"

namespace quest {
namespace {

struct SlipsTest : GmTest {
    SlipsTest() {
        theScreen().setFrameSize({72, 128});
        game.the<Log>().write = [](std::string_view) {};
        // Failures of the guarded call and of the frames after it both land here, joined without a
        // separator. Without this handler type() would have nothing to answer.
        theClock().on_error = [this](const std::exception& failure) { errors += failure.what(); };
        game.the<Script>().time_limit = 100; // the sanitizers are slow
        game.the<Script>().memory_limit = 32 << 20;
        // Scripts find the top layer under the global name layer, which many of the lines below
        // use as a parent.
        game.names.set("layer", &ViewManager::getInstance().getLayerByTag(ViewMgrTag::TOP_TAG));
    }

    /// Types the lines, with some frames after each; answers the errors.
    std::string type(const std::vector<std::string>& lines) {
        // Lines are evaluated one by one, so whatever a later line needs has to be a global, like
        // alert, list or panel; a local ends with its line.
        for (const std::string& line : lines) {
            theClock().guard([&] { game.the<Script>().evaluate(line); });
            // Frees what only the script had held before the frames run, so that a node or
            // callback that relied on it shows up there.
            game.the<Script>().collectGarbage();
            theClock().run(0.3);
        }
        // The exchange leaves an empty string behind, so the next call answers only its own
        // errors.
        return std::exchange(errors, {});
    }
    /// Whether a change still reaches the screen.
    bool isDrawn() {
        const auto mark = make<ColourLayer>(Colour{1, 2, 3}, Size{50, 50});
        theScreen().scene()->addChild(mark, 1);
        theClock().step();
        // The mark goes before the pixel is read, so the colour must come from the picture that
        // the step drew, and no mark is left for the next call. Rows count from the top: 126 of
        // 128 is just above the bottom row, near the corner where the mark lies.
        mark->removeFromParent();
        return theScreen().frame().pixel(1, 126) == Colour{1, 2, 3};
    }

    std::string errors;
};

TEST_F(SlipsTest, LateCallsDoNothing) {
    // Each inner list is one story: it sets something up, takes it away and uses it again, partly
    // in a later line when garbage and frames have passed. The stories share one game, so each
    // starts from what the earlier ones left.
    for (const auto& lines : std::vector<std::vector<std::string>>{
             {"alert = CommonAlert.show('a')  CommonAlert.closeAllWin()",
              "alert:setTextString('b')  alert:setExtendTextString('c')"},
             {"CommonAlert.New():open()  CommonAlert.closeAllWin()  BaseView.closeViewAndTips()"},
             {"local widget = UITemplate.New()  pcall(widget.InitTemplateInfo, widget, nil, 'missing')  "
              "widget:DeleteMe()"},
             {"Item = BaseClass(CommonScrollItem)  list = CommonScrollViewLayout.New({parent = layer})  "
              "list:setData({1, 2, 3}, nil, {item_class = Item})",
              "function Item:setData() list:DeleteMe() end  list:resetAddPosition({1})"},
             {"showAttrChangeAni(layer)  layer.effect_widget:addChild(Node.New(), -1)  "
              "showAttrChangeAni(layer)"},
             {"panel = GmAdjustConfigPanel.New()  panel:close()",
              "panel:open()  panel:hide()  assert(not panel:isOpen())"},
             {"ResourcesCacheMgr.wait_del_list.a = 1  ResourcesCacheMgr.resources_list.a = layer  "
              "ResourcesCacheMgr:checkRemoveRes()  ResourcesCacheMgr:cleanAllTexture()"},
         })
        EXPECT_EQ(type(lines), "") << lines.back();
}

TEST_F(SlipsTest, APanelOfTheToolsWorksAlthoughNobodyHoldsIt) {
    for (const auto& [panel, tag] : {std::pair{"GmAdjustConfigPanel", ViewMgrTag::DIALOGUE_TAG},
                                     std::pair{"AdjustBezierPanel", ViewMgrTag::DEBUG_TAG}}) {
        const Node& layer = ViewManager::getInstance().getLayerByTag(tag);
        // The script drops the result of New() at once, and type() collects garbage, so the panel
        // must be kept by something other than the script.
        ASSERT_EQ(type({std::string(panel) + ".New()"}), "");
        const auto root = std::ranges::find_if(
            layer.children(), [](const Ref<Node>& node) { return bool(node->get("panel")); });
        ASSERT_NE(root, layer.children().end());
        // A reference of its own keeps the node alive through the tap, and stays valid even if
        // closing changes the list that root points into.
        const Ref<Node> shown = *root;
        theTouches().tap(shown->toWorld({690, 1250})); // the cross
        EXPECT_FALSE(shown->isVisible()) << panel;
    }
}

TEST_F(SlipsTest, BrowserAndInspectorComeBackAfterTheirLayerWasCleared) {
    const std::string open = "DebugUIVar:getInstance():open()  DebugUIHelper:getInstance(layer):open()";
    EXPECT_EQ(type({open, "GmCmd.root_wnd:removeAllChildren()", open}), "");
    // One child for each of the two tools: the second opening has put both back, and neither
    // stands there twice.
    EXPECT_EQ(gm().root_wnd->children().size(), 2u);
}

TEST_F(SlipsTest, WhatIsGoneOrHasNoEndIsAnErrorAndTheGameGoesOn) {
    // Three million commas, put before a line because a local doesn't outlast it. They multiply
    // quickly: joining the 10,001 pieces of 10,000 commas with big between them would take 10,000
    // * 3e6 = 3e10 characters. One case swallows the first failure with pcall and must fail at the
    // second attempt all the same.
    const std::string BIG = "local big = (','):rep(3e6)  ";
    for (const auto& [line, expected] : std::vector<std::pair<std::string, std::string>>{
             {"ProtoMgr.transport = Send  Send(1, {})", "calls are nested too deep"},
             {"local class  for depth = 1, 1e5 do class = BaseClass(class) end", "more than 100 bases"},
             {"local top = BaseClass()  for depth = 1, 1e5 do top.super = BaseClass()  top = top.super end",
              "more than 100 bases"},
             {"local clip = ClippingNode.New()  layer:addChild(clip)  clip:setStencil(layer)",
              "a stencil can't"},
             {"RadioGroup.New({parent = layer, entries = {{}}, on_change = function() error('half made') "
              "end})",
              "half made"},
             {"ViewManager.ui_layer = nil  AdjustBezierPanel.New()", "the scene is not built"},
             {"local node = Node.New()  for _ = 1, 1e6 do delayRun(node, 0, print) end", "too much data"},
             {"layer:addChild(theScreen.scene)", "can't be added"},
             {"local function twice() for _ = 1, 2 do delayOnce(function() twice() end, 0) end end  twice()",
              "too often"},
             {BIG + "Split(big, ',')", "too much data"},
             {BIG + "MoneyTool.split(big, '')", "too much data"},
             {BIG + "Join(Split(big:sub(1, 1e4), ','), big)", "too much data"},
             {BIG + "createRichLabel():setString(big)", "too much data"},
             {BIG + "local row, rows = {label = big}, {}  for place = 1, 1e4 do rows[place] = row end  "
                    "RadioGroup.New({entries = rows})",
              "too much data"},
             {BIG + "pcall(Split, big, ',')  Split(big, ',')", "too much data"},
             {"ViewManager.base_layout = nil  GmCmd:getNodeTotal()", "the Layout is gone"},
         }) {
        // The expected words are searched for, not compared, because the string may hold more text
        // and the errors of several frames.
        const std::string failure = type({line});
        EXPECT_NE(failure.find(expected), failure.npos) << line << "\n" << failure;
        EXPECT_TRUE(isDrawn()) << line;
    }
}

TEST_F(SlipsTest, OddShapesAreBorne) {
    game.the<Script>().memory_limit = 256 << 20; // for chains that several runs could build too
    // All lines share one game: one and other become each other's stencil, and the line after them
    // uses the same globals to undo half of that ring. The chains are 50,000 links deep, so
    // building and freeing them must cope with such a depth.
    for (const char* line : {
             "CustomPageView.New({width = 90, height = 90}, false, true, 1, 1, 1e308)",
             "DeviceObject.callText = function() return '' end  device.getDeviceName()",
             "theScreen.scene.globalOrder = 1",
             "local own = {}  own[own] = 1  print(own)  own[own] = nil",
             "local chain  for link = 1, 5e4 do chain = CustomEvent.New(chain) end",
             "ProtoMgr.transport = Send  for link = 1, 5e4 do ProtoMgr.transport = ProtoMgr.transport end  "
             "ProtoMgr.transport = nil",
             "one, other = ClippingNode.New(), ClippingNode.New()  layer:addChild(one)  "
             "one:setStencil(other)  "
             "other:setStencil(one)  one:addChild(createLabel({text = 'a'}))  "
             "other:addChild(createLabel({text = 'a'}))",
             "other:setStencil(nil)",
             "local rows = {}  for place = 1, 50 do rows[place] = place end  "
             "CommonScrollViewLayout.New():resetAddPosition(rows, function() return math.random() < 0.7 end)",
             "local text = createRichLabel()  layer:addChild(text)  text:setString('<img src=common_1028 "
             "rotate=1e308 />"
             "<img src=E88888 /><img src=common_1028 scale=1e308 /><img src=E88888 width=1e308 height=-1e308 "
             "/>')  "
             "assert(text.contentSize.width < 2000 and text.contentSize.height < 3000)",
             "createLabel({parent = layer, text = 'ab cd', font_size = 3e9}).maxWidth = 50",
             "local picture = createSprite('common_1028', 9, 9, layer)  picture.rotation = 1e308  "
             "breatheShineAction(picture)",
             "local picture = createSprite('common_1028', -1e300, 9, layer)  breatheShineAction(picture)",
         }) {
        EXPECT_EQ(type({line}), "") << line;
        EXPECT_TRUE(isDrawn()) << line;
    }
}

TEST_F(SlipsTest, NoSpeedHoldsUpAFrame) {
    gm().gm_editbox->focus(); // the caret blinks
    // The second number is beyond the largest double, about 1.8e308, and the third is negative;
    // after each of them a frame must still come.
    for (const char* line : {"#1e12", "#1e999", "#-1"}) {
        runCommandLine(line);
        theClock().run(0.1);
        EXPECT_TRUE(isDrawn()) << line;
    }
}

}
}
