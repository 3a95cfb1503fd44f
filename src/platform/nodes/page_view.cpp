/*
 * Places pages side by side in the scrolled content, page n at n times the view's width, and shows
 * one by moving the content to minus that. Resizing and removing pages jump to the current page
 * without calling on_turn. scrollToPage and a released finger go through turnTo, which calls it
 * when the page changes.
 */
#include "platform/nodes/page_view.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr double FLICK = 300; // units a second that turn a page however little it has moved

}

PageView::PageView(Size size) : ScrollView(size, HORIZONTAL) {}

void PageView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    arrange();
}

void PageView::addPage(Ref<Node> page, std::optional<size_t> position) {
    if (!page) return;
    pages_.insert(pages_.begin() +
                      static_cast<ptrdiff_t>(std::min(position.value_or(pages_.size()), pages_.size())),
                  page);
    content().addChild(page);
    placePages(); // the current position stays where it is, so a turn or a drag goes on
}

void PageView::removePage(size_t position) {
    if (position >= pages_.size()) return;
    pages_[position]->removeFromParent();
    pages_.erase(pages_.begin() + static_cast<ptrdiff_t>(position));
    // The same page stays current: with page 3 current, removing page 1 makes it page 2.
    if (position < current_) --current_;
    arrange();
}

void PageView::removeAllPages() {
    for (const Ref<Node>& page : std::exchange(pages_, {})) page->removeFromParent();
    arrange();
}

Node* PageView::page(size_t position) const {
    return position < pages_.size() ? pages_[position].get() : nullptr;
}

void PageView::placePages() {
    const double width = contentSize().width;
    setInnerSize({width * static_cast<double>(pages_.size()), 0});
    for (size_t position = 0; position < pages_.size(); ++position)
        pages_[position]->setPosition({width * static_cast<double>(position), 0});
}

void PageView::arrange() {
    placePages();
    // Without pages, size() - 1 would wrap round to a huge number.
    current_ = std::min(current_, pages_.empty() ? 0 : pages_.size() - 1);
    scrollTo({-contentSize().width * static_cast<double>(current_), 0}, 0);
}

void PageView::scrollToPage(size_t position, double seconds) {
    if (position >= pages_.size()) return;
    scrollTo({-contentSize().width * static_cast<double>(position), 0}, seconds);
    turnTo(position);
}

void PageView::turnTo(size_t position) {
    if (std::exchange(current_, position) == position) return;
    // The hook is copied, so it may replace on_turn while it runs.
    if (const auto hook = on_turn) hook();
}

std::optional<Point> PageView::restingPlace(Point speed) {
    const double width = contentSize().width;
    if (pages_.empty() || width <= 0) return Point{};
    // With a width of 600 and the content at -840 the place is 1.4: a flick to the left turns to
    // page 2, one to the right to page 1, and a slow release goes to the nearest, 1.
    const double place = -content().position().x / width;
    const double nearest = speed.x < -FLICK  ? std::ceil(place)
                           : speed.x > FLICK ? std::floor(place)
                                             : std::round(place);
    const auto page = static_cast<size_t>(std::clamp(nearest, 0.0, static_cast<double>(pages_.size() - 1)));
    turnTo(page);
    return Point{-width * static_cast<double>(page), 0};
}

}
