#pragma once

#include "core/game.h"

#include <array>

namespace quest {

// Milestones of a run and the notes of developers. There is a log file on desktops; nothing is sent over the
// web.

/// Appends an entry to "log.txt" on a desktop; a table as a dump.
void log_to_write(const Value& message, std::string_view title = {});
/// Answers whether the flag took a new value. Flags outlast the run; they are only kept where a web log is
/// set up.
bool log_flag(const std::string& name, const Value& value = 1);
/// As the values of a form are sent.
std::string log_url_encode(std::string_view text);
/// Such as "iphone" or "win".
std::string_view log_get_device_type();
Ref<Table> log_get_device_info();

/// Kinds of milestones.
constexpr std::array<std::string_view, 10> LOG_TYPE = {"advice",  "create_role", "device",   "enter_city",
                                                       "flash",   "get_def_srv", "load_end", "load_start",
                                                       "reg_acc", "select_srv"};

void publishClientLog(Names& names);

}
