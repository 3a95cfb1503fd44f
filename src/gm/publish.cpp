#include "gm/publish.h"

#include "core/log.h"
#include "core/modules.h"
#include "gm/debug_ui_helper.h"
#include "gm/debug_ui_var.h"
#include "gm/debug_value.h"
#include "gm/gm_cmd.h"
#include "gm/value_texts.h"
#include "platform/scene/touch.h"
#include "runtime/view_manager.h"

namespace quest {

namespace {

void printValues(Args values) {
    std::string line;
    for (const Value& value : values) line += (line.empty() ? "" : "\t") + variableText(value);
    print(line);
}

void publishGmPanel(Publishing<GmCmd>& gm) {
    gm.property("scroll_view", [](GmCmd& gm) { return gm.panel.scroll_view; })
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
                    return GmPanel::addButtonList(parent, caption, {x, y}, depth.value_or(0), std::move(tap),
                                                  colour.value_or(1));
                })
        .method("time2Color", [](GmCmd&, std::optional<double> taps, std::optional<size_t> position) {
            return GmPanel::time2Color(taps.value_or(0), position.value_or(0));
        });
}

void publishGmCmd(Names& names) {
    auto gm = names.singleton<GmCmd>("GmCmd");
    gm.property("root_wnd", &GmCmd::root_wnd)
        .property("open_button", &GmCmd::open_button)
        .property("gm_editbox", &GmCmd::gm_editbox)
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
                    if (table) gm.log(*table);
                })
        .method("showConfigPanel", &GmCmd::showConfigPanel)
        .method("handle10399", [](GmCmd& gm, const Value& data) { gm.messages.handle10399(data); })
        .method("handle10391", [](GmCmd& gm, const Value& data) { gm.messages.handle10391(data); })
        .method("handle1198", [](GmCmd& gm, const Value& data) { gm.messages.handle1198(data); })
        .method("req1190", [](GmCmd& gm) { gm.messages.req1190(); })
        .method("lj", [](GmCmd& gm) { gm.actions.lj(); })
        .method("get_ping_time", [](const Value&) { return GmMessages::get_ping_time(); });
    publishGmPanel(gm);
    for (const DebugActions::Action& action : DebugActions::LIST)
        gm.method(action.name, [run = action.run](GmCmd& gm) { (gm.actions.*run)(); });
    names.function("GmToStringEx", GmToStringEx);
    names.function("GmTableToStr", GmTableToStr);
    names.function("GmStrToTable", GmStrToTable);
}

void publishNodeInspector(Names& names) {
    names.singleton<DebugUIHelper>("DebugUIHelper")
        .field("obj", &DebugUIHelper::obj)
        .field("obj_bak", &DebugUIHelper::obj_bak)
        .method("getInstance", [](const Value&, Node* node) { return &DebugUIHelper::getInstance(node); })
        .method("setNewObj", &DebugUIHelper::setNewObj)
        .method("selectObj", &DebugUIHelper::selectObj)
        .method("updateInfo", &DebugUIHelper::updateInfo)
        .method("open", &DebugUIHelper::open)
        .method("close", &DebugUIHelper::close);
}

void publishVariableBrowser(Names& names) {
    names.singleton<DebugUIVar>("DebugUIVar")
        .method("open", &DebugUIVar::open)
        .method("close", &DebugUIVar::close)
        .method("updateInfo", &DebugUIVar::updateInfo);
}

void publishPanels(Names& names) {
    names.type<ToolScreen, CommonUI>("ToolScreen")
        .method("open", &ToolScreen::open)
        .method("hide", &ToolScreen::hide)
        .method("isOpen", &ToolScreen::isOpen)
        .method("close", &ToolScreen::close);
    names.type<GmAdjustConfigPanel, ToolScreen>("GmAdjustConfigPanel").constructor<>();
    names.type<AdjustBezierPanel, ToolScreen>("AdjustBezierPanel").constructor<>();
}

void publishValuePanel(Names& names) {
    names.type<DebugValue, Node>("DebugValue")
        .method("create", [](const Value&) { return DebugValue::create(); })
        .method("add",
                [](const Value&, std::string_view name, const Value& target, std::function<Value()> get,
                   DebugValue::Setter set, std::vector<DebugValue::Range> ranges) {
                    DebugValue::add(name, target, std::move(get), std::move(set), std::move(ranges));
                })
        .method("addSlider",
                [](const Value&, Node& parent, double x, double y, const Value& record, size_t number,
                   DebugValue::Range range) {
                    const auto set = [record](const std::vector<double>& values) {
                        record["set_fun"](toValue(values));
                    };
                    DebugValue::addSlider(parent, {x, y}, set, number, range);
                })
        .method("clearValue", &DebugValue::clearValue)
        .method("update", &DebugValue::update);
}

}

void publishGm(Names& names) {
    names.function("print", printValues);
    Modules& modules = theModules();
    modules.add("common/gm_cmd", {"GmCmd"}, publishGmCmd);
    modules.add("common/debug_ui_helper", {"DebugUIHelper"}, publishNodeInspector);
    modules.add("common/debug_ui_var", {"DebugUIVar"}, publishVariableBrowser);
    modules.add("common/debug_value", {"DebugValue"}, publishValuePanel);
    modules.add("common/gm_adjust_config_panel", {"GmAdjustConfigPanel"}, publishPanels);
    modules.add("common/adjust_bezier_panel", {"AdjustBezierPanel"}, publishPanels);
    modules.require("common/gm_cmd");
    ViewManager::getInstance().install_gm_tools = [](Layout& layer) {
        GmCmd::getInstance().add_gm_button(layer);
    };
}

}
