#pragma once

namespace quest {

/// Lets `message` show its text to the player for a moment.
void installToast();

}
