#pragma once

namespace quest {

/// How much of the screen a window takes. Tips lie outside the window stack.
struct WinType {
    enum { Tips = 1, Mini, Big, Full };
};

}
