/*
 * Keeps the tree of nodes and carries place, looks, touches, damage and drawing through it.
 * Setters of place end in `moved`, which drops cached transforms, and setters of looks in
 * `changed`, which marks the node for `collectDamage`. `addChild` and `detach` lead to `enter` and
 * `exit` when the scene is running. Hooks called there may rebuild the tree, so this code holds a
 * Ref to the node, walks over copies of the child list and checks the state again after a hook.
 */
#include "platform/scene/node.h"

#include "core/clock.h"
#include "platform/graphics/canvas.h"
#include "platform/scene/action.h"
#include "platform/scene/frame_end.h"
#include "platform/scene/scene.h"
#include "value/allowance.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quest {

namespace {

/// Drawing and touches go down the tree call by call, so it may not be deeper than the stack.
constexpr int DEEPEST = 1000;

// A node without children counts as 1, so the result is the height of the whole subtree.
int levelsOf(const Node& node) {
    int below = 0;
    for (const Ref<Node>& child : node.children()) below = std::max(below, levelsOf(*child));
    return below + 1;
}

}

Node::Node() {
    Allowance::spend(sizeof(Node));
}

Node::~Node() {
    // Only a widget whose constructor has raised an error ends while it has a parent.
    if (parent_) {
        endHandles();
        // The hook must not run for a node that is already being destroyed.
        on_exit = nullptr;
        detach(true);
    }
    // A child can live on through a Ref held elsewhere. It must not point to a dead parent, and
    // its cached transform still contains that parent's.
    for (const Ref<Node>& child : children_) {
        child->parent_ = nullptr;
        child->forgetWorld();
    }
}

void Node::abandoned() {
    if (!Game::isRunning()) return destroy();
    // The flag keeps a node from being queued twice when it is picked up and dropped again within
    // a frame. FrameEnd clears it and destroys the node only if it still has no owner.
    if (!std::exchange(awaits_end_, true)) Game::current().the<FrameEnd>().add(*this);
}

void Node::addChild(Ref<Node> child, std::optional<int> order, std::optional<int> tag) {
    if (!child) return;
    // Checked before the child leaves its old parent, so that an error changes nothing, and again
    // after the move out, because exit hooks may have changed the tree.
    checkRoomFor(*child);
    if (child->parent_) {
        child->detach(false);
        if (child->parent_) return; // its exit hook has put it elsewhere
        checkRoomFor(*child);
    }
    if (order) child->order_ = *order;
    if (tag) child->tag_ = *tag;
    child->parent_ = this;
    child->forgetWorld();
    Node& added = *child;
    insertChild(std::move(child));
    if (scene_) added.enter(*scene_);
    added.changed();
}

void Node::checkRoomFor(const Node& child) const {
    if (child.scene_ == &child) error("a running scene can't be added to a node");
    // Starts with the height of the child and adds one for each node from this one upwards. A
    // child of height 2 added to a node on the third level makes 2 + 3 = 5 levels.
    int levels = levelsOf(child);
    for (const Node* above = this; above; above = above->parent_, ++levels)
        if (above == &child) error("a node can't be added to itself or to a node below it");
    if (levels > DEEPEST) error("nodes can't lie more than " + std::to_string(DEEPEST) + " levels deep");
}

void Node::insertChild(Ref<Node> child) {
    // The upper bound lies behind all equals: among orders 0, 0, 5 a new 0 goes to index 2. This
    // keeps equals in the order of their adding.
    const auto behind = std::ranges::upper_bound(children_, child->order_, {},
                                                 [](const Ref<Node>& other) { return other->order_; });
    children_.insert(behind, std::move(child));
}

void Node::removeFromParent(bool clean_up) {
    if (parent_) detach(clean_up);
}

