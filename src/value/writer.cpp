/*
 * Turns values into literal text. toLiteral() asks hasLiteral() first and then lets write()
 * descend through tables, which asks again for each key and item and skips the pairs that can't be
 * written.
 */
#include "value/writer.h"

#include "value/error.h"
#include "value/table.h"

#include <charconv>
#include <cmath>
#include <cstdio>

namespace quest {

namespace {

constexpr int DEEPEST = 100;

bool hasLiteral(const Value& value, int depth) {
    switch (value.type()) {
    case Value::Type::BOOLEAN:
    case Value::Type::TEXT:
        return true;
    case Value::Type::NUMBER:
        return std::isfinite(value.number());
    // The top table has depth 0, so 100 levels are written, and a table that contains itself comes
    // to an end.
    case Value::Type::TABLE:
        return depth < DEEPEST;
    default:
        return false;
    }
}

// Expects a value that passed hasLiteral(), since the last branch takes whatever is left as a
// boolean.
void write(std::string& text, const Value& value, int depth) {
    if (value.isText()) {
        text += quoted(value.text());
    } else if (value.isNumber()) {
        char number[32];
        text.append(number, std::to_chars(number, std::end(number), value.number()).ptr);
    } else if (const Table* table = value.table()) {
        text += '{';
        for (auto [key, item] : *table) {
            // Passing DEEPEST for the key rules out tables as keys.
            if (!hasLiteral(key, DEEPEST) || !hasLiteral(item, depth + 1)) continue;
            text += '[';
            write(text, key, depth);
            text += "] = ";
            write(text, item, depth + 1);
            text += ", ";
            // Checked after each pair, nested ones included, so growth stops early.
            limitWritten(text);
        }
        text += '}';
    } else {
        text += value ? "true" : "false";
    }
}

}

std::string quoted(std::string_view text, char quote) {
    std::string result(1, quote);
    for (const char character : text) {
        if (character == quote || character == '\\' || character == '\n') result += '\\';
        // The cast keeps bytes from 0x80 up, as in UTF-8, from counting as negative and being
        // escaped. A tab becomes \009.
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

void limitWritten(std::string_view text) {
    constexpr size_t LONGEST = 16 << 20;
    if (text.size() > LONGEST) error("a table is too large to be written");
}

std::string toLiteral(const Value& value) {
    std::string text;
    // A value without a literal gives an empty string.
    if (hasLiteral(value, 0)) write(text, value, 0);
    return text;
}

}
