#pragma once

#include "core/game.h"
#include "platform/graphics/filter.h"

#include <string>
#include <vector>

namespace quest {

class Action;
class Canvas;
class Scene;
struct Touch;

/// A thing in the scene. A node owns its children; whoever else wants to keep one holds a Handle, or a
/// Ref to keep it alive without a parent. A node that nobody owns is freed at the end of the frame.
class Node : public Object {
public:
    Node();
    ~Node() override;

    // The tree. Children are drawn by local order, then in the order in which they were added.
    void addChild(Ref<Node> child, std::optional<int> order = std::nullopt,
                  std::optional<int> tag = std::nullopt);
    /// Stops the node's actions too, unless told to keep them.
    void removeFromParent(bool clean_up = true);
    void removeChild(Node* child, bool clean_up = true);
    void removeAllChildren(bool clean_up = true);
    Node* parent() const { return parent_; }
    /// In drawing order.
    const std::vector<Ref<Node>>& children() const { return children_; }
    Node* childByName(std::string_view name) const;
    Node* childByTag(int tag) const;
    /// The first node of that name anywhere below.
    Node* descendant(std::string_view name) const;

    void setName(std::string_view name);
    const std::string& name() const { return name_; }
    void setTag(int tag);
    int tag() const { return tag_; }
    void setOrder(int order);
    int order() const { return order_; }
    /// Nodes with a global order other than 0 are drawn before (negative) or after the rest of the scene.
    void setGlobalOrder(double order);
    double globalOrder() const { return global_order_; }

    // Place and shape, in the parent's space.
    void setPosition(Point position);
    Point position() const { return position_; }
    virtual void setContentSize(Size size);
    Size contentSize() const { return size_; }
    /// 0 to 1 on each axis: the point of the node that lies at its position and that it turns around.
    void setAnchor(Point anchor);
    Point anchor() const { return anchor_; }
    void setScale(double scale);
    void setScale(double x, double y);
    double scaleX() const { return scale_x_; }
    double scaleY() const { return scale_y_; }
    /// Clockwise, in degrees.
    void setRotation(double degrees);
    double rotation() const { return rotation_; }
    Rect boundingBox() const;

    // Looks. Opacity and colour reach the children only where the cascade is on.
    void setVisible(bool visible);
    bool isVisible() const { return visible_; }
    /// Whether the node and everything above it is visible and in the running scene.
    bool isShown() const;
    void setOpacity(int opacity);
    int opacity() const { return colour_.a; }
    void setCascadeOpacity(bool cascade);
    bool cascadesOpacity() const { return cascade_opacity_; }
    /// The alpha is left to setOpacity.
    void setColour(Colour colour);
    Colour colour() const { return {colour_.r, colour_.g, colour_.b}; }
    void setCascadeColour(bool cascade);
    bool cascadesColour() const { return cascade_colour_; }
    /// What the node is drawn with: its own colour and opacity and those that reach it from above.
    Colour shownColour() const;

    /// Changes the look of the node itself; those below it have their own.
    void setFilter(std::optional<Filter> filter);
    const std::optional<Filter>& filter() const { return filter_; }

    // Between spaces. World space is that of the scene.
    Point toWorld(Point local) const;
    Point toLocal(Point world) const;
    const Transform& worldTransform() const;
    /// Where the node and everything below it may draw, in the parent's space.
    Rect reach() const;

    // Touches, see touch.h.
    void setTouchEnabled(bool enabled) { takes_touches_ = enabled; }
    bool takesTouches() const { return takes_touches_; }
    /// Whether a touch on the node stays hidden from those that lie below it.
    void setSwallowTouches(bool swallow) { swallows_touches_ = swallow; }
    bool swallowsTouches() const { return swallows_touches_; }
    /// A disabled node and everything below it takes no touches.
    virtual void setEnabled(bool enabled) { enabled_ = enabled; }
    bool isEnabled() const { return enabled_; }
    /// Whether a touch at that point of world space lies on the node.
    virtual bool hits(Point world) const;
    std::function<void(Node&, Touch&)> on_touch;

    // Life.
    bool isRunning() const { return scene_; }
    std::function<void()> on_enter;
    std::function<void()> on_exit;

    /// The node keeps the action until it is done or stopped.
    void runAction(Ref<Action> action);
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActions();

    bool isOwnedByParent() const override { return true; }
    /// Whether it has more than one owner.
    bool isShared() const { return refs() > 1; }

    /// Draws the node and everything below it.
    void render(Canvas& canvas);

protected:
    /// Gets each phase of a touch on the node; calls the hook.
    virtual void touched(Touch& touch);
    /// Asked when a touch on this node or on one further down begins, and at each of its moves: whether this
    /// one takes it over, as a scroll view does once the finger drags. It then gets the touch from its
    /// beginning.
    virtual bool takesOver(const Touch&) { return false; }
    /// Whether no node above may take over a touch on this one.
    virtual bool keepsTouches() const { return false; }
    /// Whether what lies below shows at that point of world space, and so can be touched there.
    virtual bool showsBelow(Point) const { return true; }

    /// Draws the node itself, without its children, in its own space.
    virtual void draw(Canvas&) {}
    /// Where `draw` may draw, in the node's own space.
    virtual Rect drawnArea() const { return {0, 0, size_.width, size_.height}; }
    /// Draws the children and, between those of negative order and the others, the node itself. Nodes that
    /// clip or filter what is below them do so around it.
    virtual void drawTree(Canvas& canvas);
    virtual void entered() {}
    virtual void exited() {}
    /// Runs when the node's place or shape has changed.
    virtual void moved();
    /// To be called when the node has to be drawn anew.
    void changed();
    void abandoned() override;

private:
    friend class ActionRunner;
    friend class FrameEnd;
    friend class Scene;
    friend class Touches;

    void enter(Scene& scene);
    void exit();
    void detach(bool clean_up);
    void cleanUp();
    void checkRoomFor(const Node& child) const;
    void insertChild(Ref<Node> child);
    void forgetWorld() const;
    Transform localTransform() const;
    void prepare(Canvas& canvas) const;
    /// Adds where the node and those below it were and will be seen, as far as that has changed.
    void collectDamage(Rect& damage, bool changed, bool shown);
    void drawSelf(Canvas& canvas);
    /// Adds those that a touch there reaches, the one drawn last first.
    void collectTouched(Point world, std::vector<Handle<Node>>& found);

    Node* parent_ = nullptr;
    Scene* scene_ = nullptr; // while running
    std::vector<Ref<Node>> children_;
    std::vector<Ref<Action>> actions_;
    std::string name_;
    int tag_ = -1;
    int order_ = 0;
    double global_order_ = 0;

    Point position_;
    Size size_;
    Point anchor_;
    double scale_x_ = 1;
    double scale_y_ = 1;
    double rotation_ = 0;
    // A node's transform is only ever known while those of all nodes above it are.
    mutable Transform world_;
    mutable bool world_known_ = false;

    bool visible_ = true;
    bool cascade_opacity_ = false;
    bool cascade_colour_ = false;
    bool enabled_ = true;
    bool takes_touches_ = false;
    bool swallows_touches_ = true;
    bool awaits_end_ = false;
    bool changed_ = true;    // since it was last drawn
    Rect seen_;              // where it was last drawn, in world space
    bool is_acting_ = false; // the action runner knows the node
    Colour colour_;
    std::optional<Filter> filter_;
};

}
