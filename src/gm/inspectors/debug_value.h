#pragma once

#include "platform/nodes/button.h"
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

    /// One value to show. Without functions of its own it is the field of that name of the target.
    struct Record {
        std::string name;
        Value target;
        std::function<Value()> get;
        Setter set;
        std::vector<Range> ranges;
        Handle<RichLabel> label; // in the column that was built for it last
    };
    /// For all panels that are made from now on; they share one list.
    static void add(Record record);
    /// For the list of this panel, from its next `init_value` on. That list is the panel's own if nothing had
    /// been added for all before the panel was made.
    void addToPanel(Record record);
    /// Takes the values of that name away again.
    void clearValue(std::string_view name);

    /// Builds a column for each value, anew.
    void init_value();
    void update();

    // These two need no panel.
    /// A slider below others on the same node.
    static void addSlider(Node& parent, Point first, Setter set, size_t number, Range range);
    static Ref<Button> addButton(Node& parent, std::string_view title, Point position,
                                 std::function<void()> tap);

    Handle<ScrollView> scroll_view;
    bool scroll_view_touchenable = true;
    bool scroll_view_show = true;

private:
    using RecordList = std::vector<std::shared_ptr<Record>>; // shared: reading a value may change the list
    struct ForAllPanels : Object {
        std::shared_ptr<RecordList> list;
    };

    void init_view();
    Ref<ScrollView> addColumn(size_t slot);
    Ref<RichLabel> create_tips_view(size_t slot, const Record& record);
    void letTouchesThrough();
    void hideValues();
    void close();

    std::shared_ptr<RecordList> value_list = std::make_shared<RecordList>();
    Handle<ScrollView> control_column;
    std::vector<Handle<ScrollView>> columns;
};

template<>
struct Convert<DebugValue::Range> {
    static DebugValue::Range fromValue(const Value& list) {
        const DebugValue::Range usual;
        return {list[1].number(usual.minimum), list[2].number(usual.maximum), list[3].number(usual.initial)};
    }
};

}
