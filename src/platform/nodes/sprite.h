#pragma once

#include "platform/graphics/texture.h"
#include "platform/scene/node.h"

namespace quest {

/// A picture, anchored at its centre.
class Sprite : public Node {
public:
    explicit Sprite(Image image = {});

    /// The sprite takes the size of the image, unless it is a nine-slice one that has a size already.
    void setImage(Image image);
    const Image& image() const { return image_; }

    /// Whether a sprite of another size than its image stretches only the image's centre, see
    /// Image::drawStretched.
    void setNineSlice(bool nine_slice, std::optional<Rect> centre = std::nullopt);
    bool isNineSlice() const { return nine_slice_; }
    const std::optional<Rect>& centre() const { return centre_; }

protected:
    void draw(Canvas& canvas) override;

private:
    Image image_;
    bool nine_slice_ = false;
    std::optional<Rect> centre_;
};

}
