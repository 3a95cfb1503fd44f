#pragma once

#include "value/table.h"

namespace quest {

/// The walk grids of the maps in `Config.Map`. A grid is a list of rows, each a list of cell codes. An id
/// that names no map gives nothing.
///     MapBlock.data(id)    a new grid, which is the caller's to change
///     MapBlock.get(id)     the one grid that all callers share; from then on it is also MapBlock[id]
///
/// Puts these two in the place of the cells that the namespace has read from its file.
void addWalkGridLookups(Table& map_block);

}
