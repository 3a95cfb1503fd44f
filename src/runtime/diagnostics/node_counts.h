#pragma once

#include "core/names.h"

namespace quest {

// For developers: how many nodes each layer of the scene holds, written to the log.

/// Also names the nodes that have more than a hundred children.
void childNum();
/// Also makes every node without children visible, and panels dark.
void showAll();

void publishNodeCounts(Names& names);

}
