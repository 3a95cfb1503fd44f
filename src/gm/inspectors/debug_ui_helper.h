#pragma once

#include "platform/nodes/button.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/scroll_view.h"
#include "platform/nodes/shapes.h"

namespace quest {

/// The node inspector: shows what a node on the screen is, and lets developers move it, size it, colour it
/// and hide it. While it is open, a touch outside its panel picks the node under the finger and doesn't reach
/// the game.
class DebugUIHelper : public Singleton<DebugUIHelper> {
public:
    /// The first call selects the node.
    static DebugUIHelper& getInstance(Node* node = nullptr);

    void open();
    void close();
    /// Selects a node; nothing changes for none and for a scene.
    void setNewObj(Node* node);
    /// Selects the node at that point of world space.
    void selectObj(Point world);
    /// Shows the selection as it stands now.
    void updateInfo();
    /// Lists the children of the selection, or those of its parent.
    void updateObjChild();
    /// Draws the frame around the selection anew.
    void updateObjBorder();
    /// Moves the selection, and goes on faster and faster while the key is held.
    void updatePos(Point way, int key, int repeats = 0);

    /// The selection, and the one before it.
    Handle<Node> obj, obj_bak;
    Handle<Layout> root, container;
    /// `showSub` has the field `type`: 1 while the children are listed, 0 for those of the parent.
    Handle<Button> showVo, parent, back, showHide, showSub;
    Handle<Label> tag, name, type, world_x, world_y;
    Handle<EditBox> width, height, scaleX, scaleY, ui_ax, ui_ay, ui_x, ui_y, fontsize;
    Handle<EditBox> color_r, color_g, color_b, color_a;
    Handle<ScrollView> layer;

private:
    /// Builds the panel unless it stands; somebody may have cleared its layer.
    void initUI();
    void bindKeys();
    void addRows();
    void addColours(double y);
    void addButtons();
    Ref<EditBox> addBox(std::string_view caption, double y, std::function<void(double number)> edit);
    Ref<EditBox> addNumberBox(Point position, Size size, double font_size,
                              std::function<void(double number)> edit);
    Ref<Label> addValue(std::string_view caption, double y);
    void addCaption(std::string_view caption, double y);
    Ref<Button> addButton(std::string_view caption, Point position, std::function<void()> tap);

    void showColour();
    bool listsChildren() const { return showSub->get("type") == Value(1); }
    void removeBorder();

    Handle<DrawingNode> border;
};

}
