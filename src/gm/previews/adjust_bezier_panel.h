#pragma once

#include "gm/helpers/tool_screen.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/sprite.h"

namespace quest {

/// The curve-adjust panel: shows a Bezier curve through typed points as a row of dots.
class AdjustBezierPanel : public ToolScreen {
public:
    /// On screen at once.
    AdjustBezierPanel();

    void onClickOkBtn();

    /// The backdrop's opacity, then x and y of the start, the end and the two middle points.
    std::array<Handle<EditBox>, 9> boxes;
    Handle<Button> ok_btn;
    /// The dots; those that the curve doesn't need are hidden.
    std::vector<Handle<Sprite>> node_list;

private:
    Point openPosition() const override;
    void createRootWnd();
    void addColumn(std::string_view caption, size_t first_box, size_t count);
    double number(size_t box, double fallback) const;
};

}
