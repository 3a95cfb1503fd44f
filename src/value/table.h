#pragma once

#include "value/keys.h"
#include "value/values.h"

#include <iterator>

namespace quest {

/// Keys and their values. A missing key reads as nothing, and writing nothing removes the key. A walk
/// meets keys in the order in which they were written; a list is the case 1, 2, 3.
/// A table may change while it is walked: the walk meets the keys that were there when it began, less
/// those that are removed before it comes to them.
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
    /// Takes a value for each of the keys: first those listed in front, then the others. Null makes a list.
    Table(Ref<Keys> keys, std::span<Value> values) : keys_(std::move(keys)), values_(values) {}

    const Value& get(const Value& key) const;
    const Value& get(std::string_view key) const;
    const Value& get(const char* key) const { return get(std::string_view(key)); }
    /// For code that reads one field of many rows.
    const Value& get(std::string_view key, Keys::Hint& hint) const;
    template<std::integral Number>
    const Value& get(Number key) const {
        return get(Value(key));
    }
    template<class Key>
    const Value& operator[](const Key& key) const {
        return get(key);
    }

    void set(const Value& key, Value value);
    /// Writes behind the last item of the list.
    void append(Value value) { set(length() + 1, std::move(value)); }
    void clear();

    /// How many keys there are.
    size_t size() const { return keys_ ? keys_->listed + keys_->size() : values_.size(); }
    /// How many of the keys 1, 2, 3 ... there are without a gap.
    size_t length() const { return keys_ ? keys_->length() : values_.size(); }
    bool empty() const { return size() == 0; }

    Iterator begin() const;
    std::default_sentinel_t end() const { return {}; }

    static void* operator new(size_t size) { return allocateSmall(size); }
    static void operator delete(void* memory, size_t size) { freeSmall(memory, size); }

private:
    size_t listed() const { return keys_ ? keys_->listed : values_.size(); }
    size_t find(const Value& key) const;
    void add(const Value& key, Value value);
    void remove(size_t place);
    void rebuild(size_t listed);
    Keys& ownKeys();

    // A table without keys is a list. Otherwise the values of the listed numbers come first, then one for
    // each slot of the keys.
    Ref<Keys> keys_;
    Values values_;
};

class Table::Iterator {
public:
    explicit Iterator(const Table& table);

    Entry operator*() const { return {key_, value_}; }
    Iterator& operator++() {
        ++place_;
        settle();
        return *this;
    }
    bool operator==(std::default_sentinel_t) const { return key_.isNothing(); }

private:
    void settle();

    Ref<const Table> table_;
    Ref<Keys> keys_; // held, so that the table takes a copy before it changes them
    size_t listed_;
    size_t place_ = 0;
    Value key_;
    Value value_;
};

inline Table::Iterator Table::begin() const {
    return Iterator(*this);
}

/// A copy that shares nothing with the original but texts, functions and objects.
Value deepCopy(const Value& value);

}
