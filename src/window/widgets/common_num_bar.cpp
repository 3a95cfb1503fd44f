/*
 * Lets the player pick a count with minus and plus, or type it on a pad. Buttons, digits and the
 * delete key lead to setNum, which holds the upper limit, stores the number, calls call_back and
 * then writes the label; callBack hears of the action afterwards, except for a delete. The pad
 * lies on a layer of the ViewManager and not under the bar, so the bar keeps a handle to it in
 * number_type and closes it when it leaves the scene.
 */
#include "window/widgets/common_num_bar.h"

#include "platform/scene/screen.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"
#include "services/tips_format.h"
#include "window/widgets/custom_button.h"

namespace quest {

namespace {

// These are shown as they stand, in any language.
constexpr std::string_view MOST_TYPED = "單次輸入已達最大數量";
constexpr std::string_view MOST_USED = "單次最大操作數量為%s個！";

/// What can still be counted one by one.
constexpr double MOST = 1e13;

}

CommonNumBar::CommonNumBar(const CommonNumBarOptions& options) : NumerickeyboardScale(options.pad_scale) {
    setContentSize(options.size);
    setTouchEnabled(true);
    if (options.parent) options.parent->addChild(this);
    const Point middle = {options.size.width / 2, options.size.height / 2};
    background = createScale9Sprite(PathTool::getResFrame("common", "common_1021"), middle.x, middle.y,
                                    LOADTEXT_TYPE_PLIST, this);
    background->setContentSize(options.size);
    num_label = createLabel({.font_size = options.font_size,
                             .text_colour = 151,
                             .outline_colour = 152, // the colour is pale on the light field
                             .x = middle.x,
                             .y = middle.y,
                             .parent = this,
                             .anchor = {0.5, 0.5}});
    // The offsets count from the middle, so the content size has to be set before. At a width of
    // 180 minus is centred at 90 - 118 = -28, and being 56 wide it ends just at the left edge of
    // the field.
    addStepButton("-", -118, {28, 28}, &CommonNumBar::subtract);
    addStepButton("+", 118, {27, 28}, &CommonNumBar::add);
}

void CommonNumBar::addStepButton(std::string_view label, double offset, Point label_place,
                                 void (CommonNumBar::*step)()) {
    const auto button = createButton({.parent = this,
                                      .label = std::string(label),
                                      .x = contentSize().width / 2 + offset,
                                      .y = contentSize().height / 2,
                                      .size = Size{56, 50},
                                      .normal = PathTool::getResFrame("common", "common_1046")});
    button->enableOutline(PaletteColour(157).rgba(), 1);
    // Replaces the place that createButton gave the label. The middle of 56 by 50 is (28, 25), so
    // the signs stand 3 higher.
    button->setLabelPosition(label_place);
    button->addTouchEventListener(whileAlive(this, [this, step](Node&, const Touch& touch) {
        if (touch.phase == Touch::ENDED) (this->*step)();
    }));
}

void CommonNumBar::touched(Touch& touch) {
    Node::touched(touch);
    // number_type is empty once the pad is gone, so a tap while it is open doesn't make a second
    // one.
    if (touch.phase == Touch::ENDED && !number_type) openPad();
}

void CommonNumBar::openPad() {
    Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::MSG_TAG);
    number_type = make<Numerickeyboard>(whileAlive(this, [this](int key) { pressed(key); }), &layer, Point(),
                                        NumerickeyboardScale);
    adjustTipsPosition(*number_type, toWorld({contentSize().width / 2 + 65, contentSize().height / 2}));
    // Typing starts from 0, and call_back hears of that 0 too.
    setNum(0);
}

void CommonNumBar::closeNumkeyboard() {
    if (number_type) number_type->DeleteMe();
    number_type = nullptr;
}

void CommonNumBar::adjustTipsPosition(Node& pad, Point point) {
    constexpr double MARGIN = 10;
    const Rect screen = theScreen().visibleArea();
    const Size size = pad.contentSize();
    const bool is_left = point.x + size.width > screen.right();
    // This is the upper left corner of the pad. On a screen of 1280 by 720 from (0, 0), a pad of
    // 300 by 400 for the point (1100, 300) doesn't fit on the right, so it goes to x = 1100 - 300
    // - 10 = 790, with its top at 710.
    Point corner = {is_left ? point.x - size.width - MARGIN : point.x + MARGIN,
                    point.y + size.height + MARGIN};
    if (corner.y > screen.top()) {
        const double below = point.y - MARGIN;
        // For a point at height 350 the top would be at 760, above that screen. Below the point
        // the pad would reach from 340 down to -60, so it stands on the lower edge instead, with
        // its top at 400.
        corner.y = below - size.height > screen.y ? below : screen.y + size.height;
    }
    pad.setPosition(pad.parent() ? pad.parent()->toLocal(corner) : corner);
}

