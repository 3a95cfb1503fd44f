#include "client/item_icon.h"

#include "core/item_data.h"
#include "core/utilities.h"
#include "runtime/buttons.h"
#include "runtime/factories.h"
#include "services/back_pack_item.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double MIDDLE = BackPackItem::Width / 2;
constexpr int ENOUGH = 178, TOO_FEW = 183; // colours of the palette

PaletteColour qualityColour(int64_t quality) {
    const auto& colours = BackPackConst::quality_color_id;
    return colours[std::clamp<int64_t>(quality, 0, colours.size() - 1)];
}

class ItemIcon : public BackPackItem {
public:
    explicit ItemIcon(bool can_click) {
        setCascadeOpacity(true);
        const auto cell = createScale9Sprite("cell", MIDDLE, MIDDLE, LOADTEXT_TYPE_PLIST, this);
        cell->setContentSize(contentSize());
        if (can_click)
            registerButtonEventListener(this, [this](auto&&...) { tapped(); }, {.ignore_drag = true});
    }

    void setBaseData(double item, double count, bool show_one) override {
        item_ = itemRow(item);
        showPicture();
        setText(count_, count > 1 || show_one ? toText(count) : "", {Width - 10, 20}, {1, 0.5});
    }
    void addCallBack(std::function<void()> callback) override { callback_ = std::move(callback); }
    void setDefaultTip(bool shown) override { tells_name_ = shown; }
    void setSwallowTouches(bool swallow) override { Node::setSwallowTouches(swallow); }

    void setNeedNum(double needed, double owned) override {
        setText(count_, toText(owned) + "/" + toText(needed), {Width - 10, 20}, {1, 0.5});
        count_->setTextColour(PaletteColour(owned < needed ? TOO_FEW : ENOUGH).rgba());
    }
    void setExtendDesc(bool shown, std::string_view text, int colour) override {
        setText(below_, shown ? text : "", {MIDDLE, -18}, {0.5, 0.5});
        below_->setTextColour(PaletteColour(colour).rgba());
        below_->setOutline({}, 0);
    }
    void setGoodsName(std::string_view name, double font_size) override {
        setText(below_, name, {MIDDLE, -18}, {0.5, 0.5});
        below_->setFontSize(font_size);
    }

private:
    void setText(Handle<Label>& label, std::string_view text, Point place, Point anchor) {
        if (!label)
            label = createLabel({.font_size = 22,
                                 .outline_colour = 2,
                                 .x = place.x,
                                 .y = place.y,
                                 .parent = this,
                                 .outline_width = 2,
                                 .anchor = anchor});
        label->setText(text);
    }

    void showPicture() {
        if (picture_) picture_->removeFromParent();
        const std::string path = PathTool::getItemRes(item_.icon().number());
        picture_ = PathTool::isFileExist(path)
                       ? Ref<Node>(createImage({.image = path, .x = MIDDLE, .y = MIDDLE}))
                       : createName();
        addChild(picture_.get());
    }

    /// Two lines of two characters tell most items apart.
    Ref<Node> createName() const {
        const std::string name(item_.name());
        const auto label = createLabel(
            {.font_size = 28,
             .outline_colour = qualityColour(item_.quality()),
             .x = MIDDLE,
             .y = MIDDLE + 12,
             .text = StringUtil::SubStringUTF8(name, 1, 2) + "\n" + StringUtil::SubStringUTF8(name, 3, 4),
             .outline_width = 3,
             .anchor = {0.5, 0.5}});
        label->setAlignment(HorizontalAlign::CENTRE);
        return label;
    }

    void tapped() const {
        if (callback_) return callback_();
        if (tells_name_) message(item_.name());
    }

    ItemRow item_;
    std::function<void()> callback_;
    bool tells_name_ = false;
    Handle<Node> picture_;
    Handle<Label> count_, below_;
};

}

void installItemIcon() {
    ItemIcons::getInstance().create = [](bool can_click, bool) -> Ref<BackPackItem> {
        return make<ItemIcon>(can_click);
    };
}

}
