/*
 * Turns values into text for two tools and reads typed text back. The data editor gets tables
 * written as literals, nested down to a limit. The variable browser gets a small table in full,
 * but for a larger one, a function or an object only the kind and the address. checkVarLen() draws
 * the line between small and large tables.
 */
#include "gm/helpers/value_texts.h"

#include "platform/scene/node.h"
#include "value/depth.h"
#include "value/literal.h"
#include "value/writer.h"

#include <algorithm>
#include <cxxabi.h>
#include <typeinfo>

namespace quest {

namespace {

/// The tables that are being written, so that one that holds itself comes to an end.
using Open = std::vector<const Table*>;

void writeForEditor(std::string& text, const Value& value, Open& open) {
    constexpr size_t DEEPEST = 100; // readers go no deeper
    const Table* table = value.table();
    if (!table) return void(text += value.isText() ? quoted(value.text(), '\'') : toText(value));
    // Only the tables around this one are in the list, so a table that stands twice side by side
    // is written in full both times.
    if (open.size() == DEEPEST || std::ranges::find(open, table) != open.end()) return void(text += "{}");

    open.push_back(table);
    text += '{';
    double position = 0;
    for (auto [key, item] : *table) {
        if (position++ > 0) text += ',';
        // The key is left out where it equals the place of the entry: 1 and 2 at places 1 and 2
        // need none, while 'name' at place 3 does. After a gap, a key 3 at place 2 is written as
        // [3]=.
        if (!(key == Value(position))) {
            text += '[';
            writeForEditor(text, key, open);
            text += "]=";
        }
        writeForEditor(text, item, open);
        limitWritten(text);
    }
    text += '}';
    open.pop_back();
}

}

std::string GmToStringEx(const Value& value) {
    std::string text;
    Open open;
    writeForEditor(text, value, open);
    return text;
}

std::string GmTableToStr(const Value& table) {
    return table.isNothing() ? "" : GmToStringEx(table);
}

Value GmStrToTable(const Value& text) {
    return text.isText() ? tryReadLiteral(text.text()) : Value();
}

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
        // An object that is no node counts as a table, and so the browser offers to open it.
        return value.object<Node>() ? "userdata" : "table";
    }
    return {};
}

std::string className(const Object& object) {
    int status;
    // The demangled name is allocated with malloc and has to be freed here. It is null on failure,
    // and then the raw name serves.
    char* name = abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, &status);
    const std::string full = name ? name : typeid(object).name();
    std::free(name);
    // Cuts off the namespace: "quest::Button" becomes "Button". Without a colon rfind() gives
    // npos, and npos + 1 is 0, which keeps the whole name.
    return full.substr(full.rfind(':') + 1);
}

// One budget is shared by all levels: {1,2,{3}} takes 4 of 10 and leaves 6. Exactly ten entries
// leave 0, which still counts as small, so callers must ask whether there is a result and not
// whether it is above zero. A table that holds itself ends too, as each level uses up an entry.
std::optional<int> checkVarLen(const Table& table, int budget) {
    checkStack();
    for (auto [key, value] : table) {
        if (value.function() || key.table() || budget <= 0) return std::nullopt;
        --budget;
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
        const auto inside = [](const Value& item) {
            return item.isText() ? quoted(item.text()) : variableText(item);
        };
        std::string text;
        for (auto [key, item] : *table) text += '[' + inside(key) + "] = " + inside(item) + ',';
        return '{' + text + '}';
    }

    // At most one of the three is set. Plain values have none and are written as they are.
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
