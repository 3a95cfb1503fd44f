#pragma once

#include "core/row.h"
#include "platform/nodes/clipping_node.h"
#include "platform/nodes/label.h"
#include "platform/nodes/skeleton_animation.h"
#include "platform/nodes/sprite.h"
#include "runtime/resources/resources_load.h"

namespace quest {

struct PlayerHeadOptions {
    /// A circle is cut out of the portrait by a mask. Only `other` takes the size, the frame and the mask
    /// below.
    enum Type : int { circle = 1, square, other };
    Type type = circle;
    /// Of the portrait in its mask.
    double offset_y = -2;
    Size size = {108, 108};
    std::string frame;
    /// A frame of a sprite sheet.
    std::string mask;
    /// Whether the frame is one of a sprite sheet, else it has a file of its own.
    bool is_plist = true;
    template<class Visit>
    void members(Visit&& visit) {
        visit("type", type), visit("offset_y", offset_y), visit("size", size), visit("frame", frame);
        visit("mask", mask), visit("is_plist", is_plist);
    }
};

struct HeadResOptions {
    /// Whether what is given is the path of an image, not the id of a head.
    bool is_path = false;
    int load_type = 0;
    /// The player's own picture, which takes the place of the head's once it has arrived.
    std::string address;
    /// 0: there is none, unless it is forced.
    double version = 0;
    bool is_forced = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("is_path", is_path), visit("load_type", load_type), visit("address", address);
        visit("version", version), visit("is_forced", is_forced);
    }
};

struct HeadwearOptions {
    int depth = 0;
    double scale = 1;
    double x = -4, y = -2;
    template<class Visit>
    void members(Visit&& visit) {
        visit("depth", depth), visit("scale", scale), visit("x", x), visit("y", y);
    }
};

/// An effect around the frame of a head.
struct AvatarEffectRow : Row {
    using Row::Row;
    std::string_view effect_id() const { return text<"effect_id">(); }
    double effect_pos_x() const { return number<"effect_pos_x">(); }
    double effect_pos_y() const { return number<"effect_pos_y">(); }
    /// Whether it takes the place of the frame.
    bool is_only_effect() const { return flag<"is_only_effect">(); }
};

/// A player as others see him: the portrait in its frame, with level, sex and what else a screen wants to
/// say.
///
///     const auto head = make<PlayerHead>();
///     head->setHeadRes(player.face_id);
///     head->setLev(player.lev);
///     head->addCallBack([player](PlayerHead&) { showPlayer(player); });
///     panel.addChild(head);
class PlayerHead : public Node {
public:
    explicit PlayerHead(PlayerHeadOptions options = {});
    ~PlayerHead() override;
    void DeleteMe();

    // The portrait.
    /// By the id of a head or by an image; nothing changes nothing.
    void setHeadRes(const Value& head, const HeadResOptions& options = {});
    void setHeadResScale(double scale);
    void clearHead();
    void setHeadIconStatus(bool grey);
    /// The same for a head that has a frame.
    void setGray(bool grey);

    // The frame: the id of an avatar frame, or an image. Frames of some ids have an effect.
    void showBg(const Value& frame, std::optional<bool> is_plist = std::nullopt, double offset_y = 0);
    void showBgEffect(bool shown, const AvatarEffectRow& effect = {});
    void setHeadBgOffy(double y);
    void setHeadBgScale(double scale);
    void setEffectBgScale(double scale);
    void hideHeadBg();
    /// 0 takes the headwear off. The place is settled when it is first put on.
    void showHeadwear(double id, const HeadwearOptions& options = {});

    // Marks, made when they are first shown.
    void setLev(const Value& level, std::optional<Point> position = std::nullopt);
    void showLevBg(std::string_view image);
    void setLevScale(double scale);
    void setLevPositon(Point position);
    void closeLev();
    /// 0 or 1; anything else is ignored, also a sex that isn't known.
    void setSex(const Value& sex, std::optional<Point> position = std::nullopt);
    /// Says that somebody is still to join, unless there is another text.
    void addDesc(bool shown, std::optional<std::string> text = std::nullopt);
    void showLeader(bool shown, double x = 80, double y = 84);
    void showOnline(bool shown, bool online = false);
    /// 1 is a victory.
    void showBattleResultIcon(int result);
    void showReturnIcon(bool shown);

    void setHeadLayerScale(double scale = 1);
    Node* getHeadLayer() const { return head_panel.get(); }

    // Taps, and long presses where there is data to report.
    void addCallBack(std::function<void(PlayerHead& head)> callback, bool has_long_press = false);
    void longCliCallback(std::function<void(const Value& data)> callback) {
        long_callback = std::move(callback);
    }
    void setHeadData(const Value& data) { head_data = data; }
    const Value& getData() const { return head_data; }
    /// Ends a press before it counts as a long one.
    void resetTime();

    Size vSize;
    double offest_y;
    bool is_plist;
    std::string mask_res;
    double head_panel_scale = 1, headbg_scale = 1;
    std::string effect_id, wearRes;
    Value head_data;
    std::function<void(const Value& data)> long_callback;
    std::optional<int> clickTimer;
    bool is_open_tips = false;
    Ref<ResourcesLoad> item_load;

    Handle<Node> head_panel;
    Handle<ClippingNode> clipNode;
    Handle<Sprite> mark_bg, mask, icon, headbg, wearHead, levBg;
    Handle<Sprite> sex_icon, leader_icon, online_bg, result_icon, return_icon;
    Handle<Label> txtLev, desc, online_text;
    Handle<SkeletonAnimation> bg_effect;

private:
    bool hasMask() const { return !mask_res.empty(); }
    Point middle() const { return {vSize.width / 2, vSize.height / 2}; }
    int frameDepth() const;
    void buildPanel();
    void addMask();
    void loadFrame(const std::string& image, bool from_sheet);
    void showPortrait(const std::string& image, int load_type);
    void pressed(const Touch& touch, const std::function<void(PlayerHead& head)>& callback,
                 bool has_long_press);
    void longPressed();

    /// Counts the portraits that were asked for, so that a picture that arrives late takes no other one's
    /// place.
    int portraits_ = 0;
};

void publishPlayerHead(Names& names);

}
