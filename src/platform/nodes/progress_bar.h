#pragma once

#include "platform/nodes/sprite.h"
#include "platform/scene/action.h"

namespace quest {

/// A picture of which a part shows, such as a health bar.
class ProgressBar : public Sprite {
public:
    explicit ProgressBar(Image image = {});

    /// 0 to 100. A nine-slice bar keeps its corners at any length, any other one is cut off.
    void setPercent(double percent);
    double percent() const { return percent_; }
    /// Where the bar starts, and how much of its growth is along x and along y, all 0 to 1. At first it grows
    /// from the left.
    void setGrowth(Point start, Point along = {1, 0});

protected:
    void draw(Canvas& canvas) override;

private:
    double percent_ = 100;
    Point start_;
    Point along_ = {1, 0};
};

namespace act {

/// Of a progress bar.
Ref<Action> progressTo(double seconds, double percent);

}

}
