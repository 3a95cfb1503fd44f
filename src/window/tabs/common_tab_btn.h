#pragma once

#include "platform/nodes/label.h"
#include "platform/nodes/sprite.h"
#include "window/lists/common_scroll_item.h"

namespace quest {

struct CommonTabInfo {
    int index = 0;
    std::string title;
    /// Told by a tap while the tab is locked.
    std::string notice;
    template<class Visit>
    void members(Visit&& visit) {
        visit("index", index), visit("title", title), visit("notice", notice);
    }
};

/// How all tabs of a list look. What is left out has its default.
struct CommonTabStyle {
    /// The nodes of the tabs are named by it and by the index.
    std::optional<std::string> tab_name;
    /// Whose tab is selected and tapped as soon as it has its data.
    std::optional<int> default_index;
    Point red_offset;
    double red_scale = 1;
    Point title_offset;
    Colour select_color, select_outline = {24, 60, 60};
    Colour normal_color, normal_outline = {24, 60, 60};
    /// Frames of a sprite sheet.
    std::string select_res, normal_res;
    /// What is stretched of both.
    std::optional<Rect> img_rect;
    /// The offsets count only with a size.
    std::optional<Size> tab_size;
    template<class Visit>
    void members(Visit&& visit) {
        visit("tab_name", tab_name), visit("default_index", default_index), visit("red_offset", red_offset);
        visit("red_scale", red_scale), visit("title_offset", title_offset),
            visit("select_color", select_color);
        visit("select_outline", select_outline), visit("normal_color", normal_color);
        visit("normal_outline", normal_outline), visit("select_res", select_res);
        visit("normal_res", normal_res), visit("img_rect", img_rect), visit("tab_size", tab_size);
    }
};

/// A tab as the item of a list. It knows nothing of the others: whoever gets its taps tells it whether it is
/// selected.
class CommonTabBtn : public CommonScrollItem {
public:
    using Callback = std::function<void(CommonTabBtn& tab)>;

    CommonTabBtn();
    /// Its nodes leave with their parent.
    void DeleteMe() override {}

    void addCallBack(Callback callback) { clickCallBack = std::move(callback); }
    void setExtendData(const CommonTabStyle& style);
    void setData(const CommonTabInfo& info) { showRecord(toValue(info)); }
    int getIndex() const { return index; }

    void setBtnSelectStatus(bool selected);
    /// A locked tab is grey and only tells its notice.
    void setBtnOpenStatus(bool open);
    /// Numbers above 99 read "99".
    void setRedStatus(bool shown, double number = 0);

    int index = 0;
    bool open_status = true;
    /// The caller's record itself, with whatever else it holds.
    Value data;
    CommonTabStyle style;
    Callback clickCallBack;
    Handle<Node> root_wnd, container, tab_tips;
    Handle<Sprite> unselect_bg, select_bg;
    Handle<Label> title, red_num;

private:
    void showRecord(const Value& record);
    void tapped();
    void resize(Size size);
};

void publishCommonTabBtn(Names& names);

}