void Node::detach(bool clean_up) {
    // Leaving the parent's list may take away the last owner, while the lines below still use the
    // node.
    const Ref<Node> keep = this;
    if (scene_) exit();
    if (scene_) return; // a hook has brought it back
    if (clean_up) cleanUp();
    // The exit hook may have finished the removal by a call of its own.
    if (!parent_) return;
    std::erase(parent_->children_, keep);
    parent_ = nullptr;
    forgetWorld();
}

void Node::cleanUp() {
    stopAllActions();
    for (const Ref<Node>& child : children_) child->cleanUp();
}

void Node::removeChild(Node* child, bool clean_up) {
    if (child && child->parent_ == this) child->detach(clean_up);
}

void Node::removeAllChildren(bool clean_up) {
    // Hooks may change the list meanwhile, so the loop runs over a copy, and `removeChild` skips
    // those that have already left.
    for (const Ref<Node>& child : std::vector(children_)) removeChild(child.get(), clean_up);
}

Node* Node::childByName(std::string_view name) const {
    for (const Ref<Node>& child : children_)
        if (child->name_ == name) return child.get();
    return nullptr;
}

Node* Node::childByTag(int tag) const {
    for (const Ref<Node>& child : children_)
        if (child->tag_ == tag) return child.get();
    return nullptr;
}

Node* Node::descendant(std::string_view name) const {
    // A direct child wins over a deeper node of the same name, even one in an earlier branch.
    // After that the search goes branch by branch.
    if (Node* child = childByName(name)) return child;
    for (const Ref<Node>& child : children_)
        if (Node* below = child->descendant(name)) return below;
    return nullptr;
}

void Node::setName(std::string_view name) {
    name_ = name;
}

void Node::setTag(int tag) {
    tag_ = tag;
}

void Node::setOrder(int order) {
    order_ = order;
    if (!parent_) return;
    // Also with the order it had: the node then comes last among its equals.
    Ref<Node> keep = this;
    std::erase(parent_->children_, keep);
    parent_->insertChild(std::move(keep));
    changed();
}

void Node::setGlobalOrder(double order) {
    if (global_order_ == order) return;
    global_order_ = order;
    // Outside a running scene the order is merely stored; `enter` then tells the scene.
    if (scene_) scene_->setApart(*this, order != 0);
    changed();
}

void Node::setPosition(Point position) {
    if (position_ == position) return;
    position_ = position;
    moved();
}

void Node::setContentSize(Size size) {
    if (size_ == size) return;
    size_ = size;
    moved();
}

void Node::setAnchor(Point anchor) {
    if (anchor_ == anchor) return;
    anchor_ = anchor;
    moved();
}

void Node::setScale(double scale) {
    setScale(scale, scale);
}

void Node::setScale(double x, double y) {
    if (scale_x_ == x && scale_y_ == y) return;
    scale_x_ = x;
    scale_y_ = y;
    moved();
}

void Node::setRotation(double degrees) {
    if (rotation_ == degrees) return;
    rotation_ = degrees;
    moved();
}

Rect Node::boundingBox() const {
    return localTransform().bounds({0, 0, size_.width, size_.height});
}

void Node::setVisible(bool visible) {
    if (visible_ == visible) return;
    visible_ = visible;
    changed();
}

bool Node::isShown() const {
    for (const Node* node = this; node; node = node->parent_)
        if (!node->visible_) return false;
    return scene_;
}

void Node::setOpacity(int opacity) {
    const auto alpha = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
    if (colour_.a == alpha) return;
    colour_.a = alpha;
    changed();
}

void Node::setCascadeOpacity(bool cascade) {
    if (cascade_opacity_ == cascade) return;
    cascade_opacity_ = cascade;
    changed();
}

void Node::setColour(Colour colour) {
    colour.a = colour_.a;
    if (colour_ == colour) return;
    colour_ = colour;
    changed();
}

void Node::setCascadeColour(bool cascade) {
    if (cascade_colour_ == cascade) return;
    cascade_colour_ = cascade;
    changed();
}

