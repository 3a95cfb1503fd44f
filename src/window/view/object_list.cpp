/*
 * Closes up the list in place: items that stay move down in their old order, and the places left
 * over at the end are emptied.
 */
#include "window/view/object_list.h"

#include "value/value.h"

namespace quest {

bool removeObject(const Ref<Table>& list, const Object& object) {
    size_t kept = 0;
    const size_t length = list->length();
    for (size_t place = 1; place <= length; ++place) {
        const Value item = list->get(place);
        // With A, B, C and B taken out, C moves from place 3 to 2.
        if (item.object() != &object && ++kept != place) list->set(kept, item);
    }
    for (size_t place = length; place > kept; --place) list->set(place, {});
    return kept < length;
}

}
