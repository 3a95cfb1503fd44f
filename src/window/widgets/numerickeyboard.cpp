/*
 * Builds a pad of twelve keys in three rows of four and hands the number of a key to callBack once
 * a touch on it ends. The constructor lays one panel on the other and then adds the keys, which
 * hang on bg, so bg must exist first. Places count from 0, row by row from the upper left.
 */
#include "window/widgets/numerickeyboard.h"

#include "core/translation.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/path_tool.h"
#include "window/widgets/custom_button.h"

namespace quest {

namespace {

constexpr Size PAD = {356, 229};
constexpr Rect CENTRE = {26, 27, 2, 2};
constexpr int COLUMNS = 4;

Ref<Sprite> addPanel(Node& parent, std::string_view image, Size size) {
    const auto panel = createScale9Sprite(PathTool::getResFrame("common", image));
    panel->setNineSlice(true, CENTRE);
    panel->setContentSize(size);
    panel->setPosition({PAD.width / 2, PAD.height / 2});
    panel->setTouchEnabled(true);
    parent.addChild(panel);
    return panel;
}

}

Numerickeyboard::Numerickeyboard(Callback callback, Node* parent, std::optional<Point> position,
                                 std::optional<double> scale)
    : callBack(std::move(callback)) {
    setContentSize(PAD);
    setAnchor({0, 1});
    (parent ? *parent : ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG)).addChild(this);
    if (position) setPosition(*position);
    if (scale) setScale(*scale);
    bg = addPanel(*this, "common_1056", PAD);
    info_bg = addPanel(*bg, "common_90024", {333, 203});

    constexpr double DIGIT_SIZE = 28, WORD_SIZE = 24;
    // The digits skip the last column: 5 gets place 4 / 3 * 4 + 4 % 3 = 5, the second in the
    // second row. Places 3, 7 and 11 are left for delete, 0 and confirm.
    for (int digit = 1; digit <= 9; ++digit)
        addKey((digit - 1) / 3 * COLUMNS + (digit - 1) % 3, std::to_string(digit), DIGIT_SIZE, digit);
    addKey(COLUMNS - 1, TI18N("刪除"), WORD_SIZE, DELETE);
    addKey(2 * COLUMNS - 1, "0", DIGIT_SIZE, 0);
    addKey(3 * COLUMNS - 1, TI18N("確定"), WORD_SIZE, CONFIRM);
}

void Numerickeyboard::addKey(int place, const std::string& label, double font_size, int key) {
    // Place 5 is column 1 of row 1, so x = 356 - 3 * 84 + 30 = 134 and y = 229 - 2 * 65 + 14 =
    // 113.
    const double x = PAD.width - (COLUMNS - place % COLUMNS) * 84 + 30;
    const double y = PAD.height - (place / COLUMNS + 1) * 65 + 14;
    const auto button = createButton({.parent = bg.get(),
                                      .label = label,
                                      .x = x,
                                      .y = y,
                                      .size = Size{67, 50},
                                      .normal = PathTool::getResFrame("common", "common_1046"),
                                      .font_size = font_size});
    button->addTouchEventListener(whileAlive(this, [this, key](Node&, const Touch& touch) {
        // The copy also keeps the function alive if it replaces callBack while it runs.
        const Callback callback = callBack; // may close the pad
        if (touch.phase == Touch::ENDED && callback) callback(key);
    }));
    btn_list.push_back(button);
}

void Numerickeyboard::DeleteMe() {
    // After the first call there is no parent left, so a second one ends here. callBack is not
    // told.
    if (!parent()) return;
    removeAllChildren();
    removeFromParent();
}

void publishNumerickeyboard(Names& names) {
    names.type<Numerickeyboard, Node>("Numerickeyboard")
        .constructor<Numerickeyboard::Callback, Node*, std::optional<Point>, std::optional<double>>()
        .property("root_wnd", [](Numerickeyboard& pad) { return &pad; })
        .field("callBack", &Numerickeyboard::callBack)
        .field("bg", &Numerickeyboard::bg)
        .field("info_bg", &Numerickeyboard::info_bg)
        .field("btn_list", &Numerickeyboard::btn_list)
        .method("setPosition", &Node::setPosition)
        .method("close", &Numerickeyboard::close)
        .method("DeleteMe", &Numerickeyboard::DeleteMe);
}

}
