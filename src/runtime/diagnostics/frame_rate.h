#pragma once

namespace quest {

/// Shows the frames of a second in the lower left corner of the screen.
void showFrameRate(bool shows);

}
