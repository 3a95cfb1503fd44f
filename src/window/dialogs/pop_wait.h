#pragma once

#include "platform/nodes/shapes.h"

namespace quest {

/// Covers the screen while the player has to wait: nothing below it can be touched. Unless it is transparent,
/// it dims the screen and turns an icon.
class PopWait : public ColourLayer {
public:
    explicit PopWait(bool transparent = false);

    Ref<PopWait> show(Node& parent);
    /// Until it is dismissed.
    bool isShow() const { return !_dismiss; }
    /// The layer goes with the next frame.
    void dismiss();

private:
    bool _dismiss = false;
};

void publishPopWait(Names& names);

}
