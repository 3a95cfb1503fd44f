#pragma once

#include "core/names.h"
#include "platform/nodes/scroll_view.h"
#include "services/constants.h"

namespace quest {

/// What a list is built with.
template<class Setting>
struct ScrollListOptions {
    Node* parent = nullptr;
    Point pos;
    ScrollViewDir dir = ScrollViewDir::vertical;
    /// The end of a vertical list at which its first row lies.
    ScrollViewStartPos start_pos = ScrollViewStartPos::top;
    Size size = {100, 100};
    Setting setting;
    /// The anchor.
    Point ap;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("pos", pos), visit("dir", dir), visit("start_pos", start_pos);
        visit("size", size), visit("setting", setting), visit("ap", ap);
    }
};

/// A list of equal cells that players scroll: what the grid and the virtual list have in common.
class ScrollList : public Layout {
public:
    template<class Setting>
    explicit ScrollList(const ScrollListOptions<Setting>& options)
        : ScrollList(options.parent, options.pos, options.dir, options.start_pos, options.size, options.ap) {}
    ~ScrollList() override;

    // The content, which moves under the window of the list.
    Node* getContainer() const { return scroll_view ? &scroll_view->content() : nullptr; }
    std::optional<double> getCurContainerPosX() const;
    std::optional<double> getCurContainerPosY() const;
    /// How large the content was made for the data.
    Size getMaxSize() const { return container_size; }

    // Scrolling. An offset counts along the direction of the list; no move leads beyond the ends.
    Point checkPosition(double dx, double dy) const;
    void updateMove(Point offset);
    void jumpToMove(Point offset, double seconds = 1, std::function<void()> done = nullptr);
    void scrollToPercentVertical(double percent, double seconds = 0);
    void scrollToPercentHorizontal(double percent, double seconds = 0);

    /// Whether players can scroll.
    void setClickEnabled(bool enabled);
    void setSwallowTouches(bool swallow);
    void setBounceEnabled(bool bounce);

    const ScrollViewDir dir;
    const ScrollViewStartPos start_pos;
    Handle<ScrollView> scroll_view;
    Size container_size;

protected:
    bool isHorizontal() const { return dir == ScrollViewDir::horizontal; }
    bool startsAtBottom() const { return !isHorizontal() && start_pos == ScrollViewStartPos::bottom; }
    /// Of the window, along the direction of the list.
    double length() const { return isHorizontal() ? contentSize().width : contentSize().height; }
    /// No setting puts more cells into a line, or more lines into the window.
    static constexpr int MOST_ACROSS = 256;
    /// How many lines that lie so far apart fill the window.
    size_t linesInWindow(double pitch) const;
    /// How far the window is from the start of the content.
    double scrolled() const;
    /// Raised to that of the window, which then shows the start of the list.
    void setContainerSize(Size size);

    /// Where a cell lies that has the anchor; columns and rows count from 0.
    template<class Setting>
    Point placeOf(const Setting& setting, size_t column, size_t row, Point anchor) const;

    // The first fill, which takes some frames so that none of them gets long.
    void startFill(int frames_a_step);
    void stopFill();
    virtual void fillNext() = 0;

    /// Frees the content and leaves the parent.
    void dismantle();

private:
    ScrollList(Node* parent, Point pos, ScrollViewDir dir, ScrollViewStartPos start_pos, Size size, Point ap);

    std::optional<int> time_ticket_;
};

template<class Setting>
Point ScrollList::placeOf(const Setting& setting, size_t column, size_t row, Point anchor) const {
    const double width = setting.item_width, height = setting.item_height;
    const double x =
        setting.start_x + width * anchor.x + (width + setting.space_x) * static_cast<double>(column);
    const double up = setting.start_y + (height + setting.space_y) * static_cast<double>(row);
    if (startsAtBottom()) return {x, up + height * anchor.y};
    return {x, container_size.height - up - height * (1 - anchor.y)};
}

void publishScrollList(Names& names);

}
