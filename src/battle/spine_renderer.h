#pragma once

#include "core/constants.h"
#include "platform/nodes/clipping_node.h"
#include "platform/nodes/label.h"
#include "platform/nodes/progress_bar.h"
#include "platform/nodes/skeleton_animation.h"
#include "platform/scene/action.h"
#include "services/battle_services.h"
#include "services/constants.h"

#include <map>

namespace quest {

struct UnitOptions {
    /// Without one, the unit has no body.
    std::optional<std::string> body_spine_name;
    /// Of the whole unit; usually the battle's.
    std::optional<double> scale;
    Value unused;
    std::string base_action_name{PlayerAction::battle_stand};
    std::optional<int> career;
    /// The side, see BattleGroupTypeConf.
    std::optional<int> group;
    /// The kind, see BattleObjectType.
    std::optional<int> spine_type;
    /// TRUE for a boss.
    int is_boss = FALSE;
    double unit_is_boss = 0;
    /// Of the body and what is placed on it.
    double spine_scale2 = 1;
    template<class Visit>
    void members(Visit&& visit) {
        visit("body_spine_name", body_spine_name), visit("scale", scale), visit("unused", unused);
        visit("base_action_name", base_action_name), visit("career", career), visit("group", group);
        visit("spine_type", spine_type), visit("is_boss", is_boss), visit("unit_is_boss", unit_is_boss);
        visit("spine_scale2", spine_scale2);
    }
};

/// What the marks above a unit tell about it.
struct UnitMarks {
    struct Extras {
        /// Above 0, the level has a colour of its own.
        double crystal = 0;
        template<class Visit>
        void members(Visit&& visit) {
            visit("crystal", crystal);
        }
    };
    std::optional<int> group;
    double level = 0;
    int camp = 0;
    Extras extras;
    template<class Visit>
    void members(Visit&& visit) {
        visit("group", group), visit("level", level), visit("camp", camp), visit("extras", extras);
    }
};

/// A text, or a frame of a sheet, that rises from a unit.
struct FontMessage {
    std::string content;
    std::optional<double> delay;
    bool is_picture = false;
    /// Where the message stays while the unit moves on. Without one, it moves and turns with the unit.
    Node* parent = nullptr;
    double extra_height = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("content", content), visit("delay", delay), visit("is_picture", is_picture);
        visit("parent", parent), visit("extra_height", extra_height);
    }
};

/// One buff on a unit.
struct BattleBuff {
    double id = 0;
    /// Its row in the skill data.
    double bid = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("id", id), visit("bid", bid);
    }
};

/// The buffs of a unit that share an icon.
struct BuffGroup {
    /// The number beside the icon; not every buff counts.
    int num = 0;
    double res_id = 0;
    std::vector<double> list;
    template<class Visit>
    void members(Visit&& visit) {
        visit("num", num), visit("res_id", res_id), visit("list", list);
    }
};

struct BuffIcon {
    Handle<Sprite> icon;
    Handle<Label> label;
    /// Of the picture that the icon shows.
    std::string path;
    int num = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("icon", icon), visit("label", label), visit("path", path), visit("num", num);
    }
};

/// The name of a passive skill.
struct SkillPlate : Sprite {
    using Sprite::Sprite;
    Handle<Label> msg;
};

/// An elf that the player has set.
struct Elfin {
    int pos = 0;
    /// 0 for none.
    double item_bid = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("pos", pos), visit("item_bid", item_bid);
    }
};

struct SkillCooldown {
    double skill_bid = 0;
    /// The battle's action count at which the skill is ready again.
    int end_round = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("skill_bid", skill_bid), visit("end_round", end_round);
    }
};

struct ElfinSlot {
    Handle<Node> elfin_panel, mask_icon, effect_icon;
    Handle<Label> cd_time_txt, lock_txt;
    // Once an elf was set:
    std::optional<double> skill_bid;
    Handle<Sprite> mask_bg;
    Handle<ClippingNode> clipNode;
    Handle<Sprite> elfin_icon;
    template<class Visit>
    void members(Visit&& visit) {
        visit("elfin_panel", elfin_panel), visit("mask_icon", mask_icon), visit("effect_icon", effect_icon);
        visit("cd_time_txt", cd_time_txt), visit("lock_txt", lock_txt), visit("skill_bid", skill_bid);
        visit("mask_bg", mask_bg), visit("clipNode", clipNode), visit("elfin_icon", elfin_icon);
    }
};

