#pragma once

#include "core/names.h"
#include "platform/scene/node.h"

namespace quest {

/// Up to three numbers on the icon of a camp: at its top, at its bottom, and a second one there that the
/// first makes room for. 0 shows none.
struct CampCounts {
    double top = 0, bottom = 0, second_bottom = 0;
};
void addCountForCampIcon(Node* icon, const CampCounts& counts);

void publishCampCounts(Names& names);

}
