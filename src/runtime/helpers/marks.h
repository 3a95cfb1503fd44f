#pragma once

#include "platform/scene/node.h"

namespace quest {

/// The red dot that asks the player to look. Where and how it stands is settled when it is first shown.
struct RedPointOptions {
    /// From the upper right corner of the node.
    double x = 0, y = 0;
    int depth = 10;
    /// 2 is the large dot.
    int kind = 1;
    template<class Visit>
    void members(Visit&& visit) {
        visit("x", x), visit("y", y), visit("depth", depth), visit("kind", kind);
    }
};
void addRedPointToNodeByStatus(Node* node, bool shown, const RedPointOptions& options = {});

/// Places a node to the right of another one in the same parent.
void appendToTarget(Node* target, Node* node, double x = 0, double y = 0);

void publishMarks(Names& names);

}
