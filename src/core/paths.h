#pragma once

#include <string_view>

namespace quest {

// Paths come from other players, from servers and from typed code.

/// Whether a path is relative, stays inside its folder and has only this one spelling: no part of it is
/// empty, "." or "..", and it holds no control characters.
bool staysInside(std::string_view path);
/// The same for a full path and a folder, which ends with "/".
bool liesIn(std::string_view path, std::string_view folder);

}
