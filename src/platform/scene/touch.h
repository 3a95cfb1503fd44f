#pragma once

#include "platform/scene/node.h"

namespace quest {

/// One finger on the screen, or the mouse button. Points are those of world space.
struct Touch {
    enum Phase : int {
        BEGAN,
        MOVED,
        ENDED,     // let go on the node
        CANCELLED, // let go elsewhere, or taken over by a node above, such as a scroll view
    };

    int id = 0;
    Phase phase = BEGAN;
    Point start, previous, position;

    /// Called while the touch begins: the node doesn't want it, and whoever lies below gets it.
    void decline() { declined = true; }
    bool declined = false;

    template<class Visit>
    void members(Visit&& visit) {
        visit("id", id), visit("phase", phase), visit("start", start);
        visit("previous", previous), visit("position", position);
    }
};

/// Brings touches to nodes. A touch goes to the nodes under it that take touches, the one drawn last first,
/// up to the first one that swallows it. These get the rest of it too, wherever it goes.
class Touches : public Object {
public:
    // The window calls these, and so do tests.
    void begin(Point position, int id = 0);
    void move(Point position, int id = 0);
    void end(Point position, int id = 0);
    void cancel(int id = 0);
    void tap(Point position) { begin(position), end(position); }

private:
    struct Running {
        Touch touch;
        std::vector<Handle<Node>> takers;
    };
    bool offer(Node& node, Running& running);
    void tell(Node& node, Touch touch, Touch::Phase phase);
    void letTakeOver(Running& running);

    std::vector<std::shared_ptr<Running>> running_;
};

inline Touches& theTouches() {
    return Game::current().the<Touches>();
}

}
