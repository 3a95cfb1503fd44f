#pragma once

#include "core/format.h"
#include "platform/graphics/geometry.h"

namespace quest {

/// The text of a tip.
inline constexpr auto& tipsFormat = formatText;
/// Six hexadecimal digits, as `fontcolor` takes them.
std::string c3bToStr(const Colour& colour);

}
