/*
 * Gives scripts helpers for lists of records and a queue. The queue moves two indexes over one
 * table; the record helpers compare one field of each record.
 */
#include "core/lists.h"

namespace quest {

namespace {

/// First in, first out; what `List` makes in the global table.
struct List : Object {
    Ref<Table> items = make<Table>();
    int first = 1;
    int last = 0;

    void PushBack(const Value& item) { items->set(++last, item); }
    Value PopFront() {
        if (Empty()) return {};
        const Value item = items->get(first);
        // Emptying the slot lets go of the item. The indexes only rise: after two pushes and one
        // pop both are 2, and one item is left.
        items->set(first++, {});
        return item;
    }
    bool Empty() const { return first > last; }
};

}

Value keyfind(const Value& field, const Value& value, const Value& list) {
    if (!list.table()) return {};
    for (auto [position, record] : *list.table())
        if (record[field] == value) return record;
    return {};
}

// Moves the kept records forward in one pass and then empties the tail. Deleting 1 from records
// with 1, 2, 1, 3 leaves 2, 3 in places 1 and 2, and clears 4 and 3.
void keydelete(const Value& field, const Value& value, const Ref<Table>& list) {
    const size_t length = list ? list->length() : 0;
    size_t kept = 0;
    for (size_t position = 1; position <= length; ++position) {
        const Value record = list->get(position);
        if (record[field] == value) continue;
        if (++kept != position) list->set(kept, record);
    }
    for (size_t position = length; position > kept; --position) list->set(position, {});
}

void publishLists(Names& names) {
    names.function("keyfind", keyfind);
    names.function("keydelete", keydelete);
    names.function("tableLen", [](const Ref<Table>& map) { return map ? map->size() : 0; });
    names.function("DeepCopy", deepCopy);
    names.function("deepCopy", deepCopy);
    names.type<List>("List")
        .constructor<>()
        .method("PushBack", &List::PushBack)
        .method("PopFront", &List::PopFront)
        .method("Empty", &List::Empty);
}

}
