#include "gm/commands/gm_cmd.h"

#include "core/build_globals.h"
#include "core/modules.h"
#include "core/protocol.h"
#include "gm/commands/command_line.h"
#include "gm/helpers/tool_buttons.h"
#include "gm/scripting/script.h"
#include "platform/scene/keyboard.h"
#include "platform/scene/touch.h"
#include "runtime/device/display.h"
#include "runtime/device/save_local_data.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/game_net.h"
#include "services/keyboard_events.h"
#include "services/path_tool.h"
#include "services/sys_env.h"

namespace quest {

namespace {

constexpr std::string_view HISTORY = "gm_eidt_list";

}

GmCmd::GmCmd() {
    Game::current().the<Script>().allowed = [] { return build().SHOW_GM; };
}

void GmCmd::add_gm_button(Layout& gm_layer) {
    if (root_wnd) return;
    ProtoMgr::getInstance().RegisterCmdCallback(10391, "handle10391", this);
    ProtoMgr::getInstance().RegisterCmdCallback(10399, "handle10399", this);
    root_wnd = &gm_layer;
    taps.initTouch(gm_layer);
    edit_list = SysEnv::getInstance().getValue(HISTORY).table();
    if (!edit_list) edit_list = make<Table>();
    edit_list_index = static_cast<int>(edit_list->length());

    const Point corner = {display().getLeft(&gm_layer) + 200, display().getTop(&gm_layer) - 50};
    const auto button = addGmButton(gm_layer, "GM", corner, 99,
                                    [this](Button& button, Touch& touch) { touchButton(button, touch); });
    button->setAnchor({0.5, 1});
    button->setContentSize({120, 59});
    open_button = button;
    panel.build(*button);
    addCommandBox();

    auto& keys = GlobalKeybordEvent::getInstance();
    keys.add([this] { changeGm(-1); }, GlobalKeybordEvent::RELEASED, KEY_UP);
    keys.add([this] { changeGm(1); }, GlobalKeybordEvent::RELEASED, KEY_DOWN);
    keys.add([this] { gm_callback(*gm_editbox); }, GlobalKeybordEvent::RELEASED, KEY_ENTER);
    button->setVisible(build().SHOW_GM);
}

void GmCmd::addCommandBox() {
    constexpr Size SIZE = {300, 45};
    const Size button = open_button->contentSize();
    const auto box = createEditBox({.parent = open_button.get(),
                                    .background = PathTool::getResFrame("common", "common_90018"),
                                    .size = SIZE,
                                    .font_size = 25,
                                    .placeholder_size = 25,
                                    .placeholder = "命令",
                                    .position = Point{button.width + SIZE.width / 2 + 10, button.height / 2},
                                    .load_type = LOADTEXT_TYPE_PLIST});
    box->setAnchor({0.5, 0.5});
    box->setText(edit_list->get(edit_list_index)["msg"].text());
    box->on_event = [this](EditBox& box, EditBox::Event event) {
        if (event == EditBox::RETURNED) gm_callback(box);
    };
    backPlaceholder(*box, {244, 232, 208});
    gm_editbox = box;
}

/// Only a finger that has rested on the button for a second drags it.
void GmCmd::touchButton(Node& button, const Touch& touch) {
    const double now = GameNet::getInstance().getTimeFloat();
    if (touch.phase == Touch::BEGAN) touch_time = now;
    if (touch.phase == Touch::MOVED && (in_move || now - touch_time > 1)) {
        in_move = true;
        button.setPosition(button.parent()->toLocal(touch.position));
    }
    if (touch.phase != Touch::ENDED && touch.phase != Touch::CANCELLED) return;
    if (!std::exchange(in_move, false) && touch.phase == Touch::ENDED) panel.toggle();
}

bool GmCmd::show_from_chat(std::string_view text) {
    const auto is = [&](const std::string& code) { return !code.empty() && text == "@" + code; };
    if (is(build().GM_BUTTON_CODE)) {
        build().SHOW_GM = !build().SHOW_GM;
        if (!open_button) ViewManager::getInstance().initMainFunBar();
        if (open_button) open_button->setVisible(build().SHOW_GM);
    } else if (is(build().FRAME_RATE_CODE)) {
        switchFrameRate();
    } else if (is(build().VERSION_CLEAR_CODE)) {
        actions.clearVerFile();
    } else {
        return false;
    }
    return true;
}

void GmCmd::show() {
    if (open_button) open_button->setVisible(true);
}

void GmCmd::gm_callback(EditBox& box) {
    const std::string line = box.text();
    if (line.empty()) return;
    remember(line);
    runCommandLine(line);
}

void GmCmd::remember(const std::string& line) {
    const auto kept = make<Table>();
    const int count = static_cast<int>(edit_list->length());
    for (int position = count > edit_max ? 2 : 1; position <= count; ++position)
        if (const Value& entry = edit_list->get(position); entry["msg"].text() != line) kept->append(entry);
    kept->append(Table::record({{"msg", line}}));
    edit_list = kept;
    edit_list_index = static_cast<int>(kept->length());
    SysEnv::getInstance().setValue(HISTORY, edit_list);
}

void GmCmd::changeGm(int step) {
    const int count = static_cast<int>(edit_list->length());
    const int64_t next = int64_t{edit_list_index} + step;
    edit_list_index = next > count ? 1 : next < 1 ? count : static_cast<int>(next);
    if (const Value entry = edit_list->get(edit_list_index)) gm_editbox->setText(entry["msg"].text());
}

void GmCmd::log(const Table& table) {
    gm_editbox->setText("@" + SaveLocalData::writeTableText(table));
}

void GmCmd::showConfigPanel() {
    theModules().require("common/gm_adjust_config_panel");
    if (!config_panel || config_panel->isClosed()) config_panel = make<GmAdjustConfigPanel>();
    if (!config_panel->isOpen()) config_panel->open();
}

Ref<Button> addGmButton(Node& parent, std::string_view caption, Point position, int depth, ButtonTap tap,
                        PaletteColour colour, std::string_view frame) {
    const auto button = make<Button>(findImage(PathTool::getResFrame("common", frame), LOADTEXT_TYPE_PLIST));
    button->setNineSlice(true);
    button->title().setText(caption);
    button->title().setFontSize(18);
    button->title().setTextColour(colour.rgb());
    button->setPosition(position);
    button->on_touch = [tap = std::move(tap)](Node& node, Touch& touch) {
        if (tap) tap(static_cast<Button&>(node), touch);
    };
    parent.addChild(button, depth);
    return button;
}

}
