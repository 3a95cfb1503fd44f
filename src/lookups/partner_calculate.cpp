/*
 * Looks up an attribute's data type in a config table; without that table the answer is false.
 */
#include "lookups/partner_calculate.h"

#include "core/modules.h"

namespace quest {

bool PartnerCalculate::isShowPerByStr(std::string_view attribute) {
    constexpr int PER_MILLE = 2;
    const Table* attributes = config("AttrData");
    return attributes && attributes->get("data_type")[attribute] == Value(PER_MILLE);
}

}
