#include "gm/commands/command_line.h"

#include "core/build_globals.h"
#include "core/controller.h"
#include "core/events.h"
#include "core/log.h"
#include "core/modules.h"
#include "gm/previews/animation_preview.h"
#include "gm/scripting/script.h"
#include "platform/scene/scheduler.h"
#include "runtime/diagnostics/frame_rate.h"
#include "runtime/view_manager.h"
#include "services/event_ids.h"
#include "services/features.h"
#include "value/depth.h"
#include "value/literal.h"

#include <algorithm>

namespace quest {

namespace {

constexpr int GM_COMMAND = 10399;
constexpr int ABOVE_ALL = 999;

/// What stands in the line from that place on, counted from 1.
std::string_view from(std::string_view line, size_t place) {
    return line.substr(std::min(place - 1, line.size()));
}

void openMessagePanel(std::string_view command) {
    const Value number = tryReadLiteral(command);
    if (!number.isNumber()) return;
    const Ref<Node> panel = DebugProtocal::getInstance().create(static_cast<int>(number.integer()));
    if (panel) ViewManager::getInstance().getMainScene()->addChild(panel, ABOVE_ALL);
}

/// Day becomes evening, and any other time the morning.
void switchDayAndNight() {
    auto& city = MainSceneController::getInstance();
    const int hour = city.getMainScene().getCurTimeType() == 1 ? 18 : 6;
    city.changeMainCityTimeType(hour);
    HomeworldController::getInstance().changeHomeTimeType(hour);
}

void runCode(std::string_view code) {
    if (code == build().FRAME_RATE_CODE) return switchFrameRate();
    if (code == "cs") return switchDayAndNight();
    if (!build().SHOW_GM) return;
    const Value answer = Game::current().the<Script>().evaluate(code);
    if (!answer.isNothing()) Game::current().names.get("print")(answer);
}

void setSpeed(const Value& speed) {
    if (speed.isNumber()) theScheduler().setTimeScale(speed.number());
}

void startGuide(const Value& guide) {
    if (guide.isNumber()) GuideController::getInstance().startPlayGuide(true, guide.number(), true);
}

void walkTo(std::string_view cell) {
    const size_t comma = std::min(cell.find(','), cell.size());
    const Value x = tryReadLiteral(cell.substr(0, comma)), y = tryReadLiteral(from(cell, comma + 2));
    if (x.isNumber() && y.isNumber()) GlobalEvent::getInstance().Fire(BigworldEvent::GotoPosByGrid, x, y);
}

void reloadModule(std::string_view path) {
    std::string dotted(path);
    std::ranges::replace(dotted, '/', '.');
    theModules().loaded->set(dotted, {});
    theModules().reload(path);
    Debug::info("重載文件 " + std::string(path) + " " + dotted);
}

/// Which fields a message has, if the feature layer supplies their description.
Value messageFields(const Value& command) {
    constexpr std::string_view DESCRIPTION = "sys/net/proto_mate";
    Modules& modules = theModules();
    Value description = modules.loaded->get(DESCRIPTION);
    if (description.isNothing() && modules.has(DESCRIPTION)) description = modules.require(DESCRIPTION);
    return description["send"][command];
}

/// A message with each of its fields: taken from the values by name, or else by position, or else empty.
Ref<Table> buildMessage(const Value& fields, const Value& values) {
    checkStack();
    const auto message = make<Table>();
    const size_t count = fields.table() ? fields.table()->length() : 0;
    for (size_t position = 1; position <= count; ++position) {
        const Value field = fields[position];
        const std::string_view type = field["type"].text();
        Value value = values[field["name"]];
        if (value.isNothing()) value = values[position];
        if (type == "array")
            value = buildMessage(field["fields"], value);
        else if (value.isNothing())
            value = type == "string" || type == "byte" ? Value("") : Value(0);
        message->set(field["name"], value);
    }
    return message;
}

bool sendMessage(std::string_view line) {
    const Value list = tryReadLiteral("{" + std::string(line) + "}");
    const Value fields = list[1].isNumber() ? messageFields(list[1]) : Value();
    if (fields.isNothing()) return false;
    BaseController::SendProtocal(static_cast<int>(list[1].integer()), buildMessage(fields, list[2]));
    return true;
}

}

void runCommandLine(std::string_view line) {
    const auto has = [&](std::string_view mark) { return line.find(mark) != std::string_view::npos; };
    if (has("TC")) return openMessagePanel(from(line, 3).substr(0, 4));
    if (has("@")) return runCode(from(line, 2));
    if (has("#")) return setSpeed(tryReadLiteral(from(line, 2)));
    if (has("~")) return startGuide(tryReadLiteral(from(line, 2)));
    if (has("goto")) return walkTo(from(line, 5));
    if (has("play")) return setSpeed(0.3);
    if (has("/")) return reloadModule(from(line, 2));
    if (previewAnimation(line) || sendMessage(line)) return;
    sendGmCommand(line);
}

void sendGmCommand(std::string_view command) {
    Debug::info("gm===send " + std::string(command));
    BaseController::SendProtocal(GM_COMMAND, Table::record({{"msg", command}}));
}

void switchFrameRate() {
    build().CC_SHOW_FPS = !build().CC_SHOW_FPS;
    showFrameRate(build().CC_SHOW_FPS);
}

}
