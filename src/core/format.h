#pragma once

#include "value/value.h"

namespace quest {

/// Puts the values in the place of the directives of a format: "%s" takes anything, "%d", "%f", "%x" and the
/// like a number, with flags, width and precision; "%%" is a per cent sign. What is no directive stays.
std::string formatText(std::string_view format, Args values);

}
