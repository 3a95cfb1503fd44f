#pragma once

#include "data/fixture.h"

#include <regex>

namespace quest::test {

/// Raises an error for an empty part, which any text would have.
bool mentions(const Value& text, const Value& part);
/// As a reader counts them, not in bytes.
ptrdiff_t characters(const Value& text);

/// Each match of the pattern, or its first group if it has one.
std::vector<std::string> matchesIn(const Value& text, const std::regex& pattern);

using Numbers = std::vector<int64_t>;

/// What stands in digits outside of markup, in order. "萬", "W" and "w" are ten thousand.
Numbers numbersIn(const Value& text);
bool namesNumber(const Value& text, int64_t number);

/// The word for a camp, such as "水" for 1.
std::string campName(const Value& camp);

/// How a rule text names a setting.
struct Quote {
    const char* key;
    /// With "{}" for the number.
    std::string_view words;
    /// What the text counts in, such as 3600 for the hours of a setting in seconds.
    int unit = 1;
};

void expectQuotes(const Value& text, std::string_view settings, std::initializer_list<Quote> quotes);

}
