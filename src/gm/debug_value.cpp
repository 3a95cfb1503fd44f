/*
 * Shows registered values as columns on a horizontal strip and lets sliders set them. Records
 * belong to the current game, not to a panel, so they can be added before a panel exists and
 * outlive it. init_value turns each record into a column and leaves a handle to its label in the
 * record; a timer then has update read the values anew and write them through those handles.
 */
#include "gm/debug_value.h"

#include "core/build_globals.h"
#include "core/timers.h"
#include "gm/variable_list.h"
#include "platform/nodes/button.h"
#include "platform/nodes/slider.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

#include <algorithm>

namespace quest {

namespace {

constexpr double DebugValueHeight = 400, DebugValueWidth = DebugValueHeight / 2;
constexpr std::string_view TIMER = "DebugValue";

std::string textOf(std::string_view name, const Value& value) {
    return std::string(name) + ":" + toText(value) + "\n";
}

}

Ref<DebugValue> DebugValue::create() {
    const auto panel = make<DebugValue>();
    panel->init_view();
    return panel;
}

// The default getter reads the field anew at each call and gives empty text for a value that tests
// false. The default setter stores the values of all sliders as one list, also when there is just
// one slider. Names aren't checked for duplicates: adding a name twice gives two columns.
void DebugValue::add(std::string_view name, const Value& target, std::function<Value()> get, Setter set,
                     std::vector<Range> ranges) {
    const Value field = name;
    if (!get)
        get = [=] {
            const Value value = target[field];
            return value ? value : Value("");
        };
    if (!set) set = [=](const std::vector<double>& values) { assign(target, field, toValue(values)); };
    records().push_back(std::make_shared<Record>(
        Record{std::string(name), std::move(get), std::move(set), std::move(ranges), nullptr}));
}

void DebugValue::clearValue(std::string_view name) {
    if (std::erase_if(records(), [&](const auto& record) { return record->name == name; })) init_value();
}

void DebugValue::init_view() {
    strip = createScrollView(build().SCREEN_WIDTH, DebugValueHeight, 0, 150, this, ScrollViewDir::horizontal);
    // Slot 0 is for the controls, so value columns start at slot 1. The strip has to exist by now,
    // because addColumn puts the column into its content.
    control_column = addColumn(0);
    addButton("-點擊穿透-", 360, [this] { letTouchesThrough(); });
    addButton("=顯隱面板=", 280, [this] { hideValues(); });
    addButton("x整個關掉x", 200, [this] { close(); });
    const auto box = createEditBox({.parent = &control_column->content(),
                                    .size = {150, 50},
                                    .font_size = 30,
                                    .placeholder_size = 30,
                                    .placeholder = "全局變量",
                                    .position = Point{90, 120}});
    box->setAnchor({0.5, 0.5});
    init_value();
    // The timer tests a Handle, so a tick after the panel is gone does nothing.
    const auto refresh = [panel = Handle<DebugValue>(this)] {
        if (panel) panel->update();
    };
    GlobalTimeTicket::getInstance().add(refresh, 0.1, 0, TIMER);
}

Ref<ScrollView> DebugValue::addColumn(size_t slot) {
    // Slot 2 starts at 200 * 2 + 10 = 410 and ends at 590, which leaves 20 between neighbours.
    const double x = DebugValueWidth * static_cast<double>(slot) + 10;
    const auto column = createScrollView(DebugValueWidth - 20, DebugValueHeight, x, 0, &strip->content());
    showLayoutRect(column.get());
    return column;
}

void DebugValue::init_value() {
    for (const auto& column : columns) column->removeFromParent();
    columns.clear();
    strip->setInnerSize({static_cast<double>(records().size() + 1) * DebugValueWidth, DebugValueHeight});
    // Goes over a copy, because get may add or clear records and so change the list under the
    // loop.
    for (const auto& record : std::vector(records())) {
        const auto column = addColumn(columns.size() + 1);
        const auto label = createRichLabel({.font_size = 20,
                                            .anchor = {0, 1},
                                            .position = {0, DebugValueHeight},
                                            .line_spacing = 5,
                                            .max_width = 180});
        label->setString(textOf(record->name, record->get()));
        column->content().addChild(label);
        record->label = label;
        for (size_t number = 1; number <= record->ranges.size(); ++number)
            addSlider(column->content(), {90, 300}, record->set, number, record->ranges[number - 1]);
        columns.push_back(column);
    }
}

// Works in whole percents of the range. With a range of 0 to 50 and a start of 20 the slider
// stands at 40, and sliding it to 50 gives 0 + 0.5 * 50 = 25. Slider 1 stands at first, each
// further number 100 lower.
void DebugValue::addSlider(Node& parent, Point first, Setter set, size_t number, Range range) {
    // A minimum above the maximum falls to the maximum. The length is then 0, and the test below
    // avoids dividing by it.
    range.minimum = std::min(range.minimum, range.maximum);
    const double length = range.maximum - range.minimum;
    const Image bar = findImage(PathTool::getResFrame("common", "common_1047"), LOADTEXT_TYPE_PLIST);
    const auto slider = make<Slider>(
        bar, bar, findImage(PathTool::getResFrame("common", "common_1014"), LOADTEXT_TYPE_PLIST));
    slider->setScale(2);
    slider->setPosition(first - Point{0, 100 * static_cast<double>(number - 1)});
    slider->setPercent(
        length > 0 ? static_cast<int>(std::lround((range.initial - range.minimum) / length * 100)) : 0);
    parent.addChild(slider, -1);

    const auto label = createWithSystemFont(toText(range.initial), build().DEFAULT_FONT, 26);
    label->setOutline({0, 0, 0}, 1);
    label->setAnchor({0.5, 0.5});
    label->setPosition({slider->contentSize().width / 2, slider->contentSize().height / 2});
    slider->addChild(label);
    slider->set("num", label);

    // Each slider of a node tells the values of all of them.
    if (!parent.get("val").table()) parent.set("val", make<Table>());
    const Ref<Table> values = parent.get("val").table();
    // The start value goes in at once, so that sliding one slider also passes on the starts of the
    // others.
    values->set(number, range.initial);
    slider->on_slide = [=, label = Handle<Label>(label)](int percent) {
        const double value = range.minimum + percent / 100.0 * length;
        values->set(number, value);
        label->setText(toText(value));
        set(fromValue<std::vector<double>>(values));
    };
}

void DebugValue::update() {
    // Records added since the columns were built have no label yet and are skipped.
    for (const auto& record : std::vector(records()))
        if (record->label) record->label->setString(textOf(record->name, record->get()));
}

// Switches the sliders as well as the columns, since each has a touch setting of its own. The
// buttons of the control column keep theirs, so the same button can switch back.
void DebugValue::letTouchesThrough() {
    scroll_view_touchenable = !scroll_view_touchenable;
    for (const auto& column : columns) {
        for (const Ref<Node>& child : column->content().children())
            if (dynamic_cast<Slider*>(child.get())) child->setTouchEnabled(scroll_view_touchenable);
        column->setOpacity(scroll_view_touchenable ? 255 : 128);
        column->setTouchEnabled(scroll_view_touchenable);
    }
    control_column->setTouchEnabled(scroll_view_touchenable);
    strip->setTouchEnabled(scroll_view_touchenable);
}

void DebugValue::hideValues() {
    scroll_view_show = !scroll_view_show;
    for (const auto& column : columns) column->setVisible(scroll_view_show);
    control_column->setTouchEnabled(scroll_view_show);
    strip->setTouchEnabled(scroll_view_show);
}

void DebugValue::close() {
    GlobalTimeTicket::getInstance().remove(TIMER);
    // Comes last, because it may release the last reference to the panel.
    removeFromParent();
}

void DebugValue::addButton(std::string_view title, double y, std::function<void()> tap) {
    const auto button = make<Button>(findImage(PathTool::getBtnRes("btn1"), LOADTEXT_TYPE));
    button->title().setText(title);
    button->title().setFontSize(25);
    button->setScale(0.8);
    button->setPosition({90, y});
    handleTouchEnded(button.get(), whileAlive(this, std::move(tap)));
    control_column->content().addChild(button);
}

}