/// One unit on the battlefield: a hero, a monster, a hallow or an elf. The battle makes a view for each unit,
/// tells it all that it shows, and ends it with `release` and `DeleteMe`. The view itself knows no rules.
///
/// The nodes of a view may go at any time, with the layer that they are on; what concerns them then does
/// nothing.
class SpineRenderer : public Object {
public:
    explicit SpineRenderer(Point screen_pos, const UnitOptions& options = {});
    void DeleteMe();

    // The body. Each change of its action makes a new one.
    void playActionOnce(std::optional<std::string> action = std::nullopt,
                        std::optional<std::string> model = std::nullopt);
    void doRun();
    /// Tells the battle that the unit has come to a stand.
    void doStand(bool in_normal_battle = false);
    void createBody(const std::string& model, const std::string& action);
    static Ref<SkeletonAnimation> createSpine(const std::string& model, const std::string& action, bool loop);
    void removeBody();
    /// A model of " " leaves the body as it is.
    void _createSpineByName(const std::string& action, const std::optional<std::string>& model);

    // What the battle notes about the action under way.
    void setActionName(std::string_view name, std::optional<std::string_view> resource = std::nullopt);
    const std::string& getActionName() const { return action_name; }
    const std::string& getActionRes() const { return action_res; }
    const std::string& getSpineName() const { return spine_name; }

    // Its place.
    void setPosByGrid(Point cell);
    Point getPosition() const { return root ? root->position() : Point(); }
    /// Without an order, a unit that stands lower on the screen is drawn in front of those above it.
    void addToLayer(Node* layer, std::optional<int> order = std::nullopt);
    /// Faces to the right with 1 and to the left with -1.
    void reverse(int facing = -1);
    /// Goes to another scale and back; either way takes half the time that is given for it.
    void setScale(double scale, double time_in, double hold, double time_out);
    void runAction(Ref<Action> action);
    /// Puts a node on the body, which it then follows.
    void addChild(Ref<Node> node, std::optional<int> order = std::nullopt,
                  std::optional<int> tag = std::nullopt);

    // Its looks.
    void setVisible(bool visible);
    /// Leaves the ghost and the names of passive skills as they are.
    void showSpineModel(bool shown);
    void setColor(Colour colour);
    void setOpacity(int opacity);
    // Ways to put the unit in the shade during a fight.
    void setBlack(bool on);
    void setBlack2(bool on);
    void setBlackDie(bool on);

    // Effects on the unit.
    void showEffect(bool shown);
    void showBossEffect(bool shown);
    void createEncircleEffect(std::string_view name);
    /// Whether the unit's ghost hovers over it.
    void handleGuiHunStatus(bool shown);
    void showTargetEffect() {}

    // The marks above the unit. In the normal battle only enemies have health bars.
    void setupUI(const UnitMarks& marks);
    void updateNormalHpUI(Node* parent, double width, double height, std::optional<int> group);
    /// 0 to 100. What was lost drains away slowly, unless that is to happen at once.
    void setHpPercent(double percent, bool at_once = false);
    void reConnectUpdate(double health, double most);
    void showHpRoot(bool shown);
    void updateResonate(bool shown);

    // Buffs. At most four icons show, the ones of the lowest ids.
    void updataBuffList(const std::vector<BattleBuff>& buffs);
    /// By the id of the buff on the unit.
    void removeBuffIcon(double id);
    /// Also takes away icons of buffs that are no longer listed.
    void cleanAllBuffIcon();
    BuffIcon createBuffItem(Node* parent);

    // Messages.
    void playFontMessage(const FontMessage& message);
    /// Calls back when the name appears.
    void playPassiveSkillName(std::string_view name, std::function<void()> callback = nullptr);

    // A hallow's round bar.
    void createHallowsStage();
    void showHallowsState(bool shown);
    void setHallowsRound(int round = 0, std::optional<int> most = std::nullopt);

