/*
 * Keeps recent texts and key sets in fixed arrays, where the hash picks the one place to look and
 * a newcomer replaces what was there. A hit must also match in content, so a collision costs only
 * sharing. For a table, the leading run 1, 2, 3 is kept as a count and only the other keys are
 * shared.
 */
#include "value/sharing.h"

#include <algorithm>

namespace quest {

namespace {

constexpr size_t LONGEST_SHARED = 48; // longer texts seldom come again

}

Value SharedTexts::text(std::string_view text) {
    if (text.size() > LONGEST_SHARED) return text;
    Value& recent = recent_[Text::hash(text) % recent_.size()];
    if (!recent.isText(text)) recent = text;
    return recent;
}

Ref<Table> SharedKeys::table(std::span<const Value> keys, std::span<Value> values) {
    size_t listed = 0;
    while (listed < keys.size() && keys[listed] == Value(listed + 1)) ++listed;
    // Keys 1, 2, "name" stop the count at 2 and go on; keys 1, 2, 3 end here as a plain list.
    if (listed == keys.size()) return make<Table>(nullptr, values);
    if (auto shared = this->keys(keys.subspan(listed), listed)) return make<Table>(std::move(shared), values);

    auto table = make<Table>();
    for (size_t member = 0; member < keys.size(); ++member)
        table->set(keys[member], std::move(values[member]));
    return table;
}

// Null where a key comes twice.
Ref<Keys> SharedKeys::keys(std::span<const Value> keys, size_t listed) {
    size_t hash = listed;
    for (const Value& key : keys) hash = hash * 31 + key.hash();
    Ref<Keys>& recent = recent_[hash % recent_.size()];
    if (recent && recent->listed == listed && recent->is(keys)) return recent;

    auto made = make<Keys>(listed);
    for (const Value& key : keys) {
        // With two listed, 1.5 is turned away as well; the table is then built through set, which
        // tells it from 1.
        if ((key.number() >= 1 && key.number() <= static_cast<double>(listed)) ||
            made->find(key) != Keys::MISSING)
            return nullptr;
        made->add(key);
    }
    return recent = made;
}

}
