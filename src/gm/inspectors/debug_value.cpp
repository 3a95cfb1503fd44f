/*
 * Builds a sideways scrolling panel that shows named values as text columns and lets sliders write
 * them. A record first passes through `complete`, which fills in a missing getter or setter, and
 * then joins the list the panel holds. `init_value` turns that list into columns, and a timer runs
 * `update`, which calls the getters again and rewrites the labels. In the other direction, a moved
 * slider stores its number in a table common to its node and hands the whole table to the setter.
 * Slot 0 holds the buttons, so values start at slot 1.
 */
#include "gm/inspectors/debug_value.h"

#include "core/build_globals.h"
#include "core/timers.h"
#include "gm/inspectors/variable_list.h"
#include "platform/nodes/slider.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

#include <algorithm>

namespace quest {

namespace {

// The width is that of one slot, 400 / 2 = 200. Column positions and the inner size of the scroll
// view are both counted in it.
constexpr double DebugValueHeight = 400, DebugValueWidth = DebugValueHeight / 2;
constexpr std::string_view TIMER = "DebugValue";

std::string textOf(std::string_view name, const Value& value) {
    return std::string(name) + ":" + toText(value) + "\n";
}

/// With the usual functions where it has none of its own.
std::shared_ptr<DebugValue::Record> complete(DebugValue::Record record) {
    // Name and target are copied before the record is moved away, and the lambdas below capture
    // these copies.
    const Value field = record.name, target = record.target;
    if (!record.get)
        record.get = [=] {
            // Looked up anew at each call, so the label follows the field. An empty text stands in
            // for a missing one.
            const Value value = target[field];
            return value ? value : Value("");
        };
    // The field receives the slider values as one list, even where there is a single slider.
    if (!record.set)
        record.set = [=](const std::vector<double>& values) { assign(target, field, toValue(values)); };
    return std::make_shared<DebugValue::Record>(std::move(record));
}

}

Ref<DebugValue> DebugValue::create() {
    const auto panel = make<DebugValue>();
    // The list must be in place before `init_view`, which already builds columns from it.
    if (const auto& shared = Game::current().the<ForAllPanels>().list) panel->value_list = shared;
    panel->init_view();
    return panel;
}

void DebugValue::add(Record record) {
    // Held by reference, so that the list made at the first call stays with the game for later
    // calls and panels.
    auto& list = Game::current().the<ForAllPanels>().list;
    if (!list) list = std::make_shared<RecordList>();
    list->push_back(complete(std::move(record)));
}

void DebugValue::addToPanel(Record record) {
    value_list->push_back(complete(std::move(record)));
}

void DebugValue::clearValue(std::string_view name) {
    // Rebuilds only if a record was really removed; an unlisted name leaves the columns alone.
    if (std::erase_if(*value_list, [&](const auto& record) { return record->name == name; })) init_value();
}

void DebugValue::init_view() {
    scroll_view =
        createScrollView(build().SCREEN_WIDTH, DebugValueHeight, 0, 150, this, ScrollViewDir::horizontal);
    control_column = addColumn(0);
    control_column->set("forever_show", true);
    Node& controls = control_column->content();
    addButton(controls, "-點擊穿透-", {90, 360}, whileAlive(this, [this] { letTouchesThrough(); }));
    addButton(controls, "=顯隱面板=", {90, 280}, whileAlive(this, [this] { hideValues(); }));
    addButton(controls, "x整個關掉x", {90, 200}, whileAlive(this, [this] { close(); }));
    const auto box = createEditBox({.parent = &controls,
                                    .background = PathTool::getResFrame("common", "common_90018"),
                                    .size = {100, 50},
                                    .font_size = 30,
                                    .placeholder_colour = Colour{190, 180, 165},
                                    .placeholder = "全局變量",
                                    .position = Point{90, 120},
                                    .load_type = LOADTEXT_TYPE_PLIST});
    box->setAnchor({0.5, 0.5});
    // Comes after the scroll views are made, because it sets the inner size of `scroll_view` and
    // puts columns into it.
    init_value();
    // The timer holds a handle and tests it, so a tick after the panel is gone does nothing.
    const auto refresh = [panel = Handle<DebugValue>(this)] {
        if (panel) panel->update();
    };
    GlobalTimeTicket::getInstance().add(refresh, 0.1, 0, TIMER);
}

Ref<ScrollView> DebugValue::addColumn(size_t slot) {
    // Leaves 10 free on both sides of a slot: slot 2 starts at 200 * 2 + 10 = 410 and is 180 wide,
    // ending at 590 of 600.
    const double x = DebugValueWidth * static_cast<double>(slot) + 10;
    const auto column =
        createScrollView(DebugValueWidth - 20, DebugValueHeight, x, 0, &scroll_view->content());
    showLayoutRect(column.get());
    return column;
}

void DebugValue::init_value() {
    for (const auto& column : columns) column->removeFromParent();
    columns.clear();
    // One slot more than there are values, for the buttons: three values need 4 * 200 = 800.
    scroll_view->setInnerSize(
        {static_cast<double>(value_list->size() + 1) * DebugValueWidth, DebugValueHeight});
    // Goes through a copy, as a getter called on the way may change the list. `columns` grows with
    // each view, so the slots run 1, 2, 3.
    for (const auto& record : RecordList(*value_list))
        record->label = create_tips_view(columns.size() + 1, *record);
}

Ref<RichLabel> DebugValue::create_tips_view(size_t slot, const Record& record) {
    const auto column = addColumn(slot);
    columns.push_back(column);
    const auto label = createRichLabel({.font_size = 20,
                                        .anchor = {0, 1},
                                        .position = {0, DebugValueHeight},
                                        .line_spacing = 5,
                                        .max_width = 180});
    label->setString(textOf(record.name, record.get()));
    column->content().addChild(label);
    // Sliders are numbered from 1, which is also their key in the table of values; the ranges
    // count from 0.
    for (size_t number = 1; number <= record.ranges.size(); ++number)
        addSlider(column->content(), {90, 300}, record.set, number, record.ranges[number - 1]);
    column->set("val", column->content().get("val"));
    return label;
}

void DebugValue::addSlider(Node& parent, Point first, Setter set, size_t number, Range range) {
    // Keeps the length from going below zero. With 10 and 5 the minimum becomes 5 and the length
    // 0, and the slider then gives 5 wherever it stands.
    range.minimum = std::min(range.minimum, range.maximum);
    const double length = range.maximum - range.minimum;
    const Image bar = findImage(PathTool::getResFrame("common", "common_1047"), LOADTEXT_TYPE_PLIST);
    const auto slider = make<Slider>(
        bar, bar, findImage(PathTool::getResFrame("common", "common_1014"), LOADTEXT_TYPE_PLIST));
    slider->setScale(2);
    slider->setPosition(first - Point{0, 100 * static_cast<double>(number - 1)});
    // Turns the start into a percentage: 75 in a range of 50 to 150 gives 25. A length of zero
    // would divide by zero, so it gets 0.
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
    // The first slider of the node makes this table and later ones find it, so a setter gets the
    // numbers of its neighbours too.
    const Ref<Table> values = parent.get("val").table();
    values->set(number, range.initial);
    slider->on_slide = [=, label = Handle<Label>(label)](int percent) {
        // Steps are whole hundredths of the range: 40 percent of 0 to 200 is 80, and the next
        // value is 82.
        const double value = range.minimum + percent / 100.0 * length;
        values->set(number, value);
        label->setText(toText(value));
        set(fromValue<std::vector<double>>(values));
    };
}

void DebugValue::update() {
    for (const auto& record : RecordList(*value_list))
        if (record->label) record->label->setString(textOf(record->name, record->get()));
}

void DebugValue::letTouchesThrough() {
    scroll_view_touchenable = !scroll_view_touchenable;
    for (const auto& column : columns) {
        // Sliders are switched one by one besides their column; other children, such as the text,
        // are passed over.
        for (const Ref<Node>& child : column->content().children())
            if (dynamic_cast<Slider*>(child.get())) child->setTouchEnabled(scroll_view_touchenable);
        column->setOpacity(scroll_view_touchenable ? 255 : 128);
        column->setTouchEnabled(scroll_view_touchenable);
    }
    control_column->setTouchEnabled(scroll_view_touchenable);
    scroll_view->setTouchEnabled(scroll_view_touchenable);
}

// The button column stays visible, so the panel can be told from a closed one; just its touch
// state changes along with that of the outer view.
void DebugValue::hideValues() {
    scroll_view_show = !scroll_view_show;
    for (const auto& column : columns) column->setVisible(scroll_view_show);
    control_column->setTouchEnabled(scroll_view_show);
    scroll_view->setTouchEnabled(scroll_view_show);
}

void DebugValue::close() {
    // Done before the panel leaves its parent, since that may release the last reference to it.
    GlobalTimeTicket::getInstance().remove(TIMER);
    removeFromParent();
}

Ref<Button> DebugValue::addButton(Node& parent, std::string_view title, Point position,
                                  std::function<void()> tap) {
    const auto button = make<Button>(findImage(PathTool::getBtnRes("btn1"), LOADTEXT_TYPE));
    button->title().setText(title);
    button->title().setFontSize(25);
    button->setScale(0.8);
    button->setPosition(position);
    handleTouchEnded(button.get(), std::move(tap));
    parent.addChild(button);
    return button;
}

}
