#pragma once

#include "core/game.h"

namespace quest {

/// The pieces between separators; without a separator, the whole text.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);

namespace StringUtil {

/// The length in display units: a wide character counts 2, a narrow one 1.
int getStrLen(std::string_view text);
/// How many characters there are.
int SubStringGetTotalIndex(std::string_view text);
/// The characters from the first to the last, counted from 1.
std::string SubStringUTF8(std::string_view text, int first, int last);
bool starts(std::string_view text, std::string_view prefix);

}

void publishStrings(Names& names);

}
