#include "value/table.h"

#include "value/error.h"

#include <cmath>
#include <unordered_map>

namespace quest {

namespace {

const Value NOTHING;
constexpr uint32_t MISSING = UINT32_MAX;
constexpr size_t UNINDEXED = 8; // up to here a look through the slots beats a hash

size_t textHash(std::string_view text) { return static_cast<uint32_t>(std::hash<std::string_view>()(text)) | 0x80000000u; }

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

// Tables in tables are freed one after the other: freed one inside the other, a long chain would use up the stack.
Table::~Table() {
    std::vector<Value> inner;
    const auto takeTables = [&](Table& table) {
        for (Value& item : table.list_)
            if (item.table()) inner.push_back(std::move(item));
        for (Slot& slot : table.slots_)
            if (slot.value.table()) inner.push_back(std::move(slot.value));
    };
    takeTables(*this);
    while (!inner.empty()) {
        const Value next = std::move(inner.back());
        inner.pop_back();
        if (!next.table()->isShared()) takeTables(*next.table());
    }
}

template<class Matches>
uint32_t Table::find(size_t hash, const Matches& matches) const {
    if (buckets_.empty()) {
        for (uint32_t slot = 0; slot < slots_.size(); ++slot)
            if (matches(slots_[slot].key)) return slot;
        return MISSING;
    }
    const size_t mask = buckets_.size() - 1;
    for (size_t bucket = hash & mask; buckets_[bucket] != MISSING; bucket = (bucket + 1) & mask)
        if (matches(slots_[buckets_[bucket]].key)) return buckets_[bucket];
    return MISSING;
}

uint32_t Table::find(const Value& key) const {
    return find(buckets_.empty() ? 0 : key.hash(), [&](const Value& other) { return other == key; });
}

const Value& Table::get(std::string_view key) const {
    const uint32_t slot = find(buckets_.empty() ? 0 : textHash(key), [&](const Value& other) {
        return other.isText() && other.text() == key;
    });
    return slot == MISSING ? NOTHING : slots_[slot].value;
}

const Value& Table::at(double key) const {
    if (key >= 1 && key <= static_cast<double>(list_.size())) {
        const size_t position = static_cast<size_t>(key);
        if (static_cast<double>(position) == key) return list_[position - 1];
    }
    if (slots_.empty()) return NOTHING;
    const uint32_t slot = find(Value(key));
    return slot == MISSING ? NOTHING : slots_[slot].value;
}

const Value& Table::get(const Value& key) const {
    if (key.isNumber()) return at(key.number());
    const uint32_t slot = slots_.empty() ? MISSING : find(key);
    return slot == MISSING ? NOTHING : slots_[slot].value;
}

void Table::set(const Value& key, Value value) {
    if (key.isNothing() || (key.isNumber() && std::isnan(key.number()))) error("a table key is nothing");
    const double number = key.number(0);
    const bool listed = number >= 1 && number <= static_cast<double>(list_.size()) && std::floor(number) == number;
    const bool removes = value.isNothing();

    if (removes && number >= 1 && number <= length_) length_ = static_cast<uint32_t>(std::ceil(number)) - 1;
    if (listed && !removes) {
        list_[static_cast<size_t>(number) - 1] = std::move(value);
        return;
    }
    if (listed && number == static_cast<double>(list_.size())) return list_.pop_back();
    if (listed) unlist();
    if (!removes && slots_.empty() && number == static_cast<double>(list_.size()) + 1) {
        list_.push_back(std::move(value));
        return;
    }

    const uint32_t slot = slots_.empty() ? MISSING : find(key);
    if (slot == MISSING) {
        if (!removes) insert(key, std::move(value));
        return;
    }
    const bool lived = !slots_[slot].value.isNothing();
    live_ += removes ? (lived ? -1 : 0) : (lived ? 0 : 1);
    Value old = std::exchange(slots_[slot].value, std::move(value)); // freed last: it may look at this table
}

void Table::insert(const Value& key, Value value) {
    slots_.push_back({key, std::move(value)});
    ++live_;
    if (slots_.size() <= UNINDEXED) return;
    if (slots_.size() * 4 > buckets_.size() * 3) return index();
    const size_t mask = buckets_.size() - 1;
    size_t bucket = key.hash() & mask;
    while (buckets_[bucket] != MISSING) bucket = (bucket + 1) & mask;
    buckets_[bucket] = static_cast<uint32_t>(slots_.size() - 1);
}

void Table::index() {
    size_t size = 16;
    while (size * 3 < slots_.size() * 4 + 4) size *= 2;
    buckets_.assign(size, MISSING);
    for (uint32_t slot = 0; slot < slots_.size(); ++slot) {
        size_t bucket = slots_[slot].key.hash() & (size - 1);
        while (buckets_[bucket] != MISSING) bucket = (bucket + 1) & (size - 1);
        buckets_[bucket] = slot;
    }
}

// A gap ends the list part: its keys become slots in front of the others, so that a walk that is
// under way keeps its place.
void Table::unlist() {
    std::vector<Slot> slots;
    slots.reserve(list_.size() + slots_.size());
    for (size_t position = 0; position < list_.size(); ++position)
        slots.push_back({Value(position + 1), std::move(list_[position])});
    live_ += static_cast<uint32_t>(list_.size());
    for (Slot& slot : slots_) slots.push_back(std::move(slot));
    slots_ = std::move(slots);
    list_.clear();
    if (slots_.size() > UNINDEXED) index();
}

void Table::clear() {
    const auto list = std::move(list_);
    const auto slots = std::move(slots_);
    list_.clear();
    slots_.clear();
    buckets_.clear();
    live_ = length_ = 0;
}

size_t Table::length() const {
    if (slots_.empty()) return list_.size();
    length_ = std::max(length_, static_cast<uint32_t>(list_.size()));
    while (!at(length_ + 1.0).isNothing()) ++length_;
    return length_;
}

Table::Entry Table::Iterator::operator*() const {
    if (position_ < table_->list_.size()) {
        key_ = Value(position_ + 1);
        return {key_, table_->list_[position_]};
    }
    const Slot& slot = table_->slots_[position_ - table_->list_.size()];
    return {slot.key, slot.value};
}

void Table::Iterator::settle() {
    const size_t listed = table_->list_.size();
    while (!done() && position_ >= listed && table_->slots_[position_ - listed].value.isNothing()) ++position_;
}

Value deepCopy(const Value& value) {
    std::unordered_map<const Table*, Ref<Table>> copies; // a table may hold itself
    const auto copy = [&](const auto& self, const Value& original) -> Value {
        const Table* table = original.table();
        if (!table) return original;
        Ref<Table>& known = copies[table];
        if (known) return known;
        known = make<Table>();
        const Ref<Table> result = known;
        for (auto [key, item] : *table) result->set(key, self(self, item));
        return result;
    };
    return copy(copy, value);
}

}
