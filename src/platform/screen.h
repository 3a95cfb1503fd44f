#pragma once

#include "platform/bitmap.h"
#include "platform/scene.h"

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
    /// World space is measured in units of the design.
    void setDesignSize(Size size, ScalePolicy policy);
    Size designSize() const { return design_size_; }
    /// The part of world space that can be seen.
    Rect visibleArea() const;
    Point toWorld(Point pixel) const;

    /// Draws the scene if anything in it has changed.
    void draw();
    /// The picture drawn last.
    const Bitmap& frame() const { return frame_; }

private:
    Point scale() const;
    /// From world space to the pixels of the frame.
    Transform base() const;

    Ref<Scene> scene_;
    Size frame_size_ = {720, 1280};
    Size design_size_ = {720, 1280};
    ScalePolicy policy_ = ScalePolicy::EXACT_FIT;
    Bitmap frame_;
};

inline Screen& theScreen() {
    return Game::current().the<Screen>();
}

}
