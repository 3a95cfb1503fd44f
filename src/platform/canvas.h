#pragma once

#include "platform/bitmap.h"

#include <span>
#include <vector>

namespace quest {

/// Draws into a bitmap. Points and sizes are those of the space that was entered last.
class Canvas {
public:
    /// The base maps world space to pixels, whose rows count from the top.
    Canvas(Bitmap& target, const Transform& base);

    // How things are drawn from now on, until the enclosing Saved ends.
    /// Enters the space that the transform maps to world space.
    void enter(const Transform& to_world);
    /// What follows is multiplied by the colour and the opacity, 0 to 255.
    void setTint(Colour tint) { state_.tint = tint; }
    Colour tint() const { return state_.tint; }
    /// Adds light instead of covering what lies below.
    void setAdditive(bool additive) { state_.additive = additive; }
    /// Keeps what follows inside the upright rectangle around this one.
    void clip(const Rect& area);
    void clip(std::span<const Point> polygon);
    /// Keeps what follows where the stencil, a picture of the whole target, covers more than the threshold, 0
    /// to 1.
    void clip(const Bitmap& stencil, double threshold, bool inverted = false);

    /// Draws a part of the image, in its pixels from the top left, over the area.
    void draw(const Bitmap& image, const Rect& part, const Rect& area);
    void draw(const Bitmap& image, const Rect& area);
    void fill(const Rect& area, Colour colour);
    void fill(std::span<const Point> polygon, Colour colour);
    void line(Point from, Point to, double width, Colour colour);

    /// How many pixels a unit of the entered space takes up: text is best drawn at that size.
    double pixelScale() const;
    bool isVisible(const Rect& area) const;
    Bitmap& target() { return target_; }
    const Transform& base() const { return base_; }

    class Saved;

private:
    /// A range of pixels, without the last row and column.
    struct Box {
        int left, top, right, bottom;
        bool isEmpty() const { return left >= right || top >= bottom; }
    };
    using Mask = std::vector<uint8_t>; // one byte a pixel of the target
    struct State {
        Transform to_pixels;
        Colour tint;
        bool additive = false;
        Box clip;
        std::shared_ptr<const Mask> mask;
    };

    Box covered(const Rect& area) const;
    void narrowMask(Mask mask);
    /// Hands each row of the polygon's box its coverage.
    template<class Row>
    void scan(std::span<const Point> polygon, const Row& row);
    /// Brings a run of pixels onto the target; it may be changed on the way.
    void put(int x, int y, int count, uint32_t* pixels);

    Bitmap& target_;
    Transform base_;
    State state_;
    std::vector<uint32_t> run_;
};

/// Brings back the canvas's ways of drawing at the end of its scope.
class Canvas::Saved {
public:
    explicit Saved(Canvas& canvas) : canvas_(canvas), state_(canvas.state_) {}
    ~Saved() { canvas_.state_ = std::move(state_); }
    Saved(const Saved&) = delete;
    Saved& operator=(const Saved&) = delete;

private:
    Canvas& canvas_;
    State state_;
};

}
