#pragma once

#include <string_view>

namespace quest {

/// Shows the animation that a line names, such as `H99999 hurt`, in the middle of the screen with a slider
/// for its size. Answers false for a line that names none.
bool previewAnimation(std::string_view line);

}
