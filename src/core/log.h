#pragma once

#include "core/game.h"

namespace quest {

/// Where the lines of the client's log go: to standard error until something else is set.
struct Log : Object {
    Log();
    std::function<void(std::string_view line)> write;
    /// Takes what `print` is given; while it is empty, the log does.
    std::function<void(std::string_view line)> output;
};

/// Writes one line to the log.
void game_print(std::string_view line);
/// Writes a line that somebody has asked to see, such as the answer to a command.
void print(std::string_view line);

namespace Debug {

/// Writes a debug line.
void info(std::string_view text);

}

void publishLog(Names& names);

}
