#pragma once

#include "platform/node.h"

namespace quest {

/// The root of all that is on screen; its space is world space.
class Scene : public Node {
public:
    /// Whether anything has changed since the scene was last drawn.
    bool isStale() const { return stale_; }
    void setStale(bool stale = true) { stale_ = stale; }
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
    bool stale_ = true;
    std::vector<Node*> apart_; // by global order
};

}
