#pragma once

#include "core/names.h"
#include "platform/scene/node.h"

namespace quest {

struct RollOptions {
    /// Nothing leaves the text as it is.
    std::string content;
    double max_width = 100;
    /// How many times its surplus width the label rolls to the left; less than 0 goes to the right.
    double dir = 1;
    /// Where the label stands now, unless it is given.
    std::optional<double> start_x;
    template<class Visit>
    void members(Visit&& visit) {
        visit("content", content), visit("max_width", max_width), visit("dir", dir),
            visit("start_x", start_x);
    }
};
/// Rolls a label of either kind to and fro when it is too wide for its place.
void commonShowRollStr(Node* label, const RollOptions& options = {});

void publishRollingLabel(Names& names);

}
