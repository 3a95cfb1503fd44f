#pragma once

#include "window/tabs/radio_group.h"
#include "window/tabs/tab_select_btn.h"

namespace quest {

enum class TabSelectBarDirection { vertical = 1, horizontal };

/// One tab of a bar. What is left out has its default.
struct TabEntry {
    /// The backgrounds.
    std::string select_path, unselect_path;
    std::optional<std::string> label;
    /// The title while the tab is selected, if it is another one.
    std::optional<std::string> select_label;
    /// White at first, where there is none.
    std::optional<Colour> unselect_color;
    std::optional<Colour> select_color;
    std::optional<Colour> unselect_outline, select_outline;
    /// The tab is stretched if both are given. Each counts in the layout.
    std::optional<double> width, height;
    /// The red point.
    std::string icon_path;
    /// Under the selected look.
    std::string arrow_path;
    /// A pair of icons that change with the selection.
    std::string select_icon, unselect_icon;
    /// An image of text.
    std::string txt_icon;
    /// By which the tab is found; its position if there is none.
    Value name;
    /// Of the tab's node.
    std::string extend_name = "default";
    template<class Visit>
    void members(Visit&& visit) {
        visit("select_path", select_path), visit("unselect_path", unselect_path), visit("label", label);
        visit("select_label", select_label), visit("unselect_color", unselect_color);
        visit("select_color", select_color), visit("unselect_outline", unselect_outline);
        visit("select_outline", select_outline), visit("width", width), visit("height", height);
        visit("icon_path", icon_path), visit("arrow_path", arrow_path), visit("select_icon", select_icon);
        visit("unselect_icon", unselect_icon), visit("txt_icon", txt_icon), visit("name", name);
        visit("extend_name", extend_name);
    }
};

struct TabSelectBarOptions {
    Node* parent = nullptr;
    TabSelectBarDirection direction = TabSelectBarDirection::horizontal;
    double spacing = 10;
    std::vector<TabEntry> tabs;
    ChangeItem on_change;
    double scale = 1;
    /// Of the titles from the middle of their tabs.
    double label_x = 0, label_y = 0;
    /// Whether the tabs swell while they are pressed.
    bool press_effect = true;
    /// Whether their images are frames of a sprite sheet.
    bool is_plist = true;
    /// Draws the last tab the other way round.
    bool mirror_last = false;
    /// Whether a new row of tabs starts with its first one selected.
    bool selects_first = true;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("direction", direction), visit("spacing", spacing),
            visit("tabs", tabs);
        visit("on_change", on_change), visit("scale", scale), visit("label_x", label_x);
        visit("label_y", label_y), visit("press_effect", press_effect), visit("is_plist", is_plist);
        visit("mirror_last", mirror_last), visit("selects_first", selects_first);
    }
};

/// A row or a column of tabs, of which one is selected:
///
///     make<TabSelectBar>(TabSelectBarOptions{
///         .parent = panel,
///         .tabs = {{.select_path = "tab_selected", .unselect_path = "tab_normal", .label = TI18N("背包")},
///                  {.select_path = "tab_selected", .unselect_path = "tab_normal", .label = TI18N("碎片")}},
///         .on_change = [this](std::optional<size_t> tab) { showTab(*tab); }});
class TabSelectBar : public Node {
public:
    explicit TabSelectBar(const TabSelectBarOptions& options = {});
    void DeleteMe();

    /// New tabs in place of those before.
    void setTabArray(std::vector<TabEntry> tabs);
    /// Calls back before it records the selection. The selected tab again does nothing, and until the
    /// callback has ended that is still the one before.
    void setSelectByIndex(std::optional<size_t> position);
    /// 1 when there is no selection.
    size_t getSelectIndex() const { return per_select_index.value_or(1); }
    /// An empty one is ignored.
    void setChangeItemByIndex(ChangeItem callback);

    TabSelectBtn* getBtnByName(const Value& name) const;
    TabSelectBtn* getBtnByIndex(size_t position) const;
    const std::vector<Handle<TabSelectBtn>>& getBtnTabel() const { return btn_list; }

    // What waits behind a tab.
    void setCircleByName(const Value& name, bool shown);
    void setCircleNumByName(const Value& name, double number);
    void showActivityIconByName(const Value& name, std::string_view image, bool shown);

    // Hidden tabs leave no gap.
    void setTabButtonVisible(const std::vector<size_t>& positions, bool shown);
    struct TabVisibility {
        size_t position;
        bool shown;
    };
    /// Tabs that are not in the list are shown. Places them by another rule: their anchor points lie on the
    /// left or the lower edge of the bar.
    void setTabVisibleState(const std::vector<TabVisibility>& states);

    /// The tabs slide in from the left, one after the other.
    void setOpenAction();
    /// Calls back once for each tab.
    void setCloseAction(std::function<void()> done = nullptr);

    // Looks of all tabs.
    /// Leaves their places alone.
    void resetBtnSize(Size size);
    void setBtnScale(double x = 1, double y = 1);
    void setBtnRootSize(std::optional<Size> size);
    void setTitleColor(Colour colour);
    void setTitleOffset(double x, double y);
    void setTxtIconOffset(double x, double y);
    void setSelectTabPos(Point position);
    void setCirclePointOffset(double x, double y);
    /// Of all but the selected one; does nothing without a selection.
    void enableOutline(Colour colour, double width);
    void setTextWidth(double width);
    /// Of titles that are made later.
    void setTitleSize(double size);
    void setTitleLabel(const std::vector<std::string>& texts);

    TabSelectBarDirection direction;
    double space_offset, scale;
    double label_offset_x, label_offset_y;
    bool btn_need_scale, is_plist, last_btn_scale, is_need_first_select;
    ChangeItem changeItemByIndex;
    std::optional<double> font_size;
    std::vector<TabEntry> tab_array;
    std::vector<Handle<TabSelectBtn>> btn_list;
    std::optional<size_t> per_select_index;

private:
    Ref<TabSelectBtn> createTab(const TabEntry& entry, size_t position);
    Size slotOf(size_t index) const;
    void resize();
    void layOut(const std::function<bool(size_t position)>& is_shown);
    void forEach(const std::function<void(TabSelectBtn& tab)>& visit) const;

    int selections_ = 0; // so far; a callback may make another one, which then stands
};

void publishTabSelectBar(Names& names);

}
