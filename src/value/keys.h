#pragma once

#include "value/memory.h"
#include "value/value.h"

#include <algorithm>

namespace quest {

/// The keys of a table in the order in which they were written. Tables with the same keys may share them:
/// whoever wants to change them while others hold them takes a copy.
class Keys : public Counted<Keys> {
public:
    static constexpr uint32_t MISSING = UINT32_MAX;

    /// In front of these keys stand the numbers 1 to `listed`.
    explicit Keys(size_t listed) : listed(static_cast<uint32_t>(listed)) {}
    Keys(const Keys& other);

    uint32_t find(const Value& key) const;
    uint32_t find(std::string_view key) const;
    /// Where a reader found a key last: it looks there first, since tables that share their shape have it in
    /// the same slot.
    using Hint = uint32_t;
    uint32_t find(std::string_view key, Hint& hint) const {
        if (hint < keys_.size() && keys_[hint].isText(key)) return hint;
        return hint = find(key);
    }
    void add(const Value& key);
    void remove(uint32_t slot);

    bool is(std::span<const Value> keys) const { return std::ranges::equal(keys_, keys); }

    /// How many slots there are, removed keys included.
    uint32_t slots() const { return static_cast<uint32_t>(keys_.size()); }
    uint32_t size() const { return slots() - removed_; }
    /// The key in a slot; nothing for a removed one.
    const Value& operator[](uint32_t slot) const { return keys_[slot]; }
    /// How many of the keys 1, 2, 3 ... there are without a gap.
    uint32_t length() const;

    const uint32_t listed;

private:
    static constexpr size_t INDEXED_FROM = 4; // with fewer keys a look at each beats a hash

    template<class Hash, class Matches>
    uint32_t find(const Hash& hash, const Matches& matches) const;
    void enter(uint32_t slot);

    SmallVector<Value> keys_;
    SmallVector<uint32_t> buckets_;
    uint32_t removed_ = 0;
    bool has_numbers_ = false;
    mutable uint32_t length_ = 0; // the keys 1 to length_ are known to be there
};

// Every reading of a table comes through here: a call would cost as much as the search.
template<class Hash, class Matches>
[[gnu::always_inline]] inline uint32_t Keys::find(const Hash& hash, const Matches& matches) const {
    if (buckets_.empty()) {
        for (uint32_t slot = 0; slot < keys_.size(); ++slot)
            if (matches(keys_[slot])) return slot;
        return MISSING;
    }
    const size_t mask = buckets_.size() - 1;
    for (size_t bucket = hash() & mask; buckets_[bucket] != MISSING; bucket = (bucket + 1) & mask)
        if (matches(keys_[buckets_[bucket]])) return buckets_[bucket];
    return MISSING;
}

inline uint32_t Keys::find(const Value& key) const {
    return find([&] { return key.hash(); }, [&](const Value& other) { return other == key; });
}

inline uint32_t Keys::find(std::string_view key) const {
    return find([&] { return Text::hash(key); }, [&](const Value& other) { return other.isText(key); });
}

}
