#pragma once

#include <string_view>

namespace quest {

struct PartnerCalculate {
    /// Whether an attribute's value is per mille and shown in per cent.
    static bool isShowPerByStr(std::string_view attribute);
};

}
