#pragma once

#include "platform/nodes/layout.h"
#include "platform/scene/action.h"

namespace quest {

/// A window onto something larger, which players move with a finger.
class ScrollView : public Layout {
public:
    enum Direction { VERTICAL = 1, HORIZONTAL = 2, BOTH = 3 };
    enum Edge { TOP, BOTTOM, LEFT, RIGHT };

    explicit ScrollView(Size size = {}, Direction direction = VERTICAL);

    /// What moves. Things to show are added to it; it may also be moved by its position or by actions.
    Node& content() const { return *content_; }
    /// At least the size of the view. What is at the top left stays there.
    void setInnerSize(Size size);
    Size innerSize() const { return content_->contentSize(); }
    void setContentSize(Size size) override;

    void setDirection(Direction direction) { direction_ = direction; }
    Direction direction() const { return direction_; }
    /// Whether the content can be pulled beyond its ends, from where it comes back.
    void setBounce(bool bounce) { bounces_ = bounce; }

    /// 0 is the top or the left end, 100 the bottom or the right one. With a time, the content glides there.
    void scrollToPercentVertical(double percent, double seconds = 0);
    void scrollToPercentHorizontal(double percent, double seconds = 0);
    /// As far as the ends allow.
    void scrollTo(Point content_position, double seconds, Ease ease = ease::cubicOut);
    void stopScrolling();
    bool isScrolling() const { return motion_ && !motion_->isStopped(); }
    /// The nearest place of the content that doesn't lie beyond its ends.
    Point clamped(Point content_position) const;

    /// The content has moved, whatever moved it.
    std::function<void()> on_scroll;
    /// The content was pulled beyond that end and starts on its way back.
    std::function<void(Edge)> on_bounce;

protected:
    void touched(Touch& touch) override;
    bool takesOver(const Touch& touch) override;
    /// Where the content comes to rest when a finger lets go of it at that speed, in units a second.
    virtual std::optional<Point> restingPlace(Point) { return std::nullopt; }

private:
    class Content;

    /// Moves the content frame by frame for as long as the step answers true.
    void start(std::function<bool(double seconds)> step);
    void drag(Point by);
    void letGo();
    void coast(Point speed);
    void comeBack();
    Point alongDirection(Point way) const;

    Ref<Node> content_;
    Direction direction_;
    bool bounces_ = true;
    bool dragging_ = false;
    std::vector<std::pair<double, Point>> trail_; // of the finger: when and where
    Ref<Action> motion_;                          // of the content
};

}
