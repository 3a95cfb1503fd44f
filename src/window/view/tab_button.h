#pragma once

#include "platform/nodes/label.h"

namespace quest {

/// A tab of a standard frame, as a window asks for it.
struct TabInfo {
    std::string label;
    int index = 0;
    /// Told false, a tap only shows the notice.
    std::optional<bool> status;
    std::string notice;
    template<class Visit>
    void members(Visit&& visit) {
        visit("label", label), visit("index", index), visit("status", status), visit("notice", notice);
    }
};

/// The same as it stands in the frame.
struct TabButton : Object {
    TabButton(Node& node, const TabInfo& info);

    void setSelected(bool selected);
    void setTips(bool shown);
    /// Shows how many things wait there; less than none leaves the number as it was.
    void setCount(int count);

    Handle<Node> button, tips, select_bg, unselect_bg;
    Handle<Label> red_num, label;
    int index;
    std::string notice;
    bool can_touch = true;
    /// Only of the second style, where it decides instead.
    std::optional<bool> status;
    bool acceptsTaps() const { return status.value_or(can_touch); }
};

void publishTabButton(Names& names);

}
