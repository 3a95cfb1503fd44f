#pragma once

#include <string>
#include <string_view>

namespace quest {

// Credentials that outlast the run and never lie in the open: the file is encrypted with a key that only this
// user on this machine has.

/// The empty text for a name that has none, and where the file cannot be decrypted: that one is set aside,
/// with a line in the log.
std::string readProtected(std::string_view name);
/// At once, as a whole or not at all. The empty text removes the entry. Answers whether it worked.
bool writeProtected(std::string_view name, std::string_view secret);

}
