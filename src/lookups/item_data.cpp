/*
 * Finds an item's record by asking ten config tables in turn; the first that knows the id wins,
 * and an id that none knows gives nothing.
 */
#include "lookups/item_data.h"

#include "core/modules.h"

namespace quest {

Value data_get_data(const Value& id) {
    constexpr const char* FILES[] = {"ItemData1", "ItemData2", "ItemData3", "ItemData4", "ItemData5",
                                     "ItemData6", "ItemData7", "ItemData8", "ItemData9", "ItemData10"};
    for (const char* file : FILES) {
        const Table* space = config(file);
        const Value record = space ? space->get("data_unit")(id) : Value();
        if (!record.isNothing()) return record;
    }
    return {};
}

}
