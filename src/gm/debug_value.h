#pragma once

#include "platform/nodes/scroll_view.h"
#include "window/rich_text/rich_label.h"

namespace quest {

/// The value panel: shows live values side by side, read ten times a second, and sets them with sliders.
class DebugValue : public Node {
public:
    /// What a slider covers, and where it starts. By name a list of up to three numbers.
    struct Range {
        double minimum = 0, maximum = 100, initial = 0;
    };
    /// Gets the values of all sliders of a column.
    using Setter = std::function<void(const std::vector<double>& values)>;

    /// The panel, for the caller to put on a layer.
    static Ref<DebugValue> create();

    /// Shows one more value in the panels that are made from now on. A value without functions of its own is
    /// the field of that name of the target.
    static void add(std::string_view name, const Value& target, std::function<Value()> get = nullptr,
                    Setter set = nullptr, std::vector<Range> ranges = {});
    /// Takes the values of that name away again.
    void clearValue(std::string_view name);

    /// A slider below others on the same node; needs no panel.
    static void addSlider(Node& parent, Point first, Setter set, size_t number, Range range);

    void update();

private:
    struct Record {
        std::string name;
        std::function<Value()> get;
        Setter set;
        std::vector<Range> ranges;
        Handle<RichLabel> label;
    };
    using RecordList = std::vector<std::shared_ptr<Record>>; // shared: reading a value may change the list
    struct Records : Object {
        RecordList list;
    };
    static RecordList& records() { return Game::current().the<Records>().list; }

    void init_view();
    void init_value();
    Ref<ScrollView> addColumn(size_t slot);
    void addButton(std::string_view title, double y, std::function<void()> tap);
    void letTouchesThrough();
    void hideValues();
    void close();

    Handle<ScrollView> strip, control_column;
    std::vector<Handle<ScrollView>> columns;
    bool scroll_view_touchenable = true;
    bool scroll_view_show = true;
};

template<>
struct Convert<DebugValue::Range> {
    static DebugValue::Range fromValue(const Value& list) {
        const DebugValue::Range usual;
        return {list[1].number(usual.minimum), list[2].number(usual.maximum), list[3].number(usual.initial)};
    }
};

}
