#pragma once

#include <string>

namespace quest {

/// Remaining times as the player reads them. Fractions of a second are dropped, and less than nothing counts
/// as nothing.
struct TimeTool {
    /// "05:09", from an hour on "01:05:09".
    static std::string GetTimeMS(double seconds);
    /// "01:05:09", with all hours, however many.
    static std::string GetTimeForFunction(double seconds);
    /// From a day on with its days: "2天03:04:05".
    static std::string GetTimeFormatDayII(double seconds);
};

}
