/*
 * Keeps one handler for each command number, an object with a method name, and calls it when a
 * message of that command arrives. Requests go the other way, through the transport function.
 */
#include "core/protocol.h"

#include "core/log.h"

namespace quest {

void ProtoMgr::RegisterCmdCallback(int command, std::string_view method, const Value& object) {
    handlers_[command] = {method, object};
}

void ProtoMgr::receive(int command, const Value& record) {
    const auto found = handlers_.find(command);
    if (found == handlers_.end()) return Debug::info("no handler for message " + std::to_string(command));
    // A copy, since the handler may register another one for its own command while it runs.
    const Handler handler = found->second;
    handler.object[handler.method](handler.object, record);
}

void Send(int command, const Value& record) {
    const auto& transport = ProtoMgr::getInstance().transport;
    if (!transport) return Debug::info("not connected: request " + std::to_string(command) + " is dropped");
    transport(command, record);
}

void publishProtocol(Names& names) {
    names.singleton<ProtoMgr>("ProtoMgr")
        .field("transport", &ProtoMgr::transport)
        .method("RegisterCmdCallback", &ProtoMgr::RegisterCmdCallback)
        .method("receive", &ProtoMgr::receive);
    names.function("Send", Send);
}

}
