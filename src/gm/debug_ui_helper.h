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

    /// The selection, and the one before it.
    Handle<Node> obj, obj_bak;
    Handle<Layout> root, container;

private:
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
    void updateObjChild();
    void updateObjBorder();
    void removeBorder();
    void updatePos(Point way, int key, int repeats);

    Handle<Button> showVo, showHide, showSub;
    Handle<Label> tag, name, type, world_x, world_y;
    Handle<EditBox> width, height, scaleX, scaleY, ui_ax, ui_ay, ui_x, ui_y, fontsize;
    std::array<Handle<EditBox>, 4> colours; // red, green, blue, alpha
    Handle<ScrollView> layer;
    Handle<DrawingNode> border;
    bool lists_children = true;
};

}
