#pragma once

#include <string>
#include <string_view>

namespace quest {

/// The text between quotes, on one line or with a backslash before each line end, as the reader of literals
/// takes it back.
std::string quoted(std::string_view text, char quote = '"');

}
