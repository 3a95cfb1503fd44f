/*
 * Builds the node tree of one unit and changes its body, place, facing, shade and effects until it
 * is taken down. The constructor hangs four layers on root; the body goes on spine_root, which
 * takes the facing and the extra body scale, so a turn doesn't mirror the bars on hp_root. A
 * change of action goes through createBody, which drops the old skeleton before attaching the
 * next. DeleteMe clears root, and later calls that need it do nothing.
 */
#include "battle/spine_renderer.h"

#include "core/modules.h"
#include "platform/scene/screen.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/spines.h"
#include "services/auto_id.h"

namespace quest {

namespace {

constexpr int UNIT_EFFECT = 109;
constexpr int BOSS_AURA = 244;
constexpr const char* GHOST = "H69001";

Handle<Node> addLayer(Node& parent, int order) {
    const auto layer = make<Node>();
    layer->setCascadeOpacity(true);
    layer->setAnchor({0.5, 0.5});
    parent.addChild(layer, order);
    return layer;
}

Ref<SkeletonAnimation> createNumberedEffect(int id) {
    const std::string name = effectName(id);
    return name.empty() ? createSpineByName({}) : createSpineByName({.name = name});
}

/// The node's handle then stands for the next one.
template<class T>
void takeAway(Handle<T>& node) {
    if (node) node->setVisible(false);
    doRemoveFromParent(node.get());
    node = nullptr;
}

void show(Node* node, bool shown) {
    if (node) node->setVisible(shown);
}

}

// role_height reads the member scale, which is declared earlier in the class and so already has
// its value: a scale of 0.5 gives 60.
SpineRenderer::SpineRenderer(Point screen_pos, const UnitOptions& options)
    : root(make<Node>()), screen_pos(screen_pos),
      scale(options.scale ? *options.scale
                          : BattleController::getInstance().getModel().getBattleSpineScale()),
      spine_scale2(options.spine_scale2), career(options.career), group(options.group),
      spine_type(options.spine_type), is_boss(options.is_boss), unit_is_boss(options.unit_is_boss),
      id(autoId()), body_spine_name(options.body_spine_name), base_action_name(options.base_action_name),
      role_height(120 * scale) {
    root->setCascadeOpacity(true);
    root->setAnchor({0.5, 0.5});
    root->setPosition(screen_pos);
    root->setScale(scale);
    bottom_effect_root = addLayer(*root, 1);
    spine_root = addLayer(*root, 2);
    spine_root->setScale(spine_scale2);
    hp_root = addLayer(*root, 3);
    top_effect_root = addLayer(*root, 99);
    if (body_spine_name && !is(BattleObjectType::Elfin)) attachBody(*body_spine_name, base_action_name);
    createHallowsStage();
}

// A second call ends at the test of root. Stopping the actions of root also cancels a `release`
// still under way, whose work is done here instead.
void SpineRenderer::DeleteMe() {
    if (!root) return;
    removeBody();
    passive_skill_list.clear();
    passive_skill_pool.clear();
    buff_list_item.clear();
    buff_pool_item.clear();
    if (spine_root) spine_root->removeAllChildren();
    root->stopAllActions();
    root->removeAllChildren();
    root->removeFromParent();
    root = nullptr;
}

// The action loops, whatever the name says, because attachBody asks for a loop. A model given here
// stays: createBody stores it in body_spine_name, which the next call without a model uses.
void SpineRenderer::playActionOnce(std::optional<std::string> action, std::optional<std::string> model) {
    base_action_name = action.value_or(std::string(PlayerAction::battle_stand));
    _createSpineByName(base_action_name, model ? model : body_spine_name);
}

void SpineRenderer::doRun() {
    if (std::exchange(isRun, true)) return;
    playActionOnce(std::string(PlayerAction::run));
}

// Only the first stand after a run passes the test, so the battle is told once for each run.
void SpineRenderer::doStand(bool in_normal_battle) {
    if (!std::exchange(isRun, false)) return;
    playActionOnce();
    BattleController& battle = BattleController::getInstance();
    in_normal_battle ? battle.getNormalModel().addReadyNum() : battle.getModel().addReadySum();
}

// body_action_name is set after removeBody, which empties it. For the same reason `action` must
// not refer to body_action_name itself.
void SpineRenderer::createBody(const std::string& model, const std::string& action) {
    removeBody();
    body_spine_name = model;
    body_action_name = action;
    attachBody(model, action);
}

// An ordinary body at 0 lies over the shadow at -2 and the boss aura at -1, and under the
// encircling effect at 2.
void SpineRenderer::attachBody(const std::string& model, const std::string& action) {
    if (!spine_root) return;
    const auto body = createSpine(model, action, true);
    spine_root->addChild(body, is(BattleObjectType::Hallows) ? 1 : 0);
    spine = body;
}

Ref<SkeletonAnimation> SpineRenderer::createSpine(const std::string& model, const std::string& action,
                                                  bool loop) {
    auto body = createArmature(model, action);
    body->setAnimation(0, action, loop);
    body->setToSetupPose();
    return body;
}

// body_spine_name stays, so that playActionOnce can build the body again without being given a
// model.
void SpineRenderer::removeBody() {
    if (spine) spine->clearTracks();
    takeAway(spine);
    body_action_name.reset();
}

void SpineRenderer::_createSpineByName(const std::string& action, const std::optional<std::string>& model) {
    if (model && model != " ") createBody(*model, action);
}

void SpineRenderer::setActionName(std::string_view name, std::optional<std::string_view> resource) {
    action_name = name;
    action_res = resource.value_or(name);
}

void SpineRenderer::setPosByGrid(Point cell) {
    if (root) root->setPosition(BattleField::getInstance().gridPosToScreenPos(cell));
}

void SpineRenderer::addToLayer(Node* layer, std::optional<int> order) {
    if (!layer || !root) return;
    // With a design height of 720, a unit at y 200 gets order 520 and one at y 400 gets 320. The
    // order isn't renewed here when the unit moves later.
    const double above = theScreen().designSize().height - root->position().y;
    layer->addChild(root, order ? *order : static_cast<int>(above));
}

// At facing -1 and a body scale of 0.8 the layer gets -0.8 by 0.8. Text under a mirrored node
// would read backwards; the same sign on the text cancels that.
void SpineRenderer::reverse(int facing) {
    if (!spine_root || facing == rev_value) return;
    rev_value = facing;
    spine_root->setScale(facing * spine_scale2, spine_scale2);
    for (const ElfinSlot& slot : elfin_list) {
        if (slot.cd_time_txt) slot.cd_time_txt->setScale(facing, 1);
        if (slot.lock_txt) slot.lock_txt->setScale(facing, 1);
    }
}

void SpineRenderer::setScale(double target, double time_in, double hold, double time_out) {
    runAction(act::sequence(
        {act::scaleTo(time_in / 2, target), act::delay(hold), act::scaleTo(time_out / 2, scale)}));
}

void SpineRenderer::runAction(Ref<Action> action) {
    if (root) root->runAction(std::move(action));
}

void SpineRenderer::addChild(Ref<Node> node, std::optional<int> order, std::optional<int> tag) {
    if (spine_root) spine_root->addChild(std::move(node), order, tag);
}

void SpineRenderer::setVisible(bool visible) {
    show(root.get(), visible);
}

void SpineRenderer::showSpineModel(bool shown) {
    for (const Handle<Node>& layer : {spine_root, hp_root, top_effect_root, bottom_effect_root})
        show(layer.get(), shown);
}

void SpineRenderer::setColor(Colour colour) {
    if (spine) spine->setColour(colour);
}

void SpineRenderer::setOpacity(int opacity) {
    if (spine_root) spine_root->setOpacity(opacity);
}

// A dead unit is skipped, so that ending this shade doesn't also lift the one from setBlackDie.
void SpineRenderer::setBlack(bool on) {
    if (!is_die) darken(on, "setBlack", {128, 128, 128});
}

void SpineRenderer::setBlack2(bool on) {
    if (is_die || !BattleController::getInstance().isInFight()) return;
    black_type = on ? std::optional<std::string>("setBlack2") : std::nullopt;
    setVisible(!on);
}

void SpineRenderer::setBlackDie(bool on) {
    darken(on, "setBlackDie", {110, 110, 110});
}

// Turning a shade off clears black_type whichever mode set it, and gives each child the default
// colour, which also undoes setColor.
void SpineRenderer::darken(bool on, std::string_view mode, Colour shade) {
    if (!BattleController::getInstance().isInFight()) return;
    black_type = on ? std::optional<std::string>(mode) : std::nullopt;
    if (!spine_root) return;
    for (const Ref<Node>& child : spine_root->children()) child->setColour(on ? shade : Colour());
}

void SpineRenderer::showEffect(bool shown) {
    takeAway(role_effect);
    if (!shown || !spine_root) return;
    const auto effect = createNumberedEffect(UNIT_EFFECT);
    effect->setAnimation(0, PlayerAction::action, false);
    spine_root->addChild(effect, 0);
    role_effect = effect;
}

void SpineRenderer::showBossEffect(bool shown) {
    takeAway(boss_effect);
    if (!shown || !spine_root) return;
    const auto aura = createNumberedEffect(BOSS_AURA);
    aura->setAnimation(0, PlayerAction::action, true);
    spine_root->addChild(aura, -1);
    boss_effect = aura;
}

// The same name again leaves the running effect alone. On a body scaled to 0.5 the effect is
// scaled by 2, which cancels out; the test above 0 keeps the division valid.
void SpineRenderer::createEncircleEffect(std::string_view name) {
    if (name.empty() || name == encircle_effect_path || !spine_root) return;
    encircle_effect_path = name;
    takeAway(encircle_effect);
    const auto effect = createSpineByName({.name = encircle_effect_path});
    effect->setAnimation(0, PlayerAction::action, true);
    // It keeps its own size on a body that is shown smaller.
    if (spine_scale2 > 0 && spine_scale2 < 1) effect->setScale(1 / spine_scale2);
    spine_root->addChild(effect, 2);
    encircle_effect = effect;
}

// The ghost hangs on root, which reverse doesn't mirror, so it takes the facing from rev_value
// itself. At a role_height of 120 it sits at y 60.
void SpineRenderer::handleGuiHunStatus(bool shown) {
    if (!shown) return takeAway(ghost);
    if (ghost || !root) return;
    const std::string action(PlayerAction::battle_stand);
    const auto figure = createSpineByName({.name = GHOST, .action = action, .parent = root.get()});
    figure->setAnimation(0, action, true);
    figure->setScale(rev_value, 1);
    figure->setPosition({0, role_height * 0.5});
    ghost = figure;
}

void SpineRenderer::playSkillDeath() {
    setVisible(false);
}

// Only a speed of exactly 0 gives the short fade; none, or another value, gives half a second. The
// view still holds root afterwards, until DeleteMe.
void SpineRenderer::release(bool fade, std::optional<double> speed) {
    const double seconds = speed == 0 ? 0.1 : 0.5;
    std::vector<Ref<Action>> steps;
    if (fade) {
        steps.push_back(act::call([body = spine, seconds] {
            if (body) body->runAction(act::fadeOut(seconds));
        }));
        // The fade runs on the body, not in this sequence, so without an equal wait the removal
        // would cut it off.
        steps.push_back(act::delay(seconds));
    }
    // This happens too when nobody holds the view any more.
    steps.push_back(act::call([whole = Handle<Node>(root), below = spine_root]() mutable {
        if (below) below->removeAllChildren();
        if (whole) whole->removeAllChildren();
        takeAway(whole);
    }));
    runAction(act::sequence(std::move(steps)));
}

void SpineRenderer::realrelease(bool fade) {
    if (fade && spine_root) spine_root->runAction(act::fadeOut(0.5));
}

}
