/*
 * Moves a content node behind a clipped window, by finger or by code. A touch drags the content
 * once it has gone far enough. On release, letGo either glides to the resting place a subclass
 * names or coasts until slow, and comeBack returns what lies beyond the ends. Glides and coasting
 * share motion_, and start ends the old one before a new one runs. The content's position is its
 * lower left corner and y points upwards, so its top shows at the lowest y.
 */
#include "platform/nodes/scroll_view.h"

#include "core/clock.h"
#include "platform/scene/touch.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr double DRAG_START = 12; // how far a finger moves before it drags
constexpr double PULL = 0.4;      // how much of its way the content follows beyond its ends
// Only this last stretch of the trail counts, so a finger that rests before it lifts gives no
// speed.
constexpr double TRAIL_SECONDS = 0.1;
constexpr double FASTEST = 6000; // units a second
constexpr double SLOWEST = 30;
constexpr double FRICTION = 2.8;    // shares of the speed lost a second
constexpr double END_FRICTION = 25; // the same beyond the ends
constexpr double RETURN_SECONDS = 0.25;

/// Pictures and texts are sharp where the content comes to rest.
Point rounded(Point place) {
    return {std::round(place.x), std::round(place.y)};
}

/// Goes on frame by frame for as long as the step answers true.
class Motion : public Action {
public:
    explicit Motion(std::function<bool(double seconds)> step) : step_(std::move(step)) {}
    std::optional<double> advance(Node&, double seconds) override {
        if (!step_(seconds)) stop();
        return isStopped() ? std::optional(0.0) : std::nullopt;
    }

private:
    std::function<bool(double seconds)> step_;
};

}

class ScrollView::Content : public Node {
public:
    explicit Content(ScrollView& view) : view_(&view) {}

protected:
    void moved() override {
        Node::moved();
        // Only a change of position calls the hook, so last_ is updated with each comparison.
        if (std::exchange(last_, position()) == position() || !view_) return;
        if (const auto hook = view_->on_scroll) hook();
    }

private:
    Handle<ScrollView> view_;
    Point last_;
};

ScrollView::ScrollView(Size size, Direction direction)
    : content_(make<Content>(*this)), direction_(direction) {
    setClipping(true);
    setTouchEnabled(true);
    setCascadeOpacity(true);
    content_->setCascadeOpacity(true);
    addChild(content_);
    setContentSize(size);
}

void ScrollView::setContentSize(Size size) {
    Node::setContentSize(size);
    setInnerSize(innerSize());
}

void ScrollView::setInnerSize(Size size) {
    // The top edge is kept, not the position: with the top at 400, growing from 1000 to 1200 moves
    // y from -600 to -800.
    const double top = content_->position().y + innerSize().height;
    content_->setContentSize(
        {std::max(size.width, contentSize().width), std::max(size.height, contentSize().height)});
    content_->setPosition(clamped({content_->position().x, top - innerSize().height}));
}

Point ScrollView::clamped(Point position) const {
    // A view of 400 on a content of 1000 allows -600 to 0. The inner min keeps the lower bound
    // from exceeding 0, which std::clamp requires.
    const Size view = contentSize(), inner = innerSize();
    return {std::clamp(position.x, std::min(0.0, view.width - inner.width), 0.0),
            std::clamp(position.y, std::min(0.0, view.height - inner.height), 0.0)};
}

Point ScrollView::alongDirection(Point way) const {
    return {direction_ & HORIZONTAL ? way.x : 0, direction_ & VERTICAL ? way.y : 0};
}

void ScrollView::scrollToPercentVertical(double percent, double seconds) {
    // y runs against the percentage: with lowest at -600, 25 percent gives -450.
    const double lowest = contentSize().height - innerSize().height;
    scrollTo({content_->position().x, lowest * (1 - std::clamp(percent, 0.0, 100.0) / 100)}, seconds);
}

void ScrollView::scrollToPercentHorizontal(double percent, double seconds) {
    const double leftmost = contentSize().width - innerSize().width;
    scrollTo({leftmost * std::clamp(percent, 0.0, 100.0) / 100, content_->position().y}, seconds);
}

void ScrollView::scrollTo(Point target, double seconds, Ease ease) {
    stopScrolling();
    // Clamped after rounding, so an end that is no whole number can still be reached exactly.
    target = clamped(rounded(target));
    if (seconds <= 0) return content_->setPosition(target);
    start(whileAlive(
        this, [this, from = content_->position(), target, seconds, ease, passed = 0.0](double step) mutable {
            passed = std::min(passed + step, seconds);
            content_->setPosition(from + (target - from) * ease(passed / seconds));
            return passed < seconds;
        }));
}

