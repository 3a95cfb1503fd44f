#pragma once

#include "platform/scene/node.h"

namespace quest {

// The root itself or the node below it that matches: of several the one nearest to the root. Null if none
// does, or without a root.
Node* findNodeByTag(Node* root, int tag);
Node* findNodeByName(Node* root, std::string_view name);

void publishNodeSearch(Names& names);

}
