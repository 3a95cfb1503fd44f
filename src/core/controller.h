#pragma once

#include "core/game.h"
#include "core/hook.h"

namespace quest {

/// Root of all controllers: each feature has one, which owns the feature's model, listens to events and
/// server messages, and sends requests:
///     class MailController : public Singleton<MailController, BaseController>
/// It sets the hooks that it needs in its constructor.
class BaseController : public Object {
public:
    /// Run once, in this order, at the first `getInstance`.
    Hook<> config;
    Hook<> registerEvents;
    Hook<> registerProtocals;

    /// The published method of that name handles the server command.
    void RegisterProtocal(int command, std::string_view method);
    /// A request without a record is sent with an empty one; one without a command is refused.
    static void SendProtocal(int command, const Value& record = {});

    void setUp();
};

void publishController(Names& names);

}
