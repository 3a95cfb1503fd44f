/*
 * Counts the rows that the text of a module writes, line by line and without loading it. readLine
 * finds the table that a line belongs to and gives its keys to addRow, or stores the declared
 * length. addRow keeps the full name of the row, a count for its outermost key, and the numbers
 * that may form a run; the queries of Outline read just these.
 */
#include "data/proof/outline.h"

#include "core/strings.h"
#include "core/translation.h"
#include "value/literal.h"

#include <algorithm>

namespace quest::test {

namespace {

std::string range(int64_t first, int64_t last) {
    return first == last ? toText(first) : toText(first) + "-" + toText(last);
}

std::string without(std::string_view ending, std::string_view name) {
    if (name.ends_with(ending)) name.remove_suffix(ending.size());
    return std::string(name);
}

std::vector<Value> readKeys(LiteralReader& reader) {
    std::vector<Value> keys;
    while (reader.take('[')) {
        keys.push_back(reader.value());
        reader.expect(']');
    }
    return keys;
}

void readLine(std::string_view line, const std::string& space, Outlines& outlines) {
    ReadOptions options;
    options.translate = translate;
    LiteralReader reader(line, options);
    const std::string_view name = reader.name();
    const std::vector<Value> keys = readKeys(reader);
    if (name == "namespace" || !reader.take('=')) return;
    if (!keys.empty())
        outlines[name.empty() ? space : space + "." + without("_table", name)].addRow(keys);
    else if (name.ends_with("_length"))
        outlines[space + "." + without("_length", name)].declared = reader.value().integer();
    else if (!reader.take('{'))
        outlines[space].addRow({name});
}

}

void Outline::addRow(const std::vector<Value>& keys) {
    std::string row;
    for (const Value& key : keys) {
        // Must come before the key is added to the row, since a run goes by what stands before the
        // number. For t[2][5] the group is "2/" and the number 5.
        addToRun(row, key);
        row += toText(key) + "/";
    }
    if (rows_.insert(row).second) ++rows_by_key_[toText(keys.front())];
}

/// The key "2_45" stands for 45 in the group 2.
void Outline::addToRun(const std::string& group, const Value& key) {
    if (key.isNumber()) return void(numbers_[group].insert(key.integer()));
    const std::string text = toText(key);
    // Without an underscore rfind gives npos, which wraps to 0 here and rules the text out. For
    // "2_45" this is 2, so 45 goes under "2_".
    const size_t last = text.rfind('_') + 1;
    if (last > 0 && last < text.size() && text.find_first_not_of("0123456789_") == text.npos)
        numbers_[group + text.substr(0, last)].insert(std::stoll(text.substr(last)));
}

bool Outline::hasUnmatchedGroups() const {
    if (keys() == 1) return rows() > 1;
    // Groups of 2 and 1 rows make 3 in all, and 2 * 2 is not 3.
    return std::ranges::any_of(rows_by_key_, [&](auto& group) { return group.second * keys() != rows(); });
}

std::vector<std::string> Outline::holes() const {
    std::vector<std::string> holes;
    for (const auto& [group, numbers] : numbers_) {
        int64_t next = *numbers.begin();
        // 1 and 3 fill two of three places, so 2 is a hole; 1 and 4 fill two of four, which is no
        // run.
        if (2 * std::ssize(numbers) <= *numbers.rbegin() - next + 1) continue;
        for (const int64_t number : numbers) {
            if (number != next) holes.push_back(group + range(next, number - 1));
            next = number + 1;
        }
    }
    return holes;
}

Outlines readOutlines(const std::string& space, std::string_view text) {
    Outlines outlines;
    for (const std::string& line : Split(text, "\n")) readLine(line, space, outlines);
    return outlines;
}

}
