/*
 * Turns a count of seconds into clock text. Each function first cuts its input to whole seconds of
 * at least zero, then lays them out through one shared formatter.
 */
#include "services/time_tool.h"

#include "core/translation.h"

#include <algorithm>
#include <cstdio>

namespace quest {

namespace {

constexpr int64_t MINUTE = 60;
constexpr int64_t HOUR = 60 * MINUTE;
constexpr int64_t DAY = 24 * HOUR;

int64_t wholeSeconds(double seconds) {
    return std::max<int64_t>(Value(seconds).integer(), 0);
}

std::string clockText(int64_t seconds) {
    char text[40];
    std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", static_cast<long long>(seconds / HOUR),
                  static_cast<long long>(seconds % HOUR / MINUTE), static_cast<long long>(seconds % MINUTE));
    return text;
}

}

std::string TimeTool::GetTimeMS(double seconds) {
    const std::string text = clockText(wholeSeconds(seconds));
    // 309 seconds give "00:05:09", which loses its first three characters; 3909 give "01:05:09"
    // and keep them.
    return text.starts_with("00:") ? text.substr(3) : text;
}

std::string TimeTool::GetTimeForFunction(double seconds) {
    return clockText(wholeSeconds(seconds));
}

std::string TimeTool::GetTimeFormatDayII(double seconds) {
    const int64_t whole = wholeSeconds(seconds);
    if (whole < DAY) return clockText(whole);
    // 183845 seconds are 2 days and 11045 seconds, and those read "03:04:05".
    return std::to_string(whole / DAY) + TI18N("天") + clockText(whole % DAY);
}

}
