#include "core/controller.h"

#include "core/log.h"
#include "core/protocol.h"

namespace quest {

namespace {

constexpr const char* HOOKS[] = {"config", "registerEvents", "registerProtocals"};

/// A controller that was made while the program runs is its class.
Value setUpClass(Class& controller) {
    if (!controller.get("is_init")) {
        controller.set("is_init", true);
        for (const char* name : HOOKS)
            if (const Value hook = controller.get(name)) hook(&controller);
    }
    return &controller;
}

}

void BaseController::setUp() {
    runHook(*this, config, "config");
    runHook(*this, registerEvents, "registerEvents");
    runHook(*this, registerProtocals, "registerProtocals");
}

void BaseController::RegisterProtocal(int command, std::string_view method) {
    ProtoMgr::getInstance().RegisterCmdCallback(command, method, this);
}

void BaseController::SendProtocal(int command, const Value& record) {
    if (command == 0) return Debug::info("发送失败, 错误的协议号");
    Send(command, record.isNothing() ? Value(make<Table>()) : record);
}

void publishController(Names& names) {
    auto type = names.type<BaseController>("BaseController");
    publishHook(type, "config", &BaseController::config);
    publishHook(type, "registerEvents", &BaseController::registerEvents);
    publishHook(type, "registerProtocals", &BaseController::registerProtocals);
    type.method("getInstance", setUpClass)
        .method("RegisterProtocal",
                [](const Value& controller, int command, std::string_view method) {
                    ProtoMgr::getInstance().RegisterCmdCallback(command, method, controller);
                })
        .method("SendProtocal", [](const Value&, std::optional<int> command, const Value& record) {
            BaseController::SendProtocal(command.value_or(0), record);
        });
}

}
