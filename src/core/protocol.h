#pragma once

#include "core/game.h"

namespace quest {

/// Brings messages from the server to their handlers, and requests to the connection.
class ProtoMgr : public Singleton<ProtoMgr> {
public:
    /// The method of that name of the object handles the command from now on.
    void RegisterCmdCallback(int command, std::string_view method, const Value& object);
    /// A message has arrived: its handler is called with the decoded record. One without a handler is
    /// dropped.
    void receive(int command, const Value& record);

    /// The connection: encodes and sends one request. Without one, requests are dropped with a line in the
    /// log.
    std::function<void(int command, const Value& record)> transport;

private:
    struct Handler {
        Value method;
        Value object;
    };
    std::unordered_map<int, Handler> handlers_;
};

/// Sends one request to the server.
void Send(int command, const Value& record);

void publishProtocol(Names& names);

}