    // The skill slots of an elf.
    void createElfinList();
    void showElfinSkillIcon(std::vector<Elfin> elfins, const std::vector<SkillCooldown>& cooldowns = {});
    void updateElfinSkillState(const std::vector<SkillCooldown>& cooldowns);
    void showElfinSkillIconAni(double skill);
    std::optional<Elfin> getElfinDataByPos(int pos) const;
    void onClickElfinIcon();

    // The end.
    void playSkillDeath();
    /// Takes the unit off the field, after a fade if it is asked for; a short one at speed 0.
    void release(bool fade, std::optional<double> speed = std::nullopt);
    void realrelease(bool fade);

    /// The whole unit; nobody owns it but the view until it is on a layer.
    Ref<Node> root;
    /// The body and what follows it.
    Handle<Node> spine_root;
    /// Bars and icons.
    Handle<Node> hp_root;
    // For effects of the battle, over and under the unit.
    Handle<Node> top_effect_root, bottom_effect_root;
    Handle<SkeletonAnimation> spine, role_effect, boss_effect, encircle_effect, ghost;

    Point screen_pos;
    double scale = 1;
    double spine_scale2 = 1;
    std::optional<int> career, group, spine_type;
    int is_boss = FALSE;
    double unit_is_boss = 0;
    double id;

    std::optional<std::string> body_spine_name, body_action_name;
    std::string base_action_name;
    std::string action_name, action_res, spine_name;
    std::string encircle_effect_path;
    bool isRun = false;
    /// The battle sets it when the unit has died.
    bool is_die = false;
    /// The way in which the unit is in the shade.
    std::optional<std::string> black_type;
    /// The facing.
    int rev_value = 1;
    double role_height = 0;
    double height = 0;

    Handle<Sprite> shadow, resonate_icon;
    Handle<ProgressBar> ui_hp;
    /// What was lost, draining away.
    Handle<ProgressBar> ui_hp2;
    /// A width that the battle sets, to which the bars are fitted.
    std::optional<double> ui_hp_width;
    /// Where the drain under way ends.
    std::optional<double> target_percent;
    /// Whether there are health bars.
    bool is_init = false;

    /// By the ids of their icons.
    std::map<double, BuffIcon> buff_list_item;
    std::vector<BuffIcon> buff_pool_item;
    std::map<double, BuffGroup> buff_list_data;
    /// Buff to icon.
    std::map<double, double> buff_id_to_icon;

    std::vector<Handle<SkillPlate>> passive_skill_list, passive_skill_pool;
    /// How many names of passive skills are on their way.
    int64_t play_delaytime = 0;

    Handle<Node> hallows_round_info;
    Handle<ProgressBar> hallows_progress;
    std::optional<int> hallows_round_max;

    Handle<Node> elfin_node;
    std::vector<ElfinSlot> elfin_list;
    std::vector<Elfin> all_elfin_data;

    // Kept for the battle.
    bool active = true;
    bool hit = false;
    bool is_in_action = false;
    bool is_call_ready = false;
    Ref<Table> cache_act_list = make<Table>();
    Ref<Table> effect_list = make<Table>();
    double dir = 2;
    double role_num = 0;
    double is_ScaleX = 1;
    double tiem_scale = 2;
    double buff_icon_height = 0;
    std::optional<double> ui_boss_width;

private:
    bool is(int kind) const { return spine_type == kind; }
    bool isPerson() const { return !is(BattleObjectType::Hallows) && !is(BattleObjectType::Elfin); }

    void attachBody(const std::string& model, const std::string& action);
    void darken(bool on, std::string_view mode, Colour shade);

    void createLevelPlate(const UnitMarks& marks);
    void showInjury(double percent, bool at_once);

    void countBuffs(const std::vector<BattleBuff>& buffs);
    void showBuffIcon(const BuffGroup& group, int place);

    Ref<SkillPlate> createSkillPlate();
    void recycle(const Handle<SkillPlate>& plate);

    ElfinSlot createElfinSlot(Node& panel);
    /// Makes the node of the slots where it is missing, and shows it; false for a unit that has none.
    bool showElfinNode();
    void showElfin(ElfinSlot& slot, const std::optional<Elfin>& elfin);
    void showSkill(ElfinSlot& slot, double skill);
    ElfinSlot* slotOf(double skill);
};

void publishSpineRenderer(Names& names);

}
