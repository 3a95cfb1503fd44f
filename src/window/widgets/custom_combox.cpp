/*
 * Draws a box with an arrow and a menu of rows, and keeps the text in the box in step with the
 * selected row. setComboxArray builds the menu anew, hides it and selects row 1; a tap on the box
 * opens or closes it. Row taps and setComboxArray both go through changeIndexHander, which sets
 * the text, moves the highlight, tells the callback and closes the menu. The menu takes its width
 * and place from the box when it is built, so skin, size, font and callback belong before
 * setComboxArray.
 */
#include "window/widgets/custom_combox.h"

#include "platform/scene/touch.h"
#include "runtime/helpers/buttons.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double ROW_GAP = 10;
constexpr double MENU_MARGIN = 5;
constexpr double OUTLINE_WIDTH = 2;

}

// The size is stored before any image is made, so initComBoxView stretches the background to it
// instead of taking the background's own.
CustomCombox::CustomCombox(const CustomComboxOptions& options)
    : direction(options.direction), combox_size(options.combox_size), button_bg(options.button_bg) {
    setAnchor({0.5, 0.5});
    setCascadeOpacity(true);
    if (options.parent) options.parent->addChild(this);
    if (combox_size) setContentSize(*combox_size);
    if (!options.bg_1.empty() && !options.bg_2.empty()) initComBoxView(options.bg_1, options.bg_2);
    setTouchEnabled(true);
    on_touch = [this](Node&, const Touch& touch) {
        if (touch.phase != Touch::ENDED) return;
        playCloseSound();
        setComboxMenuVisible(!isComboxMenuVisible());
    };
}

// The box.

void CustomCombox::setSkinType(int type) {
    type_index = type;
    initComBoxView(PathTool::getResFrame("common", "common_1048"),
                   PathTool::getResFrame("common", "common_arrow2"));
    combox_bg->setColour({120, 90, 75}); // the frame is light, for dark texts; this one is white
}

void CustomCombox::initComBoxView(const std::string& background, const std::string& arrow) {
    if (combox_bg) combox_bg->removeFromParent();
    if (combox_right) combox_right->removeFromParent();
    combox_bg = createScale9Sprite(background, 0, 0, LOADTEXT_TYPE_PLIST, this);
    combox_right = createScale9Sprite(arrow, 0, 0, LOADTEXT_TYPE_PLIST, this);
    // Without a size the background's own is taken, and setContentSize records it. A first
    // background of 150 x 40 thus fixes the box: a second one of 200 x 50 is squeezed to 150 x 40.
    setContentSize(combox_size.value_or(combox_bg->contentSize()));
}

void CustomCombox::setContentSize(Size size) {
    Node::setContentSize(size);
    combox_size = size;
    if (combox_bg) {
        combox_bg->setContentSize(size);
        combox_bg->setPosition({size.width / 2, size.height / 2});
    }
    // The arrow stands half its width from the right edge: in a box of 200 x 50 an arrow 30 wide
    // goes to 185, 25.
    if (combox_right)
        combox_right->setPosition({size.width - combox_right->contentSize().width / 2, size.height / 2});
}

void CustomCombox::setBg2Show(bool shown) {
    if (combox_right) combox_right->setVisible(shown);
}

// The menu.

void CustomCombox::setFontLabel(double size, std::optional<PaletteColour> colour,
                                std::optional<PaletteColour> outline) {
    // Only stored; createText reads them when the next menu is built. The text in the box is made
    // once and keeps the look of the first setComboxArray.
    font_size = size;
    font_color = colour;
    font_outline = outline;
}

Ref<Label> CustomCombox::createText(std::string_view text) const {
    return createLabel({.font_size = font_size,
                        .text_colour = font_color.value_or(1),
                        .outline_colour = font_outline,
                        .text = std::string(text),
                        .outline_width = OUTLINE_WIDTH,
                        .anchor = {0.5, 0.5}});
}

