#include "value/keys.h"

namespace quest {

namespace {

constexpr size_t UNINDEXED = 4; // up to here a look at each key beats a hash

}

Keys::Keys(const Keys& other)
    : Counted(), listed(other.listed), keys_(other.keys_), buckets_(other.buckets_), removed_(other.removed_),
      has_numbers_(other.has_numbers_), length_(other.length_) {}

template<class Matches>
uint32_t Keys::find(size_t hash, const Matches& matches) const {
    const size_t mask = buckets_.size() - 1;
    for (size_t bucket = hash & mask; buckets_[bucket] != MISSING; bucket = (bucket + 1) & mask)
        if (matches(keys_[buckets_[bucket]])) return buckets_[bucket];
    return MISSING;
}

uint32_t Keys::find(const Value& key) const {
    if (!buckets_.empty()) return find(key.hash(), [&](const Value& other) { return other == key; });
    for (uint32_t slot = 0; slot < keys_.size(); ++slot)
        if (keys_[slot] == key) return slot;
    return MISSING;
}

uint32_t Keys::find(std::string_view key) const {
    const auto matches = [&](const Value& other) { return other.isText(key); };
    if (!buckets_.empty()) return find(Text::hash(key), matches);
    for (uint32_t slot = 0; slot < keys_.size(); ++slot)
        if (matches(keys_[slot])) return slot;
    return MISSING;
}

void Keys::add(const Value& key) {
    keys_.push_back(key);
    has_numbers_ |= key.isNumber();
    if (keys_.size() <= UNINDEXED) return;
    if (keys_.size() * 4 <= buckets_.size() * 3) return enter(slots() - 1);

    size_t size = 8;
    while (size * 3 < keys_.size() * 4 + 4) size *= 2;
    buckets_.assign(size, MISSING);
    for (uint32_t slot = 0; slot < slots(); ++slot) enter(slot);
}

void Keys::enter(uint32_t slot) {
    const size_t mask = buckets_.size() - 1;
    size_t bucket = keys_[slot].hash() & mask;
    while (buckets_[bucket] != MISSING) bucket = (bucket + 1) & mask;
    buckets_[bucket] = slot;
}

void Keys::remove(uint32_t slot) {
    if (keys_[slot].isNumber() && keys_[slot].number() <= length_) length_ = 0;
    keys_[slot] = {};
    ++removed_;
}

uint32_t Keys::length() const {
    length_ = std::max(length_, listed);
    while (has_numbers_ && find(Value(length_ + 1)) != MISSING) ++length_;
    return length_;
}

}
