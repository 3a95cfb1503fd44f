#include "client/typed_commands.h"

#include "core/clock.h"
#include "core/log.h"
#include "gm/commands/command_line.h"

#include <iostream>

namespace quest {

bool runTypedCommands(const std::vector<std::string>& lines) {
    if (lines.empty()) return true;
    Game::current().the<Log>().output = [](std::string_view line) { std::cout << line << std::endl; };

    // Also hears of errors in callbacks that a line starts, which never reach the line itself.
    bool worked = true;
    Clock& clock = theClock();
    const auto report = clock.on_error;
    clock.on_error = [&](const std::exception& failure) {
        worked = false;
        report(failure);
    };
    for (const std::string& line : lines)
        if (!line.empty()) clock.guard([&] { runCommandLine(line); });
    clock.on_error = report;
    return worked;
}

}
