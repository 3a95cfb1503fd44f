#pragma once

#include "core/game.h"

namespace quest {

// What developers write to the log while they look for a fault.

/// The values, a line each, between two lines that name the tag; the calls that led here come first.
void debug_Print(std::string_view tag, Args values);
/// The innermost calls that led here.
void printParent(int levels);

void publishDebugPrint(Names& names);

}
