#pragma once

#include "core/game.h"
#include "platform/scene/node.h"

namespace quest {

/// The icon of an item, as big as a cell of the bag. The feature layer derives the one that players see; this
/// one stays empty.
class BackPackItem : public Node {
public:
    static constexpr double Width = 119;
    static constexpr double Height = 119;

    BackPackItem() { setContentSize({Width, Height}); }
    /// Makes the feature layer's icon; it can be tapped and shows its frame only when told so.
    static Ref<BackPackItem> New(bool can_click = false, bool show_background = false);

    virtual void setBaseData(double /*item*/, double /*count*/, bool /*show_one*/ = false) {}
    /// What a tap does instead of showing the item's tip.
    virtual void addCallBack(std::function<void()>) {}
    virtual void setDefaultTip(bool /*shown*/ = true) {}
    virtual void setSwallowTouches(bool) {}

    // What stands on and around the icon.
    virtual void setNeedNum(double /*needed*/, double /*owned*/) {}
    virtual void setExtendDesc(bool /*shown*/, std::string_view /*text*/, int /*colour*/) {}
    virtual void setGoodsName(std::string_view /*name*/, double /*font_size*/) {}
    virtual void showOrderWarLock(bool /*shown*/, std::optional<Point> /*position*/) {}
    virtual void IsGetStatus(bool /*got*/, const Value& /*opacity*/, std::string_view /*image*/) {}
    virtual void setGotIcon(bool) {}
    virtual void setIsShowBackground(bool) {}
    virtual void showItemEffect(bool /*shown*/, int /*effect_id*/, std::string_view /*action*/, bool /*loop*/,
                                double /*scale*/) {}
    virtual void DeleteMe() { removeFromParent(); }
};

/// Where the feature layer puts its own icon.
struct ItemIcons : Singleton<ItemIcons> {
    std::function<Ref<BackPackItem>(bool can_click, bool show_background)> create;
};

inline Ref<BackPackItem> BackPackItem::New(bool can_click, bool show_background) {
    const auto& create = ItemIcons::getInstance().create;
    return create ? create(can_click, show_background) : make<BackPackItem>();
}

}