Colour Node::shownColour() const {
    if (!parent_ || !(parent_->cascade_colour_ || parent_->cascade_opacity_)) return colour_;
    // The parent's result already holds what reaches it from further up. The two lines below take
    // out the part that the parent doesn't cascade.
    Colour above = parent_->shownColour();
    if (!parent_->cascade_colour_) above = {.a = above.a};
    if (!parent_->cascade_opacity_) above.a = 255;
    return colour_ * above;
}

Point Node::toWorld(Point local) const {
    return worldTransform()(local);
}

Point Node::toLocal(Point world) const {
    return worldTransform().inverted()(world);
}

const Transform& Node::worldTransform() const {
    if (!world_known_) {
        // Asking the parent first makes its transform known as well, and so on to the root.
        // `forgetWorld` depends on that.
        world_ = parent_ ? parent_->worldTransform() * localTransform() : localTransform();
        world_known_ = true;
    }
    return world_;
}

Transform Node::localTransform() const {
    Transform turn = {scale_x_, 0, 0, scale_y_, 0, 0};
    if (rotation_ != 0) {
        const double angle = -rotation_ * std::numbers::pi / 180;
        turn = Transform{std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0} * turn;
    }
    // Scaling and turning come first, then the shift that brings the anchor to the position. A
    // node of 100 x 50 with anchor 0.5, 0.5, scale 2 and position 300, 200 has its anchor at 100,
    // 50, so the shift is 200, 150 and its middle lands on 300, 200.
    const Point anchor = turn({anchor_.x * size_.width, anchor_.y * size_.height});
    turn.tx = position_.x - anchor.x;
    turn.ty = position_.y - anchor.y;
    return turn;
}

void Node::setFilter(std::optional<Filter> filter) {
    if (filter_ == filter) return;
    filter_ = filter;
    changed();
}

Rect Node::reach() const {
    Rect area = drawnArea();
    for (const Ref<Node>& child : children_) area = area.united(child->reach());
    return localTransform().bounds(area);
}

bool Node::hits(Point world) const {
    // The edges belong to the node: a node that is dragged by its corner stays under the finger.
    constexpr double EDGE = 1e-6;
    const Point local = toLocal(world);
    return local.x >= -EDGE && local.y >= -EDGE && local.x <= size_.width + EDGE &&
           local.y <= size_.height + EDGE;
}

void Node::touched(Touch& touch) {
    if (const auto hook = on_touch) hook(*this, touch);
}

// Goes through the tree in the reverse of the order in `drawTree`. With children of orders -1, 0
// and 2 it visits 2, 0, the node itself and then -1. Children with a global order are left out
// with all below them, as they are in drawing.
void Node::collectTouched(Point world, std::vector<Handle<Node>>& found) {
    if (!visible_ || !enabled_ || worldTransform().isFlat()) return;
    const bool below = showsBelow(world);
    size_t index = children_.size();
    const auto collect = [&](Node& child) {
        if (below && child.global_order_ == 0) child.collectTouched(world, found);
    };
    for (; index > 0 && children_[index - 1]->order_ >= 0; --index) collect(*children_[index - 1]);
    if (takes_touches_ && hits(world)) found.push_back(this);
    for (; index > 0; --index) collect(*children_[index - 1]);
}

void Node::runAction(Ref<Action> action) {
    if (action) Game::current().the<ActionRunner>().run(*this, std::move(action));
}

void Node::stopAction(Action* action) {
    std::erase_if(actions_, [&](const Ref<Action>& running) {
        if (running != action) return false;
        running->stop();
        return true;
    });
}

void Node::stopActionByTag(int tag) {
    const auto tagged =
        std::ranges::find(actions_, tag, [](const Ref<Action>& action) { return action->tag; });
    if (tagged != actions_.end()) stopAction(tagged->get());
}

void Node::stopAllActions() {
    // The list is emptied before the first `stop`, so a change to it on the way can't disturb the
    // loop.
    for (const Ref<Action>& action : std::exchange(actions_, {})) action->stop();
}

