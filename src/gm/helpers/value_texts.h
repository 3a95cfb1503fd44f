#pragma once

#include "value/table.h"

namespace quest {

// Values as the live data editor shows them and reads them back: {10,20,['name']='x'}.

std::string GmToStringEx(const Value& value);
std::string GmTableToStr(const Value& table);
/// Nothing for a text that is not exactly one data literal.
Value GmStrToTable(const Value& text);

/// What a typed text puts in the place of a value: a number for a number, any data literal for a table, and
/// the text itself for all else. Nothing for a text that can't be read so.
Value readTyped(std::string_view text, Value::Type kind);

// Values as the variable browser shows them.

/// "number", "string", "boolean", "table", "function", or "userdata" for what is on screen.
std::string_view kindName(const Value& value);
/// The C++ class of an object.
std::string className(const Object& object);
/// One that is short enough to be edited in place: its entries and those of tables in it are no more than the
/// budget, none is a function and no key a table. Answers what is left of the budget.
std::optional<int> checkVarLen(const Table& table, int budget = 10);
/// {[1] = 5,["name"] = "x",} for a small table. Tables that are not small, functions and objects read as
/// their kind and where they are.
std::string variableText(const Value& value);

}
