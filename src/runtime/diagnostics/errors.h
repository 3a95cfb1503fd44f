#pragma once

#include "core/game.h"

namespace quest {

/// Writes a text to the log. Test and shipping builds show it to the player too.
void print_log(std::string_view text);

/// What becomes of errors: each is logged when it is raised; one that nobody catches is logged again with its
/// trace and reported, once a run for each message.
class Errors : public Object {
public:
    /// From now on the errors of this game come here.
    Errors();
    ~Errors() override;

    /// For an error that nobody caught; `__G__TRACKBACK__` in the global table. Developers may ask for it to
    /// be raised again.
    void uncaught(const std::string& message, const std::string& trace);
    /// Reports to the native layer, else to the server, else to the log. Answers whether it did so now.
    bool writeErrorLog(const std::string& message, const std::string& trace);
    /// Reports to the server, together with the calls that led here.
    void sendErrorToSrv(const std::string& message);

    /// The window for messages; it fills this.
    std::function<void(std::string_view text)> show_error;
    /// The messages that were reported: text to true.
    Ref<Table> error_log = make<Table>();

private:
    bool isReported(std::string_view message) const { return static_cast<bool>(error_log->get(message)); }
    void report(const std::string& message, const std::string& trace);

    void (*outer_)(const std::string& message);
};

inline Errors& errors() {
    return Game::current().the<Errors>();
}

/// The files and lines of a trace as "|events,94|mail,12".
std::string simpleTrace(std::string_view trace);
/// What the server is told: the message from its first file name on, and the short trace.
std::string simleLogErrorMsg(std::string_view message, std::string_view trace);

void publishErrors(Names& names);

}
