/*
 * Stores keys in slots in the order of writing and, once there are more than four, finds them
 * through a hash index of slot numbers. Slots are neither moved nor reused, so a removed key
 * leaves an empty one.
 */
#include "value/keys.h"

namespace quest {

Keys::Keys(const Keys& other)
    : Counted(), listed(other.listed), keys_(other.keys_), buckets_(other.buckets_), removed_(other.removed_),
      has_numbers_(other.has_numbers_), length_(other.length_) {}

void Keys::add(const Value& key) {
    keys_.push_back(key);
    has_numbers_ |= key.isNumber();
    if (keys_.size() <= INDEXED_FROM) return;
    // The fifth key makes 16 buckets, which serve up to 8 keys; the ninth makes 32.
    if (keys_.size() * 2 <= buckets_.size()) return enter(slots() - 1);

    // At most half full: each further bucket that a search tries costs a look at a key far away.
    size_t size = 8;
    while (size < keys_.size() * 2 + 2) size *= 2;
    buckets_.assign(size, MISSING);
    for (uint32_t slot = 0; slot < slots(); ++slot) enter(slot);
}

void Keys::enter(uint32_t slot) {
    // Works as a remainder only because the number of buckets is a power of two.
    const size_t mask = buckets_.size() - 1;
    size_t bucket = keys_[slot].hash() & mask;
    while (buckets_[bucket] != MISSING) bucket = (bucket + 1) & mask;
    buckets_[bucket] = slot;
}

void Keys::remove(uint32_t slot) {
    // A gap within the counted run makes the count void, so `length` starts again from `listed`.
    if (keys_[slot].isNumber() && keys_[slot].number() <= length_) length_ = 0;
    // The bucket stays taken, so that searches still reach keys entered behind it.
    keys_[slot] = {};
    ++removed_;
}

uint32_t Keys::length() const {
    length_ = std::max(length_, listed);
    while (has_numbers_ && find(Value(length_ + 1)) != MISSING) ++length_;
    return length_;
}

}
