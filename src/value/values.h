#pragma once

#include "value/memory.h"
#include "value/value.h"

#include <iterator>

namespace quest {

/// A vector of values in 16 bytes: there is one in every table, and most hold only a few.
class Values {
public:
    Values() = default;
    /// Takes the values and keeps no room to grow.
    explicit Values(std::span<Value> values);
    Values(Values&& other) noexcept { swap(other); }
    Values& operator=(Values other) noexcept {
        swap(other);
        return *this;
    }
    ~Values();

    size_t size() const { return size_; }
    Value& operator[](size_t place) { return first_[place]; }
    const Value& operator[](size_t place) const { return first_[place]; }

    void push_back(Value value) {
        if (size_ == capacity_) reserve(capacity_ < 2 ? 2 : capacity_ * 2);
        new (first_ + size_++) Value(std::move(value));
    }
    void pop_back() { first_[--size_].~Value(); }
    void reserve(size_t capacity);

private:
    void swap(Values& other) noexcept;

    Value* first_ = nullptr;
    uint32_t size_ = 0;
    uint32_t capacity_ = 0;
};

}
