#pragma once

#include <string>
#include <vector>

namespace quest {

/// Runs lines as the command box does, but keeps them out of its history. What they print, now or later, goes
/// to standard output. All are run; the answer is whether none of them has led to an error.
bool runTypedCommands(const std::vector<std::string>& lines);

}
