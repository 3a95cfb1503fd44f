#pragma once

#include "core/names.h"

namespace quest {

/// Offers everything of this room by name. The build globals must stand before, since constants follow from
/// them.
void publishCore(Names& names);

}
