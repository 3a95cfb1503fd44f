/*
 * Holds what scrolling lists of equal cells share: a scroll view inside a layout, moves that are
 * clamped to the ends, and a timer for the first fill. A derived class sizes the content with
 * setContainerSize and calls startFill, and the timer then calls its fillNext until stopFill. The
 * timer's callback holds a bare pointer to the list, so both dismantle and the destructor stop it.
 * Public moves and switches do nothing once scroll_view is empty.
 */
#include "window/lists/scroll_list.h"

#include "core/timers.h"
#include "runtime/device/display.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/timing.h"

#include <algorithm>
#include <cmath>

namespace quest {

ScrollList::ScrollList(Node* parent, Point pos, ScrollViewDir dir, ScrollViewStartPos start_pos, Size size,
                       Point ap)
    : Layout(size), dir(dir), start_pos(start_pos) {
    if (parent) parent->addChild(this);
    setPosition(pos);
    setAnchor(ap);
    scroll_view = createScrollView(size.width, size.height, 0, 0, this, dir);
}

ScrollList::~ScrollList() {
    // When the game is no longer running, the timer service is left alone.
    if (Game::isRunning()) stopFill();
}

// The timer stops first, so that no fill step meets content that is gone. Stopping the content's
// actions also cancels a done that jumpToMove still has waiting. Leaving the parent comes last,
// since the parent may hold the last reference to this list.
void ScrollList::dismantle() {
    stopFill();
    if (scroll_view) scroll_view->content().stopAllActions();
    scroll_view = nullptr;
    removeAllChildren();
    removeFromParent();
}

std::optional<double> ScrollList::getCurContainerPosX() const {
    return scroll_view ? std::optional(scroll_view->content().position().x) : std::nullopt;
}

std::optional<double> ScrollList::getCurContainerPosY() const {
    return scroll_view ? std::optional(scroll_view->content().position().y) : std::nullopt;
}

// Rounds up, so a line that is partly visible counts: a window of 400 with a pitch of 105 gives 4.
// The clamp turns a negative pitch into 0 lines and a pitch of 1 into 256.
size_t ScrollList::linesInWindow(double pitch) const {
    return static_cast<size_t>(
        std::clamp<int64_t>(Value(std::ceil(length() / pitch)).integer(), 0, MOST_ACROSS));
}

double ScrollList::scrolled() const {
    const Point place = scroll_view->content().position();
    if (isHorizontal()) return -place.x;
    // With content of 1000 in a window of 400, a list from the top has its content at y = -600 at
    // the start, which gives 0, and at y = 0 at the end, which gives 600. A list from the bottom
    // runs from y = 0 to y = -600, so the sign alone is enough. Needs a scroll view.
    return startsAtBottom() ? -place.y : place.y + container_size.height - contentSize().height;
}

void ScrollList::setContainerSize(Size size) {
    // Never smaller than the window, so a short list from the top still has its first row at the
    // upper edge.
    container_size = {std::max(size.width, contentSize().width), std::max(size.height, contentSize().height)};
    scroll_view->setInnerSize(container_size);
    // Comes after the new inner size, which the percentage refers to; 0 is the top and 100 the
    // bottom.
    scroll_view->scrollToPercentVertical(start_pos == ScrollViewStartPos::top ? 0 : 100);
}

Point ScrollList::checkPosition(double dx, double dy) const {
    if (!scroll_view) return {};
    // Drops the part across the list: in a vertical one (30, -50) becomes (0, -50).
    const Point way = isHorizontal() ? Point{dx, 0} : Point{0, dy};
    return scroll_view->clamped(scroll_view->content().position() + way);
}

void ScrollList::updateMove(Point offset) {
    if (scroll_view) scroll_view->scrollTo(checkPosition(offset.x, offset.y), 0.1, ease::sineOut);
}

void ScrollList::jumpToMove(Point offset, double seconds, std::function<void()> done) {
    if (!scroll_view) return;
    scroll_view->scrollTo(checkPosition(offset.x, offset.y), seconds, ease::linear);
    // Timed by its own delay on the content and not by the scroll, so it comes after the full time
    // even if the clamped move was shorter or had no way to go.
    if (done) delayRun(getContainer(), seconds, std::move(done));
}

void ScrollList::scrollToPercentVertical(double percent, double seconds) {
    if (scroll_view) scroll_view->scrollToPercentVertical(percent, seconds);
}

void ScrollList::scrollToPercentHorizontal(double percent, double seconds) {
    if (scroll_view) scroll_view->scrollToPercentHorizontal(percent, seconds);
}

void ScrollList::setClickEnabled(bool enabled) {
    if (scroll_view) scroll_view->setTouchEnabled(enabled);
}

void ScrollList::setSwallowTouches(bool swallow) {
    if (scroll_view) scroll_view->setSwallowTouches(swallow);
}

void ScrollList::setBounceEnabled(bool bounce) {
    if (scroll_view) scroll_view->setBounce(bounce);
}

void ScrollList::startFill(int frames_a_step) {
    // A fill that is under way keeps its timer and its pace; a second call changes nothing.
    if (time_ticket_) return;
    time_ticket_ = GlobalTimeTicket::getInstance().add(
        [this] { fillNext(); }, static_cast<double>(frames_a_step) / Display::DEFAULT_FPS);
}

void ScrollList::stopFill() {
    // Empties the ticket as it takes it, so a second stop does nothing and startFill can begin
    // anew.
    if (const auto timer = std::exchange(time_ticket_, std::nullopt))
        GlobalTimeTicket::getInstance().remove(*timer);
}

void publishScrollList(Names& names) {
    names.type<ScrollList, Layout>("ScrollList")
        .property("dir", [](ScrollList& list) { return list.dir; })
        .property("start_pos", [](ScrollList& list) { return list.start_pos; })
        .property("scroll_view", [](ScrollList& list) { return list.scroll_view; })
        .property("container", &ScrollList::getContainer)
        .property("container_size", &ScrollList::getMaxSize)
        .method("getContainer", &ScrollList::getContainer)
        .method("getCurContainerPosX", &ScrollList::getCurContainerPosX)
        .method("getCurContainerPosY", &ScrollList::getCurContainerPosY)
        .method("getMaxSize", &ScrollList::getMaxSize)
        .method("checkPosition", &ScrollList::checkPosition)
        .method("updateMove", &ScrollList::updateMove)
        .method(
            "jumpToMove",
            [](ScrollList& list, Point offset, std::optional<double> seconds, std::function<void()> done) {
                // Optional arguments get the defaults of the declaration here, 1 second for a jump
                // and 0 for the percentages below; the two places have to agree.
                list.jumpToMove(offset, seconds.value_or(1), std::move(done));
            })
        .method("scrollToPercentVertical",
                [](ScrollList& list, double percent, std::optional<double> seconds) {
                    list.scrollToPercentVertical(percent, seconds.value_or(0));
                })
        .method("scrollToPercentHorizontal",
                [](ScrollList& list, double percent, std::optional<double> seconds) {
                    list.scrollToPercentHorizontal(percent, seconds.value_or(0));
                })
        .method("setClickEnabled", &ScrollList::setClickEnabled)
        .method("setSwallowTouches", &ScrollList::setSwallowTouches)
        .method("setBounceEnabled", &ScrollList::setBounceEnabled);
}

}
