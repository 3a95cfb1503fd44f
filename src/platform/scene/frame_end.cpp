#include "platform/scene/frame_end.h"

#include "core/clock.h"

namespace quest {

FrameEnd::FrameEnd() {
    theClock().each(Clock::CLEANUP, [this](double) { freeNodes(); });
}

FrameEnd::~FrameEnd() {
    freeNodes();
}

void FrameEnd::freeNodes() {
    // A freed node lets go of its children, which then join the queue.
    while (!nodes_.empty()) {
        Node* node = nodes_.back();
        nodes_.pop_back();
        node->awaits_end_ = false;
        if (node->refs() == 0) node->destroy();
    }
}

}
