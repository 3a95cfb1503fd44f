#pragma once

#include "core/names.h"

namespace quest {

/// Offers the nodes, the pictures and the view by name.
void publishPlatform(Names& names);

}
