#pragma once

#include <string>
#include <vector>

namespace quest {

/// Runs lines in the command box as if a game master had typed them. What they print goes to standard output.
void runTypedCommands(const std::vector<std::string>& lines);

}
