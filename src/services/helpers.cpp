/*
 * Collects small helpers for features: ids, file reading, colour text, list filtering and a
 * look-up in the attribute configuration.
 */
#include "services/helpers.h"

#include "core/modules.h"
#include "platform/files.h"

#include <cstdio>

namespace quest {

namespace {

struct Ids : Object {
    double last = 0;
};

constexpr int PER_MILLE = 2;

}

double autoId() {
    return ++Game::current().the<Ids>().last;
}

std::optional<std::string> readBinaryFile(std::string_view path) {
    return theFiles().read(path);
}

std::string c3bToStr(const Colour& colour) {
    // Six hex digits and the terminating zero. Red 255, green 128, blue 0 gives "ff8000", in lower
    // case and without a leading mark.
    char text[7];
    std::snprintf(text, sizeof text, "%02x%02x%02x", colour.r, colour.g, colour.b);
    return text;
}

// Removes every matching record in place and keeps the order of the rest. Removing A from A, B, A,
// C moves B to 1 and C to 2, then clears 4 and 3. A null list counts as empty.
void keydelete(const Value& field, const Value& value, const Ref<Table>& list) {
    const size_t length = list ? list->length() : 0;
    size_t kept = 0;
    for (size_t position = 1; position <= length; ++position) {
        const Value record = list->get(position);
        if (record[field] == value) continue;
        if (++kept != position) list->set(kept, record);
    }
    // Clears the leftover tail from the end, so the list has no gap at any moment.
    for (size_t position = length; position > kept; --position) list->set(position, {});
}

bool PartnerCalculate::isShowPerByStr(std::string_view attribute) {
    const Table* attributes = config("AttrData");
    // False when the configuration is missing, and for an attribute whose type is not PER_MILLE.
    return attributes && attributes->get("data_type")[attribute] == Value(PER_MILLE);
}

}
