/*
 * Provides the icon that shows an item as a tappable cell with picture, count, marks and effect.
 * installItemIcon registers a creator with ItemIcons, so other code gets these icons as
 * BackPackItem. The constructor makes only the cell; labels, marks, picture and effect are added
 * when first needed and then reused, except the effect, which is made anew each time. setBaseData
 * chooses the item, on which the cell's colour, the picture and the name told on a tap depend.
 */
#include "client/item_icon.h"

#include "lookups/item_data.h"
#include "platform/nodes/skeleton_animation.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/spines.h"
#include "services/back_pack_item.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"

namespace quest {

namespace {

// Taken from the width but used for both directions, so things are centred only in a cell that is
// as high as it is wide.
constexpr double MIDDLE = BackPackItem::Width / 2;
constexpr int ENOUGH = 178, TOO_FEW = 183; // colours of the palette
constexpr int GOT_OPACITY = 110;
// Higher values are drawn later: marks cover the picture and its effect, and texts lie over
// everything else.
enum { PICTURE_ORDER = 1, EFFECT_ORDER, MARK_ORDER, TEXT_ORDER };

PaletteColour qualityColour(int64_t quality) {
    const auto& colours = BackPackConst::quality_color_id;
    // Qualities outside the table take its nearest end: -1 gets the first colour, and one that is
    // too high the last.
    return colours[std::clamp<int64_t>(quality, 0, colours.size() - 1)];
}

/// Light enough for what lies on it: the colours are made for texts.
Colour cellColour(int64_t quality) {
    const Colour colour = qualityColour(quality).rgba();
    // Mixes one part of the colour with two parts of white: 0 becomes 170, 90 becomes 200, and 255
    // stays 255.
    const auto lighten = [](int part) { return static_cast<uint8_t>((part + 2 * 255) / 3); };
    return {lighten(colour.r), lighten(colour.g), lighten(colour.b)};
}

/// What stands for all items of a type that have no picture of their own.
std::string_view pictureOfType(int64_t type) {
    static const std::unordered_map<int64_t, std::string_view> PICTURES = {
        {1, "item_sword"},    {2, "item_boots"},    {3, "item_armour"},   {4, "item_helmet"},
        {7, "item_coin"},     {9, "item_crystal"},  {10, "item_crystal"}, {11, "item_zodiac"},
        {12, "item_zodiac"},  {13, "item_zodiac"},  {14, "item_zodiac"},  {15, "item_crystal"},
        {16, "item_crystal"}, {17, "item_crystal"}, {18, "item_crystal"}, {23, "item_ring"},
        {24, "item_ring"},    {25, "item_ring"},    {26, "item_ring"},    {27, "item_card"},
        {28, "item_robe"},    {29, "item_card"},    {30, "item_house"},   {34, "item_scroll"},
        {35, "item_scroll"},  {36, "item_egg"},     {37, "item_egg"},     {100, "item_chest"},
        {101, "item_chest"},  {102, "item_shard"},
    };
    const auto picture = PICTURES.find(type);
    return picture == PICTURES.end() ? "item_flask" : picture->second;
}

class ItemIcon : public BackPackItem {
public:
    ItemIcon(bool can_click, bool show_background) {
        setCascadeOpacity(true);
        cell_ = createScale9Sprite(PathTool::getNormalCell(), MIDDLE, MIDDLE, LOADTEXT_TYPE_PLIST, this);
        cell_->setContentSize(contentSize());
        cell_->setVisible(show_background);
        // Without can_click nothing listens, so a callback or the default tip has no effect on
        // such an icon.
        if (can_click)
            registerButtonEventListener(this, [this](auto&&...) { tapped(); }, {.ignore_drag = true});
    }

    void setBaseData(double item, double count, bool show_one) override {
        item_ = itemRow(item);
        cell_->setColour(cellColour(item_.quality()));
        showPicture();
        // A count of 1 is left out unless show_one asks for it, while 5 always shows as "5".
        setText(count_, count > 1 || show_one ? toText(count) : "", COUNT_PLACE, {1, 0.5});
    }
    void addCallBack(std::function<void()> callback) override { callback_ = std::move(callback); }
    void setDefaultTip(bool shown) override { tells_name_ = shown; }
    void setSwallowTouches(bool swallow) override { Node::setSwallowTouches(swallow); }

