#pragma once

#include "core/game.h"

namespace quest {

// What developers write to the log while they look for a fault.

/// The values, a line each, between two lines that name the tag; the calls that led here come first.
void debug_Print(std::string_view tag, Args values);
/// The innermost calls that led here.
void printParent(int levels);

/// Every row of every table that a namespace of the design data has, a line each.
void commonDumpConfigData(const std::string& space);
std::string commonGetConfigLine(const Table& row);

void publishDebugPrint(Names& names);

}
