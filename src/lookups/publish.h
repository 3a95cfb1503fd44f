#pragma once

#include "core/game.h"

namespace quest {

/// Puts the lookups that are written by hand beside the tables of their namespaces, or under their names.
void publishLookups(Names& names);

}
