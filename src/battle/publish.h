#pragma once

#include "core/names.h"

namespace quest {

/// Offers everything of this room by name.
void publishBattle(Names& names);

}