void ScrollView::start(std::function<bool(double seconds)> step) {
    stopScrolling();
    motion_ = make<Motion>(std::move(step));
    content_->runAction(motion_);
}

void ScrollView::stopScrolling() {
    if (motion_) content_->stopAction(motion_.get());
    motion_ = nullptr;
}

bool ScrollView::takesOver(const Touch& touch) {
    // Content in motion claims a touch at once. Otherwise the finger must go more than 12 units
    // along the direction and no farther across it: {5, 20} drags a vertical view, {30, 20}
    // doesn't.
    if (touch.phase == Touch::BEGAN) return isScrolling();
    const Point way = toLocal(touch.position) - toLocal(touch.start), along = alongDirection(way);
    const double distance = std::hypot(along.x, along.y);
    return distance > DRAG_START && distance >= std::hypot(way.x - along.x, way.y - along.y);
}

void ScrollView::touched(Touch& touch) {
    if (touch.phase == Touch::BEGAN) {
        stopScrolling();
        dragging_ = false;
        trail_.clear();
    } else if (touch.phase == Touch::MOVED) {
        dragging_ = dragging_ || takesOver(touch);
        if (dragging_) drag(alongDirection(toLocal(touch.position) - toLocal(touch.previous)));
        // Recorded even before the drag starts, so a short flick has a speed too.
        trail_.emplace_back(theClock().time(), toLocal(touch.position));
    } else if (std::exchange(dragging_, false)) {
        letGo();
    } else {
        // The finger may have caught the content while it was beyond its ends.
        comeBack();
    }
    Layout::touched(touch);
}

void ScrollView::drag(Point by) {
    const Point here = content_->position();
    const Point beyond = here - clamped(here);
    // A positive product means pulling farther out: 50 units then move the content by 20, while
    // the way back is followed in full.
    if (beyond.x * by.x > 0) by.x *= PULL;
    if (beyond.y * by.y > 0) by.y *= PULL;
    content_->setPosition(bounces_ ? here + by : clamped(here + by));
}

void ScrollView::letGo() {
    const double now = theClock().time();
    std::erase_if(trail_, [now](const auto& mark) { return now - mark.first > TRAIL_SECONDS; });
    Point speed;
    if (trail_.size() > 1) {
        const auto [since, from] = trail_.front();
        // 160 units in 0.08 seconds give 2000 a second. At least a frame is assumed, as marks of
        // the same time would divide by zero.
        speed = alongDirection(trail_.back().second - from) *
                (1 / std::max(trail_.back().first - since, Clock::FRAME));
        speed = {std::clamp(speed.x, -FASTEST, FASTEST), std::clamp(speed.y, -FASTEST, FASTEST)};
    }
    if (const auto place = restingPlace(speed)) return scrollTo(*place, RETURN_SECONDS);
    coast(speed);
}

void ScrollView::coast(Point speed) {
    start(whileAlive(this, [this, speed](double seconds) mutable {
        const Point there = content_->position() + speed * seconds, beyond = there - clamped(there);
        content_->setPosition(bounces_ ? there : clamped(there));
        // Exponential decay keeps the slowing independent of the frame rate: within the ends, 6000
        // falls to 30 in about 1.9 seconds.
        speed.x *= std::exp(-(beyond.x == 0 ? FRICTION : END_FRICTION) * seconds);
        speed.y *= std::exp(-(beyond.y == 0 ? FRICTION : END_FRICTION) * seconds);
        if (std::hypot(speed.x, speed.y) >= SLOWEST) return true;
        content_->setPosition(rounded(content_->position()));
        comeBack();
        return false;
    }));
}

void ScrollView::comeBack() {
    const Point here = content_->position(), place = clamped(here);
    if (here == place) return stopScrolling();
    scrollTo(place, RETURN_SECONDS);
    const auto hook = on_bounce;
    if (!hook) return;
    // Below the lowest y, the content's top has been pulled into view: with a limit of -600, -640
    // reports TOP. The way back has already started, so a scroll begun in the hook replaces it.
    if (here.y != place.y) hook(here.y < place.y ? TOP : BOTTOM);
    if (here.x != place.x) hook(here.x > place.x ? LEFT : RIGHT);
}

}
