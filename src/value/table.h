#pragma once

#include "value/value.h"

#include <vector>

namespace quest {

/// Keys and their values. A missing key reads as nothing, and writing nothing removes the key. A walk
/// meets keys in the order in which they were first written; a list is the case 1, 2, 3.
/// A table may change while it is walked: keys that are removed are no longer met.
class Table : public Counted<Table> {
public:
    struct Entry {
        const Value& key;
        const Value& value;
    };
    class Iterator;

    Table() = default;
    static Ref<Table> list(std::initializer_list<Value> items);
    static Ref<Table> record(std::initializer_list<std::pair<Value, Value>> members);
    ~Table();

    const Value& get(const Value& key) const;
    const Value& get(std::string_view key) const;
    const Value& get(const char* key) const { return get(std::string_view(key)); }
    template<std::integral Number> const Value& get(Number key) const { return at(static_cast<double>(key)); }
    template<class Key> const Value& operator[](const Key& key) const { return get(key); }

    void set(const Value& key, Value value);
    /// Writes behind the last item of the list.
    void append(Value value) { set(length() + 1, std::move(value)); }
    void clear();

    /// How many keys there are.
    size_t size() const { return list_.size() + live_; }
    /// How many of the keys 1, 2, 3 ... there are without a gap.
    size_t length() const;
    bool empty() const { return size() == 0; }

    Iterator begin() const;
    Iterator end() const;

private:
    struct Slot {
        Value key;
        Value value;
    };
    const Value& at(double key) const;
    uint32_t find(const Value& key) const;
    template<class Matches> uint32_t find(size_t hash, const Matches& matches) const;
    void insert(const Value& key, Value value);
    void index();
    void unlist();

    // The keys 1 to n while they are the first ones that were written, then all others. A slot without
    // a value is a removed key.
    std::vector<Value> list_;
    std::vector<Slot> slots_;
    std::vector<uint32_t> buckets_;
    uint32_t live_ = 0;
    mutable uint32_t length_ = 0; // keys 1 to length_ are known to be there
};

class Table::Iterator {
public:
    Iterator(const Table& table, size_t position) : table_(&table), position_(position) { settle(); }

    Entry operator*() const;
    Iterator& operator++() {
        ++position_;
        settle();
        return *this;
    }
    bool operator==(const Iterator& other) const { return done() && other.done(); }

private:
    bool done() const { return position_ >= table_->list_.size() + table_->slots_.size(); }
    void settle();

    const Table* table_;
    size_t position_;
    mutable Value key_;
};

inline Table::Iterator Table::begin() const { return {*this, 0}; }
inline Table::Iterator Table::end() const { return {*this, SIZE_MAX}; }

/// A copy that shares nothing with the original but texts, functions and objects.
Value deepCopy(const Value& value);

}
