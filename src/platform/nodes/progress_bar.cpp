/*
 * Shows a sprite's picture only up to a percentage, cut off or stretched to the shorter length,
 * and offers an action that moves that percentage over time.
 */
#include "platform/nodes/progress_bar.h"

#include "platform/graphics/canvas.h"

#include <algorithm>

namespace quest {

ProgressBar::ProgressBar(Image image) : Sprite(std::move(image)) {}

void ProgressBar::setPercent(double percent) {
    percent = std::clamp(percent, 0.0, 100.0);
    if (percent_ == percent) return;
    percent_ = percent;
    changed();
}

void ProgressBar::setGrowth(Point start, Point along) {
    if (start_ == start && along_ == along) return;
    start_ = start;
    along_ = along;
    changed();
}

void ProgressBar::draw(Canvas& canvas) {
    const double missing = 1 - percent_ / 100;
    // At 25 percent with the first growth, share is {0.25, 1}. A start at x = 1 makes from.x 0.75,
    // so the right quarter is filled.
    const Size share = {1 - along_.x * missing, 1 - along_.y * missing};
    const Point from = {start_.x * (1 - share.width), start_.y * (1 - share.height)};
    const auto partOf = [&](const Rect& whole, double y) {
        return Rect{whole.x + from.x * whole.width, whole.y + y * whole.height, share.width * whole.width,
                    share.height * whole.height};
    };
    const Rect area = partOf({0, 0, contentSize().width, contentSize().height}, from.y);
    if (area.isEmpty()) return;
    if (isNineSlice()) return image().drawStretched(canvas, area, centre());
    // The texture's y counts downwards, the node's upwards: the lowest quarter of the area takes
    // the part that starts at 0.75.
    Image(image().texture, partOf(image().part, 1 - from.y - share.height)).draw(canvas, area);
}

Ref<Action> act::progressTo(double seconds, double percent) {
    return change(seconds, ease::linear, [percent](Node& node) -> Step {
        // From 80 to 20, half way gives 50.
        const double from = static_cast<ProgressBar&>(node).percent();
        return [from, percent](Node& bar, double part) {
            static_cast<ProgressBar&>(bar).setPercent(from + (percent - from) * part);
        };
    });
}

}
