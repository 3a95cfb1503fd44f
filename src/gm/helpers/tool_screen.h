#pragma once

#include "platform/nodes/button.h"
#include "platform/nodes/layout.h"
#include "window/view/common_ui.h"

namespace quest {

/// A panel of the tools that covers the screen. It lives for as long as its root does, whoever else holds it.
class ToolScreen : public CommonUI {
public:
    ~ToolScreen() override;

    /// Does nothing once it is closed.
    void open();
    void hide();
    bool isOpen() const { return !isClosed() && root_wnd->isVisible(); }
    /// Takes everything off the screen for good.
    void close();
    bool isClosed() const { return !root_wnd || !root_wnd->parent(); }

    /// The layer that it lies on.
    const int view_tag;
    Handle<Layout> root_wnd, mask_bg;
    Handle<Button> close_btn;

protected:
    explicit ToolScreen(int layer) : view_tag(layer) {}

    /// With a grey backdrop and the cross that hides it, for the panel to fill and to put on its layer.
    Ref<Layout> createRoot(uint8_t opacity);
    void setBackdropOpacity(uint8_t opacity);
    /// Where the root lies in its layer while it is open.
    virtual Point openPosition() const { return {}; }
};

}
