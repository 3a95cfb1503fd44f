#pragma once

#include "platform/nodes/label.h"
#include "platform/nodes/sprite.h"

namespace quest {

/// On which side of the mark the label stands.
enum class RadioButtonDir { LEFT = 1, RIGHT };

struct RadioButtonOptions {
    Node* parent = nullptr;
    /// Frames of a sprite sheet.
    std::string background, mark;
    std::string label;
    /// Between mark and label.
    double gap = 10;
    RadioButtonDir dir = RadioButtonDir::RIGHT;
    double font_size = 25;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("background", background), visit("mark", mark), visit("label", label);
        visit("gap", gap), visit("dir", dir), visit("font_size", font_size);
    }
};

/// A mark that is there or not, with a label beside it. A tap changes nothing by itself: the owner installs
/// what it does, and so makes a check box of it or one of a group.
class RadioButton : public Node {
public:
    explicit RadioButton(const RadioButtonOptions& options = {});
    void DeleteMe();

    void setSelected(bool selected);
    bool isSelected() const { return select_icon && select_icon->isVisible(); }

    /// Each lays the button out anew.
    void setString(std::string_view text);
    /// Images in files of their own.
    void setBackground(std::string_view image);
    void setSelectIcon(std::string_view image);
    void adjustContentSize();
    /// New parts in place of those before; what is left out stays as it was.
    void loadAllTextures(std::optional<std::string> background = std::nullopt,
                         std::optional<std::string> mark = std::nullopt,
                         std::optional<std::string> text = std::nullopt,
                         std::optional<RadioButtonDir> dir = std::nullopt);

    // These leave the layout alone.
    void setBgScale(double x, double y);
    void setFontSize(double size);
    void setTitleColor(Colour colour);
    void setTitlePosition(Point position);
    void enableOutline(Colour colour, double width);

    /// A disabled button is grey.
    void setEnabled(bool enabled) override;
    void setGrayAndUnClick(bool grey);

    Label* getLabel() const { return label.get(); }
    Sprite* getSelectIcon() const { return select_icon.get(); }
    /// By which a group finds the button: a text or a number.
    void setName(const Value& name) { lookup_name = name; }
    const Value& getName() const { return lookup_name; }

    std::string background_path, select_path, string_label;
    RadioButtonDir dir;
    double font_size, font_offset;
    std::optional<Colour> font_color4;
    Value lookup_name;
    Handle<Sprite> background, select_icon;
    Handle<Label> label;
};

void publishRadioButton(Names& names);

}