void CustomCombox::setComboxArray(std::vector<ComboxItem> items, const ComboxMenu& menu) {
    combox_list = std::move(items);
    buildMenu(menu);
    setComboxMenuVisible(false);
    if (!select_label) {
        const auto label = createText("");
        addChild(label);
        select_label = label;
    }
    select_label->setPosition({combox_layout->contentSize().width / 2 - 20, contentSize().height / 2});
    select_label->setText("");
    // Forgotten so that row 1 is reported to the callback even if it was selected in the former
    // list.
    pre_select_index = std::nullopt;
    // Makes a changeIndexHander that is still waiting for its callback drop its row, which belongs
    // to the old list. The call below would count up too, but not for an empty list, where it
    // returns at once.
    ++selections_;
    changeIndexHander(1);
    showIcon(menu.icon, menu.icon_load_type);
}

void CustomCombox::showIcon(const std::string& image, int load_type) {
    if (icon_) icon_->removeFromParent();
    if (image.empty()) return;
    icon_ = createSprite(
        {.image = image, .x = 25, .y = contentSize().height / 2, .parent = this, .load_type = load_type});
    icon_->setScale(0.4);
}

void CustomCombox::buildMenu(const ComboxMenu& menu) {
    if (combox_layout) combox_layout->removeFromParent();
    // Cleared because the new menu gets a highlight only if select_bg is set, while
    // changeIndexHander moves whatever is held here.
    combox_select_bg = nullptr;
    menu_list.clear();
    // The labels are made before the panel, since the widest one may widen the menu and the first
    // one settles the height of all rows.
    std::vector<Ref<Label>> labels;
    double width = menu.width.value_or(contentSize().width);
    for (const ComboxItem& item : combox_list) {
        labels.push_back(createText(item.label));
        width = std::max(width, labels.back()->contentSize().width);
    }
    row_height_ = labels.empty() ? 0 : labels.front()->contentSize().height + ROW_GAP;

    // Three labels 24 high give rows of 34 and a menu of 3 * 34 + 2 * 5 = 112; an empty list
    // leaves just the margins, 10.
    const double height = row_height_ * static_cast<double>(labels.size()) + 2 * MENU_MARGIN;
    const auto panel = make<Layout>(Size{width, height});
    addChild(panel);
    combox_layout = panel;
    const bool opens_upwards = direction == CustomComboxDirection::TOP;
    panel->setPosition({0, opens_upwards ? contentSize().height : -height});
    if (combox_right) combox_right->setScale(1, opens_upwards ? -1 : 1);

    combox_bg_3 = addBackground(menu.background.empty() ? PathTool::getResFrame("common", "common_90005")
                                                        : menu.background,
                                panel->contentSize(), height / 2);
    if (!button_bg.empty())
        for (size_t row = 1; row <= labels.size(); ++row)
            addBackground(button_bg, {width, row_height_}, heightOf(row));
    if (!select_bg.empty()) combox_select_bg = addBackground(select_bg, {width, row_height_}, heightOf(1));
    for (size_t row = 1; row <= labels.size(); ++row) addRow(labels[row - 1], row);
}

Ref<Sprite> CustomCombox::addBackground(const std::string& image, Size size, double y) {
    const auto background =
        createScale9Sprite(image, size.width / 2, y, LOADTEXT_TYPE_PLIST, combox_layout.get());
    background->setContentSize(size);
    return background;
}

void CustomCombox::addRow(const Ref<Label>& label, size_t row) {
    const Size size = {combox_layout->contentSize().width, row_height_};
    const auto item = make<Layout>(size);
    item->setAnchor({0.5, 0.5});
    item->setPosition({size.width / 2, heightOf(row)});
    item->setTouchEnabled(true);
    item->on_touch = whileAlive(this, [this, row](Node&, const Touch& touch) {
        if (touch.phase == Touch::ENDED) changeIndexHander(row);
    });
    label->setPosition({size.width / 2 - 3, size.height / 2});
    item->addChild(label);
    combox_layout->addChild(item);
    menu_list.push_back(item);
}

double CustomCombox::heightOf(size_t row) const {
    // The middle of a row, measured from the bottom of the menu. With a height of 112 and rows of
    // 34, row 1 lies at 112 - 5 - 17 = 90 and row 3 at 112 - 5 - 85 = 22, which leaves the margin
    // of 5 below it.
    return combox_layout->contentSize().height - MENU_MARGIN - row_height_ * (static_cast<double>(row) - 0.5);
}

