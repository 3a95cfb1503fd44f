/*
 * Builds a button from a node that holds a platform Button and, beside it, captions and a red
 * point. The node carries the scale and the listeners' state, while btn inside draws the state
 * images and takes the touches. Text, image and rich captions are made on first use and take
 * turns, one shown at a time. Font size and colours that are set before the text label exists are
 * kept for it, which createButton relies on. DeleteMe removes the parts, so the methods test for
 * them before use.
 */
#include "window/widgets/custom_button.h"

#include "runtime/helpers/buttons.h"
#include "runtime/helpers/node_filters.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr int LABEL_ORDER = 10;
// Out of 255, so about 55 percent.
constexpr int CASCADED_OPACITY = 140;

}

CustomButton::CustomButton(const CustomButtonOptions& options)
    : load_type(options.load_type), font(options.font) {
    setAnchor({0.5, 0.5});
    setCascadeOpacity(true);
    if (options.parent) options.parent->addChild(this);
    const auto button = make<Button>();
    addChild(button);
    btn = button;
    ButtonImages images = options.images;
    // setBtnStateImg does nothing without a pressed image, so the normal one stands in. If that is
    // empty too, the button starts without images and without a size.
    if (images.pressed.empty()) images.pressed = images.normal;
    setBtnStateImg(images);
}

void CustomButton::DeleteMe() {
    is_open = false;
    removeAllChildren();
    removeFromParent();
}

void CustomButton::exited() {
    // The touch listener reads this, and leaves out the press effect from now on.
    is_open = false;
    runHook(*this, onExit, "onExit");
}

void CustomButton::setBtnStateImg(const ButtonImages& images) {
    // If either is missing, the old images and names stay. loadTextures is less strict and takes
    // the normal image for a missing pressed one, but it neither notes the names nor changes the
    // size.
    if (images.normal.empty() || images.pressed.empty()) return;
    normal_res = images.normal;
    press_res = images.pressed;
    disable_res = images.disabled;
    loadTextures(images);
    if (btn) setSize(btn->imageSize());
}

void CustomButton::loadTextures(const ButtonImages& images) {
    if (images.normal.empty() || !btn) return;
    btn->setImages(findImage(images.normal, load_type),
                   findImage(images.pressed.empty() ? images.normal : images.pressed, load_type),
                   findImage(images.disabled, load_type));
}

void CustomButton::setSize(Size size) {
    // Compares with the size before this call, so it has to come before setContentSize. From 100
    // by 50, a change to 120 by 50 turns slicing on, while 80 by 60 leaves it as it was.
    if (btn && size.width >= contentSize().width && size.height >= contentSize().height)
        btn->setNineSlice(true, cap_insets_);
    setBtnSize(size);
    setContentSize(size);
    // The text and image captions go back to the middle, so an offset has to be set again after a
    // resize. The rich caption and the red point stay where they are.
    if (btn_image_label) btn_image_label->setPosition(middle());
    if (btn_label) btn_label->setPosition(middle());
    if (btn) btn->setPosition(middle());
}

void CustomButton::setBtnSize(std::optional<Size> size) {
    // The node keeps its own size, and the captions their places.
    if (btn && size) btn->setContentSize(*size);
}

void CustomButton::setCapInsets(const Rect& centre) {
    // Kept for setSize, which passes the same insets when it turns slicing on.
    cap_insets_ = centre;
    if (btn) btn->setNineSlice(true, centre);
}

void CustomButton::showCaption(Node* caption) {
    // Hidden captions are kept, so going back to one needs no new node.
    for (Node* each : std::initializer_list<Node*>{btn_label.get(), btn_image_label.get(), rich_label.get()})
        if (each) each->setVisible(each == caption);
}

void CustomButton::setBtnLabel(std::string_view text, std::optional<std::string> caption_font) {
    // The font is chosen once, when the label is made; a caption_font in a later call has no
    // effect. Of the kept colours, font_color4 goes before font_color.
    if (!btn_label) {
        if (!font_size) font_size = 20;
        btn_label = createLabel({.font_size = *font_size,
                                 .x = middle().x,
                                 .y = middle().y + 1,
                                 .parent = this,
                                 .anchor = {0.5, 0.5},
                                 .font = caption_font.value_or(font)});
        btn_label->setOrder(LABEL_ORDER);
        if (font_color4)
            btn_label->setTextColour(*font_color4);
        else if (font_color)
            btn_label->setColour(*font_color);
    }
    showCaption(btn_label.get());
    btn_label->setText(text);
}

void CustomButton::setImageLabel(std::string_view image, double scale, int image_load_type) {
    if (!btn_image_label) {
        btn_image_label = createImage({.parent = this, .x = middle().x, .y = middle().y});
        // Later calls change the image but keep this first scale.
        btn_image_label->setScale(scale);
    }
    showCaption(btn_image_label.get());
    btn_image_label->setImage(findImage(image, image_load_type));
}