void CommonNumBar::pressed(int key) {
    if (key == Numerickeyboard::CONFIRM) {
        closeNumkeyboard();
        return tell("enter");
    }
    if (key == Numerickeyboard::CLOSE) return closeNumkeyboard();
    // With a "-0" the copysign below would make the next digit negative.
    if (key == Numerickeyboard::DELETE) return setNum(std::trunc(num / 10) + 0.0); // no "-0"
    // The digit takes the sign of the number: -12 and 3 give -123. A digit that would bring it to
    // MOST is dropped, though the listeners are still called.
    const double typed = num * 10 + std::copysign(key, num);
    setNum(typed < MOST ? typed : num);
    tell("push");
}

void CommonNumBar::setNum(double number) {
    if (max_suffix_num && number > *max_suffix_num) message(MOST_TYPED);
    // With a limit of 50, typing 7 after 12 gives 127, which becomes 50. The lower limit isn't
    // applied here but in subtract.
    num = std::min(number, max_suffix_num.value_or(number));
    if (const auto listener = call_back) listener(num);
    // Written from num after the listener has run, so it also shows a number that the listener has
    // set.
    num_label->setText(toText(num) + (suffix_str.isNothing() ? "" : "/" + toText(suffix_str)));
}

void CommonNumBar::add() {
    const double most_used = max_use_num.value_or(0);
    // max_use_num counts here if it is above 0 and max_suffix_num is set as well. At 9, with 10 to
    // use and a limit of 20, plus gives 10 and the message; further taps stay at 10 and repeat it.
    if (most_used > 0 && max_suffix_num) {
        const double next = std::min({num + 1, most_used, *max_suffix_num});
        if (next == most_used) message(tipsFormat(MOST_USED, {most_used}));
        setNum(next);
    } else {
        setNum(num + 1);
    }
    tell("add");
}

void CommonNumBar::subtract() {
    setNum(std::max(num - 1, min_suffix_num.value_or(0)));
    tell("sub");
}

void CommonNumBar::tell(std::string_view action) {
    if (const Handler handler = callBack) handler(action, num);
}

void CommonNumBar::setBackgroundVisible(bool visible) {
    if (background) background->setVisible(visible);
}

void publishCommonNumBar(Names& names) {
    // root_wnd gives the bar itself. adjustTipsPosition is static, so its wrapper takes a bar and
    // ignores it.
    names.type<CommonNumBar, Node>("CommonNumBar")
        .constructor<CommonNumBarOptions>()
        .property("parent_wnd", &Node::parent)
        .property("root_wnd", [](CommonNumBar& bar) { return &bar; })
        .property("size", &Node::contentSize)
        .property("font_size", [](CommonNumBar& bar) { return bar.num_label->fontSize(); })
        .field("NumerickeyboardScale", &CommonNumBar::NumerickeyboardScale)
        .field("num", &CommonNumBar::num)
        .field("max_suffix_num", &CommonNumBar::max_suffix_num)
        .field("min_suffix_num", &CommonNumBar::min_suffix_num)
        .field("max_use_num", &CommonNumBar::max_use_num)
        .field("suffix_str", &CommonNumBar::suffix_str)
        .field("call_back", &CommonNumBar::call_back)
        .field("callBack", &CommonNumBar::callBack)
        .field("number_type", &CommonNumBar::number_type)
        .field("background", &CommonNumBar::background)
        .field("num_label", &CommonNumBar::num_label)
        .method("getNum", &CommonNumBar::getNum)
        .method("setNum", &CommonNumBar::setNum)
        .method("setMaxSuffix", &CommonNumBar::setMaxSuffix)
        .method("setMinSuffix", &CommonNumBar::setMinSuffix)
        .method("setMaxUseNum", &CommonNumBar::setMaxUseNum)
        .method("addChangeEventListener", &CommonNumBar::addChangeEventListener)
        .method("registerHandle", &CommonNumBar::registerHandle)
        .method("closeNumkeyboard", &CommonNumBar::closeNumkeyboard)
        .method("unRegisterEvents", &CommonNumBar::unRegisterEvents)
        .method("setAnchorPoint", &Node::setAnchor)
        .method("setPosition", &Node::setPosition)
        .method("setVisible", &Node::setVisible)
        .method("setBackgroundVisible", &CommonNumBar::setBackgroundVisible)
        .method("getLabel", &CommonNumBar::getLabel)
        .method("adjustTipsPosition",
                [](CommonNumBar&, Node& pad, Point point) { CommonNumBar::adjustTipsPosition(pad, point); })
        .method("DeleteMe", &CommonNumBar::DeleteMe);
}

}
