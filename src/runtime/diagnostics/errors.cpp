/*
 * Carries an error from the place where it is raised to the log, the message window and the
 * server. Raising calls on_raise, which Errors points at logRaised; what then escapes a frame
 * reaches uncaught through the clock, or from scripts through __G__TRACKBACK__. uncaught hands it
 * to writeErrorLog, which reports a message only if error_log doesn't hold it yet. sendErrorToSrv
 * shares that table, so a message sent one way isn't sent again the other way. The text helpers
 * cut traces down to file names and line numbers.
 */
#include "runtime/diagnostics/errors.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "core/format.h"
#include "core/log.h"
#include "core/protocol.h"
#include "runtime/device/version.h"
#include "services/game_net.h"
#include "services/native_layer.h"

namespace quest {

namespace {

constexpr int ERROR_REPORT = 10999;

void logRaised(const std::string& message) {
    if (!Game::isRunning()) return;
    on_raise = nullptr; // an error of the log itself would come here again
    try {
        print_log(message);
    } catch (const std::exception&) {
        // The error that was to be logged is the one that counts.
    }
    // Reached after a failed log too, since the catch above swallows the failure; otherwise later
    // errors would go unlogged.
    on_raise = logRaised;
}

// A version goes in front of the word ERROR and must bring its own line break. The trace gets one
// only if it lacks it, so that the closing rule starts on a new line.
std::string framed(const std::string& message, const std::string& trace, const std::string& version = {}) {
    const std::string rule = std::string(49, '-') + "\n";
    return rule + version + "ERROR: " + message + "\n" + rule + trace + (trace.ends_with('\n') ? "" : "\n") +
           rule;
}

// An Error brings its own trace; for other exceptions only the calls that led to this handler can
// be given.
std::string traceOf(const std::exception& failure) {
    const auto* error = dynamic_cast<const Error*>(&failure);
    return error ? error->trace() : stackTrace();
}

void reportToServer(const std::string& report) {
    Send(ERROR_REPORT, Table::record({{"msg", report}}));
}

// Traces name files as "events.cpp:94" or, as chunks of a script, as ["events.cpp"]:94.

bool isBaseName(char letter) {
    return (letter >= 'a' && letter <= 'z') || letter == '_';
}
bool isDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

struct FileName {
    size_t start, dot, end;
};
/// The first name of a source file: lower-case letters and underscores, any one character, and the ending.
std::optional<FileName> findFile(std::string_view text) {
    constexpr std::string_view ENDING = "cpp";
    for (size_t start = 0; start < text.size(); ++start) {
        if (!isBaseName(text[start])) continue;
        size_t end = start;
        while (end + 1 < text.size() && isBaseName(text[end])) ++end;
        // Steps back, since the run of letters may have swallowed the ending: in "eventsxcpp" it
        // reaches the last letter, and the x at 6 counts as the dot. In "events.cpp:94" the first
        // try fits and gives start 0, dot 6, end 10.
        for (size_t dot = end; dot > start; --dot)
            if (text.substr(dot + 1).starts_with(ENDING))
                return FileName{start, dot, dot + 1 + ENDING.size()};
        // No later start within this run can fit either, so the search goes on behind it.
        start = end;
    }
    return std::nullopt;
}

// Cuts out each occurrence of the part, which must not be empty: an empty one would be found at 0
// again and again.
std::string without(std::string_view text, std::string_view part) {
    std::string rest;
    for (size_t place; (place = text.find(part)) != text.npos; text.remove_prefix(place + part.size()))
        rest += text.substr(0, place);
    return rest += text;
}

}

void print_log(std::string_view text) {
    game_print(text);
    if (!isHandedOut(build().PLATFORM_NAME)) return;
    // Taken away meanwhile: an error of the window itself is only logged.
    const auto show = std::exchange(errors().show_error, nullptr);
    if (!show) return;
    theClock().guard([&] { show(text); });
    errors().show_error = show;
}

Errors::Errors() : outer_(std::exchange(on_raise, logRaised)) {
    // The handler holds this, so the destructor must clear it.
    theClock().on_error = [this](const std::exception& failure) {
        try {
            uncaught(failure.what(), traceOf(failure));
        } catch (const std::exception&) {
            // It is in the log already, and the frame goes on.
        }
    };
}
Errors::~Errors() {
    // Gives back the hook found at construction, so nested Errors objects must end in the reverse
    // order of their making.
    on_raise = outer_;
    theClock().on_error = nullptr;
}

void Errors::uncaught(const std::string& message, const std::string& trace) {
    const std::string text = framed(message, trace);
    // A repeated message isn't printed again, except in debugger builds, where writeErrorLog
    // always answers false.
    if (writeErrorLog(message, trace) || build().debugger) print_log(text);
    if (build().SHOW_ERROR) error(text);
}

bool Errors::writeErrorLog(const std::string& message, const std::string& trace) {
    if (build().debugger || isReported(message)) return false;
    // Marked before the report, so that a message whose report fails isn't tried again.
    error_log->set(message, true);
    try {
        report(message, trace);
    } catch (const std::exception& failure) {
        game_print(message + "\nThe report of this error failed: " + failure.what());
    }
    return true;
}

void Errors::report(const std::string& message, const std::string& trace) {
    const CrashReport& bridge = CrashReport::getInstance();
    if (bridge.report) return bridge.report(message, trace);
    // Without ProtocalRulesMgr among the global names nothing is sent, and the message goes to the
    // log alone.
    const bool has_protocol = !Game::current().names.get("ProtocalRulesMgr").isNothing();
    if (!has_protocol) return game_print(message);
    reportToServer(simleLogErrorMsg(message, trace));
}

void Errors::sendErrorToSrv(const std::string& message) {
    // Without a connection the message isn't marked, so a later call can still send it.
    if (!GameNet::getInstance().IsServerConnect() || isReported(message)) return;
    error_log->set(message, true);
    reportToServer(framed(message, stackTrace(), "now_ver: " + toText(now_ver()) + "\n"));
}

std::string simpleTrace(std::string_view trace) {
    std::string pieces;
    std::string rest(trace);
    // Each round takes the first file name left and cuts every copy of it, with its line, from the
    // rest; this ends the loop and lists a repeated place once. From "events.cpp:94 mail.cpp:12"
    // the first round makes |events,94 and leaves " mail.cpp:12".
    while (const auto file = findFile(rest)) {
        size_t end = file->end;
        const auto take = [&](std::string_view mark) {
            if (std::string_view(rest).substr(end).starts_with(mark)) end += mark.size();
        };
        // Each mark may be absent, but their order is fixed: quote and bracket, then the colon,
        // then the digits.
        take("c"), take("\"]"), take(":");
        const size_t line = end;
        while (end < rest.size() && isDigit(rest[end])) ++end;
        pieces +=
            "|" + rest.substr(file->start, file->dot - file->start) + "," + rest.substr(line, end - line);
        rest = without(rest, rest.substr(file->start, end - file->start));
    }
    return pieces;
}

// The message ["events.cpp"]:94: bad becomes events.cpp:94: bad, with the short trace right behind
// it. A message without a file name is kept from its start.
std::string simleLogErrorMsg(std::string_view message, std::string_view trace) {
    const auto file = findFile(message);
    return without(message.substr(file ? file->start : 0), "\"]") + simpleTrace(trace);
}

namespace {

/// A text alone stays as it is; with values behind it, it is a format.
std::string message(Args arguments) {
    if (arguments.size() < 2) return toText(arguments[0]);
    return formatText(toText(arguments[0]), arguments.from(1));
}

}

void publishErrors(Names& names) {
    names.variable("__error_log", errors().error_log);
    names.function("print_log", [](Args arguments) { print_log(message(arguments)); });
    names.function("error", [](Args arguments) { error(message(arguments)); });
    names.function("__G__TRACKBACK__",
                   [](const Value& message) { errors().uncaught(toText(message), stackTrace()); });
    // Scripts get true or an empty value, not false.
    names.function("writeErrorLog", [](const std::string& message, std::optional<std::string> trace) {
        return errors().writeErrorLog(message, trace.value_or("")) ? Value(true) : Value();
    });
    names.function("sendErrorToSrv", [](const std::string& message) { errors().sendErrorToSrv(message); });
    names.function("simpleTrace", simpleTrace);
    names.function("simleLogErrorMsg", simleLogErrorMsg);
}

}
