#pragma once

#include "platform/graphics/texture.h"
#include "platform/scene/node.h"

namespace quest {

/// A box that a tap ticks and clears.
class CheckBox : public Node {
public:
    CheckBox(Image box = {}, Image mark = {});

    void setImages(Image box, Image mark);
    void setSelected(bool selected);
    bool isSelected() const { return selected_; }
    /// Only for taps.
    std::function<void(bool selected)> on_change;

protected:
    void touched(Touch& touch) override;
    void draw(Canvas& canvas) override;

private:
    Image box_, mark_;
    bool selected_ = false;
};

}
