/*
 * Holds the settings the program can be started with, the text that explains them, and the error
 * for a command line that does not fit.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace quest {

/// What the program was started with.
struct Options {
    bool help = false;
    bool headless = false;
    // Empty without --frames; readOptions refuses 0, so a count from there is at least 1.
    std::optional<uint64_t> frames;
    // When the option is repeated, the last one counts.
    std::string screenshot;
    std::vector<std::string> commands;
};

inline constexpr std::string_view USAGE = R"(Usage: questline [OPTION]...
  --headless         draw without a window, as happens where there is no display
  --frames N         end after N frames
  --screenshot FILE  write the last frame as a PNG file
  --command LINE     turn on the game-master tools and run LINE as their command box does; may be repeated
  --help             show this and end

Standard output carries what commands print, standard error the log.
The exit status is 1 if the start, a command or the screenshot has failed, and 2 for a wrong option.
)";

/// Names the option and what is wrong with it.
struct WrongOption : std::runtime_error {
    using runtime_error::runtime_error;
};

// The span has to begin after the program's own name, which would be refused as an unknown option.
Options readOptions(std::span<char*> arguments);

}
