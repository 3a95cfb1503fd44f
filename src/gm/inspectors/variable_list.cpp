/*
 * Walks nested tables of the running program by a path of keys and lists the entries of the one it
 * reaches. The path is resolved anew from the root whenever `table` is called, so it copes with
 * tables that were replaced or removed meanwhile. `back_` remembers the key last left, which lets
 * `back` go down again.
 */
#include "gm/inspectors/variable_list.h"

#include "gm/helpers/value_texts.h"

namespace quest {

namespace {

bool isTable(const Value& value) {
    return kindName(value) == "table";
}

/// A class that keeps its one instance stands for that instance.
Value instanceOr(const Value& value) {
    if (!value["Instance"]) return value;
    // One of these members is enough to count as a class. `getInstance` is then called with the
    // class itself as its argument, so listing may run code of the program.
    for (const char* mark : {"__init", "ctor", "registerEvents", "RegisterProtocal"})
        if (value[mark]) return value["getInstance"](value);
    return value;
}

}

void assign(const Value& owner, const Value& key, const Value& value) {
    // A value that is neither table nor object is passed over silently.
    if (owner.table())
        owner.table()->set(key, value);
    else if (owner.object())
        owner.object()->set(key, value);
}

void eachEntry(const Value& owner, const std::function<void(const Value& key, const Value& value)>& visit) {
    if (owner.object()) return owner.object()->each(visit);
    if (const Table* table = owner.table())
        for (auto [key, value] : *table) visit(key, value);
}

bool VariableList::open(const Value& root) {
    if (root == root_) return false;
    root_ = root;
    path_.clear();
    return true;
}

void VariableList::enter(const Value& key) {
    path_.push_back(key);
    // A new way down makes the remembered key pointless, so `back` goes up next.
    back_ = {};
}

bool VariableList::toRoot() {
    if (path_.empty()) return false;
    // The first key is remembered, not the last: from a.b.c, `back` then leads to a.
    back_ = path_.front();
    path_.clear();
    return true;
}

bool VariableList::toParent() {
    if (path_.empty()) return false;
    back_ = path_.back();
    path_.pop_back();
    return true;
}

bool VariableList::back() {
    if (back_.isNothing()) return toParent();
    // Taking the key out makes the next call go up again: from a.b to a, then to a.b, and so on.
    path_.push_back(std::exchange(back_, {}));
    return true;
}

Value VariableList::table() {
    Value table = root_.isNothing() ? Value(&Game::current().names) : root_;
    // The lambda carries the current table from key to key. A dropped key leaves it unchanged: if
    // b is gone from a.b.c, c is looked up in a.
    std::erase_if(path_, [&](const Value& key) {
        const Value next = table[key];
        if (!isTable(next)) return true;
        table = instanceOr(next);
        return false;
    });
    return table;
}

std::string VariableList::pathText() const {
    std::string text;
    for (const Value& key : path_) text += (text.empty() ? "" : ".") + variableText(key);
    return text;
}

VariableList::Entries VariableList::entries(std::string_view filter) {
    const auto marked = [&](char mark) { return filter.find(mark) != std::string_view::npos; };
    // If several marks occur, "@" wins over "/" and "/" over "#". The mark belongs in front, where
    // one character is cut off.
    const char mode = marked('@') ? '@' : marked('/') ? '/' : marked('#') ? '#' : ' ';
    const std::string_view wanted = mode == ' ' ? filter : filter.substr(1);
    const auto matches = [&](const Value& key, const Value& value) {
        switch (mode) {
        case '@':
            return kindName(value).find(wanted) != std::string_view::npos;
        case '/':
            return variableText(key).starts_with(wanted);
        case '#':
            return isTable(value) && value[wanted];
        default:
            // An empty filter is part of any name and so lists everything.
            return variableText(key).find(wanted) != std::string::npos;
        }
    };

    Entries result;
    eachEntry(table(), [&](const Value& key, const Value& value) {
        if (!matches(key, value)) return;
        result.keys.push_back(key);
        if (value.function()) ++result.functions;
        if (isTable(value)) ++result.tables;
    });
    return result;
}

}
