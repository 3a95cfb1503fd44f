#pragma once

#include <string>

namespace quest::test {

/// What of a text a rich label would pass over without a word; empty if it takes all of it.
std::string markupFault(std::string_view text);

}
