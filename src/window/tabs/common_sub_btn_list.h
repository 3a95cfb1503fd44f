#pragma once

#include "platform/nodes/sprite.h"
#include "window/rich_text/rich_label.h"

namespace quest {

/// One segment of a CommonSubBtnList.
struct SubBtnInfo {
    /// What the callback gets.
    int index = 0;
    std::string title;
    /// Whether the segment is open. A locked one is grey, and a tap tells its tips.
    std::optional<bool> status;
    std::string tips;
    template<class Visit>
    void members(Visit&& visit) {
        visit("index", index), visit("title", title), visit("status", status), visit("tips", tips);
    }
};

struct SubBtnListOptions {
    Node* parent = nullptr;
    Point anchor = {0.5, 0.5};
    Point position;
    /// Of one segment.
    Size btn_size = {129, 54};
    std::function<void(int index)> on_select;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("anchor", anchor), visit("position", position);
        visit("btn_size", btn_size), visit("on_select", on_select);
    }
};

/// Equal buttons side by side on one bar, of which one is selected.
class CommonSubBtnList : public Node {
public:
    explicit CommonSubBtnList(const SubBtnListOptions& options = {});
    void DeleteMe();

    /// At its first data, and later when it is told an index, the bar selects a segment and calls back.
    void setData(std::vector<SubBtnInfo> segments, std::optional<int> select_index = std::nullopt);
    void setBtnRedStatus(int index, bool shown);
    /// Names the segments for the guide that leads new players.
    void setGuideName(std::string_view name);

    /// The frame of a segment; both ends share one, which the first shows mirrored.
    std::string getBtnResByIndex(size_t position, bool selected) const;
    static void setBtnOpenStatus(Node* button, bool open);

    struct Segment {
        Handle<Node> btn;
        Handle<Sprite> normal_bg, select_bg;
        Handle<RichLabel> label;
        std::string title;
        int index = 0;
        template<class Visit>
        void members(Visit&& visit) {
            visit("btn", btn), visit("normal_bg", normal_bg), visit("select_bg", select_bg);
            visit("label", label), visit("title", title), visit("index", index);
        }
    };
    const Size btn_size;
    std::function<void(int index)> call_back;
    /// Until the first selection.
    bool init_flag = true;
    std::vector<SubBtnInfo> data;
    /// By position. Those that shorter data doesn't need are hidden.
    std::vector<Segment> btn_objects;
    std::optional<int> cur_index;
    Handle<Sprite> image_bg;

private:
    Segment createSegment(size_t position);
    void fill(size_t position);
    void tapped(int index);
    void showSelection();
};

void publishCommonSubBtnList(Names& names);

}