void CustomButton::setRichText(const RichCaption& caption) {
    // Font size, colour, anchor and width come from the first caption; later calls change the text
    // and its place. Without a max_width the limit is the width that the button has at that time.
    if (!rich_label) {
        const auto made = createRichLabel({.font_size = caption.font_size,
                                           .colour = caption.colour,
                                           .anchor = caption.anchor,
                                           .line_spacing = 5,
                                           .max_width = caption.max_width.value_or(contentSize().width)});
        addChild(made);
        rich_label = made;
    }
    showCaption(rich_label.get());
    rich_label->setString(caption.text);
    const Size size = rich_label->getSize();
    // Measured after the text is set, since the size depends on it. A text of 80 by 20 is put 40
    // to the left of the middle and 11 above it, which suits an anchor at its upper left corner.
    rich_label->setPosition({middle().x - size.width / 2, middle().y + size.height / 2 + 1});
}

void CustomButton::setLabelColor(Colour colour) {
    // Kept for a label that is made later, as in the two setters below.
    font_color = colour;
    if (btn_label) btn_label->setColour(colour);
}

void CustomButton::setBtnLableColor(Colour colour) {
    font_color4 = colour;
    if (btn_label) btn_label->setTextColour(colour);
}

void CustomButton::setLabelSize(double size) {
    font_size = size;
    if (btn_label) btn_label->setFontSize(size);
}

void CustomButton::setLabelPosition(Point position) {
    // Moves the caption that is showing. A hidden one keeps its old place, and the rich one has
    // setRichLabelPosition.
    for (Node* caption : std::initializer_list<Node*>{btn_label.get(), btn_image_label.get()})
        if (caption && caption->isVisible()) caption->setPosition(position);
}

void CustomButton::setOffsetPos(double x, double y) {
    setLabelPosition(middle() + Point{x, y});
}

void CustomButton::setRichLabelPosition(Point position) {
    if (rich_label) rich_label->setPosition(position);
}

void CustomButton::enableOutline(Colour colour, double width) {
    // The outline isn't kept for later, so the label has to exist before this call.
    if (btn_label) btn_label->setOutline(colour, width);
}

void CustomButton::addTouchEventListener(TouchCallback callback, bool no_press_effect) {
    if (!btn) return;
    // Takes the place of an earlier listener. With an empty callback the press effect and the
    // sound still work.
    btn->on_touch = whileAlive(
        this, [this, callback = std::move(callback), no_press_effect](Node& sender, const Touch& touch) {
            if (is_open && !no_press_effect) customClickAction(this, touch, btn_scale);
            if (callback) callback(sender, touch);
            // Comes after the callback, which can thus set is_other_sound to keep this sound out.
            if (touch.phase == Touch::ENDED && !is_other_sound) playButtonSound2();
        });
}

void CustomButton::setTouchEnabled(bool enabled) {
    if (btn) btn->setTouchEnabled(enabled);
}

void CustomButton::setEnabled(bool enabled) {
    if (btn) btn->setEnabled(enabled);
}

void CustomButton::setBright(bool bright) {
    if (btn) btn->setBright(bright);
}

void CustomButton::setGrayAndUnClick(bool grey, const GreyOptions& options) {
    setChildUnEnabled(grey, this);
    // This method gives the touches back only if the call that ends the grey has stops_touches set
    // to TRUE as well.
    if (options.stops_touches == TRUE) setTouchEnabled(!grey);
    if (!btn_label) return;
    // Ending the grey brings back the kept colours, including those set in the meantime. Without a
    // font_color4 the text gets the default Colour.
    btn_label->setTextColour(grey ? options.colour.rgba() : font_color4.value_or(Colour()));
    if (!grey && font_color) btn_label->setColour(*font_color);
}

void CustomButton::showRedPoint(bool shown, const ButtonRedPoint& point) {
    // Made even if it is to stay hidden, because showRedNumber puts its label into it.
    if (!red_point)
        red_point = createSprite(
            {.image = PathTool::getResFrame("mainui", "mainui_1009"), .parent = this, .anchor = Point{1, 1}});
    showRedNumber(point.number);
    // The upper right corner of the point lies here: at (120, 50) on a button of 120 by 50, unless
    // x or y is given.
    red_point->setPosition({point.x.value_or(contentSize().width), point.y.value_or(contentSize().height)});
    red_point->setVisible(shown);
}

void CustomButton::showRedNumber(double number) {
    // The label is made for the first number above 0. At 0 or below it is hidden and keeps its old
    // text.
    if (number > 0 && !red_num) {
        const Size point = red_point->contentSize();
        red_num = createLabel({.x = point.width / 2 - 1,
                               .y = point.height / 2 + 2,
                               .parent = red_point.get(),
                               .anchor = {0.5, 0.5}});
    }
    if (!red_num) return;
    red_num->setVisible(number > 0);
    if (number > 0) red_num->setText(toText(number));
}

void CustomButton::setCascade(bool cascade) {
    setCascadeOpacity(cascade);
    setOpacity(cascade ? CASCADED_OPACITY : 255);
}

