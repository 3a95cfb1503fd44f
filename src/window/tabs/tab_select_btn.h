#pragma once

#include "core/constants.h"
#include "platform/nodes/label.h"
#include "platform/nodes/sprite.h"

namespace quest {

struct TabSelectBtnOptions {
    Node* parent = nullptr;
    std::string select_path, unselect_path;
    /// The red point and the arrow under the selected look; without them there are none.
    std::string icon_path, arrow_path;
    std::function<void()> on_tap;
    double font_size = 24;
    /// The images are stretched to it.
    std::optional<Size> size;
    int order = 0;
    /// Whether the tab swells while it is pressed.
    bool press_effect = true;
    /// Whether its images are frames of a sprite sheet.
    bool is_plist = true;
    std::string node_name = "default";
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("select_path", select_path), visit("unselect_path", unselect_path);
        visit("icon_path", icon_path), visit("arrow_path", arrow_path), visit("on_tap", on_tap);
        visit("font_size", font_size), visit("size", size), visit("order", order);
        visit("press_effect", press_effect), visit("is_plist", is_plist), visit("node_name", node_name);
    }
};

/// One tab of a TabSelectBar. It is as large as its unselected image.
class TabSelectBtn : public Node {
public:
    explicit TabSelectBtn(const TabSelectBtnOptions& options = {});
    void DeleteMe();

    /// That of its picture, also where the node was given another one to be touched in.
    Size getContentSize() const;

    void setSelected(bool selected);
    bool isSelected() const { return select_status; }
    void setCallBack(std::function<void()> callback) { call_back = std::move(callback); }

    // The pictures.
    /// Loads the backgrounds anew, from other images if both are given.
    void createSelectItem(std::string_view selected = {}, std::string_view unselected = {});
    void setLoadType(bool is_plist) { load_type = is_plist ? LOADTEXT_TYPE_PLIST : LOADTEXT_TYPE; }
    /// Two icons that change with the selection.
    void createSelectIcon(std::string_view selected, std::string_view unselected);
    void createTxtIcon(std::string_view image);
    void setTxtIconOffset(double x, double y);
    /// Stretches the backgrounds, and with them the tab; what stands on it follows.
    void setBtnContenSize(Size size);
    /// Of both backgrounds.
    void setIconScale(double x = 1, double y = 1);
    /// Draws the backgrounds the other way round.
    void mirror();
    void setSelectTabPos(Point position);
    void setSelectTabAnchorPos(Point anchor);

    // The title, made with its first text. The others only change one that there is.
    void setString(std::string_view text);
    /// Of a title that is made later.
    void setFontSize(double size) { font_size = size; }
    void setTitleColor(Colour colour);
    void setTitlePosition(Point position);
    /// From the middle of the tab.
    void setTitleOffset(double x, double y);
    void enableOutline(Colour colour, double width);
    Label* getLabel() const { return label.get(); }

    // What waits behind the tab.
    void showCirclePoint(bool shown);
    /// Counts from the next showing on.
    void setCirclePointOffset(double x, double y) { offX = x, offY = y; }
    /// 0 hides the red point too.
    void showCircleLabel(double number);
    /// A frame of a sprite sheet; nothing hides the icon.
    void showActivityIcon(std::string_view image);

    /// By which a bar finds the tab: a text or a number.
    void setName(const Value& name) { lookup_name = name; }
    const Value& getName() const { return lookup_name; }

    std::string select_path, unselect_path, icon_path, arrow_path;
    std::string select_icon_path, unselect_icon_path;
    std::function<void()> call_back;
    double font_size;
    std::optional<Size> size;
    int load_type;
    bool scale;
    double offX = 0, offY = 0;
    bool select_status = false;
    Value lookup_name;

    /// The backgrounds.
    Handle<Sprite> select_icon, unselect_icon;
    Handle<Sprite> arrow_icon, select_item_icon, unselect_item_icon, btn_txt_icon, circle_icon, activityIcon;
    Handle<Label> label, circle_num;

private:
    Point middle() const { return {getContentSize().width / 2, getContentSize().height / 2}; }
    void touched(Touch& touch) override;
    void loadBackground(Handle<Sprite>& background, const std::string& image, int order);
    void loadArrow();
    void loadIcon(Handle<Sprite>& icon, const std::string& image, bool shown);
    /// In the upper right corner, a little beyond it.
    Point cornerPlace(const Sprite& mark) const;

    bool is_mirrored_ = false; // then the backgrounds hang from the right edge
};

void publishTabSelectBtn(Names& names);

}
