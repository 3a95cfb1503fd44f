#pragma once

#include "core/format.h"
#include "platform/geometry.h"

namespace quest {

// Small functions that features and the rooms below share.

/// A number that this game has not given out yet.
double autoId();
/// The bytes of a file, or nothing.
std::optional<std::string> readBinaryFile(std::string_view path);
/// Six hexadecimal digits, as `fontcolor` takes them.
std::string c3bToStr(const Colour& colour);
/// The text of a tip.
inline constexpr auto& tipsFormat = formatText;
/// Takes the records whose field has that value out of a list.
void keydelete(const Value& field, const Value& value, const Ref<Table>& list);

struct PartnerCalculate {
    /// Whether an attribute's value is per mille and shown in per cent.
    static bool isShowPerByStr(std::string_view attribute);
};

}