void CustomButton::setScale(double scale) {
    if (btn_scale == scale) return;
    btn_scale = scale;
    // Names the base class, since a plain setScale would call this method again.
    Node::setScale(scale);
}

void CustomButton::setBtnPosition(std::optional<Point> position) {
    if (!btn) return;
    const Size size = btn->contentSize();
    // Without a position it is half its own size: (28, 25) for a button of 56 by 50.
    btn->setPosition(position.value_or(Point{size.width / 2, size.height / 2}));
}

Ref<CustomButton> createButton(const CreateButtonOptions& options) {
    const auto button =
        make<CustomButton>(CustomButtonOptions{.parent = options.parent,
                                               .images = {options.normal, options.pressed, options.disabled},
                                               .load_type = options.load_type,
                                               .font = options.font});
    button->setLabelSize(options.font_size);
    button->setBtnLableColor(options.colour.rgba());
    button->setBtnLabel(options.label);
    button->setPosition({options.x, options.y});
    if (options.size) button->setSize(*options.size);
    // Has to follow setSize, which puts the label back in the middle.
    button->setOffsetPos(2, 2);
    return button;
}

void publishCustomButton(Names& names) {
    auto type = names.type<CustomButton, Node>("CustomButton");
    publishNodeMethods(type);
    publishHook(type, "onEnter", &CustomButton::onEnter);
    publishHook(type, "onExit", &CustomButton::onExit);
    type.constructor<CustomButtonOptions>()
        .property("parent_wnd", &Node::parent)
        .property("layout", [](CustomButton& button) { return &button; })
        .property("isVisible", [](Node&) { return Value(makeFunction(&Node::isVisible)); }) // here a method
        .field("btn", &CustomButton::btn)
        .field("normal_res", &CustomButton::normal_res)
        .field("press_res", &CustomButton::press_res)
        .field("disable_res", &CustomButton::disable_res)
        .property("load_type", [](CustomButton& button) { return button.load_type; })
        .field("btn_scale", &CustomButton::btn_scale)
        .field("is_other_sound", &CustomButton::is_other_sound)
        .field("is_open", &CustomButton::is_open)
        .field("font_size", &CustomButton::font_size)
        .field("font_color", &CustomButton::font_color)
        .field("font_color4", &CustomButton::font_color4)
        .field("btn_label", &CustomButton::btn_label)
        .field("btn_image_label", &CustomButton::btn_image_label)
        .field("rich_label", &CustomButton::rich_label)
        .field("red_point", &CustomButton::red_point)
        .field("red_num", &CustomButton::red_num)
        .method("setBtnStateImg", &CustomButton::setBtnStateImg)
        .method("loadTextures", &CustomButton::loadTextures)
        .method("setSize", &CustomButton::setSize)
        .method("setBtnSize", &CustomButton::setBtnSize)
        .method("setCapInsets", &CustomButton::setCapInsets)
        .method("getSize", &CustomButton::getSize)
        .method("setBtnLabel", &CustomButton::setBtnLabel)
        .method("setImageLabel",
                [](CustomButton& button, std::string_view image, std::optional<double> scale,
                   std::optional<int> load_type) {
                    button.setImageLabel(image, scale.value_or(1), load_type.value_or(LOADTEXT_TYPE));
                })
        .method("setRichText", &CustomButton::setRichText)
        .method("setLabelColor", &CustomButton::setLabelColor)
        .method("setBtnLableColor", &CustomButton::setBtnLableColor)
        .method("setLabelSize", &CustomButton::setLabelSize)
        .method("setLabelPosition", &CustomButton::setLabelPosition)
        .method("setOffsetPos", &CustomButton::setOffsetPos)
        .method("setRichLabelPosition", &CustomButton::setRichLabelPosition)
        .method("enableOutline", &CustomButton::enableOutline)
        .method("getLabel", &CustomButton::getLabel)
        .method("getImageLabel", &CustomButton::getImageLabel)
        .method("addTouchEventListener", &CustomButton::addTouchEventListener)
        .method("playSound", &CustomButton::playSound)
        .method("setTouchEnabled", &CustomButton::setTouchEnabled)
        .method("setEnabled", &CustomButton::setEnabled)
        .method("setBright", &CustomButton::setBright)
        .method("setGrayAndUnClick", &CustomButton::setGrayAndUnClick)
        .method("showRedPoint", &CustomButton::showRedPoint)
        .method("setCascade", &CustomButton::setCascade)
        .method("setScale", [](CustomButton& button, double scale) { button.setScale(scale); })
        .method("setRotation",
                [](CustomButton& button, double degrees) {
                    // Turns btn alone; the captions are children of the node and stay as they are.
                    if (button.btn) button.btn->setRotation(degrees);
                })
        .method("setName",
                [](CustomButton& button, std::string_view name) {
                    if (button.btn) button.btn->setName(name);
                })
        .method("getButton", &CustomButton::getButton)
        .method("setBtnPosition", &CustomButton::setBtnPosition)
        .method("DeleteMe", &CustomButton::DeleteMe);
    names.function("createButton", createButton);
}

}