void CustomCombox::setComboxBgSize(Size size) {
    if (combox_bg_3) combox_bg_3->setContentSize(size);
}

void CustomCombox::setComboxMenuVisible(bool shown) {
    if (!combox_layout) return;
    combox_layout->setVisible(shown);
    combox_layout->setTouchEnabled(shown);
}

void CustomCombox::changeIndexHander(size_t row) {
    // Row 0 has to be turned away too, since row - 1 would wrap round to a huge index. An empty
    // list lets no row through.
    if (row < 1 || row > combox_list.size()) return;
    select_label->setText(combox_list[row - 1].label);
    if (combox_select_bg) combox_select_bg->setPosition({combox_select_bg->position().x, heightOf(row)});
    const int selection = ++selections_;
    // The callback is copied so that it may replace click_call_back while it runs. An empty
    // pre_select_index differs from every row, so the first selection is reported.
    if (const auto callback = click_call_back; callback && pre_select_index != row) callback(row);
    // If the callback of row 3 selects row 2, the inner call raises the count from 5 to 6 and
    // records 2; the outer one still holds 5 and leaves that alone.
    if (selection == selections_) pre_select_index = row;
    setComboxMenuVisible(false);
}

void publishCustomCombox(Names& names) {
    names.set("CustomComboxDirection", Table::record({{"TOP", toValue(CustomComboxDirection::TOP)},
                                                      {"BOTTOM", toValue(CustomComboxDirection::BOTTOM)}}));
    names.type<CustomCombox, Node>("CustomCombox")
        .constructor<CustomComboxOptions>()
        .property("root_wnd", [](CustomCombox& combox) { return &combox; })
        .property("parent_wnd", &Node::parent)
        .property("direction", [](CustomCombox& combox) { return combox.direction; })
        .field("combox_size", &CustomCombox::combox_size)
        .field("button_bg", &CustomCombox::button_bg)
        .field("select_bg", &CustomCombox::select_bg)
        .field("type_index", &CustomCombox::type_index)
        .field("font_size", &CustomCombox::font_size)
        .field("font_color", &CustomCombox::font_color)
        .field("font_outline", &CustomCombox::font_outline)
        .field("click_call_back", &CustomCombox::click_call_back)
        .field("combox_list", &CustomCombox::combox_list)
        .field("pre_select_index", &CustomCombox::pre_select_index)
        .field("combox_bg", &CustomCombox::combox_bg)
        .field("combox_right", &CustomCombox::combox_right)
        .field("select_label", &CustomCombox::select_label)
        .field("combox_layout", &CustomCombox::combox_layout)
        .field("combox_bg_3", &CustomCombox::combox_bg_3)
        .field("combox_select_bg", &CustomCombox::combox_select_bg)
        .field("menu_list", &CustomCombox::menu_list)
        .method("setSkinType", &CustomCombox::setSkinType)
        .method("initComBoxView", &CustomCombox::initComBoxView)
        .method("setContentSize",
                [](CustomCombox& combox, const Value& size) {
                    if (!size.isNothing()) return combox.setContentSize(fromValue<Size>(size));
                    // Without a size the box returns to that of the background's image; its
                    // contentSize would be the stretched one.
                    if (combox.combox_bg) combox.setContentSize(combox.combox_bg->image().size());
                })
        .method("setFontLabel", &CustomCombox::setFontLabel)
        .method("setSelectedBg", &CustomCombox::setSelectedBg)
        .method("addCallBack", &CustomCombox::addCallBack)
        .method("setComboxArray", &CustomCombox::setComboxArray)
        .method("changeIndexHander", &CustomCombox::changeIndexHander)
        .method("setComboxMenuVisible", &CustomCombox::setComboxMenuVisible)
        .method("isComboxMenuVisible", &CustomCombox::isComboxMenuVisible)
        .method("setComboxBgSize", &CustomCombox::setComboxBgSize)
        .method("setBg2Show", &CustomCombox::setBg2Show)
        .method("getContentSize", &Node::contentSize)
        .method("setPosition", &Node::setPosition)
        .method("setAnchorPoint", &Node::setAnchor)
        .method("setLocalZOrder", &Node::setOrder)
        .method("setVisible", &Node::setVisible);
}

}
