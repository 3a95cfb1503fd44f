/*
 * Binds the game master's tools to the names under which scripts reach them. `publishGm` registers
 * one publisher function for each tool module, and each publisher lists the properties and methods
 * of its classes. Small lambdas stand between where a member lies inside a part of the tool, where
 * an argument may be left out, or where a result must become a `Value`. A lambda whose first
 * parameter is an unused `Value` ignores the object that it is called on, so it needs no instance.
 * Only the `GmCmd` module is required at once, because the hook that adds its button is set right
 * after.
 */
#include "gm/publish.h"

#include "core/log.h"
#include "core/modules.h"
#include "gm/commands/gm_cmd.h"
#include "gm/helpers/value_texts.h"
#include "gm/inspectors/debug_ui_helper.h"
#include "gm/inspectors/debug_ui_var.h"
#include "gm/inspectors/debug_value.h"
#include "gm/inspectors/node_picking.h"
#include "gm/previews/curve.h"
#include "platform/scene/touch.h"
#include "runtime/view_manager.h"

namespace quest {

namespace {

void printValues(Args values) {
    std::string line;
    // The first value is recognised by its address, not by its content, so equal values still get
    // their tabs. Three values give two tabs, and a call without values prints an empty line.
    for (const Value& value : values) line += (&value == &values.front() ? "" : "\t") + variableText(value);
    print(line);
}

// The members belong to `gm.panel`, and C++ has no member pointer that reaches through one member
// into another. So each is wrapped in a lambda, and scripts see them directly on `GmCmd`.
void publishGmPanel(Publishing<GmCmd>& gm) {
    gm.property("scroll_view", [](GmCmd& gm) { return gm.panel.scroll_view; })
        .property("is_init_button", [](GmCmd& gm) { return gm.panel.is_init_button; })
        .property("last_sender", [](GmCmd& gm) { return gm.panel.last_sender; })
        .property("button_click_time", [](GmCmd& gm) { return gm.panel.button_click_time; })
        .value("view_width", GmPanel::view_width)
        .value("view_height", GmPanel::view_height)
        .value("view_in_height", GmPanel::view_in_height)
        .value("button_width", GmPanel::button_width)
        .value("button_height", GmPanel::button_height)
        .method("init_button", [](GmCmd& gm) { gm.panel.init_button(); })
        .method("showGmList",
                [](GmCmd& gm, Button& sender, const Value& list) { gm.panel.showGmList(sender, list); })
        .method("addButtonList",
                [](GmCmd&, Node& parent, std::string_view caption, double x, double y,
                   std::optional<int> depth, ButtonTap tap, std::optional<PaletteColour> colour) {
                    // Depth and colour may be left out. The colour then is 1 here, while
                    // `addButton` of the same object uses 100, so the two defaults must not be
                    // merged.
                    return GmPanel::addButtonList(parent, caption, {x, y}, depth.value_or(0), std::move(tap),
                                                  colour.value_or(1));
                })
        .method("time2Color", [](GmCmd&, std::optional<double> taps, std::optional<size_t> position) {
            // A call without arguments asks for the colour of zero taps at position 0.
            return GmPanel::time2Color(taps.value_or(0), position.value_or(0));
        });
}

// Exposes the members of `gm.messages` on `GmCmd` itself. The handlers pass the message's data on
// as it came; `get_ping_time` is static and ignores its object.
void publishMessages(Publishing<GmCmd>& gm) {
    gm.property("root_1190", [](GmCmd& gm) { return gm.messages.root_1190; })
        .property("ping_label", [](GmCmd& gm) { return gm.messages.ping_label; })
        .property("ping_timer_id", [](GmCmd& gm) { return gm.messages.ping_timer_id; })
        .method("handle10399", [](GmCmd& gm, const Value& data) { gm.messages.handle10399(data); })
        .method("handle10391", [](GmCmd& gm, const Value& data) { gm.messages.handle10391(data); })
        .method("handle1198", [](GmCmd& gm, const Value& data) { gm.messages.handle1198(data); })
        .method("req1190", [](GmCmd& gm) { gm.messages.req1190(); })
        .method("get_ping_time", [](const Value&) { return GmMessages::get_ping_time(); });
}

// `initTouch` gets no layer from the caller but takes the view manager's `gm_layer`, which must
// exist by the time a script calls it. `showTouchEffect` and `setLowPerformance` work on the layer
// they are given.
void publishTapWatch(Publishing<GmCmd>& gm) {
    gm.property("touch_effect", [](GmCmd& gm) { return gm.taps.touch_effect; })
        .property("last_status", [](GmCmd& gm) { return gm.taps.last_status; })
        .method("initTouch", [](GmCmd& gm) { gm.taps.initTouch(*ViewManager::getInstance().gm_layer); })
        .method("showTouchEffect",
                [](GmCmd& gm, Node& layer, Point position) { gm.taps.showTouchEffect(layer, position); })
        .method("clearTouchEffect", [](GmCmd& gm) { gm.taps.clearTouchEffect(); })
        .method("setLowPerformance",
                [](GmCmd& gm, bool on, Layout& layer) { gm.taps.setLowPerformance(on, layer); });
}

// `start_click` and `start_click_time` read the same optional: the first only tells whether a time
// is set, the second gives the time itself. Neither can get out of step with the other.
void publishActions(Publishing<GmCmd>& gm) {
    gm.property("rem_box", [](GmCmd& gm) { return gm.actions.memory.rem_box; })
        .property("rem_box_back", [](GmCmd& gm) { return gm.actions.memory.rem_box_back; })
        .property("start_click", [](GmCmd& gm) { return gm.actions.start_click_time.has_value(); })
        .property("start_click_time", [](GmCmd& gm) { return gm.actions.start_click_time; })
        .property("is_auto", [](GmCmd& gm) { return gm.actions.is_auto; })
        .property("bezierPanel", [](GmCmd& gm) { return gm.actions.bezierPanel; })
        .method("dumpTextureInfo2", [](GmCmd& gm) { gm.actions.memory.dumpTextureInfo2(); })
        .method("getButtonNodeTotal", [](const Value&) { return DebugActions::getButtonNodeTotal(); })
        .method("lj", [](GmCmd& gm) { gm.actions.lj(); });
    // Every entry of `DebugActions::LIST` becomes a method under its own name, so an action added
    // to that list needs no line here. The lambda copies the member pointer and applies it to the
    // `actions` of the `GmCmd` it is called on.
    for (const DebugActions::Action& action : DebugActions::LIST)
        gm.method(action.name, [run = action.run](GmCmd& gm) { (gm.actions.*run)(); });
}

// The messages, panel, taps and actions are separate parts in C++, but the helpers below add them
// all to this one publication. They therefore share a single set of names with the members listed
// here, and a new name has to differ from those in all the helpers.
void publishGmCmd(Names& names) {
    auto gm = names.singleton<GmCmd>("GmCmd");
    gm.property("root_wnd", &GmCmd::root_wnd)
        .property("open_button", &GmCmd::open_button)
        .property("gm_editbox", &GmCmd::gm_editbox)
        .property("in_move", &GmCmd::in_move)
        .property("touch_time", &GmCmd::touch_time)
        .property("config_panel", &GmCmd::config_panel)
        .field("edit_list", &GmCmd::edit_list)
        .field("edit_list_index", &GmCmd::edit_list_index)
        .field("edit_max", &GmCmd::edit_max)
        .method("add_gm_button", &GmCmd::add_gm_button)
        .method("show_from_chat", &GmCmd::show_from_chat)
        .method("show", &GmCmd::show)
        .method("gm_callback", &GmCmd::gm_callback)
        .method("changeGm", &GmCmd::changeGm)
        .method("log",
                [](GmCmd& gm, const Ref<Table>& table) {
                    // `GmCmd::log` takes a reference, so a call without a table must stop here and
                    // does nothing.
                    if (table) gm.log(*table);
                })
        .method("addButton",
                [](GmCmd&, Node& parent, std::string_view caption, double x, double y,
                   std::optional<int> depth, ButtonTap tap, std::optional<PaletteColour> colour) {
                    // Position and caption are required; a missing depth becomes 0 and a missing
                    // colour 100.
                    return addGmButton(parent, caption, {x, y}, depth.value_or(0), std::move(tap),
                                       colour.value_or(100));
                })
        .method("showConfigPanel", &GmCmd::showConfigPanel);
    publishMessages(gm);
    publishGmPanel(gm);
    publishTapWatch(gm);
    publishActions(gm);
    // These three are published as plain functions, so scripts call them without going through
    // `GmCmd`.
    names.function("GmToStringEx", GmToStringEx);
    names.function("GmTableToStr", GmTableToStr);
    names.function("GmStrToTable", GmStrToTable);
}

/// Nothing before the first `getInstance`.
template<class Tool>
Tool* instanceOf(Tool& tool) {
    return tool.is_init ? &tool : nullptr;
}

// Mixes members of the inspector with free functions. `matchObj`, `hitObj` and `compObj` work only
// on the nodes passed to them, while `getObjColor` and `getObjFont` take no node and report on the
// inspector's current `obj`.
void publishNodeInspector(Names& names) {
    using Inspector = DebugUIHelper;
    names.singleton<Inspector>("DebugUIHelper")
        .property("Instance", instanceOf<Inspector>)
        .field("obj", &Inspector::obj)
        .field("obj_bak", &Inspector::obj_bak)
        .property("root", &Inspector::root)
        .property("container", &Inspector::container)
        .property("layer", &Inspector::layer)
        .property("showVo", &Inspector::showVo)
        .property("parent", &Inspector::parent)
        .property("back", &Inspector::back)
        .property("showHide", &Inspector::showHide)
        .property("showSub", &Inspector::showSub)
        .property("tag", &Inspector::tag)
        .property("name", &Inspector::name)
        .property("type", &Inspector::type)
        .property("width", &Inspector::width)
        .property("height", &Inspector::height)
        .property("scaleX", &Inspector::scaleX)
        .property("scaleY", &Inspector::scaleY)
        .property("ui_ax", &Inspector::ui_ax)
        .property("ui_ay", &Inspector::ui_ay)
        .property("world_x", &Inspector::world_x)
        .property("world_y", &Inspector::world_y)
        .property("ui_x", &Inspector::ui_x)
        .property("ui_y", &Inspector::ui_y)
        .property("color_r", &Inspector::color_r)
        .property("color_g", &Inspector::color_g)
        .property("color_b", &Inspector::color_b)
        .property("color_a", &Inspector::color_a)
        .property("fontsize", &Inspector::fontsize)
        .method("getInstance", [](const Value&, Node* node) { return &Inspector::getInstance(node); })
        .method("open", &Inspector::open)
        .method("close", &Inspector::close)
        .method("setNewObj", &Inspector::setNewObj)
        .method("selectObj", &Inspector::selectObj)
        .method("matchObj", [](const Value&, Node& node, int depth, Point world,
                               Node* best) { return matchObj(node, world, depth, best); })
        .method("hitObj", [](const Value&, Node& node, Point world) { return hitObj(node, world); })
        .method("compObj", [](const Value&, Node& node, Node* best) { return compObj(node, best); })
        .method("getObjColor",
                [](Inspector& inspector) {
                    // Without a current node the answer is nothing, since there is none to
                    // dereference. Only the colour is passed on from what the free function finds.
                    return inspector.obj ? toValue(getObjColor(*inspector.obj).colour) : Value();
                })
        .method("getObjFont",
                [](Inspector& inspector) {
                    // A missing node is replaced by an empty `NodeFont`, so that the test on the
                    // next line decides both cases. Scripts get the size alone.
                    const NodeFont font = inspector.obj ? getObjFont(*inspector.obj) : NodeFont();
                    return font ? Value(font.size) : Value();
                })
        .method("updateInfo", &Inspector::updateInfo)
        .method("updateObjChild", &Inspector::updateObjChild)
        .method("updateObjBorder", &Inspector::updateObjBorder)
        .method("updatePos", [](Inspector& inspector, double x, double y, int key, std::optional<int> step) {
            // The two coordinates arrive as separate numbers and are joined into a point; a
            // missing step is passed on as 0.
            inspector.updatePos({x, y}, key, step.value_or(0));
        });
}

// `vo` and `getTableVar` both read from the browser's `variables`: the first gives its root, the
// second its table. Neither is stored a second time in the published object.
void publishVariableBrowser(Names& names) {
    using Browser = DebugUIVar;
    names.singleton<Browser>("DebugUIVar")
        .property("Instance", instanceOf<Browser>)
        .property("vo", [](Browser& browser) { return browser.variables.root(); })
        .property("root", &Browser::root)
        .property("container", &Browser::container)
        .property("close_btn", &Browser::close_btn)
        .property("label_var", &Browser::label_var)
        .property("label_info", &Browser::label_info)
        .property("root_btn", &Browser::root_btn)
        .property("parent_btn", &Browser::parent_btn)
        .property("back_btn", &Browser::back_btn)
        .property("finder", &Browser::finder)
        .property("var_layer", &Browser::var_layer)
        .property("itemContainer", &Browser::itemContainer)
        .method("open", &Browser::open)
        .method("close", &Browser::close)
        .method("updateInfo", &Browser::updateInfo)
        .method("getTableVar", [](Browser& browser) { return browser.variables.table(); })
        .method("checkVarLen", [](const Value&, const Ref<Table>& table, int budget) {
            // The test asks whether there is a result, not whether it is nonzero. A remainder of 0
            // thus reaches the script as the number 0, and only a missing result becomes `false`.
            const auto left = checkVarLen(*table, budget);
            return left ? Value(*left) : Value(false);
        });
}

// The base class of the data editor and the curve panel. It is published without a constructor, so
// scripts get its methods through those panels. `is_open` and `isOpen` call the same function,
// once as a property and once as a method.
void publishToolScreen(Names& names) {
    names.type<ToolScreen, CommonUI>("ToolScreen")
        .property("view_tag", &ToolScreen::view_tag)
        .property("root_wnd", &ToolScreen::root_wnd)
        .property("mask_bg", &ToolScreen::mask_bg)
        .property("close_btn", &ToolScreen::close_btn)
        .property("is_open", &ToolScreen::isOpen)
        .method("open", &ToolScreen::open)
        .method("hide", &ToolScreen::hide)
        .method("isOpen", &ToolScreen::isOpen)
        .method("close", &ToolScreen::close);
}

// `ConfigCell` only carries what the cells have in common and gets no constructor; the three types
// derived from it can be made by scripts.
void publishConfigCells(Names& names) {
    names.type<ConfigCell, Layout>("ConfigCell")
        .property("data", &ConfigCell::data)
        .method("setData", &ConfigCell::setData)
        .method("addCallBack", &ConfigCell::addCallBack)
        .method("DeleteMe", &ConfigCell::DeleteMe);
    names.type<configButton, ConfigCell>("configButton")
        .constructor<>()
        .method("setIsSelect", &configButton::setIsSelect);
    names.type<subConfigButton, ConfigCell>("subConfigButton").constructor<>();
    // `val_type` is worked out from the cell's data at each read, so it follows the data when
    // `setData` replaces it.
    names.type<InputItem, ConfigCell>("InputItem").constructor<>().property("val_type", [](InputItem& item) {
        return kindName(item.data["cfg"]);
    });
}

void publishDataEditor(Names& names) {
    using Editor = GmAdjustConfigPanel;
    // The curve panel's publisher makes this call too, because either module can be required
    // without the other and both derive from `ToolScreen`. With both loaded it runs twice, so it
    // must stay harmless to repeat.
    publishToolScreen(names);
    publishConfigCells(names);
    // The two scrolling lists are held as `namespaces` and `fields`, each with its view and its
    // items. They are taken apart here into four properties.
    names.type<Editor, ToolScreen>("GmAdjustConfigPanel")
        .constructor<>()
        .property("cfg_btn_scroll_view", [](Editor& editor) { return editor.namespaces.view; })
        .property("config_btn_list", [](Editor& editor) { return editor.namespaces.items; })
        .property("input_item_scrollview", [](Editor& editor) { return editor.fields.view; })
        .property("input_item_list", [](Editor& editor) { return editor.fields.items; })
        .property("cur_config", &Editor::cur_config)
        .property("cur_cfg_data", &Editor::cur_cfg_data)
        .property("change_layer", &Editor::change_layer)
        .property("close_layer_btn", &Editor::close_layer_btn)
        .property("key_input", &Editor::key_input)
        .property("search_btn", &Editor::search_btn)
        .property("search_tips", &Editor::search_tips)
        .method("showConfigList", &Editor::showConfigList)
        .method("onClickCfgKey", &Editor::onClickCfgKey)
        .method("showSubConfigListByKey", &Editor::showSubConfigListByKey)
        .method("onClickSubCfgKey", &Editor::onClickSubCfgKey)
        .method("showChangeLayer", &Editor::showChangeLayer)
        .method("showChangeCfgListByKey", &Editor::showChangeCfgListByKey);
}

// `factorial` and `getBezierPos` are free functions that need no panel; they are offered as its
// methods and ignore the object.
void publishCurvePanel(Names& names) {
    using Panel = AdjustBezierPanel;
    publishToolScreen(names);
    auto panel = names.type<Panel, ToolScreen>("AdjustBezierPanel");
    panel.constructor<>()
        .property("ok_btn", &Panel::ok_btn)
        .property("node_list", &Panel::node_list)
        .method("onClickOkBtn", &Panel::onClickOkBtn)
        .method("factorial", [](const Value&, int number) { return factorial(number); })
        .method("getBezierPos", [](const Value&, const std::vector<Point>& points,
                                   double part) { return getBezierPos(points, part); })
        .method("__close", &ToolScreen::close);
    // Numbers the boxes from 1, so `boxes[0]` is `editbox_1` and `boxes[8]` is `editbox_9`. The
    // count comes from the array's type and follows a change of its size. The lambda must copy
    // `box`, as the loop variable is gone when the property is read.
    for (size_t box = 0; box < std::tuple_size_v<decltype(Panel::boxes)>; ++box)
        panel.property("editbox_" + std::to_string(box + 1),
                       [box](Panel& panel) { return panel.boxes[box]; });
}

void publishValuePanel(Names& names) {
    names.type<DebugValue, Node>("DebugValue")
        .property("scroll_view", &DebugValue::scroll_view)
        .property("scroll_view_touchenable", &DebugValue::scroll_view_touchenable)
        .property("scroll_view_show", &DebugValue::scroll_view_show)
        .method("create", [](const Value&) { return DebugValue::create(); })
        .method("add",
                [](const Value& self, std::string_view name, const Value& target, std::function<Value()> get,
                   DebugValue::Setter set, std::vector<DebugValue::Range> ranges) {
                    // The same record serves both ways of adding. Its last field starts as null.
                    const DebugValue::Record record = {std::string(name), target, get, set, ranges, nullptr};
                    // `add` can be called on a panel or on the type. On a panel the record goes
                    // into that panel; otherwise the object is null and the static `add` takes it.
                    auto* panel = self.object<DebugValue>();
                    panel ? panel->addToPanel(record) : DebugValue::add(record);
                })
        .method("addButton",
                [](const Value&, Node& parent, std::string_view title, double x, double y,
                   const Value& callback, const Value& argument) {
                    // The button is tapped long after this call has returned, so callback and
                    // argument are captured by copy. Without a callback the tap does nothing.
                    return DebugValue::addButton(parent, title, {x, y}, [=] {
                        if (callback) callback(argument);
                    });
                })
        .method("addSlider",
                [](const Value&, Node& parent, double x, double y, const Value& record, size_t number,
                   DebugValue::Range range) {
                    const auto set = [record](const std::vector<double>& values) {
                        // `set_fun` is looked up in the record at each change of the slider, not
                        // once when it is made. The numbers go over together as one value.
                        record["set_fun"](toValue(values));
                    };
                    DebugValue::addSlider(parent, {x, y}, set, number, range);
                })
        .method("init_value", &DebugValue::init_value)
        .method("clearValue", &DebugValue::clearValue)
        .method("update", &DebugValue::update);
}

}

// The order matters at the end: `common/gm_cmd` has to be added before it can be required. The
// other modules are only registered here.
void publishGm(Names& names) {
    names.function("print", printValues);
    Modules& modules = theModules();
    modules.add("common/gm_cmd", {"GmCmd"}, publishGmCmd);
    modules.add("common/debug_ui_helper", {"DebugUIHelper"}, publishNodeInspector);
    modules.add("common/debug_ui_var", {"DebugUIVar"}, publishVariableBrowser);
    modules.add("common/debug_value", {"DebugValue"}, publishValuePanel);
    modules.add("common/gm_adjust_config_panel",
                {"GmAdjustConfigPanel", "configButton", "subConfigButton", "InputItem"}, publishDataEditor);
    modules.add("common/adjust_bezier_panel", {"AdjustBezierPanel"}, publishCurvePanel);
    modules.require("common/gm_cmd");
    // `GmCmd` is asked for when the view manager hands over a layer, not while names are being
    // published.
    ViewManager::getInstance().install_gm_tools = [](Layout& layer) {
        GmCmd::getInstance().add_gm_button(layer);
    };
}

}
