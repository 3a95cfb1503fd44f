/*
 * Keeps one scene running and draws it into a bitmap whenever the clock reaches its drawing step.
 * Setters that change the picture mark the scene stale, and draw() then takes the damage and
 * repaints only that part. scale() decides how design units become pixels, and visibleArea(),
 * base() and the conversions of points all rest on it.
 */
#include "platform/scene/screen.h"

#include "core/clock.h"
#include "platform/graphics/canvas.h"

#include <algorithm>
#include <cmath>

namespace quest {

Screen::Screen() {
    theClock().each(Clock::DRAWING, [this](double) { draw(); });
}

Screen::~Screen() {
    run(nullptr);
}

void Screen::run(Ref<Scene> scene) {
    if (scene_ == scene) return;
    // While the old scene stops, scene() is null, so code run by stop() finds neither the old one
    // nor the new one.
    if (const Ref<Scene> old = std::exchange(scene_, nullptr)) old->stop();
    scene_ = scene;
    if (!scene) return;
    scene->setStale();
    scene->start();
}

void Screen::setFrameSize(Size pixels) {
    has_frame_ = true;
    if (pixels == frame_size_) return;
    if (pixels.width < 1 || pixels.height < 1) error("a frame needs a width and a height");
    frame_size_ = pixels;
    if (scene_) scene_->setStale();
}

void Screen::setDesignSize(Size size, ScalePolicy policy) {
    if (size.isEmpty()) error("a design needs a width and a height");
    design_size_ = size;
    policy_ = policy;
    if (scene_) scene_->setStale();
}

// A design of 720 x 1280 on a frame of 1440 x 1280 fits by 2 across and 1 down: NO_BORDER takes 2
// for both, SHOW_ALL takes 1, and the other policies keep 2 and 1.
Point Screen::scale() const {
    const Point fit = {frame_size_.width / design_size_.width, frame_size_.height / design_size_.height};
    if (policy_ == ScalePolicy::NO_BORDER) return {std::max(fit.x, fit.y), std::max(fit.x, fit.y)};
    if (policy_ == ScalePolicy::SHOW_ALL) return {std::min(fit.x, fit.y), std::min(fit.x, fit.y)};
    return fit;
}

Rect Screen::visibleArea() const {
    // With NO_BORDER in that example, 1280 / 2 = 640 units of height can be seen, so the area is
    // {0, 320, 720, 640}.
    const double width = std::min(design_size_.width, frame_size_.width / scale().x);
    const double height = std::min(design_size_.height, frame_size_.height / scale().y);
    return {(design_size_.width - width) / 2, (design_size_.height - height) / 2, width, height};
}

// Centres the design and turns y round, as world y grows upwards and rows of pixels downwards.
// With SHOW_ALL in that example, world (0, 0) becomes pixel (360, 1280).
Transform Screen::base() const {
    const Point by = scale();
    return {by.x,
            0,
            0,
            -by.y,
            (frame_size_.width - design_size_.width * by.x) / 2,
            (frame_size_.height + design_size_.height * by.y) / 2};
}

Point Screen::toWorld(Point pixel) const {
    return base().inverted()(pixel);
}

Point Screen::toPixel(Point world) const {
    return base()(world);
}

void Screen::setOverlay(Ref<Node> overlay) {
    if (!overlay && !overlay_) return;
    overlay_ = std::move(overlay);
    if (scene_) scene_->setStale();
}

void Screen::draw() {
    if (!scene_) return;
    // Damage outside the visible area is used up here too, without a new picture.
    const Rect damage = scene_->takeDamage().intersection(visibleArea());
    if (damage.isEmpty()) return;
    const int width = static_cast<int>(frame_size_.width), height = static_cast<int>(frame_size_.height);
    if (frame_.width() != width || frame_.height() != height) frame_ = Bitmap(width, height);
    Canvas canvas(frame_, base());
    // Pixels that are touched in part are drawn anew as a whole.
    const double pixel = 1 / std::min(scale().x, scale().y);
    // One pixel is more units where the scale is smaller, hence the minimum above. The second clip
    // keeps the grown part out of the borders.
    canvas.clip(damage.grown(pixel));
    canvas.clip(visibleArea());
    canvas.drawTogether([&] {
        canvas.fill(visibleArea(), {0, 0, 0});
        scene_->render(canvas);
        if (overlay_) overlay_->render(canvas);
    });
    ++frames_drawn_;
}

}
