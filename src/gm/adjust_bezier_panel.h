#pragma once

#include "platform/nodes/edit_box.h"
#include "platform/nodes/sprite.h"
#include "window/view/common_ui.h"

namespace quest {

/// The curve-adjust panel: shows a Bezier curve through typed points as a row of dots.
class AdjustBezierPanel : public CommonUI {
public:
    /// On screen at once.
    AdjustBezierPanel();

    void open();
    void hide();
    bool isOpen() const { return is_open; }
    /// Takes everything off the screen for good.
    void close();

    void onClickOkBtn();

    Handle<Layout> root_wnd, mask_bg;
    std::array<Handle<EditBox>, 9> boxes;

private:
    void createRootWnd();
    void addColumn(std::string_view caption, size_t first_box, size_t count);
    double number(size_t box, double fallback) const;

    std::vector<Handle<Sprite>> node_list;
    bool is_open = false;
};

}
