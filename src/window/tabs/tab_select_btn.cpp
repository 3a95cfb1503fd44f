/*
 * Builds one tab from child sprites and labels of a single node and keeps them in step with
 * selection, taps, resizing and the marks in its corner. The constructor loads the backgrounds;
 * icons, title, red point and number are made when a call first needs them, so most setters skip
 * parts that do not exist yet. Places derive from getContentSize, which reads the background
 * picture rather than the node, so the backgrounds come first. A tap runs call_back and leaves the
 * selected look to setSelected.
 */
#include "window/tabs/tab_select_btn.h"

#include "core/log.h"
#include "platform/scene/touch.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "window/node_methods.h"

namespace quest {

namespace {

// Draw order of the tab's children. TEXT_IMAGE_ORDER follows ICON_ORDER and is 4. The title, the
// red point and the activity icon share MARK_ORDER, and the number has to stay above the red
// point.
enum {
    UNSELECTED_ORDER,
    SELECTED_ORDER,
    ICON_ORDER = 3,
    TEXT_IMAGE_ORDER,
    MARK_ORDER = 10,
    NUMBER_ORDER = 20
};

// Nine-slicing keeps the corners of the image undistorted. Without a size the image keeps its own.
void stretch(const Handle<Sprite>& background, const std::optional<Size>& size) {
    if (!background || !size) return;
    background->setNineSlice(true);
    background->setContentSize(*size);
}

// Shifts parts relative to where they stand, so offsets given to them earlier survive. Parts that
// were never made are skipped.
void move(std::initializer_list<Handle<Node>> parts, Point way) {
    for (const Handle<Node>& part : parts)
        if (part) part->setPosition(part->position() + way);
}

}

TabSelectBtn::TabSelectBtn(const TabSelectBtnOptions& options)
    : select_path(options.select_path), unselect_path(options.unselect_path), icon_path(options.icon_path),
      arrow_path(options.arrow_path), call_back(options.on_tap), font_size(options.font_size),
      size(options.size), scale(options.press_effect) {
    // Has to come before createSelectItem: load_type has no initial value, and findImage is given
    // it for both backgrounds.
    setLoadType(options.is_plist);
    setCascadeOpacity(true);
    setTouchEnabled(true);
    // Qualified because the tab's own setName stores lookup_name, the key a bar searches by, and
    // not the node's name.
    Node::setName(options.node_name);
    if (options.parent) options.parent->addChild(this, options.order);
    createSelectItem();
}

void TabSelectBtn::DeleteMe() {
    removeAllChildren();
    removeFromParent();
}

// Prefers the unselected picture, then the selected one, and falls back to the node's own size
// while there is neither. Visibility plays no part, so the size does not change with the selection
// if both pictures exist.
Size TabSelectBtn::getContentSize() const {
    const Handle<Sprite>& picture = unselect_icon ? unselect_icon : select_icon;
    return picture ? picture->contentSize() : contentSize();
}

void TabSelectBtn::touched(Touch& touch) {
    Node::touched(touch);
    // The press effect needs to see the other phases too, so it comes before the return below.
    if (scale) customClickAction(this, touch);
    if (touch.phase != Touch::ENDED) return;
    playButtonSound2();
    // Runs a copy, so that a callback which calls setCallBack does not destroy the function being
    // run. The tab is not touched afterwards, as the callback may have removed it.
    if (const auto callback = call_back) callback();
}

// With only one of the two paths given, both stored paths stay as they are. Existing sprites are
// reused and get the new image. The selected background has to be loaded before the arrow, which
// is its child and is centred by its width.
void TabSelectBtn::createSelectItem(std::string_view selected, std::string_view unselected) {
    if (!selected.empty() && !unselected.empty()) {
        select_path = selected;
        unselect_path = unselected;
    }
    loadBackground(select_icon, select_path, SELECTED_ORDER);
    loadArrow();
    if (!unselect_path.empty()) loadBackground(unselect_icon, unselect_path, UNSELECTED_ORDER);
    // Copies the picture's size to the node itself, which otherwise would not follow the new
    // images.
    setContentSize(getContentSize());
    // Sprites made just now do not know the selection yet; this applies the stored one to them.
    setSelected(select_status);
}

void TabSelectBtn::loadBackground(Handle<Sprite>& background, const std::string& image, int order) {
    if (!background)
        background = createImage({.parent = this, .x = 0, .y = 0, .anchor = {0, 0}, .depth = order});
    // The anchor given above is the lower left corner, so an unmirrored background at 0, 0 covers
    // the tab from its origin.
    background->setImage(findImage(image, load_type));
    stretch(background, size);
}

void TabSelectBtn::loadArrow() {
    if (arrow_path.empty()) return;
    if (!arrow_icon)
        arrow_icon = createSprite({.x = select_icon->contentSize().width * 0.5,
                                   .y = -7,
                                   .parent = select_icon.get(),
                                   .anchor = Point{0.5, 0}});
    loadSpriteTexture(arrow_icon.get(), arrow_path, load_type);
}

// Swaps backgrounds and icon pairs together. A tab without an unselected background shows no
// background at all while it is unselected.
void TabSelectBtn::setSelected(bool selected) {
    select_status = selected;
    for (const auto& picture : {select_icon, select_item_icon})
        if (picture) picture->setVisible(selected);
    for (const auto& picture : {unselect_icon, unselect_item_icon})
        if (picture) picture->setVisible(!selected);
}

void TabSelectBtn::createSelectIcon(std::string_view selected, std::string_view unselected) {
    if (!selected.empty() && !unselected.empty()) {
        select_icon_path = selected;
        unselect_icon_path = unselected;
    }
    loadIcon(select_item_icon, select_icon_path, false);
    loadIcon(unselect_item_icon, unselect_icon_path, true);
}

// An empty path leaves the icon as it is. The shown flag counts only when the sprite is made;
// later calls change the image and leave visibility to setSelected.
void TabSelectBtn::loadIcon(Handle<Sprite>& icon, const std::string& image, bool shown) {
    if (image.empty()) return;
    if (!icon) {
        icon = createImage({.parent = this, .x = middle().x - 10, .y = middle().y, .depth = ICON_ORDER});
        icon->setVisible(shown);
    }
    icon->setImage(findImage(image, load_type));
}

void TabSelectBtn::createTxtIcon(std::string_view image) {
    btn_txt_icon = createImage({.parent = this,
                                .image = std::string(image),
                                .x = middle().x,
                                .y = middle().y,
                                .from_sheet = true,
                                .depth = TEXT_IMAGE_ORDER});
}

// Measured from the middle and not from the present place, so repeated calls do not add up.
void TabSelectBtn::setTxtIconOffset(double x, double y) {
    if (btn_txt_icon) btn_txt_icon->setPosition(middle() + Point{x, y});
}

// Parts in the middle move by half the growth, corner marks by all of it. From 100 x 40 to 140 x
// 50 the growth is 40, 10: icons move by 20, 5 and marks by 40, 10. The title is put back in the
// middle, which drops an offset set by setTitleOffset.
void TabSelectBtn::setBtnContenSize(Size new_size) {
    // Must be measured before the stretching, because getContentSize reads the picture that is
    // about to change.
    const Point growth = {new_size.width - getContentSize().width, new_size.height - getContentSize().height};
    stretch(select_icon, new_size);
    stretch(unselect_icon, new_size);
    setContentSize(new_size);
    setTitlePosition(middle());
    move({select_item_icon, unselect_item_icon, btn_txt_icon}, growth * 0.5);
    move({circle_icon, circle_num, activityIcon}, growth);
    // Mirrored backgrounds hang from the right edge, which has moved by the growth in width.
    if (is_mirrored_) move({select_icon, unselect_icon}, {growth.x, 0});
}

void TabSelectBtn::setIconScale(double x, double y) {
    // A negative x scale is what draws a background mirrored, so the sign has to be kept here.
    for (const auto& background : {select_icon, unselect_icon})
        if (background) background->setScale(is_mirrored_ ? -x : x, y);
}

// A negative scale flips a background about its anchor on the left, so it would land outside the
// tab. In a tab 100 wide the position therefore goes from 0 to 100, and the picture covers 0 to
// 100 again. A second call undoes the first.
void TabSelectBtn::mirror() {
    is_mirrored_ = !is_mirrored_;
    for (const auto& background : {select_icon, unselect_icon}) {
        if (!background) continue;
        background->setScale(-background->scaleX(), background->scaleY());
        background->setPosition(
            {getContentSize().width - background->position().x, background->position().y});
    }
}

void TabSelectBtn::setSelectTabPos(Point position) {
    // Callers give the place as if the tab were not mirrored: 10 becomes 90 in a tab 100 wide.
    if (is_mirrored_) position.x = getContentSize().width - position.x;
    if (select_icon) select_icon->setPosition(position);
}

void TabSelectBtn::setSelectTabAnchorPos(Point anchor) {
    if (select_icon) select_icon->setAnchor(anchor);
}

// font_size is read only when the label is made, so setFontSize has to come before the first text.
// Colour, place and outline are likewise lost if they are set before it.
void TabSelectBtn::setString(std::string_view text) {
    if (!label) {
        label = createLabel({.font_size = font_size,
                             .text_colour = Colour(),
                             .x = middle().x,
                             .y = middle().y,
                             .parent = this,
                             .anchor = {0.5, 0.5},
                             .font = "fonts/title.ttf"});
        label->setAlignment(HorizontalAlign::CENTRE);
        label->setOrder(MARK_ORDER);
    }
    label->setVisible(true);
    label->setText(text);
}

void TabSelectBtn::setTitleColor(Colour colour) {
    if (label) label->setTextColour(colour);
}

void TabSelectBtn::setTitlePosition(Point position) {
    if (label) label->setPosition(position);
}

void TabSelectBtn::setTitleOffset(double x, double y) {
    setTitlePosition(middle() + Point{x, y});
}

void TabSelectBtn::enableOutline(Colour colour, double width) {
    if (label) label->setOutline(colour, width);
}

// Needs the mark's image to be loaded, since it uses its size. For a tab of 100 x 40 and a mark of
// 20 x 20 the result is 95, 35: a mark placed by its middle then reaches 5 beyond the top and
// right edges.
Point TabSelectBtn::cornerPlace(const Sprite& mark) const {
    constexpr double BEYOND = 5;
    const Size own = getContentSize(), other = mark.contentSize();
    return {own.width - other.width / 2 + BEYOND, own.height - other.height / 2 + BEYOND};
}

// Without an icon_path this logs and changes nothing. Hiding never creates the sprite. The place
// is worked out anew at each showing, which is when a changed offX or offY takes effect.
void TabSelectBtn::showCirclePoint(bool shown) {
    if (icon_path.empty()) return game_print("tishi icon_path is nil!!!");
    if (shown) {
        if (!circle_icon) circle_icon = createImage({.parent = this, .depth = MARK_ORDER});
        circle_icon->setImage(findImage(icon_path, LOADTEXT_TYPE_PLIST));
        circle_icon->setPosition(cornerPlace(*circle_icon) + Point{offX, offY});
    }
    if (circle_icon) circle_icon->setVisible(shown);
    if (circle_num) circle_num->setVisible(shown);
}

void TabSelectBtn::showCircleLabel(double number) {
    // Goes first because it makes and places the red point from which the number takes its place.
    // Without an icon_path there is no red point, and so no number either.
    showCirclePoint(number > 0);
    if (number > 0 && circle_icon && !circle_num) {
        const Point place = circle_icon->position() + Point{-1, 2};
        circle_num = createLabel(
            {.text_colour = Colour(), .x = place.x, .y = place.y, .parent = this, .anchor = {0.5, 0.5}});
        circle_num->setOrder(NUMBER_ORDER);
    }
    // Emptied at 0, so that a later showCirclePoint(true) does not bring back an old number.
    if (circle_num) circle_num->setText(number > 0 ? toText(number) : "");
}

void TabSelectBtn::showActivityIcon(std::string_view image) {
    if (!image.empty()) {
        const bool is_new = !activityIcon;
        if (is_new) activityIcon = createImage({.parent = this, .depth = MARK_ORDER});
        activityIcon->setImage(findImage(image, LOADTEXT_TYPE_PLIST));
        // Placed only once, by the size of its first image; later images keep that place, and
        // setBtnContenSize moves it along.
        if (is_new) activityIcon->setPosition(cornerPlace(*activityIcon));
    }
    if (activityIcon) activityIcon->setVisible(!image.empty());
}

// Makes the tab available by name to callers that may leave arguments out. Here "name" is the
// lookup key, while "extend_name" is the name of the node, and "item_layout" gives the tab itself.
void publishTabSelectBtn(Names& names) {
    auto type = names.type<TabSelectBtn, Node>("TabSelectBtn");
    publishNodeMethods(type);
    type.constructor<TabSelectBtnOptions>()
        .property("parent_wnd", &Node::parent)
        .property("locatzorder", &Node::order)
        .property("item_layout", [](TabSelectBtn& tab) { return &tab; })
        .property("extend_name", [](TabSelectBtn& tab) { return tab.Node::name(); })
        .field("select_path", &TabSelectBtn::select_path)
        .field("unselect_path", &TabSelectBtn::unselect_path)
        .field("icon_path", &TabSelectBtn::icon_path)
        .field("arrow_path", &TabSelectBtn::arrow_path)
        .field("select_icon_path", &TabSelectBtn::select_icon_path)
        .field("unselect_icon_path", &TabSelectBtn::unselect_icon_path)
        .field("call_back", &TabSelectBtn::call_back)
        .field("font_size", &TabSelectBtn::font_size)
        .field("size", &TabSelectBtn::size)
        .field("load_type", &TabSelectBtn::load_type)
        .field("scale", &TabSelectBtn::scale)
        .field("offX", &TabSelectBtn::offX)
        .field("offY", &TabSelectBtn::offY)
        .field("select_status", &TabSelectBtn::select_status)
        .field("name", &TabSelectBtn::lookup_name)
        .field("select_icon", &TabSelectBtn::select_icon)
        .field("unselect_icon", &TabSelectBtn::unselect_icon)
        .field("arrow_icon", &TabSelectBtn::arrow_icon)
        .field("select_item_icon", &TabSelectBtn::select_item_icon)
        .field("unselect_item_icon", &TabSelectBtn::unselect_item_icon)
        .field("btn_txt_icon", &TabSelectBtn::btn_txt_icon)
        .field("circle_icon", &TabSelectBtn::circle_icon)
        .field("activityIcon", &TabSelectBtn::activityIcon)
        .field("label", &TabSelectBtn::label)
        .field("circle_num", &TabSelectBtn::circle_num)
        .method("createSelectItem",
                [](TabSelectBtn& tab, std::optional<std::string> selected,
                   std::optional<std::string> unselected) {
                    // A missing path becomes an empty one, which makes createSelectItem reload the
                    // stored images.
                    tab.createSelectItem(selected.value_or(""), unselected.value_or(""));
                })
        .method("setLoadType",
                [](TabSelectBtn& tab, const Value& is_plist) { tab.setLoadType(is_plist != Value(false)); })
        .method("createSelectIcon",
                [](TabSelectBtn& tab, std::optional<std::string> selected,
                   std::optional<std::string> unselected) {
                    tab.createSelectIcon(selected.value_or(""), unselected.value_or(""));
                })
        .method("createTxtIcon", &TabSelectBtn::createTxtIcon)
        .method("getContentSize", &TabSelectBtn::getContentSize)
        .method("setSelected", &TabSelectBtn::setSelected)
        .method("isSelected", &TabSelectBtn::isSelected)
        .method("setIconScale",
                [](TabSelectBtn& tab, std::optional<double> x, std::optional<double> y) {
                    tab.setIconScale(x.value_or(1), y.value_or(1));
                })
        .method("showCirclePoint", &TabSelectBtn::showCirclePoint)
        .method("setCirclePointOffset", &TabSelectBtn::setCirclePointOffset)
        .method("showCircleLabel", &TabSelectBtn::showCircleLabel)
        .method("showActivityIcon",
                [](TabSelectBtn& tab, std::optional<std::string> image) {
                    // A missing image becomes an empty one, which hides the icon.
                    tab.showActivityIcon(image.value_or(""));
                })
        .method("setString", &TabSelectBtn::setString)
        .method("setFontSize", &TabSelectBtn::setFontSize)
        .method("setTitleColor", &TabSelectBtn::setTitleColor)
        .method("setTitlePosition", &TabSelectBtn::setTitlePosition)
        .method("setTitleOffset", &TabSelectBtn::setTitleOffset)
        .method("enableOutline", &TabSelectBtn::enableOutline)
        .method("getLabel", &TabSelectBtn::getLabel)
        .method("setTxtIconOffset", &TabSelectBtn::setTxtIconOffset)
        .method("setSelectTabPos", &TabSelectBtn::setSelectTabPos)
        .method("setSelectTabAnchorPos", &TabSelectBtn::setSelectTabAnchorPos)
        .method("setBtnContenSize", &TabSelectBtn::setBtnContenSize)
        .method("setName", &TabSelectBtn::setName)
        .method("getName", &TabSelectBtn::getName)
        .method("setCallBack", &TabSelectBtn::setCallBack)
        .method("DeleteMe", &TabSelectBtn::DeleteMe);
}

}
