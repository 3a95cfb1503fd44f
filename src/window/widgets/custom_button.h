#pragma once

#include "core/hook.h"
#include "platform/nodes/button.h"
#include "platform/scene/touch.h"
#include "runtime/helpers/factories.h"
#include "window/node_methods.h"
#include "window/rich_text/rich_label.h"

namespace quest {

/// The images of a button; without one of its own the pressed button shows the normal one.
struct ButtonImages {
    std::string normal, pressed, disabled;
    template<class Visit>
    void members(Visit&& visit) {
        visit("normal", normal), visit("pressed", pressed), visit("disabled", disabled);
    }
};

struct CustomButtonOptions {
    Node* parent = nullptr;
    ButtonImages images;
    int load_type = LOADTEXT_TYPE_PLIST;
    /// Of the text caption.
    std::string font = build().DEFAULT_FONT;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), images.members(visit);
        visit("load_type", load_type), visit("font", font);
    }
};

struct RichCaption {
    std::string text;
    double font_size = 20;
    PaletteColour colour;
    /// Without one, the width of the button.
    std::optional<double> max_width;
    Point anchor = {0, 1};
    template<class Visit>
    void members(Visit&& visit) {
        visit("text", text), visit("font_size", font_size), visit("colour", colour);
        visit("max_width", max_width), visit("anchor", anchor);
    }
};

struct GreyOptions {
    /// TRUE: a grey button can't be tapped either.
    int stops_touches = TRUE;
    /// Of the text while it is grey.
    PaletteColour colour;
    template<class Visit>
    void members(Visit&& visit) {
        visit("stops_touches", stops_touches), visit("colour", colour);
    }
};

struct ButtonRedPoint {
    /// Of its upper right corner, which lies in that of the button otherwise.
    std::optional<double> x, y;
    /// Stands on it if it is above 0.
    double number = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("x", x), visit("y", y), visit("number", number);
    }
};

/// The button of windows that are built in code: it swells under the finger, clicks, and has one caption,
/// which is a text, an image or a rich text. See `createButton` for the usual one.
class CustomButton : public Node {
public:
    explicit CustomButton(const CustomButtonOptions& options = {});
    void DeleteMe();

    // Images and size.
    /// Takes the size of the normal image. Does nothing unless both a normal and a pressed one are given.
    void setBtnStateImg(const ButtonImages& images);
    /// Keeps the size. Does nothing without a normal image.
    void loadTextures(const ButtonImages& images);
    /// A button that grows stretches the middle of its image only.
    void setSize(Size size);
    /// Only that of the image.
    void setBtnSize(std::optional<Size> size);
    void setCapInsets(const Rect& centre);
    Size getSize() const { return contentSize(); }

    // The caption. Showing one hides the others.
    void setBtnLabel(std::string_view text, std::optional<std::string> font = std::nullopt);
    void setImageLabel(std::string_view image, double scale = 1, int load_type = LOADTEXT_TYPE);
    /// Size, colour, width and anchor are settled at the first call.
    void setRichText(const RichCaption& caption);
    /// Tints the text together with its outline; `setBtnLableColor` colours only the letters.
    void setLabelColor(Colour colour);
    void setBtnLableColor(Colour colour);
    void setLabelSize(double size);
    /// Of the text or the image, whichever shows.
    void setLabelPosition(Point position);
    void setOffsetPos(double x, double y);
    void setRichLabelPosition(Point position);
    void enableOutline(Colour colour, double width);
    Label* getLabel() const { return btn_label.get(); }
    Sprite* getImageLabel() const { return btn_image_label.get(); }

    // Taps.
    using TouchCallback = std::function<void(Node& sender, const Touch& touch)>;
    /// Called for every phase of a touch, before the button clicks.
    void addTouchEventListener(TouchCallback callback, bool no_press_effect = false);
    /// Told true, the button is silent, since its owner plays a sound of its own.
    void playSound(bool is_other = false) { is_other_sound = is_other; }
    void setTouchEnabled(bool enabled);
    void setEnabled(bool enabled) override;
    void setBright(bool bright);
    void setGrayAndUnClick(bool grey, const GreyOptions& options = {});

    void showRedPoint(bool shown, const ButtonRedPoint& point = {});
    /// Lets what lies below shine through, the captions included.
    void setCascade(bool cascade);
    /// Around which the press effect scales.
    void setScale(double scale);
    using Node::setScale;

    void addToParent(Node& parent) { moveToParent(*this, parent); }
    Button* getButton() const { return btn.get(); }
    /// In the middle of the button's size without a place.
    void setBtnPosition(std::optional<Point> position = std::nullopt);

    /// The button enters and leaves the scene.
    Hook<> onEnter, onExit;

    std::string normal_res, press_res, disable_res;
    const int load_type;
    const std::string font;
    double btn_scale = 1;
    bool is_other_sound = false;
    /// Until the button first leaves the scene. Afterwards it no longer swells.
    bool is_open = true;
    std::optional<double> font_size;
    std::optional<Colour> font_color, font_color4;
    Handle<Button> btn;
    Handle<Label> btn_label, red_num;
    Handle<Sprite> btn_image_label, red_point;
    Handle<RichLabel> rich_label;

protected:
    void entered() override { runHook(*this, onEnter, "onEnter"); }
    void exited() override;

private:
    Point middle() const { return {contentSize().width / 2, contentSize().height / 2}; }
    void showCaption(Node* caption);
    void showRedNumber(double number);

    std::optional<Rect> cap_insets_;
};

struct CreateButtonOptions {
    Node* parent = nullptr;
    std::string label;
    double x = 0, y = 0;
    std::optional<Size> size;
    std::string normal;
    double font_size = 30;
    PaletteColour colour;
    std::string pressed, disabled;
    int load_type = LOADTEXT_TYPE_PLIST;
    std::string font = build().DEFAULT_FONT;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("label", label), visit("x", x), visit("y", y), visit("size", size);
        visit("normal", normal), visit("font_size", font_size), visit("colour", colour);
        visit("pressed", pressed), visit("disabled", disabled), visit("load_type", load_type);
        visit("font", font);
    }
};
/// A button with a text:
///
///     createButton({.parent = panel, .label = TI18N("領取"), .x = 300, .y = 60, .normal = "button_yellow"})
///         ->addTouchEventListener([](Node&, const Touch& touch) {
///             if (touch.phase == Touch::ENDED) claim();
///         });
Ref<CustomButton> createButton(const CreateButtonOptions& options);

void publishCustomButton(Names& names);

}
