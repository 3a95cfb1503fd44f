/*
 * Turns the notation of the references into functions that check a value and answer with a fault.
 * Shapes::read is a recursive descent over Words: read splits choices, braces handles lists, row
 * handles references to other rows, and choice picks between them and the literals. The functions
 * keep copies of what they were built from, but those for names and rows also hold the Shapes
 * object, which must therefore outlive them and stay where it is.
 */
#include "data/proof/shapes.h"

#include "data/fixture.h"

#include <algorithm>

namespace quest::test {

namespace {

std::string expected(const std::string& what, const Value& value) {
    return what + " expected, not " + toText(value);
}

/// Tells what the first choice finds wrong: that is the rule, the others are its exceptions.
Shape anyOf(std::vector<Shape> choices) {
    return [choices](const Value& value) {
        const bool fits =
            std::ranges::any_of(choices, [&](const Shape& shape) { return shape(value).empty(); });
        return fits ? "" : choices.front()(value);
    };
}

Shape everyMember(Shape shape) {
    return [shape](const Value& value) -> std::string {
        if (!value.table()) return expected("a list", value);
        for (const auto [key, member] : *value.table())
            if (const std::string fault = shape(member); !fault.empty()) return fault;
        return {};
    };
}

Shape positions(std::vector<Shape> shapes) {
    return [shapes](const Value& value) -> std::string {
        if (!value.table()) return expected("a list", value);
        if (value.table()->size() != shapes.size())
            return expected(toText(shapes.size()) + " members", value.table()->size());
        // The size is compared first, so a missing or surplus member is reported as such. Members
        // count from 1, shapes from 0.
        for (size_t index = 0; index < shapes.size(); ++index)
            if (const std::string fault = shapes[index](value[index + 1]); !fault.empty()) return fault;
        return {};
    };
}

Shape text(std::string text) {
    return [text](const Value& value) { return value.isText(text) ? "" : expected('"' + text + '"', value); };
}

/// One number, or the first and the last: 50101-50104.
Shape numbers(std::string word) {
    // std::stod stops at the dash, so "50101-50104" gives 50101 first. The search for the dash
    // starts at 1 to pass over a minus sign. In "99" or "-5" it finds none, npos + 1 is 0, and the
    // whole word is read again as the last number.
    const double first = std::stod(word), last = std::stod(word.substr(word.find('-', 1) + 1));
    return [=](const Value& value) {
        const bool fits = value.isNumber() && value.number() >= first && value.number() <= last;
        return fits ? "" : expected(word, value);
    };
}

/// Enters every record under what it has in the field, however deep in its groups it stands.
void indexBy(std::string_view field, const Value& value, Table& index) {
    if (!value.table()) return;
    // A record ends the descent, so nothing inside it is entered. If the field holds a table, the
    // value is taken for a group and searched further.
    if (const Value id = value[field]; id && !id.table()) return index.set(id, value);
    for (const auto [key, member] : *value.table()) indexBy(field, member, index);
}

Value rowsOf(std::string_view target) {
    // "Sample.t" has one point and names a table, whose own keys are the ids. "Sample.t.id" has
    // two: the rows of Sample.t are then found by their id.
    if (std::ranges::count(target, '.') < 2) return table(target);
    const size_t point = target.rfind('.');
    const auto index = make<Table>();
    indexBy(target.substr(point + 1), table(target.substr(0, point)), *index);
    return index;
}

}

Shapes::Shapes() {
    // Finds no fault in any value. A line that uses it still explains a field whose numbers need
    // no check.
    define("nothing", [](const Value&) { return ""; });
    define("number", [](const Value& value) { return value.isNumber() ? "" : expected("a number", value); });
}

Shape Shapes::read(Words& words) {
    std::vector<Shape> choices;
    do choices.push_back(choice(words));
    while (words.take("|"));
    return choices.size() == 1 ? choices.front() : anyOf(choices);
}

void Shapes::define(const std::string& name, Shape shape) {
    if (!named_.emplace(name, std::move(shape)).second) error(name + " has a meaning already");
}

Shape Shapes::choice(Words& words) {
    if (words.take("{")) return braces(words);
    const std::string word = words.next();
    // Quoted texts and numbers have to be recognised before table names, because a point in them,
    // as in 1.5, would make them look like a path.
    if (word.starts_with('"')) return text(word.substr(1, word.size() - 2));
    if (word.find_first_of("-0123456789") == 0) return numbers(word);
    if (word == "item" || word.find('.') != word.npos || config(word)) return row(word, words);
    // The name is looked up when a value is checked, not when the line is read, which lets a later
    // line define it.
    return [this, word](const Value& value) {
        const auto shape = named_.find(word);
        if (shape == named_.end()) error("nobody says what " + word + " is");
        const std::string fault = shape->second(value);
        return fault.empty() || value.table() || word == "number" ? fault : "no " + word + ": " + fault;
    };
}

Shape Shapes::braces(Words& words) {
    if (words.take("}")) return positions({});
    std::vector<Shape> members = {read(words)};
    // Only a single shape can repeat: after "..." no comma is taken, and anything but the closing
    // brace raises an error.
    const bool repeats = words.take("...");
    while (!repeats && words.take(",")) members.push_back(read(words));
    words.expect("}");
    return repeats ? everyMember(members.front()) : positions(members);
}

Shape Shapes::row(const std::string& target, Words& words) {
    std::string field;
    Shape condition;
    if (words.take("(")) {
        field = words.next();
        words.expect("=");
        condition = read(words);
        words.expect(")");
    }
    return [=, this](const Value& id) -> std::string {
        // A list can't be an id, so it is treated like an id without a row.
        const Value row = id.table() ? Value() : find(target, id);
        if (row.isNothing()) return "there is no " + target + " " + toText(id);
        if (!condition || condition(row[std::string_view(field)]).empty()) return {};
        return target + " " + toText(id) + " has the " + field + " " + toText(row[std::string_view(field)]);
    };
}

Value Shapes::find(const std::string& target, const Value& id) {
    if (target == "item") return data_get_data(id);
    // The rows are fetched at the first check and kept, as building an index walks through the
    // whole table.
    Value& rows = rows_by_target_[target];
    if (!rows) rows = rowsOf(target);
    return rows[id];
}

}
