/*
 * Turns values into text and typed text back into values. There are two ways of writing:
 * editorText, behind GmToStringEx and GmTableToStr, writes tables out in full in a form with
 * single quotes, while variableText shortens a table to its address when checkVarLen finds it too
 * large or finds a function in it. Reading goes through tryReadLiteral, with readTyped choosing by
 * the kind that is wanted.
 */
#include "gm/value_texts.h"

#include "platform/node.h"
#include "value/literal.h"

#include <algorithm>
#include <cxxabi.h>
#include <typeinfo>

namespace quest {

namespace {

std::string quoted(std::string_view text, char quote) {
    std::string result(1, quote);
    for (char character : text) {
        if (character == quote || character == '\\') result += '\\';
        // Compared as unsigned, so that bytes from 128 on, as in UTF-8, are kept and not taken for
        // control characters.
        if (static_cast<unsigned char>(character) >= ' ') {
            result += character;
        } else {
            char code[8];
            // Three digits always, so that a digit that follows is not read as part of the code: a
            // line feed before "5" becomes "\0105".
            std::snprintf(code, sizeof code, "\\%03d", character);
            result += code;
        }
    }
    return result += quote;
}

/// The tables that are being written, so that one that holds itself comes to an end.
using Open = std::vector<const Table*>;

std::string editorText(const Value& value, Open& open) {
    if (value.isText()) return quoted(value.text(), '\'');
    const Table* table = value.table();
    if (!table) return toText(value);
    // Only the tables around this one are in the list. One that occurs twice side by side is
    // written twice; one inside itself becomes "{}".
    if (std::ranges::find(open, table) != open.end()) return "{}";

    open.push_back(table);
    std::string text;
    double position = 0;
    for (auto [key, item] : *table) {
        if (!text.empty()) text += ',';
        // A key is left out when it equals the count of entries so far: keys 1, 2 and "x" give
        // {'a','b',['x']='c'}.
        if (!(key == Value(++position))) text += '[' + editorText(key, open) + "]=";
        text += editorText(item, open);
    }
    open.pop_back();
    return '{' + text + '}';
}

}

std::string GmToStringEx(const Value& value) {
    Open open;
    return editorText(value, open);
}

std::string GmTableToStr(const Value& table) {
    return table.isNothing() ? "" : GmToStringEx(table);
}

Value GmStrToTable(const Value& text) {
    return text.isText() ? tryReadLiteral(text.text()) : Value();
}

// For a number, a literal of another type gives nothing. For a table, the literal is answered
// whatever its type; other kinds keep the text as typed.
Value readTyped(std::string_view text, Value::Type kind) {
    if (kind != Value::Type::NUMBER && kind != Value::Type::TABLE) return text;
    const Value value = tryReadLiteral(text);
    return kind == Value::Type::NUMBER && !value.isNumber() ? Value() : value;
}

std::string_view kindName(const Value& value) {
    switch (value.type()) {
    case Value::Type::NOTHING:
        return "nil";
    case Value::Type::BOOLEAN:
        return "boolean";
    case Value::Type::NUMBER:
        return "number";
    case Value::Type::TEXT:
        return "string";
    case Value::Type::TABLE:
        return "table";
    case Value::Type::FUNCTION:
        return "function";
    case Value::Type::OBJECT:
        return value.object<Node>() ? "userdata" : "table";
    }
    return {};
}

std::string className(const Object& object) {
    int status;
    char* name = abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, &status);
    // Without a readable name the raw one serves. Where there is no ":", rfind gives npos, and
    // adding 1 wraps to 0, so the whole name stays.
    const std::string full = name ? name : typeid(object).name();
    std::free(name);
    return full.substr(full.rfind(':') + 1);
}

// Answers what is left of the budget, or nothing if it is exceeded or a function turns up. Inner
// tables draw on the same budget: from 3, two entries of which one holds a table with one entry
// leave 0. This also ends the walk through a table that holds itself as a value.
std::optional<int> checkVarLen(const Table& table, int budget) {
    for (auto [key, value] : table) {
        if (value.function() || --budget < 0) return std::nullopt;
        if (!value.table()) continue;
        const auto left = checkVarLen(*value.table(), budget);
        if (!left) return std::nullopt;
        budget = *left;
    }
    return budget;
}

std::string variableText(const Value& value) {
    const Table* table = value.table();
    if (table && checkVarLen(*table)) {
        // Texts are quoted only inside a table; a text on its own is shown bare.
        const auto inside = [](const Value& item) {
            return item.isText() ? quoted(item.text(), '"') : variableText(item);
        };
        std::string text;
        for (auto [key, item] : *table) text += '[' + inside(key) + "] = " + inside(item) + ',';
        return '{' + text + '}';
    }

    // At most one of the three applies, and with none the value is plain. A node gets its class
    // name after the address.
    const void* place = table;
    if (value.function()) place = value.function();
    if (value.object()) place = value.object();
    if (!place) return toText(value);
    char address[24];
    std::snprintf(address, sizeof address, ": %p", place);
    return std::string(kindName(value)) + address +
           (value.object<Node>() ? ':' + className(*value.object()) : "");
}

}
