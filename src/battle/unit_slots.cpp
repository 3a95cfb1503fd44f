/*
 * Builds and updates the parts of a battle unit that depend on its type: a bar filled round by
 * round for hallows, and four skill slots for elves. Both hang a layout under spine_root and keep
 * handles to its pieces. The slots are made on first need by showElfinNode; showElfinSkillIcon
 * then stores the elves, gives each slot its skill and applies the cooldowns. Later calls find a
 * slot by the skill_bid stored in it, so cooldowns and highlights reach only skills that have been
 * shown before.
 */
#include "battle/spine_renderer.h"

#include "battle/feature_rows.h"
#include "core/translation.h"
#include "platform/graphics/sheets.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

#include <algorithm>

// What only hallows and elves have: a round bar, and skill slots.

namespace quest {

namespace {

Ref<Node> addLayout(Node* parent, std::string_view name, Point position) {
    constexpr const char* FRAMES = "resource/battle/battle.plist"; // which the layouts show
    // The sheet is loaded before the layout is created, and just once however many units ask for
    // it.
    if (!theSheets().isLoaded(FRAMES)) theSheets().load(FRAMES);
    const Ref<Node> layout = parent ? createCSBNote(PathTool::getTargetCSB(name)) : nullptr;
    if (!layout) return nullptr;
    layout->setScale(0.8);
    layout->setAnchor({0.5, 0});
    layout->setPosition(position);
    parent->addChild(layout);
    return layout;
}

template<class T = Node>
T& part(const Node& layout, const std::string& name) {
    // A descendant of another type counts as missing too. The function has no reference to give
    // back then, so error must not return.
    if (T* found = dynamic_cast<T*>(layout.descendant(name))) return *found;
    error("the layout lacks its \"" + name + "\"");
}

}

void SpineRenderer::createHallowsStage() {
    if (!is(BattleObjectType::Hallows)) return;
    // Without spine_root or the layout nothing is stored, and the other hallows methods then find
    // empty handles and leave the display alone.
    const auto node = addLayout(spine_root.get(), "battle/battle_hallow_node", {});
    if (!node) return;
    hallows_round_info = node;
    const bool is_enemy = group == BattleGroupTypeConf::TYPE_GROUP_ENEMY;
    const std::string frame = PathTool::getResFrame("battle", is_enemy ? "battle_10036" : "battle_10040");
    const auto bar = make<ProgressBar>(findImage(frame, LOADTEXT_TYPE_PLIST));
    bar->setGrowth({0, 0}, {0, 1});
    bar->setPercent(0);
    bar->setPosition({10, 18});
    // The enemy's bar is mirrored from left to right.
    if (is_enemy) bar->setScale(-1, 1);
    part(*node, "container").addChild(bar);
    hallows_progress = bar;
}

void SpineRenderer::showHallowsState(bool shown) {
    if (!hallows_round_info) return;
    hallows_round_info->setVisible(shown);
    // Showing the state also empties the bar, so a round has to be set after this call, not before
    // it.
    if (shown && hallows_progress) setHallowsRound(0);
}

void SpineRenderer::setHallowsRound(int round, std::optional<int> most) {
    // The first call that finds no maximum settles it, with 3 if none is given; later values don't
    // replace it. This happens even while there is no bar.
    if (!hallows_round_max) hallows_round_max = most.value_or(3);
    if (!hallows_progress) return;
    // How high the picture has to be filled for each third.
    constexpr std::array<double, 4> PERCENT = {0, 17.8, 53.4, 100};
    // The range test also keeps the index inside the table. Round 2 fills 53.4 per cent and round
    // 3 all of it, while 0, 4 or a negative round empties the bar.
    hallows_progress->setPercent(round > 0 && round < 4 ? PERCENT[size_t(round)] : 0);
}

void SpineRenderer::createElfinList() {
    if (!is(BattleObjectType::Elfin)) return;
    const auto node = addLayout(spine_root.get(), "battle/battle_elfin_node", {-5, 3});
    if (!node) return;
    elfin_node = node;
    // Slots of an earlier layout are dropped, so positions in elfin_list match the panels made
    // below.
    elfin_list.clear();
    const bool is_open = ElfinController::getInstance().getModel().checkElfinIsOpen(true);
    for (int slot = 1; slot <= 4; ++slot) {
        // Panels are numbered from 1 but elfin_list from 0: "elfin_1" becomes elfin_list[0].
        Node& panel = part(part(*node, "container"), "elfin_" + std::to_string(slot));
        const auto tapped = [unit = Handle<SpineRenderer>(this)](const Value&, Node&, const Touch&) {
            if (unit) unit->onClickElfinIcon();
        };
        // Whether a slot reacts to taps is settled here, when the list is made. Only while the
        // elves aren't open does a tap lead to onClickElfinIcon.
        if (!is_open) registerButtonEventListener(&panel, tapped, {.animation = true});
        elfin_list.push_back(createElfinSlot(panel));
    }
}

ElfinSlot SpineRenderer::createElfinSlot(Node& panel) {
    ElfinSlot slot = {.elfin_panel = &panel,
                      .mask_icon = &part(panel, "mask_icon"),
                      .effect_icon = &part(panel, "effect_icon"),
                      .cd_time_txt = &part<Label>(panel, "cd_time_txt"),
                      .lock_txt = &part<Label>(panel, "lock_txt")};
    // Order 2 keeps these above the clipped picture, which showSkill adds to the same panel later
    // with order 1.
    for (Node* node : std::initializer_list<Node*>{&part(panel, "icon_k"), slot.mask_icon.get(),
                                                   slot.cd_time_txt.get(), slot.lock_txt.get()})
        node->setOrder(2);
    slot.effect_icon->setVisible(false);
    slot.lock_txt->setText(TI18N("鎖"));
    slot.cd_time_txt->setScale(rev_value, 1);
    slot.lock_txt->setScale(rev_value, 1);
    // With no elf given, the slot starts out locked.
    showElfin(slot, std::nullopt);
    return slot;
}

// Creates the slots on first use and makes the node visible on each call. The answer is false if
// the unit is no elf or its layout couldn't be made, and callers must stop then.
bool SpineRenderer::showElfinNode() {
    if (!elfin_node) createElfinList();
    if (elfin_node) elfin_node->setVisible(true);
    return static_cast<bool>(elfin_node);
}

void SpineRenderer::showElfinSkillIcon(std::vector<Elfin> elfins,
                                       const std::vector<SkillCooldown>& cooldowns) {
    if (!showElfinNode()) return;
    all_elfin_data = std::move(elfins);
    // With no elves the whole node is hidden, and neither slots nor cooldowns are touched.
    if (all_elfin_data.empty()) return elfin_node->setVisible(false);
    for (size_t slot = 0; slot < elfin_list.size(); ++slot)
        showElfin(elfin_list[slot], getElfinDataByPos(static_cast<int>(slot) + 1));
    // Has to come after the loop, because cooldowns are matched by the skill_bid that showElfin
    // has just set.
    updateElfinSkillState(cooldowns);
}

// Knows three states: no elf shows the lock, an elf with item_bid 0 leaves the slot unlocked but
// empty, and any other elf shows its skill.
void SpineRenderer::showElfin(ElfinSlot& slot, const std::optional<Elfin>& elfin) {
    const bool is_set = elfin && elfin->item_bid != 0;
    // Cleared first, so that a slot whose new skill has no row isn't found under its old one.
    slot.skill_bid.reset();
    if (is_set)
        showSkill(slot, featureRow("SpriteData", "data_elfin_data", elfin->item_bid).number<"skill">());
    // Follows showSkill, which may have created clipNode only now. An emptied slot keeps its
    // picture hidden for the next skill.
    if (slot.clipNode) slot.clipNode->setVisible(is_set);
    if (slot.mask_icon) slot.mask_icon->setVisible(false);
    if (slot.cd_time_txt) {
        slot.cd_time_txt->setVisible(is_set);
        slot.cd_time_txt->setText("");
    }
    if (slot.lock_txt) slot.lock_txt->setVisible(!elfin);
}

void SpineRenderer::showSkill(ElfinSlot& slot, double skill) {
    const Row row = featureRow("SkillData", "data_get_skill", skill);
    if (!row || !slot.elfin_panel) return;
    slot.skill_bid = skill;
    const std::string icon = PathTool::getSkillRes(row.number<"icon">());
    // Once the picture exists, only its texture changes; the clipping around it is built a single
    // time per slot.
    if (slot.elfin_icon) return loadSpriteTexture(slot.elfin_icon.get(), icon, LOADTEXT_TYPE);

    constexpr Point MIDDLE = {29, 29.5};
    const auto mask = createSprite({.image = PathTool::getResFrame("battle", "battle_10043"),
                                    .x = MIDDLE.x,
                                    .y = MIDDLE.y,
                                    .anchor = Point{0.5, 0.5}});
    // The mask lies in the middle of the clipping node, whose size of 58 by 59 gives the centre
    // (29, 29.5). Picture and mask share that point, so the visible part stays centred.
    const auto clipping = make<ClippingNode>(mask);
    clipping->setAnchor({0.5, 0.5});
    clipping->setContentSize({58, 59});
    clipping->setCascadeOpacity(true);
    clipping->setPosition(MIDDLE);
    slot.elfin_panel->addChild(clipping, 1);
    const auto image = createImage({.parent = clipping.get(), .image = icon, .x = MIDDLE.x, .y = MIDDLE.y});
    image->setScale(0.45);
    slot.mask_bg = mask;
    slot.clipNode = clipping;
    slot.elfin_icon = image;
}

// A cooldown ending at action 7 shows 2 when the count is 5, and at 7 mask and number disappear.
// Slots whose skill isn't in the list keep what they show.
void SpineRenderer::updateElfinSkillState(const std::vector<SkillCooldown>& cooldowns) {
    if (!showElfinNode()) return;
    const int now = BattleModel::getInstance().getFightActionCount();
    for (const SkillCooldown& cooldown : cooldowns) {
        const ElfinSlot* slot = slotOf(cooldown.skill_bid);
        if (!slot || !slot->mask_icon || !slot->cd_time_txt) continue;
        const int rounds = cooldown.end_round - now;
        slot->mask_icon->setVisible(rounds > 0);
        slot->cd_time_txt->setVisible(rounds > 0);
        if (rounds > 0) slot->cd_time_txt->setText(toText(rounds));
    }
}

void SpineRenderer::showElfinSkillIconAni(double skill) {
    if (!showElfinNode()) return;
    const ElfinSlot* slot = slotOf(skill);
    if (!slot || !slot->elfin_panel || !slot->effect_icon) return;
    // The timer below captures this handle rather than the slot, since elfin_list can be rebuilt
    // before the two seconds are over.
    const Handle<Node> highlight = slot->effect_icon;
    highlight->setVisible(true);
    highlight->runAction(act::repeatForever(act::sequence({act::fadeOut(0.3), act::fadeIn(0.3)})));
    // The blinking never ends by itself, so a separate action on the panel stops it after 2
    // seconds and hides the highlight.
    slot->elfin_panel->runAction(act::sequence({act::delay(2), act::call([highlight] {
                                                    if (!highlight) return;
                                                    highlight->stopAllActions();
                                                    highlight->setVisible(false);
                                                })}));
}

// Null if no slot has the skill; a slot without skill_bid matches none. The pointer leads into
// elfin_list, so it must not be kept beyond a change of that list.
ElfinSlot* SpineRenderer::slotOf(double skill) {
    const auto slot = std::ranges::find(elfin_list, skill, &ElfinSlot::skill_bid);
    return slot == elfin_list.end() ? nullptr : &*slot;
}

std::optional<Elfin> SpineRenderer::getElfinDataByPos(int pos) const {
    const auto elfin = std::ranges::find(all_elfin_data, pos, &Elfin::pos);
    return elfin == all_elfin_data.end() ? std::nullopt : std::optional(*elfin);
}

void SpineRenderer::onClickElfinIcon() {
    ElfinController::getInstance().getModel().checkElfinIsOpen(std::nullopt);
}

}