void Node::moved() {
    forgetWorld();
    changed();
}

void Node::forgetWorld() const {
    // If this transform isn't known, none below it is, so the walk can end here. Repeated moves
    // between two uses thus cost little.
    if (!std::exchange(world_known_, false)) return;
    for (const Ref<Node>& child : children_) child->forgetWorld();
}

void Node::changed() {
    changed_ = true;
    if (scene_) scene_->setChanged();
}

void Node::collectDamage(Rect& damage, bool changed, bool shown) {
    changed |= std::exchange(changed_, false);
    shown &= visible_;
    // What is hidden and unchanged has nothing to redraw. Marks further down stay until the node
    // is shown again, when its own change reaches them all.
    if (!changed && !shown) return;
    if (changed) {
        // Both the old place and the new one need drawing. A node 10 wide that moves from x 0 to
        // 100 damages the span from 0 to 110.
        damage = damage.united(seen_);
        const double margin = filter_ ? filter_->margin() : 0;
        seen_ = shown ? worldTransform().bounds(drawnArea().grown(margin)) : Rect();
        if (!seen_.isInReach()) seen_ = Scene::EVERYWHERE; // it would swallow the rest of the damage
        damage = damage.united(seen_);
    }
    for (const Ref<Node>& child : children_) child->collectDamage(damage, changed, shown);
}

void Node::enter(Scene& scene) {
    const Ref<Node> keep = this;
    scene_ = &scene;
    if (global_order_ != 0) scene.setApart(*this, true);
    entered();
    // The hook may replace itself, and add or remove children, which then enter or leave on their own.
    if (const auto hook = on_enter) hook();
    // A child that the hook has added is already in the scene and is skipped. If a hook takes this
    // node out, the remaining children aren't entered.
    for (const Ref<Node>& child : std::vector(children_))
        if (scene_ && child->parent_ == this && !child->scene_) child->enter(scene);
}

void Node::exit() {
    const Ref<Node> keep = this;
    // Both calls need the scene, so they come before the pointer is cleared. The place where the
    // node was last seen has to be drawn without it.
    if (global_order_ != 0) scene_->setApart(*this, false);
    scene_->addDamage(std::exchange(seen_, {}));
    // Cleared before the hooks run, so that a scene found afterwards means that a hook has brought
    // the node back.
    scene_ = nullptr;
    // Whatever these raise, the nodes below have to leave too.
    theClock().guard([this] { exited(); });
    if (const auto hook = on_exit) theClock().guard(hook);
    for (const Ref<Node>& child : std::vector(children_))
        if (!scene_ && child->scene_) child->exit();
}

void Node::render(Canvas& canvas) {
    if (!visible_) return;
    prepare(canvas);
    drawTree(canvas);
}

void Node::prepare(Canvas& canvas) const {
    canvas.enter(worldTransform());
    canvas.setTint(shownColour());
    canvas.setAdditive(false);
}

void Node::drawSelf(Canvas& canvas) {
    if (!filter_) return draw(canvas);
    // The margin gives the filter room to reach beyond what `draw` covers.
    Layer layer =
        canvas.drawApart(drawnArea().grown(filter_->margin()), [this](Canvas& apart) { draw(apart); });
    filter_->apply(layer.bitmap, canvas.pixelScale());
    canvas.draw(layer);
}

void Node::drawTree(Canvas& canvas) {
    const auto renderHere = [&](Node& child) {
        if (child.global_order_ == 0) child.render(canvas);
    };
    size_t index = 0;
    for (; index < children_.size() && children_[index]->order_ < 0; ++index) renderHere(*children_[index]);
    // The children drawn so far have left their own transform and tint on the canvas.
    if (index > 0) prepare(canvas);
    drawSelf(canvas);
    for (; index < children_.size(); ++index) renderHere(*children_[index]);
}

}
