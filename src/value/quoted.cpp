/*
 * Puts a backslash before the quote, backslashes and line ends, and writes other control
 * characters as decimal codes, so that a tab becomes \009.
 */
#include "value/quoted.h"

#include <cstdio>

namespace quest {

std::string quoted(std::string_view text, char quote) {
    std::string result(1, quote);
    for (const char character : text) {
        if (character == quote || character == '\\' || character == '\n') result += '\\';
        // Without the cast, bytes from 128 up would count as control characters where char is
        // signed.
        if (static_cast<unsigned char>(character) >= ' ' || character == '\n') {
            result += character;
            continue;
        }
        char code[5]; // always three digits, so that a digit may follow
        std::snprintf(code, sizeof code, "\\%03d", character);
        result += code;
    }
    return result + quote;
}

}
