#pragma once

#include "platform/graphics/bitmap.h"
#include "platform/scene/scene.h"

namespace quest {

/// How the design area is brought onto a frame of another shape.
enum class ScalePolicy {
    EXACT_FIT, // stretched over the whole frame
    FILL_ALL,  // the same, for a design size taken from the frame
    NO_BORDER, // scaled evenly, filling the frame; what reaches beyond it is cut off
    SHOW_ALL,  // scaled evenly, wholly inside the frame, with black borders
};

/// The one view: shows the running scene as a picture in memory, which a window may bring to the desktop.
class Screen : public Object {
public:
    Screen();
    ~Screen() override;

    /// Ends the running scene and starts this one.
    void run(Ref<Scene> scene);
    Scene* scene() const { return scene_.get(); }

    /// The size in pixels of what the player looks at.
    void setFrameSize(Size pixels);
    Size frameSize() const { return frame_size_; }
    /// Whether anybody has said how large the frame is.
    bool hasFrame() const { return has_frame_; }
    /// World space is measured in units of the design.
    void setDesignSize(Size size, ScalePolicy policy);
    Size designSize() const { return design_size_; }
    /// The part of world space that can be seen.
    Rect visibleArea() const;
    /// That part of it which no notch and no rounded corner hides.
    Rect safeArea() const { return safe_area_.value_or(visibleArea()); }
    void setSafeArea(std::optional<Rect> area) { safe_area_ = area; }
    Point toWorld(Point pixel) const;
    Point toPixel(Point world) const;

    /// Drawn over whichever scene runs. It is no part of it: set it again when it has changed.
    void setOverlay(Ref<Node> overlay);

    /// Draws the scene if anything in it has changed.
    void draw();
    /// The picture drawn last.
    const Bitmap& frame() const { return frame_; }
    /// How many were drawn so far.
    uint64_t framesDrawn() const { return frames_drawn_; }

private:
    Point scale() const;
    /// From world space to the pixels of the frame.
    Transform base() const;

    Ref<Scene> scene_;
    Ref<Node> overlay_;
    Size frame_size_ = {720, 1280};
    bool has_frame_ = false;
    Size design_size_ = {720, 1280};
    ScalePolicy policy_ = ScalePolicy::EXACT_FIT;
    std::optional<Rect> safe_area_;

    Bitmap frame_;
    uint64_t frames_drawn_ = 0;
};

inline Screen& theScreen() {
    return Game::current().the<Screen>();
}

}
