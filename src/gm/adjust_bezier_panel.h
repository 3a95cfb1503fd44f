#pragma once

#include "gm/tool_screen.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/sprite.h"

namespace quest {

/// The curve-adjust panel: shows a Bezier curve through typed points as a row of dots.
class AdjustBezierPanel : public ToolScreen {
public:
    /// On screen at once.
    AdjustBezierPanel();

    void onClickOkBtn();

    Handle<Layout> mask_bg;
    std::array<Handle<EditBox>, 9> boxes;

private:
    Point openPosition() const override;
    void createRootWnd();
    void addColumn(std::string_view caption, size_t first_box, size_t count);
    double number(size_t box, double fallback) const;

    std::vector<Handle<Sprite>> node_list;
};

}
