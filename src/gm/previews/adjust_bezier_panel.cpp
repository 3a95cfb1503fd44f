/*
 * Lets the user type the points of a curve and draws it as a row of dots. The constructor lays out
 * nine boxes: 0 for the opacity of the backdrop, then pairs of X and Y for the start, the end and
 * two middle points. The button reads the pairs, puts them in drawing order, and places the dots
 * that `curveDots` returns.
 */
#include "gm/previews/adjust_bezier_panel.h"

#include "core/translation.h"
#include "gm/helpers/tool_buttons.h"
#include "gm/previews/curve.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/path_tool.h"
#include "value/literal.h"

namespace quest {

namespace {

constexpr double COLUMN = 130, LEFT = 75;

std::string frame(std::string_view name) {
    return PathTool::getResFrame("common", name);
}

}

AdjustBezierPanel::AdjustBezierPanel() : ToolScreen(ViewMgrTag::DEBUG_TAG) {
    createRootWnd();
    open();
}

void AdjustBezierPanel::createRootWnd() {
    const auto root = createRoot(255);
    const Size screen = root->contentSize();
    ViewManager::getInstance().getLayerByTag(view_tag).addChild(root);

    addColumn("背景透明度", 0, 1);
    addColumn("起點", 1, 2);
    addColumn("終點", 3, 2);
    addColumn("中間點", 5, 2);
    addColumn("", 7, 2);
    boxes[0]->on_event = whileAlive(this, [this](EditBox& box, EditBox::Event event) {
        // The text is checked when input has returned, so half-typed numbers change nothing.
        // Clamping comes before the cast, as 300 doesn't fit a byte and is to mean 255.
        const Value opacity = tryReadLiteral(box.text());
        if (event != EditBox::RETURNED || !opacity.isNumber()) return;
        setBackdropOpacity(static_cast<uint8_t>(std::clamp(opacity.number(), 0.0, 255.0)));
    });
    ok_btn = addImageButton(*root, "common_1042", {screen.width - 100, screen.height - 330}, {164, 69},
                            TI18N("確定"), whileAlive(this, [this] { onClickOkBtn(); }));
}

/// A caption with one or two boxes below it.
void AdjustBezierPanel::addColumn(std::string_view caption, size_t first_box, size_t count) {
    const double top = build().SCREEN_HEIGHT - 150; // below the GM button and its box
    // Box pairs begin at odd indices, so 1, 3, 5 and 7 give columns 1 to 4. Box 3 lands in column
    // 2, at 75 + 130 * 2 = 335.
    const double x = LEFT + COLUMN * static_cast<double>(first_box == 0 ? 0 : (first_box + 1) / 2);
    createLabel({.font_size = 20,
                 .x = x,
                 .y = top,
                 .text = std::string(caption),
                 .parent = root_wnd.get(),
                 .anchor = {0.5, 0.5}});
    for (size_t index = 0; index < count; ++index) {
        const auto box = createEditBox({.parent = root_wnd.get(),
                                        .background = frame("common_90018"),
                                        .size = {110, 45},
                                        .placeholder_colour = Colour{170, 160, 145},
                                        .placeholder = count == 1   ? ""
                                                       : index == 0 ? "X"
                                                                    : "Y",
                                        .position = Point{x, top - 45 - 55 * static_cast<double>(index)},
                                        .load_type = LOADTEXT_TYPE_PLIST});
        box->setAnchor({0.5, 0.5});
        boxes[first_box + index] = box;
    }
}

/// Typed points are those of the screen.
Point AdjustBezierPanel::openPosition() const {
    // Puts the window on the origin of world space, whatever offset its parent has, so dots need
    // no conversion.
    return root_wnd->parent()->toLocal({});
}

double AdjustBezierPanel::number(size_t box, double fallback) const {
    // Empty or unreadable text counts as the fallback.
    return tryReadLiteral(boxes[box]->text()).number(fallback);
}

void AdjustBezierPanel::onClickOkBtn() {
    if (isClosed()) return;
    std::vector<Point> points = {{number(1, 400), number(2, 400)}};
    // A middle point with a zero in either coordinate is left out. With all boxes empty the points
    // are (400, 400), (500, 700) and (700, 700), since the second middle point defaults to zero.
    for (const Point middle : {Point{number(5, 500), number(6, 700)}, Point{number(7, 0), number(8, 0)}})
        if (middle.x != 0 && middle.y != 0) points.push_back(middle);
    points.push_back({number(3, 700), number(4, 700)});

    // Dots are reused and never removed. Hiding them first matters when the new curve has fewer:
    // after 50 dots, a curve of 30 leaves 20 hidden.
    for (const auto& dot : node_list) dot->setVisible(false);
    const std::vector<Point> dots = curveDots(points);
    while (node_list.size() < dots.size())
        node_list.push_back(createSprite(
            {.image = frame("common_1066"), .parent = root_wnd.get(), .anchor = Point{0.5, 0.5}}));
    for (size_t index = 0; index < dots.size(); ++index) {
        node_list[index]->setPosition(dots[index]);
        node_list[index]->setVisible(true);
    }
}

}