    // Writes to the same label as setBaseData, so it has to be called after it to stay visible.
    // Owning 3 of 5 shows "3/5" in the TOO_FEW colour; owning exactly 5 already counts as enough.
    void setNeedNum(double needed, double owned) override {
        setText(count_, toText(owned) + "/" + toText(needed), COUNT_PLACE, {1, 0.5});
        count_->setTextColour(PaletteColour(owned < needed ? TOO_FEW : ENOUGH).rgba());
    }
    void setExtendDesc(bool shown, std::string_view text, int colour) override {
        // Even an empty text creates the label, which is why the lines below can use it without a
        // test. setGoodsName shares this label, so the later call decides the text.
        setText(below_, shown ? text : "", BELOW, {0.5, 0.5});
        below_->setTextColour(PaletteColour(colour).rgba());
        below_->setOutline({}, 0);
    }
    void setGoodsName(std::string_view name, double font_size) override {
        setText(below_, name, BELOW, {0.5, 0.5});
        below_->setFontSize(font_size);
    }

    void showOrderWarLock(bool shown, std::optional<Point> position) override {
        showMark(lock_, shown, "item_lock", position.value_or(Point{Width - 20, Height - 22}), 0.4);
    }
    // Dims the picture under the mark and restores full opacity when got is false. Before
    // setBaseData there is no picture, and only the mark changes.
    void IsGetStatus(bool got, const Value& opacity, std::string_view image) override {
        if (picture_) picture_->setOpacity(got ? static_cast<int>(opacity.integer(GOT_OPACITY)) : 255);
        showMark(got_, got, image.empty() ? "check_mark" : image, {MIDDLE, MIDDLE}, 1.4);
    }
    void setGotIcon(bool shown) override { IsGetStatus(shown, {}, {}); }
    void setIsShowBackground(bool shown) override { cell_->setVisible(shown); }
    void showItemEffect(bool shown, int effect_id, std::string_view action, bool loop,
                        double scale) override {
        // The old effect goes first in every case, so an icon has one at most, and hiding or an
        // unknown effect just removes it.
        if (effect_) effect_->removeFromParent();
        const std::string name = effectName(effect_id);
        if (!shown || name.empty()) return;
        const auto made = createEffectSpine(
            {.name = name, .position = {MIDDLE, MIDDLE}, .loop = loop, .action = std::string(action)});
        made->setScale(scale);
        addChild(made, EFFECT_ORDER);
        effect_ = made;
    }

private:
    static constexpr Point COUNT_PLACE = {Width - 10, 20}, BELOW = {MIDDLE, -18};

    // Place and anchor count only when the label is created; later calls change nothing but the
    // text. Callers that share a label therefore have to pass the same place and anchor.
    void setText(Handle<Label>& label, std::string_view text, Point place, Point anchor) {
        if (!label) {
            label = createLabel({.font_size = 22,
                                 .outline_colour = 2,
                                 .x = place.x,
                                 .y = place.y,
                                 .parent = this,
                                 .outline_width = 2,
                                 .anchor = anchor});
            label->setOrder(TEXT_ORDER);
        }
        label->setText(text);
    }

    void showMark(Handle<Sprite>& mark, bool shown, std::string_view frame, Point place, double scale) {
        // A mark is created when it is first shown, so hiding one that never appeared costs
        // nothing. Frame, place and scale are set at each showing, because IsGetStatus may bring
        // another image.
        if (shown && !mark) mark = createSprite({.parent = this, .depth = MARK_ORDER});
        if (!mark) return;
        mark->setVisible(shown);
        if (!shown) return;
        loadSpriteTexture(mark.get(), PathTool::getResFrame("item", frame));
        mark->setPosition(place);
        mark->setScale(scale);
    }

    void showPicture() {
        if (!picture_)
            picture_ = createImage({.parent = this, .x = MIDDLE, .y = MIDDLE + 4, .depth = PICTURE_ORDER});
        const std::string own = PathTool::getItemRes(item_.icon().number());
        // The item's own picture wins if its file exists when the item is set; otherwise the
        // shared picture of its type is taken from the sheet.
        picture_->setImage(
            PathTool::isFileExist(own)
                ? findImage(own, LOADTEXT_TYPE)
                : findImage(PathTool::getResFrame("item", pictureOfType(item_.type())), LOADTEXT_TYPE_PLIST));
    }

    void tapped() const {
        // A callback replaces the name tip even if setDefaultTip has turned that on. With neither,
        // a tap does nothing.
        if (callback_) return callback_();
        if (tells_name_) message(item_.name());
    }

    ItemRow item_;
    std::function<void()> callback_;
    bool tells_name_ = false;
    Handle<Sprite> cell_, picture_, lock_, got_;
    Handle<Node> effect_;
    Handle<Label> count_, below_;
};

}

void installItemIcon() {
    ItemIcons::getInstance().create = [](bool can_click, bool show_background) -> Ref<BackPackItem> {
        return make<ItemIcon>(can_click, show_background);
    };
}

}
