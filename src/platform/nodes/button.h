#pragma once

#include "platform/graphics/texture.h"
#include "platform/nodes/label.h"

namespace quest {

/// A picture to tap, with a caption if it is given one.
class Button : public Node {
public:
    explicit Button(Image normal = {}, Image pressed = {}, Image disabled = {});

    /// Without one of its own, the pressed button keeps the normal picture and the disabled one shows it in
    /// grey.
    void setImages(Image normal, Image pressed = {}, Image disabled = {});
    /// The other two stay.
    void setNormalImage(Image normal) { setImages(std::move(normal), pressed_, disabled_); }
    Size imageSize() const { return normal_.size(); }
    /// A size of the button's own; without one it follows its picture.
    void setContentSize(Size size) override;
    /// Whether a button of another size than its picture stretches only the picture's centre.
    void setNineSlice(bool nine_slice, std::optional<Rect> centre = std::nullopt);

    /// The caption in the middle of the button, made when it is first asked for.
    Label& title();

    void setEnabled(bool enabled) override;
    /// Shows the button as if it were on or off.
    void setBright(bool bright);
    bool isBright() const { return bright_; }

protected:
    void touched(Touch& touch) override;
    void draw(Canvas& canvas) override;

private:
    void resize(Size size);
    void showState();

    Image normal_, pressed_, disabled_;
    bool nine_slice_ = false;
    std::optional<Rect> centre_;
    Ref<Label> title_;
    bool sized_ = false;
    bool bright_ = true;
    bool is_pressed_ = false;
};

}
