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
    template<class Matches> uint32_t find(size_t hash, const Matches& matches) const;
    void enter(uint32_t slot);

    SmallVector<Value> keys_;
    SmallVector<uint32_t> buckets_;
    uint32_t removed_ = 0;
    bool has_numbers_ = false;
    mutable uint32_t length_ = 0; // the keys 1 to length_ are known to be there
};

}
