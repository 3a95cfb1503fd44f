#pragma once

#include "platform/nodes/scroll_view.h"

namespace quest {

/// Pages side by side, each as large as the view. It always comes to rest on one of them.
class PageView : public ScrollView {
public:
    explicit PageView(Size size = {});
    void setContentSize(Size size) override;

    /// At the end, or before the page of that position, counted from 0.
    void addPage(Ref<Node> page, std::optional<size_t> position = std::nullopt);
    void removePage(size_t position);
    void removeAllPages();
    size_t pageCount() const { return pages_.size(); }
    Node* page(size_t position) const;

    /// Counted from 0, which it also is without pages.
    size_t currentPage() const { return current_; }
    /// Positions without a page are ignored.
    void scrollToPage(size_t position, double seconds = 0.3);
    /// Another page has become the current one.
    std::function<void()> on_turn;

protected:
    std::optional<Point> restingPlace(Point speed) override;

private:
    void placePages();
    /// Also jumps to the current page.
    void arrange();
    void turnTo(size_t position);

    std::vector<Ref<Node>> pages_;
    size_t current_ = 0;
};

}
