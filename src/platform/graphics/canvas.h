#pragma once

#include "platform/graphics/stroke.h"

namespace quest {

/// A picture for one place of a canvas.
struct Layer {
    Bitmap bitmap;
    int left = 0, top = 0; // its first pixel on the target

    PixelBox box() const { return {left, top, left + bitmap.width(), top + bitmap.height()}; }
};

/// Draws into a bitmap. Points and sizes are those of the space that was entered last.
class Canvas {
public:
    /// The base maps world space to pixels, whose rows count from the top.
    Canvas(Bitmap& target, const Transform& base);

    // How things are drawn from now on, until the enclosing Saved ends.
    /// Enters the space that the transform maps to world space.
    void enter(const Transform& to_world);
    /// Enters a space inside the one that was entered last.
    void enterInner(const Transform& to_outer) { state_.to_pixels = state_.to_pixels * to_outer; }
    /// What follows is multiplied by the colour and the opacity, 0 to 255.
    void setTint(Colour tint) { state_.tint = tint; }
    Colour tint() const { return state_.tint; }
    /// Adds light instead of covering what lies below.
    void setAdditive(bool additive) { state_.additive = additive; }
    /// Keeps what follows inside the upright rectangle around this one.
    void clip(const Rect& area);
    void clip(std::span<const Point> polygon);
    /// Keeps what follows where a layer shows anything at all, or where it doesn't.
    void clip(const Layer& stencil, bool inverted = false);

    /// Draws a part of the image, in its pixels from the top left, over the area.
    void draw(const Bitmap& image, const Rect& part, const Rect& area);
    void draw(const Bitmap& image, const Rect& area);
    void fill(const Rect& area, Colour colour);
    void fill(std::span<const Point> polygon, Colour colour);
    void line(Point from, Point to, double width, Colour colour);

    /// Brings all of a drawing onto the target at its end, but for what later parts of it hide.
    void drawTogether(const std::function<void()>& drawing);
    /// Draws on a layer of its own, as large as what can be seen of the area, instead of on the target. The
    /// entered space is the world of that drawing.
    Layer drawApart(const Rect& area, const std::function<void(Canvas&)>& drawing) const;
    /// Whether this is the canvas of such a layer.
    bool isApart() const { return is_apart_; }
    /// Lays it over the target, where it was drawn for.
    void draw(const Layer& layer);

    /// How many pixels a unit of the entered space takes up: text is best drawn at that size.
    double pixelScale() const;
    bool isVisible(const Rect& area) const;
    const Transform& base() const { return base_; }

    class Saved;

private:
    struct State {
        Transform to_pixels;
        Colour tint;
        bool additive = false;
        PixelBox clip;
        std::shared_ptr<const Mask> mask;
    };

    PixelBox whole() const { return {0, 0, target_.width(), target_.height()}; }
    PixelBox pixelBox(const Rect& area) const;
    PixelBox covered(const Rect& area) const { return state_.clip.intersection(pixelBox(area)); }
    void clip(Mask mask);
    std::vector<Point> toPixels(std::span<const Point> polygon) const;
    PixelBox around(std::span<const Point> pixels) const;
    /// With the tint, inside the mask.
    void put(Stroke stroke);

    Bitmap& target_;
    Transform base_;
    bool is_apart_ = false;
    State state_;
    std::optional<std::vector<Stroke>> gathered_; // while drawing together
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
