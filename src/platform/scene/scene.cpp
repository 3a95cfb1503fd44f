/*
 * Gathers the damage that Screen::draw() takes once a frame, and puts nodes of non-zero global
 * order before or after the tree, both in drawing and, the other way round, in finding touched
 * nodes.
 */
#include "platform/scene/scene.h"

#include <algorithm>

namespace quest {

void Scene::addDamage(const Rect& area) {
    damage_ = damage_.united(area);
    changed_ = true;
}

Rect Scene::takeDamage() {
    // Cleared before the nodes are asked, so a change reported meanwhile counts for the next
    // frame.
    if (!std::exchange(changed_, false)) return {};
    Rect damage = std::exchange(damage_, {});
    collectDamage(damage, false, true);
    return damage;
}

void Scene::setApart(Node& node, bool apart) {
    // Taking the node out first keeps it from being listed twice. Among equals it goes last: order
    // 5 put into 1, 5, 7 lands before 7.
    std::erase(apart_, &node);
    if (apart && &node != this)
        apart_.insert(std::ranges::upper_bound(apart_, node.globalOrder(), {}, &Node::globalOrder), &node);
}

void Scene::collectTouched(Point world, std::vector<Handle<Node>>& found) {
    size_t index = apart_.size();
    const auto collect = [&](Node& node) {
        if (node.isShown()) node.collectTouched(world, found);
    };
    for (; index > 0 && apart_[index - 1]->globalOrder() > 0; --index) collect(*apart_[index - 1]);
    Node::collectTouched(world, found);
    for (; index > 0; --index) collect(*apart_[index - 1]);
}

void Scene::drawTree(Canvas& canvas) {
    size_t index = 0;
    const auto renderApart = [&](Node& node) {
        if (node.isShown()) node.render(canvas);
    };
    for (; index < apart_.size() && apart_[index]->globalOrder() < 0; ++index) renderApart(*apart_[index]);
    Node::drawTree(canvas);
    for (; index < apart_.size(); ++index) renderApart(*apart_[index]);
}

}
