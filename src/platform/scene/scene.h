#pragma once

#include "platform/scene/node.h"

namespace quest {

/// The root of all that is on screen; its space is world space.
class Scene : public Node {
public:
    static constexpr Rect EVERYWHERE = {-1e9, -1e9, 2e9, 2e9};

    /// Has all of the scene drawn anew.
    void setStale() { addDamage(EVERYWHERE); }
    /// Has that part of world space drawn anew.
    void addDamage(const Rect& area);
    /// Some node has to be drawn anew.
    void setChanged() { changed_ = true; }
    /// What has to be drawn anew, which then counts as done.
    Rect takeDamage();
    /// Keeps a running node of global order other than 0, which is drawn before or after all others.
    void setApart(Node& node, bool apart);
    const std::vector<Node*>& apart() const { return apart_; }

    /// Those that a touch there reaches, the one drawn last first.
    void collectTouched(Point world, std::vector<Handle<Node>>& found);

    void start() { enter(*this); }
    void stop() { exit(); }

protected:
    void drawTree(Canvas& canvas) override;

private:
    bool changed_ = false;
    Rect damage_;
    std::vector<Node*> apart_; // by global order
};

}
