/*
 * Holds the parts of one tab, looked up by name below its button, and switches how they look. A
 * part the layout lacks stays null and is passed over, so a tab works without a title or a number.
 * The constructor brings the tab to rest, unselected and with neither tips nor number, and the
 * setters change it from there.
 */
#include "window/view/tab_button.h"

namespace quest {

namespace {

struct Style {
    Colour text, outline;
};
constexpr Style UNSELECTED = {{155, 218, 214}, {24, 60, 60}};
constexpr Style SELECTED = {{255, 237, 214}, {24, 60, 60}};
constexpr double OUTLINE_WIDTH = 2;

void show(const Handle<Node>& node, bool shown) {
    if (node) node->setVisible(shown);
}

}

TabButton::TabButton(Node& node, const TabInfo& info)
    : button(&node), tips(node.childByName("tab_tips")), select_bg(node.childByName("select_bg")),
      unselect_bg(node.childByName("unselect_bg")),
      red_num(dynamic_cast<Label*>(node.childByName("red_num"))),
      label(dynamic_cast<Label*>(node.childByName("title"))), index(info.index), notice(info.notice) {
    if (label) label->setText(info.label);
    setSelected(false);
    setTips(false);
    show(red_num, false);
}

void TabButton::setSelected(bool selected) {
    // Only this picture is switched; unselect_bg keeps the state it has in the layout.
    show(select_bg, selected);
    if (!label) return;
    const Style& style = selected ? SELECTED : UNSELECTED;
    label->setTextColour(style.text);
    label->setOutline(style.outline, OUTLINE_WIDTH);
}

void TabButton::setTips(bool shown) {
    show(tips, shown);
}

void TabButton::setCount(int count) {
    setTips(count > 0);
    show(red_num, count > 0);
    // A count of 3 shows the tips and "3"; 0 hides both but still writes "0"; -1 hides both and
    // keeps the old text.
    if (red_num && count >= 0) red_num->setText(std::to_string(count));
}

void publishTabButton(Names& names) {
    // Readers go by position: both text colours come first, then both outlines, with unselected
    // before selected in each pair.
    names.set("CommonButton_Color", Table::list({toValue(UNSELECTED.text), toValue(SELECTED.text),
                                                 toValue(UNSELECTED.outline), toValue(SELECTED.outline)}));
    names.type<TabButton>("TabButton")
        .field("button", &TabButton::button)
        .field("tips", &TabButton::tips)
        .field("red_num", &TabButton::red_num)
        .field("select_bg", &TabButton::select_bg)
        .field("unselect_bg", &TabButton::unselect_bg)
        .field("label", &TabButton::label)
        .field("index", &TabButton::index)
        .field("notice", &TabButton::notice)
        .field("can_touch", &TabButton::can_touch)
        .field("status", &TabButton::status);
}

}
