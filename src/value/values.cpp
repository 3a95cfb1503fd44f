/*
 * Manages the single block that holds a table's values: the first size_ places hold live values,
 * the rest up to capacity_ is raw memory. Growing moves them to a new block.
 */
#include "value/values.h"

#include "value/error.h"

#include <memory>

namespace quest {

Values::Values(std::span<Value> values) {
    if (values.empty()) return;
    reserve(values.size());
    std::uninitialized_move(values.begin(), values.end(), first_);
    size_ = capacity_;
}

Values::~Values() {
    std::destroy_n(first_, size_);
    // Freeing takes the size of the whole block, so it counts capacity_, not size_.
    if (first_) freeSmall(first_, capacity_ * sizeof(Value));
}

// The capacity must be no less than size_, as every live value moves over.
void Values::reserve(size_t capacity) {
    if (capacity > UINT32_MAX) error("a table has more than four thousand million values");
    Value* moved = static_cast<Value*>(allocateSmall(capacity * sizeof(Value)));
    std::uninitialized_move_n(first_, size_, moved);
    std::destroy_n(first_, size_);
    if (first_) freeSmall(first_, capacity_ * sizeof(Value));
    first_ = moved;
    capacity_ = static_cast<uint32_t>(capacity);
}

void Values::swap(Values& other) noexcept {
    std::swap(first_, other.first_);
    std::swap(size_, other.size_);
    std::swap(capacity_, other.capacity_);
}

}
