/*
 * Keeps all values in one vector: those of the listed numbers 1, 2, 3 in front, then slot n of the
 * keys at place listed + n. A table has no keys until one breaks the run. Keys may be shared with
 * other tables and with walks, so add and remove change them through ownKeys, which copies shared
 * ones first. Removed keys leave gaps, which rebuild closes. Keys and values must change together,
 * or the places no longer match.
 */
#include "value/table.h"

#include "value/allowance.h"
#include "value/error.h"

#include <cmath>
#include <unordered_map>

namespace quest {

namespace {

// A miss is answered by reference too, so it needs a Value that outlives the call.
const Value NOTHING;
constexpr size_t MISSING = SIZE_MAX;

}

Ref<Table> Table::list(std::initializer_list<Value> items) {
    auto table = make<Table>();
    for (const Value& item : items) table->append(item);
    return table;
}

Ref<Table> Table::record(std::initializer_list<std::pair<Value, Value>> members) {
    auto table = make<Table>();
    for (const auto& [key, value] : members) table->set(key, value);
    return table;
}

size_t Table::find(const Value& key) const {
    const size_t listed = this->listed();
    if (listed > 0 && key.number() >= 1 && key.number() <= static_cast<double>(listed)) {
        const size_t position = static_cast<size_t>(key.number());
        // Turns away 1.5, which the cast has cut to 1.
        if (key == Value(position)) return position - 1;
    }
    const uint32_t slot = keys_ ? keys_->find(key) : Keys::MISSING;
    return slot == Keys::MISSING ? MISSING : listed + slot;
}

const Value& Table::get(const Value& key) const {
    const size_t place = find(key);
    return place == MISSING ? NOTHING : values_[place];
}

const Value& Table::get(std::string_view key) const {
    const uint32_t slot = keys_ ? keys_->find(key) : Keys::MISSING;
    return slot == Keys::MISSING ? NOTHING : values_[keys_->listed + slot];
}

const Value& Table::get(std::string_view key, Keys::Hint& hint) const {
    const uint32_t slot = keys_ ? keys_->find(key, hint) : Keys::MISSING;
    return slot == Keys::MISSING ? NOTHING : values_[keys_->listed + slot];
}

void Table::set(const Value& key, Value value) {
    // A walk marks its end with an empty key, so none may be stored.
    if (key.isNothing() || std::isnan(key.number())) error("a table key is nothing");
    const size_t place = find(key);
    if (place != MISSING && !value.isNothing())
        std::swap(values_[place], value); // the old value is freed last: it may look at this table
    else if (place != MISSING)
        remove(place);
    else if (!value.isNothing())
        add(key, std::move(value));
}

void Table::add(const Value& key, Value value) {
    if (keys_ || key != Value(values_.size() + 1)) {
        // With 10 keys left, 29 slots bring on a rebuild before the next key is added.
        if (keys_ && keys_->slots() > 2 * keys_->size() + 8) rebuild(keys_->listed);
        // Must come before push_back: a list that gets its first keys takes the number of values
        // as its listed count.
        ownKeys().add(key);
    }
    values_.push_back(std::move(value));
}

void Table::remove(size_t place) {
    // Freed on return, when the table is whole again.
    const Value removed = std::exchange(values_[place], {});
    if (!keys_ && place + 1 == values_.size()) return values_.pop_back();
    // Listed numbers cannot have a gap, so all turn into slots: taking 2 out of 1, 2, 3 makes
    // three slots, then removes slot 1.
    if (place < listed()) rebuild(0);
    ownKeys().remove(static_cast<uint32_t>(place - keys_->listed));
}

// Writes the keys anew without the gaps that removed ones left, and with fewer numbers listed in front.
void Table::rebuild(size_t listed) {
    const Ref<Keys> old_keys = keys_;
    const Values old_values = std::exchange(values_, {});
    const size_t old_listed = old_keys ? old_keys->listed : old_values.size();
    keys_ = make<Keys>(listed);
    values_.reserve(old_values.size() + 1);
    for (size_t place = 0; place < old_values.size(); ++place) {
        const Value key =
            place < old_listed ? Value(place + 1) : (*old_keys)[static_cast<uint32_t>(place - old_listed)];
        if (key.isNothing()) continue;
        if (place >= listed) keys_->add(key);
        values_.push_back(old_values[place]);
    }
}

Keys& Table::ownKeys() {
    if (!keys_)
        keys_ = make<Keys>(values_.size());
    else if (keys_->isShared())
        keys_ = make<Keys>(*keys_);
    return *keys_;
}

void Table::clear() {
    const Values values = std::exchange(values_, {}); // freed last: they may look at this table
    keys_ = nullptr;
}

Table::Iterator::Iterator(const Table& table) : table_(&table), keys_(table.keys_), listed_(table.listed()) {
    settle();
}

void Table::Iterator::settle() {
    // The count was fixed when the walk began, so items appended since are not met.
    for (; place_ < listed_; ++place_) {
        key_ = Value(place_ + 1);
        value_ = table_->get(key_);
        if (!value_.isNothing()) return;
    }
    for (; keys_ && place_ - listed_ < keys_->slots(); ++place_) {
        key_ = (*keys_)[static_cast<uint32_t>(place_ - listed_)];
        // Once the table has other keys than the walk, places may have moved, so the value is
        // looked up by key.
        value_ = table_->keys_ == keys_ ? table_->values_[place_] : table_->get(key_);
        if (!key_.isNothing() && !value_.isNothing()) return;
    }
    key_ = {};
}

// Fills tables from a worklist instead of by recursion, so deep nesting does not use up the stack.
// Each copy is noted while still empty, so a table that is met twice, or inside itself, leads to
// the same copy.
Value deepCopy(const Value& value) {
    std::unordered_map<const Table*, Ref<Table>> copies; // a table may hold itself
    std::vector<const Table*> unfilled;
    const auto copyOf = [&](const Value& original) -> Value {
        const Table* table = original.table();
        if (!table) return original;
        Ref<Table>& copy = copies[table];
        if (!copy) {
            copy = make<Table>();
            unfilled.push_back(table);
        }
        return copy;
    };

    const Value result = copyOf(value);
    while (!unfilled.empty()) {
        const Table* table = unfilled.back();
        unfilled.pop_back();
        Allowance::spend(sizeof(Table) + table->size() * 2 * sizeof(Value));
        const Ref<Table> copy = copies[table];
        for (auto [key, item] : *table) copy->set(key, copyOf(item));
    }
    return result;
}

}
