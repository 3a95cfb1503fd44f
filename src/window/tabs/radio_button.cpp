/*
 * Builds a button from a background sprite, a mark over it and a text label, and works out its
 * size and their places from the sizes of these parts. loadAllTextures makes the parts, for the
 * constructor too, and ends with a layout and a hidden mark. The fields for paths, text, direction
 * and font size are what a rebuild falls back on. Whether the button is selected is kept nowhere
 * but in the visibility of the mark.
 */
#include "window/tabs/radio_button.h"

#include "core/modules.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"

namespace quest {

namespace {

// Given to the background at every build, so a scale from setBgScale lasts until the next
// loadAllTextures.
constexpr double BACKGROUND_SCALE = 0.8;

/// Of the text of a greyed button.
Colour greyedText() {
    // Entry 3 of the colour table; without the table a middle grey stands in.
    const Table* colours = config("Color4");
    return colours ? fromValue<Colour>(colours->get(3)) : Colour{127, 127, 127};
}

}

RadioButton::RadioButton(const RadioButtonOptions& options)
    : background_path(options.background), select_path(options.mark), string_label(options.label),
      dir(options.dir), font_size(options.font_size), font_offset(options.gap) {
    setTouchEnabled(true);
    if (options.parent) options.parent->addChild(this);
    loadAllTextures();
}

void RadioButton::DeleteMe() {
    removeAllChildren();
    removeFromParent();
}

void RadioButton::loadAllTextures(std::optional<std::string> new_background, std::optional<std::string> mark,
                                  std::optional<std::string> text, std::optional<RadioButtonDir> new_dir) {
    // An argument left out falls back on its field, and one that is given is stored there for
    // later builds. With only a text given, both images keep their paths, yet all three parts are
    // made anew.
    background_path = new_background.value_or(background_path);
    select_path = mark.value_or(select_path);
    string_label = text.value_or(string_label);
    dir = new_dir.value_or(dir);
    // Without this a second call would leave the old parts on the node under the new ones.
    for (Node* old : std::initializer_list<Node*>{background.get(), select_icon.get(), label.get()})
        doRemoveFromParent(old);
    background = createSprite({.image = background_path, .parent = this});
    background->setScale(BACKGROUND_SCALE);
    select_icon = createSprite({.image = select_path, .parent = this});
    label = createWithSystemFont(string_label, build().DEFAULT_FONT, font_size);
    // Left edge, middle height: the x that adjustContentSize gives the label is where its text
    // begins.
    label->setAnchor({0, 0.5});
    addChild(label.get());
    adjustContentSize();
    // The new mark has to be hidden, or a rebuilt button would count as selected.
    setSelected(false);
}

void RadioButton::adjustContentSize() {
    // The label is made after both sprites, so once it is there all three can be measured.
    if (!label) return;
    const Size below = background->contentSize(), mark = select_icon->contentSize(),
               text = label->contentSize();
    const double icon_width = std::max(below.width, mark.width);
    const double height = std::max({below.height, mark.height, text.height});
    setContentSize({icon_width + text.width / 2 + font_offset, height});

    // With RIGHT, images 30 wide and a gap of 10, the images are centred at x = 15 and the text
    // begins at 40. With LEFT the text begins at 0.
    const bool is_right = dir == RadioButtonDir::RIGHT;
    const Point icon = {is_right ? icon_width / 2 : text.width / 2 + font_offset + icon_width / 2,
                        height / 2};
    background->setPosition(icon);
    select_icon->setPosition(icon);
    label->setPosition({is_right ? icon_width + font_offset : 0, height / 2});
}

void RadioButton::setSelected(bool selected) {
    if (select_icon) select_icon->setVisible(selected);
}

void RadioButton::setString(std::string_view text) {
    // Kept so that a later build without a text shows this one again.
    string_label = text;
    if (label) label->setText(text);
    adjustContentSize();
}

void RadioButton::setBackground(std::string_view image) {
    // background_path stays as it is: it names a sheet frame, and a later build goes back to it.
    loadSpriteTexture(background.get(), image, LOADTEXT_TYPE);
    adjustContentSize();
}

void RadioButton::setSelectIcon(std::string_view image) {
    loadSpriteTexture(select_icon.get(), image, LOADTEXT_TYPE);
    adjustContentSize();
}

void RadioButton::setBgScale(double x, double y) {
    if (background) background->setScale(x, y);
}

void RadioButton::setFontSize(double size) {
    font_size = size;
    if (label) label->setFontSize(size);
}

void RadioButton::setTitleColor(Colour colour) {
    // Remembered because setGrayAndUnClick paints over the label's colour and needs this one to
    // restore it.
    font_color4 = colour;
    if (label) label->setTextColour(colour);
}

void RadioButton::setTitlePosition(Point position) {
    // Holds until the next adjustContentSize, which a new text or image brings about.
    if (label) label->setPosition(position);
}

void RadioButton::enableOutline(Colour colour, double width) {
    if (label) label->setOutline(colour, width);
}

void RadioButton::setEnabled(bool enabled) {
    // The node's own flag is set here as well; setGrayAndUnClick leaves it alone.
    Node::setEnabled(enabled);
    setTouchEnabled(enabled);
    setChildUnEnabled(!enabled, this);
}

void RadioButton::setGrayAndUnClick(bool grey) {
    setChildUnEnabled(grey, this);
    setTouchEnabled(!grey);
    // The grey goes straight to the label, past setTitleColor, so font_color4 still holds the
    // title's colour: a red title turns grey and then red again.
    if (!label) return;
    if (grey)
        label->setTextColour(greyedText());
    else if (font_color4)
        label->setTextColour(*font_color4);
}

void publishRadioButton(Names& names) {
    // The numbers must match those of the enum in the header, which start at 1.
    names.set("RadioButtonDir", Table::record({{"LEFT", 1}, {"RIGHT", 2}}));
    names.type<RadioButton, Node>("RadioButton")
        .constructor<RadioButtonOptions>()
        .field("background_path", &RadioButton::background_path)
        .field("select_path", &RadioButton::select_path)
        .field("string_label", &RadioButton::string_label)
        .field("dir", &RadioButton::dir)
        .field("font_size", &RadioButton::font_size)
        .field("font_offset", &RadioButton::font_offset)
        .field("font_color4", &RadioButton::font_color4)
        .field("background", &RadioButton::background)
        .field("select_icon", &RadioButton::select_icon)
        .field("label", &RadioButton::label)
        .field("name", &RadioButton::lookup_name)
        .property("parent_wnd", &Node::parent)
        .property("isEnabled", [](Node&) { return Value(makeFunction(&Node::isEnabled)); }) // here a method
        .method("loadAllTextures", &RadioButton::loadAllTextures)
        .method("adjustContentSize", &RadioButton::adjustContentSize)
        .method("setString", &RadioButton::setString)
        .method("setBackground", &RadioButton::setBackground)
        .method("setSelectIcon", &RadioButton::setSelectIcon)
        .method("setBgScale", &RadioButton::setBgScale)
        .method("setSelected", &RadioButton::setSelected)
        .method("isSelected", &RadioButton::isSelected)
        .method("getLabel", &RadioButton::getLabel)
        .method("getSelectIcon", &RadioButton::getSelectIcon)
        .method("setFontSize", &RadioButton::setFontSize)
        .method("setTitleColor", &RadioButton::setTitleColor)
        .method("setTitlePosition", &RadioButton::setTitlePosition)
        .method("enableOutline", &RadioButton::enableOutline)
        .method("setName", &RadioButton::setName)
        .method("getName", &RadioButton::getName)
        .method("setEnabled", &RadioButton::setEnabled)
        .method("setGrayAndUnClick", &RadioButton::setGrayAndUnClick)
        .method("setChildUnEnabled",
                [](RadioButton&, bool grey, Node* node) { setChildUnEnabled(grey, node); })
        .method("DeleteMe", &RadioButton::DeleteMe);
}

}
