#pragma once

#include "platform/scene/node.h"

namespace quest {

/// Frees the nodes that nobody owns any more once the frame is over, never during a call.
class FrameEnd : public Object {
public:
    FrameEnd();
    ~FrameEnd() override;

    void add(Node& node) { nodes_.push_back(&node); }

private:
    void freeNodes();

    std::vector<Node*> nodes_;
};

}
