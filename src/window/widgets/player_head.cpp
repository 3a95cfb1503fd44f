/*
 * Puts together a player's head from layers: a portrait, cut to a mask if there is one, a frame
 * with an optional effect, and marks such as level, sex, leader and online state. The constructor
 * settles size and mask and builds the panel before the frame, which hangs on it; the marks are
 * created when first needed. Portraits and frames may load late, so a counter and item_load keep
 * an old load from replacing newer content. Touches run a timer that tells a long press from a
 * tap. DeleteMe ends effect, load and timer before it takes the head out of the scene.
 */
#include "window/widgets/player_head.h"

#include "core/log.h"
#include "core/modules.h"
#include "core/timers.h"
#include "core/translation.h"
#include "platform/scene/touch.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/spines.h"
#include "runtime/helpers/texture_loaders.h"
#include "services/features.h"
#include "services/path_tool.h"

#include <charconv>

namespace quest {

namespace {

/// Frames in files of their own are drawn larger than heads are.
constexpr double OWN_FRAME_SCALE = 100.0 / 117;
constexpr double EFFECT_PLACE = 55;
constexpr double LONG_PRESS = 1; // seconds
constexpr double RETURNED = 10000000, RETURNED_FACTOR = 10000;

std::string common(std::string_view name) {
    return PathTool::getResFrame("common", name);
}

/// What the shape settles.
void complete(PlayerHeadOptions& options) {
    // A circle overrides the given size, frame and mask; its mask is emptied here so that the last
    // branch below fills in common_1032. A square ends without a mask, and any other shape keeps
    // its own or gets that same one.
    if (options.type == PlayerHeadOptions::circle) {
        options.size = {108, 108};
        options.frame = common("common_1031");
        options.mask.clear();
        options.is_plist = true;
    }
    if (options.type == PlayerHeadOptions::square) {
        options.size = {104, 104};
        options.frame = PathTool::getNormalCell();
        options.mask.clear();
    } else if (options.mask.empty()) {
        options.mask = common("common_1032");
    }
}

/// That of the frame with the id that an image is named after.
AvatarEffectRow effectOf(std::string_view image) {
    constexpr std::string_view PREFIX = "txt_cn_headcircle_", ENDING = ".png";
    // A name such as "txt_cn_headcircle_1012.png" gives 1012, wherever the prefix starts in the
    // path.
    const size_t start = image.find(PREFIX);
    if (start == std::string_view::npos) return {};
    const std::string_view rest = image.substr(start + PREFIX.size());
    int id = 0;
    const auto [end, fault] = std::from_chars(rest.data(), rest.data() + rest.size(), id);
    // No digits, a number too large for an int, or more text before the ending, as in "12_b.png",
    // all give an empty row.
    if (fault != std::errc() || !rest.substr(end - rest.data()).starts_with(ENDING)) return {};
    const Table* avatars = config("AvatarData");
    return AvatarEffectRow(avatars ? avatars->get("data_avatar_effect")[id] : Value());
}

void show(const Handle<Sprite>& mark, bool shown) {
    if (mark) mark->setVisible(shown);
}

}

PlayerHead::PlayerHead(PlayerHeadOptions options) {
    complete(options);
    vSize = options.size;
    offest_y = options.offset_y;
    is_plist = options.is_plist;
    mask_res = options.mask;
    setContentSize(vSize);
    setAnchor({0.5, 0.5});
    setCascadeOpacity(true);
    // Without a frame the head keeps its size but gets neither panel nor portrait, which is why
    // showBg checks head_panel and showPortrait checks icon.
    if (options.frame.empty()) {
        game_print("==============> PlayerHead:ctor Error");
        return;
    }
    buildPanel();
    showBg(options.frame);
}

PlayerHead::~PlayerHead() {
    // DeleteMe clears item_load, so the loader is not ended twice when the head was closed before.
    if (item_load) item_load->DeleteMe();
}

void PlayerHead::buildPanel() {
    const auto panel = make<Node>();
    panel->setContentSize(vSize);
    panel->setAnchor({0.5, 0.5});
    panel->setPosition(middle());
    panel->setCascadeOpacity(true);
    addChild(panel);
    head_panel = panel;
    // The mask comes first because the portrait hangs on clipNode. With a mask the layers are
    // backdrop 1, clipped portrait 2 and frame 3; without one the portrait lies at 0 and the frame
    // at -1.
    if (hasMask()) addMask();
    icon = createImage({.parent = hasMask() ? clipNode.get() : head_panel.get(),
                        .x = middle().x,
                        .y = middle().y + 2,
                        .depth = hasMask() ? 3 : 0});
    icon->setCascadeOpacity(true);
}

void PlayerHead::addMask() {
    // The same image serves twice: here as a visible backdrop, whose size showPortrait also fits
    // the portrait into, and below as the stencil that cuts it. Only the clipped part is shifted
    // by offest_y.
    mark_bg = createSprite(
        {.image = mask_res, .x = middle().x, .y = middle().y, .parent = head_panel.get(), .depth = 1});
    const auto stencil = createSprite({.image = mask_res, .x = middle().x, .y = middle().y});
    const auto clip = make<ClippingNode>(stencil);
    clip->setContentSize(vSize);
    clip->setAnchor({0.5, 0.5});
    clip->setPosition(middle() + Point{0, offest_y});
    clip->setCascadeOpacity(true);
    head_panel->addChild(clip, 2);
    mask = stencil;
    clipNode = clip;
}

void PlayerHead::DeleteMe() {
    showBgEffect(false);
    if (item_load) item_load->DeleteMe();
    item_load = nullptr;
    // Stopped here so that no long press is reported for a head that is closed.
    resetTime();
    removeAllChildren();
    removeFromParent();
}

// The portrait.

void PlayerHead::setHeadRes(const Value& head, const HeadResOptions& options) {
    // An empty head leaves the portrait as it is and does not count as a request, so a download
    // under way may still arrive.
    if (head.isNothing() || head == Value("")) return;
    ++portraits_;
    if (!options.address.empty() && (options.is_forced || options.version != 0)) {
        // The number is taken now and compared on arrival: if request 4 is loading and another
        // portrait makes it 5, the path for 4 is dropped. The old portrait stays until then; an
        // empty path ends at the first check.
        const auto arrived = whileAlive(this, [this, request = portraits_](const std::string& path) {
            if (portraits_ == request) setHeadRes(path, {.is_path = true});
        });
        return CloudStorage::getInstance().downLoadHeadFile(options.address, options.version, arrived);
    }
    // Comes before the path branch, so a portrait given as a path loses the mark of an earlier
    // one.
    showReturnIcon(false);
    if (options.is_path) return showPortrait(toText(head), options.load_type);
    double id = head.number();
    // 12345678 is above the limit and becomes floor(1234.5678) = 1234, while 10000000 itself
    // stays. The id is shortened even when no time is left and no mark is shown.
    if (id > RETURNED) {
        if (ReturnActionController::getInstance().getModel().getLessTime() > 0) showReturnIcon(true);
        id = std::floor(id / RETURNED_FACTOR);
    }
    showPortrait(PathTool::getHeadIcon(id), options.load_type);
}

void PlayerHead::showPortrait(const std::string& image, int load_type) {
    if (!icon) return;
    icon->setImage(findImage(image, load_type));
    icon->setVisible(true);
    const Size own = icon->contentSize();
    // Without a backdrop there is nothing to fit into, and an empty image would divide by zero.
    if (!mark_bg || own.isEmpty()) return icon->setScale(1);
    const Size room = mark_bg->contentSize();
    // The smaller ratio keeps the whole portrait in the backdrop: 200 x 160 in 100 x 100 gives
    // min(0.5, 0.625) = 0.5.
    icon->setScale(std::min(room.width / own.width, room.height / own.height));
}

void PlayerHead::setHeadResScale(double scale) {
    // Lasts until the next portrait, since showPortrait sets the scale anew.
    if (icon) icon->setScale(scale);
}

void PlayerHead::clearHead() {
    // Otherwise a download that arrives later would show the portrait again.
    ++portraits_;
    show(icon, false);
}

void PlayerHead::setHeadIconStatus(bool grey) {
    setChildUnEnabled(grey, icon.get());
}

void PlayerHead::setGray(bool grey) {
    if (headbg) setHeadIconStatus(grey);
}

// The frame.

int PlayerHead::frameDepth() const {
    return hasMask() ? 3 : -1; // without a mask it lies behind the portrait
}

void PlayerHead::showBg(const Value& frame, std::optional<bool> from_sheet, double offset_y) {
    if (frame.isNothing()) {
        showBgEffect(false);
        return hideHeadBg();
    }
    if (!head_panel) return;
    // A given choice is kept for later calls that leave it out.
    is_plist = from_sheet.value_or(is_plist);
    if (!headbg) {
        headbg = createSprite({.parent = head_panel.get(), .depth = frameDepth()});
        headbg->setCascadeOpacity(true);
    }
    const std::string image = frame.isNumber() ? PathTool::getHeadcircle(frame.number()) : toText(frame);
    // Undoes an earlier hideHeadBg. It must precede showBgEffect, which hides the frame again if
    // the effect is to stand alone.
    headbg->setVisible(true);
    loadFrame(image, is_plist && !frame.isNumber()); // frames with an id have files of their own
    setHeadBgOffy(offset_y);
    const AvatarEffectRow effect = effectOf(image);
    showBgEffect(!effect.effect_id().empty(), effect);
}

void PlayerHead::loadFrame(const std::string& image, bool from_sheet) {
    // A frame 117 wide from a file of its own comes out 100 wide. This replaces a scale given to
    // setHeadBgScale.
    headbg->setScale(from_sheet ? 1 : OWN_FRAME_SCALE);
    if (from_sheet) {
        // Ends a load still under way, whose texture could otherwise arrive after the sheet image
        // and replace it.
        if (item_load) item_load->DeleteMe();
        item_load = nullptr;
        return headbg->setImage(findImage(image, LOADTEXT_TYPE_PLIST));
    }
    item_load = loadSpriteTextureFromCDN(headbg.get(), image, ResourcesType::single, item_load);
}

void PlayerHead::showBgEffect(bool shown, const AvatarEffectRow& effect) {
    if (!headbg) return;
    // The same effect stays; another one or none removes it. Since effect_id is not emptied,
    // bg_effect decides below whether one has to be made.
    if (bg_effect && (!shown || effect_id != effect.effect_id())) {
        bg_effect->removeFromParent();
        bg_effect = nullptr;
    }
    if (!shown) return;
    // An effect may take the place of the frame. Hiding an effect returns above and leaves the
    // frame's visibility to the caller.
    headbg->setVisible(!effect.is_only_effect());
    if (bg_effect) return bg_effect->setVisible(true);
    const auto place = [](double given) { return given == 0 ? EFFECT_PLACE : given; };
    effect_id = effect.effect_id();
    const auto made = createEffectSpine(
        {.name = effect_id, .position = {place(effect.effect_pos_x()), place(effect.effect_pos_y())}});
    head_panel->addChild(made, frameDepth());
    made->setScale(headbg_scale);
    bg_effect = made;
}

void PlayerHead::setHeadBgOffy(double y) {
    if (headbg) headbg->setPosition(middle() + Point{0, y});
}

void PlayerHead::setHeadBgScale(double scale) {
    // Kept for effects made later; one that is already there is scaled by setEffectBgScale.
    headbg_scale = scale;
    if (headbg) headbg->setScale(scale);
}

void PlayerHead::setEffectBgScale(double scale) {
    if (bg_effect) bg_effect->setScale(scale);
}

void PlayerHead::hideHeadBg() {
    show(headbg, false);
}

void PlayerHead::showHeadwear(double id, const HeadwearOptions& options) {
    if (id <= 0) {
        doRemoveFromParent(wearHead.get());
        wearHead = nullptr;
        // Cleared so that the same id can be put on again; otherwise the comparison below would
        // end the call.
        wearRes.clear();
        return;
    }
    const Table* headwear = config("HeadSurface");
    if (!headwear || headwear->get(id).isNothing()) return;
    const std::string image = PathTool::getHeadWearRes(id);
    // The same headwear keeps its depth and scale even if the options differ. Their place counts
    // just when the image is first made.
    if (wearRes == image) return;
    wearRes = image;
    if (!wearHead) wearHead = createImage({.parent = this, .x = options.x, .y = options.y, .anchor = {0, 0}});
    wearHead->setImage(findImage(image, LOADTEXT_TYPE));
    wearHead->setNineSlice(true, Rect{30, 30, 4, 4});
    wearHead->setContentSize({vSize.width + 8, vSize.height + 8});
    wearHead->setOrder(options.depth);
    wearHead->setScale(options.scale);
}

// Marks.

void PlayerHead::setLev(const Value& level, std::optional<Point> position) {
    if (!levBg) {
        levBg = createSprite(
            {.image = common("common_1030"), .x = 6, .y = 66, .parent = this, .anchor = Point(), .depth = 1});
        // Takes the scale the portrait layer has now. levBg hangs on the head itself, so a later
        // setHeadLayerScale passes it by.
        levBg->setScale(head_panel_scale);
        const Size size = levBg->contentSize();
        txtLev = createLabel({.font_size = 18,
                              .outline_colour = 152,
                              .x = size.width / 2 - 2,
                              .y = size.height / 2 + 1,
                              .parent = levBg.get(),
                              .anchor = {0.5, 0.5}});
        txtLev->setOrder(1);
    }
    levBg->setVisible(true);
    txtLev->setText(toText(level));
    if (position) levBg->setPosition(*position);
}

void PlayerHead::showLevBg(std::string_view image) {
    loadSpriteTexture(levBg.get(), image, LOADTEXT_TYPE);
}

void PlayerHead::setLevScale(double scale) {
    if (levBg) levBg->setScale(scale);
}

void PlayerHead::setLevPositon(Point position) {
    if (levBg) levBg->setPosition(position);
}

void PlayerHead::closeLev() {
    show(levBg, false);
    if (txtLev) txtLev->setText("");
}

void PlayerHead::setSex(const Value& sex, std::optional<Point> position) {
    // Only 0 and 1 choose an image, common_sex0 or common_sex1; any other value leaves the mark as
    // it is.
    if (sex != Value(0) && sex != Value(1)) return;
    if (!sex_icon) sex_icon = createImage({.parent = this, .x = 4, .y = 4, .anchor = {0, 0}, .depth = 1});
    sex_icon->setImage(findImage(common("common_sex" + toText(sex)), LOADTEXT_TYPE_PLIST));
    if (position) sex_icon->setPosition(*position);
}

void PlayerHead::addDesc(bool shown, std::optional<std::string> text) {
    if (shown && !desc && head_panel) {
        desc = createLabel({.text_colour = Colour{251, 228, 199},
                            .x = middle().x,
                            .y = middle().y,
                            .parent = head_panel.get(),
                            .anchor = {0.5, 0.5}});
        desc->setOrder(1);
    }
    if (!desc) return;
    desc->setVisible(shown);
    // A text that is given but empty is shown empty; the default stands in just for a missing one.
    if (shown) desc->setText(text ? *text : TI18N("待加入"));
}

void PlayerHead::showLeader(bool shown, double x, double y) {
    // x and y count when the mark is made; later calls do not move it.
    if (shown && !leader_icon)
        leader_icon = createSprite({.image = PathTool::getResFrame("arenateam", "txt_cn_arenateam_18"),
                                    .x = x,
                                    .y = y,
                                    .parent = this,
                                    .depth = 1});
    show(leader_icon, shown);
}

void PlayerHead::showOnline(bool shown, bool online) {
    constexpr Point PLACE = {74, 20};
    if (shown && !online_bg) {
        online_bg = createSprite({.image = PathTool::getResFrame("mainui", "mainui_round_bg"),
                                  .x = PLACE.x,
                                  .y = PLACE.y,
                                  .parent = this,
                                  .depth = 2});
        online_bg->setScale(1.5);
        // Hangs on the head beside the background, not on it, so the scale of 1.5 does not enlarge
        // the text.
        online_text =
            createLabel({.font_size = 18, .x = PLACE.x, .y = PLACE.y, .parent = this, .anchor = {0.5, 0.5}});
        online_text->setOrder(3);
    }
    if (!online_bg) return;
    online_bg->setVisible(shown);
    online_text->setVisible(shown);
    online_text->setText(online ? TI18N("在線") : TI18N("離線"));
    online_text->setTextColour(online ? Colour{138, 255, 163} : Colour{241, 99, 92});
}

void PlayerHead::showBattleResultIcon(int result) {
    // The place depends on the scale at the first call: a height of 108 at scale 0.5 gives y = 54.
    if (!result_icon)
        result_icon =
            createSprite({.x = 20, .y = vSize.height * head_panel_scale, .parent = this, .depth = 1});
    loadSpriteTexture(result_icon.get(), common(result == 1 ? "txt_cn_common_90012" : "txt_cn_common_90013"));
}

void PlayerHead::showReturnIcon(bool shown) {
    // Hangs on head_panel and so scales with the portrait, unlike the leader and online marks.
    if (shown && !return_icon && head_panel)
        return_icon = createSprite({.image = common("txt_cn_common_90024"),
                                    .x = vSize.width / 2,
                                    .y = 5,
                                    .parent = head_panel.get(),
                                    .anchor = Point{1, 0},
                                    .depth = 99});
    show(return_icon, shown);
}

void PlayerHead::setHeadLayerScale(double scale) {
    head_panel_scale = scale;
    if (head_panel) head_panel->setScale(scale);
}

// Taps.

void PlayerHead::addCallBack(std::function<void(PlayerHead& head)> callback, bool has_long_press) {
    setTouchEnabled(true);
    on_touch = [this, callback = std::move(callback), has_long_press](Node&, const Touch& touch) {
        pressed(touch, callback, has_long_press);
    };
}

void PlayerHead::pressed(const Touch& touch, const std::function<void(PlayerHead& head)>& callback,
                         bool has_long_press) {
    // A moving finger neither stops the timer nor clicks.
    if (touch.phase == Touch::MOVED) return;
    resetTime();
    if (touch.phase == Touch::BEGAN) {
        // Without head_data there is nothing to hand to long_callback, so no timer starts.
        if (!has_long_press || head_data.isNothing()) return;
        const auto wait = whileAlive(this, [this] { longPressed(); });
        clickTimer = GlobalTimeTicket::getInstance().add(wait, LONG_PRESS, 1);
        return;
    }
    // A touch that ends after 0.4 s finds false and calls back; after 1.5 s the timer has set it
    // at 1 s, so just the sound plays. It is reset before the phase check, so a touch that ends
    // otherwise can't swallow the next tap.
    const bool was_long = std::exchange(is_open_tips, false);
    if (touch.phase != Touch::ENDED) return;
    playButtonSound2();
    if (!was_long && callback) callback(*this);
}

void PlayerHead::longPressed() {
    // The timer has fired, so resetTime must not try to remove it.
    clickTimer = std::nullopt;
    is_open_tips = true;
    // The copy lets the callback replace long_callback while it runs.
    if (const auto callback = long_callback) callback(head_data);
}

void PlayerHead::resetTime() {
    if (clickTimer) GlobalTimeTicket::getInstance().remove(*clickTimer);
    clickTimer = std::nullopt;
}

void publishPlayerHead(Names& names) {
    auto type = names.type<PlayerHead, Node>("PlayerHead");
    type.constructor<PlayerHeadOptions>()
        .value("type", Table::record({{"circle", PlayerHeadOptions::circle},
                                      {"square", PlayerHeadOptions::square},
                                      {"other", PlayerHeadOptions::other}}))
        .field("vSize", &PlayerHead::vSize)
        .field("offest_y", &PlayerHead::offest_y)
        .field("is_plist", &PlayerHead::is_plist)
        .field("mask_res", &PlayerHead::mask_res)
        .field("head_panel", &PlayerHead::head_panel)
        .field("head_panel_scale", &PlayerHead::head_panel_scale)
        .field("headbg_scale", &PlayerHead::headbg_scale)
        .field("effect_id", &PlayerHead::effect_id)
        .field("wearRes", &PlayerHead::wearRes)
        .field("head_data", &PlayerHead::head_data)
        .field("long_callback", &PlayerHead::long_callback)
        .field("clickTimer", &PlayerHead::clickTimer)
        .field("is_open_tips", &PlayerHead::is_open_tips)
        .field("item_load", &PlayerHead::item_load)
        .field("clipNode", &PlayerHead::clipNode)
        .field("mark_bg", &PlayerHead::mark_bg)
        .field("mask", &PlayerHead::mask)
        .field("icon", &PlayerHead::icon)
        .field("headbg", &PlayerHead::headbg)
        .field("wearHead", &PlayerHead::wearHead)
        .field("levBg", &PlayerHead::levBg)
        .field("txtLev", &PlayerHead::txtLev)
        .field("sex_icon", &PlayerHead::sex_icon)
        .field("desc", &PlayerHead::desc)
        .field("leader_icon", &PlayerHead::leader_icon)
        .field("online_bg", &PlayerHead::online_bg)
        .field("online_text", &PlayerHead::online_text)
        .field("result_icon", &PlayerHead::result_icon)
        .field("return_icon", &PlayerHead::return_icon)
        .field("bg_effect", &PlayerHead::bg_effect);
    // The third argument is accepted and dropped; a missing offset counts as 0.
    type.method("showBg", [](PlayerHead& head, const Value& frame, const Value&, std::optional<bool> is_plist,
                             std::optional<double> y) { head.showBg(frame, is_plist, y.value_or(0)); })
        .method("showBgEffect", [](PlayerHead& head, bool shown,
                                   const Value& row) { head.showBgEffect(shown, AvatarEffectRow(row)); })
        .method("setHeadBgOffy", &PlayerHead::setHeadBgOffy)
        .method("setHeadBgScale", &PlayerHead::setHeadBgScale)
        .method("setEffectBgScale", &PlayerHead::setEffectBgScale)
        .method("hideHeadBg", &PlayerHead::hideHeadBg)
        .method("setHeadRes", &PlayerHead::setHeadRes)
        .method("setHeadResScale", &PlayerHead::setHeadResScale)
        .method("clearHead", &PlayerHead::clearHead)
        .method("setHeadIconStatus", &PlayerHead::setHeadIconStatus)
        .method("setGray", &PlayerHead::setGray)
        .method("showHeadwear", &PlayerHead::showHeadwear)
        .method("setLev", &PlayerHead::setLev)
        .method("showLevBg", &PlayerHead::showLevBg)
        .method("setLevScale", &PlayerHead::setLevScale)
        .method("setLevPositon", &PlayerHead::setLevPositon)
        .method("closeLev", &PlayerHead::closeLev)
        .method("setSex", &PlayerHead::setSex)
        .method("addDesc", &PlayerHead::addDesc)
        .method("showLeader",
                [](PlayerHead& head, bool shown, std::optional<double> x, std::optional<double> y) {
                    head.showLeader(shown, x.value_or(80), y.value_or(84));
                })
        .method("showOnline", &PlayerHead::showOnline)
        .method("showBattleResultIcon", &PlayerHead::showBattleResultIcon)
        .method("showReturnIcon", &PlayerHead::showReturnIcon)
        .method(
            "setHeadLayerScale",
            [](PlayerHead& head, std::optional<double> scale) { head.setHeadLayerScale(scale.value_or(1)); })
        .method("getHeadLayer", &PlayerHead::getHeadLayer)
        .method("addCallBack", &PlayerHead::addCallBack)
        .method("longCliCallback", &PlayerHead::longCliCallback)
        .method("setHeadData", &PlayerHead::setHeadData)
        .method("getData", &PlayerHead::getData)
        .method("resetTime", &PlayerHead::resetTime)
        .method("DeleteMe", &PlayerHead::DeleteMe);
    for (const std::string_view unused : {"setName", "setNamePosition", "showClose"})
        type.method(unused, [](PlayerHead&, Args) {});
}

}
