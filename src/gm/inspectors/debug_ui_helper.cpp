/*
 * Builds the panel of the node inspector and keeps it in step with the selected node. A touch on
 * the screen, a row of the child list or the buttons for the parent and the previous node lead to
 * setNewObj(), which swaps the selection and has updateInfo() refill the fields, the frame and the
 * list. A typed number goes the other way, from an edit box to a setter of the node. The first
 * getInstance() has to bring a node and sets everything up; later open() builds the panel again if
 * its layer was cleared.
 */
#include "gm/inspectors/debug_ui_helper.h"

#include "core/build_globals.h"
#include "gm/helpers/tool_buttons.h"
#include "gm/helpers/value_texts.h"
#include "gm/inspectors/debug_ui_var.h"
#include "gm/inspectors/node_picking.h"
#include "platform/scene/keyboard.h"
#include "platform/scene/touch.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/timing.h"
#include "runtime/view_manager.h"
#include "services/keyboard_events.h"
#include "value/literal.h"

namespace quest {

namespace {

constexpr Size PANEL = {320, 460};
// The middles of the rows go from 440 for the buttons down to 440 - 15 * 28 = 20.
constexpr double ROW = 28; // the sixteen rows fill the panel
constexpr double FIRST_ROW = PANEL.height - 20, COLUMN = 100, FONT_SIZE = 22;
constexpr Colour BLACK = {0, 0, 0}, BLUE = {0, 0, 255}, GREEN = {0, 255, 0};

// Rounds up for display only: a node at 12.2 shows 13 and stays at 12.2.
std::string whole(double number) {
    return toText(std::ceil(number));
}

/// Takes the touches of the whole screen, however tall that is.
struct TouchCatcher : Layout {
    using Layout::Layout;
    bool hits(Point) const override { return true; }
};

}

// Only the first call uses the node; later ones ignore it, so callers who want another selection
// need setNewObj() as well. The selection is set before initUI(), which ends by filling the fields
// from it.
DebugUIHelper& DebugUIHelper::getInstance(Node* node) {
    auto& inspector = Game::current().the<DebugUIHelper>();
    if (inspector.is_init) return inspector;
    if (!node) error("the node inspector needs a node to begin with");
    inspector.is_init = true;
    inspector.obj = node;
    inspector.initUI();
    inspector.bindKeys();
    return inspector;
}

void DebugUIHelper::initUI() {
    // A root without a parent was taken off its layer, and the whole panel is made anew.
    if (root && root->parent()) return;
    Game::current().names.set("GM_UI_DEBUG", true);
    const Size screen = {build().SCREEN_WIDTH, build().SCREEN_HEIGHT};
    const auto whole = make<TouchCatcher>(Size{screen.width + 200, screen.height + 200});
    whole->setTouchEnabled(true);
    whole->on_touch = [this](Node&, Touch& touch) {
        if (touch.phase == Touch::BEGAN) selectObj(touch.position);
    };
    ViewManager::getInstance().addToLayerByTag(whole, ViewMgrTag::DEBUG_TAG, 100);
    root = whole;

    const auto panel = addToolPanel(*whole, PANEL);
    container = panel;

    // updateInfo() writes to the rows, reads the state of `showSub` and fills the list, so all
    // three have to exist before it runs.
    addRows();
    addButtons();
    layer = createScrollView(145, 300, PANEL.width, 0, panel.get());
    layer->setBackgroundColour(Colour());
    addCloseButton(*panel, {PANEL.width + 10, PANEL.height + 10}, {32, 32}, [this] { close(); });
    updateInfo();
}

void DebugUIHelper::bindKeys() {
    auto& keys = GlobalKeybordEvent::getInstance();
    // Counts on the codes of the letters following one another: D is KEY_A + 3, S is KEY_A + 18
    // and W is KEY_A + 22. Positive y is up.
    for (const auto& [key, way] : std::initializer_list<std::pair<int, Point>>{{KEY_A, {-1, 0}},
                                                                               {KEY_A + 'D' - 'A', {1, 0}},
                                                                               {KEY_A + 'W' - 'A', {0, 1}},
                                                                               {KEY_A + 'S' - 'A', {0, -1}}})
        keys.add([this, key, way] { updatePos(way, key); }, GlobalKeybordEvent::PRESSED, key);
}

void DebugUIHelper::addRows() {
    double y = FIRST_ROW - ROW;
    // Answers the present height and moves down a row: 412 first, then 384. The order of the calls
    // below is therefore the order on the panel.
    const auto next = [&] { return std::exchange(y, y - ROW); };
    tag = addValue("TAG:", next());
    name = addValue("Name:", next());
    type = addValue("Type:", next());
    // Setters take both halves of a pair, so each box reads the other half from the node at the
    // moment of the edit, not when the box is made.
    width = addBox("寬(W):", next(), [this](double number) {
        obj->setContentSize({number, obj->contentSize().height});
    });
    height = addBox("高(H):", next(), [this](double number) {
        obj->setContentSize({obj->contentSize().width, number});
    });
    scaleX = addBox("縮放(X):", next(), [this](double number) { obj->setScale(number, obj->scaleY()); });
    scaleY = addBox("縮放(Y):", next(), [this](double number) { obj->setScale(obj->scaleX(), number); });
    ui_ax = addBox("錨點(X):", next(), [this](double number) { obj->setAnchor({number, obj->anchor().y}); });
    ui_ay = addBox("錨點(Y):", next(), [this](double number) { obj->setAnchor({obj->anchor().x, number}); });
    world_x = addValue("世界坐標(X):", next());
    world_y = addValue("世界坐標(Y):", next());
    ui_x = addBox("UI坐標(X):", next(), [this](double number) {
        obj->setPosition({number, obj->position().y});
    });
    ui_y = addBox("UI坐標(Y):", next(), [this](double number) {
        obj->setPosition({obj->position().x, number});
    });
    addColours(next());
    fontsize = addBox("字體大小(Y):", next(), [this](double number) {
        if (const NodeFont font = getObjFont(*obj)) font.set(number);
    });
}

void DebugUIHelper::addColours(double y) {
    addCaption("字體顏色:", y);
    const std::array boxes = {&color_r, &color_g, &color_b, &color_a};
    for (size_t part = 0; part < boxes.size(); ++part) {
        // The colour is read from the node again at each edit, so the other three parts stay as
        // they are. The number is clamped before the cast, since a double outside the range of
        // uint8_t has no defined result: 300 becomes 255 and -5 becomes 0.
        const auto change = [this, part](double number) {
            const NodeColour found = getObjColor(*obj);
            Colour colour = found.colour;
            (std::array{&colour.r, &colour.g, &colour.b, &colour.a})[part][0] =
                static_cast<uint8_t>(std::clamp(number, 0.0, 255.0));
            found.set(colour);
        };
        *boxes[part] = addNumberBox({COLUMN + 50 * static_cast<double>(part), y}, {50, ROW}, 15, change);
    }
}

void DebugUIHelper::addButtons() {
    const double y = FIRST_ROW;
    const auto vo = addButton("VO", {COLUMN, y}, [this] { DebugUIVar::getInstance().open(obj->get("vo")); });
    // Hidden until setNewObj() selects a node whose field "vo" counts as a table.
    vo->setVisible(false);
    showVo = vo;
    // A node without a parent hands on null, which setNewObj() ignores.
    parent = addButton("父層", {COLUMN + 50, y}, [this] { setNewObj(obj->parent()); });
    back = addButton("返回", {COLUMN + 100, y}, [this] { setNewObj(obj_bak.get()); });
    showHide = addButton("隱", {COLUMN + 150, y}, [this] {
        obj->setVisible(!obj->isVisible());
        showHide->title().setText(obj->isVisible() ? "隱" : "顯");
    });
    showSub = addButton("子", {PANEL.width - 50, y - 2 * ROW}, [this] {
        // The state flips first, because the title and the list below both read it through
        // listsChildren().
        showSub->set("type", listsChildren() ? 0 : 1);
        showSub->title().setText(listsChildren() ? "子" : "父");
        updateObjChild();
    });
    showSub->set("type", 1);
}

void DebugUIHelper::addCaption(std::string_view caption, double y) {
    const auto label = createWithSystemFont(caption, build().DEFAULT_FONT, FONT_SIZE);
    label->setTextColour(BLACK);
    label->setAnchor({1, 0.5});
    label->setPosition({COLUMN - 4, y});
    // The caption ends 4 left of the column and may be 92 wide, which keeps it within the panel.
    shrinkToFit(*label, COLUMN - 8);
    container->addChild(label);
}

Ref<Label> DebugUIHelper::addValue(std::string_view caption, double y) {
    addCaption(caption, y);
    const auto label = createWithSystemFont("", build().DEFAULT_FONT, FONT_SIZE);
    label->setTextColour(BLUE);
    label->setAnchor({0, 0.5});
    label->setPosition({COLUMN, y});
    container->addChild(label);
    return label;
}

Ref<EditBox> DebugUIHelper::addBox(std::string_view caption, double y,
                                   std::function<void(double number)> edit) {
    addCaption(caption, y);
    // These edits can change the size or place of the node, so the frame is drawn again after
    // each. The colour boxes use addNumberBox() directly and leave the frame alone.
    return addNumberBox({COLUMN, y}, {150, ROW}, FONT_SIZE, [this, edit = std::move(edit)](double number) {
        edit(number);
        updateObjBorder();
    });
}

/// Hands on a number that was typed in place of another text.
Ref<EditBox> DebugUIHelper::addNumberBox(Point position, Size size, double font_size,
                                         std::function<void(double number)> edit) {
    const auto box = make<EditBox>(size);
    box->setFontSize(font_size);
    box->setTextColour(BLUE);
    box->setAnchor({0, 0.5});
    box->setPosition(position);
    box->on_event = [this, edit = std::move(edit)](EditBox& box, EditBox::Event event) {
        // Without an edit nothing is written, or leaving a box would put the rounded position into
        // the node. The selection is tested here because the setters use it without a test.
        if (event != EditBox::RETURNED || !box.isEdited() || !obj) return;
        if (const Value number = tryReadLiteral(box.text()); number.isNumber()) edit(number.number());
    };
    container->addChild(box);
    return box;
}

Ref<Button> DebugUIHelper::addButton(std::string_view caption, Point position, std::function<void()> tap) {
    const auto button =
        addTextButton(*container, caption, position, {48, ROW}, FONT_SIZE, [this, tap = std::move(tap)] {
            // The actions in addButtons() rely on this test and use the selection directly.
            if (obj) tap();
        });
    button->setAnchor({0, 0.5});
    return button;
}

void DebugUIHelper::open() {
    initUI();
    root->setVisible(true);
    // While the panel is shown its root keeps touches from the game; close() gives them back, as
    // the root itself stays in its layer.
    root->setSwallowTouches(true);
}

void DebugUIHelper::close() {
    removeBorder();
    if (!root) return;
    root->setVisible(false);
    root->setSwallowTouches(false);
}

void DebugUIHelper::setNewObj(Node* node) {
    if (!node || dynamic_cast<Scene*>(node)) return;
    // Has to come before the swap, since it clears the field "draw_border" of the node that is
    // still selected.
    removeBorder();
    // The old selection becomes the previous one, so going back twice returns to where one began:
    // from B with A before it to A, then to B.
    obj_bak = std::exchange(obj, node);
    updateInfo();
    if (showVo) showVo->setVisible(kindName(node->get("vo")) == "table");
}

void DebugUIHelper::selectObj(Point world) {
    // The root stays in place after close(), so a hidden panel must not pick nodes.
    if (!root || !root->isVisible()) return;
    setNewObj(matchObj(*ViewManager::getInstance().getMainScene(), world));
}

void DebugUIHelper::updateInfo() {
    if (!obj || !root) return;
    const Rect box = obj->boundingBox();
    const Point world = obj->toWorld({});
    type->setText(className(*obj));
    width->setText(toText(box.width));
    height->setText(toText(box.height));
    scaleX->setText(toText(obj->scaleX()));
    scaleY->setText(toText(obj->scaleY()));
    ui_ax->setText(toText(obj->anchor().x));
    ui_ay->setText(toText(obj->anchor().y));
    world_x->setText(whole(world.x));
    world_y->setText(whole(world.y));
    ui_x->setText(whole(obj->position().x));
    ui_y->setText(whole(obj->position().y));
    showColour();
    const NodeFont font = getObjFont(*obj);
    // A node without a font leaves the box empty, and a number typed there changes nothing.
    fontsize->setText(font ? toText(font.size) : "");
    updateObjBorder();
    updateObjChild();
    name->setText(obj->name());
    tag->setText(toText(obj->tag()));
}

void DebugUIHelper::showColour() {
    const Colour colour = getObjColor(*obj).colour;
    color_r->setText(toText(colour.r));
    color_g->setText(toText(colour.g));
    color_b->setText(toText(colour.b));
    color_a->setText(toText(colour.a));
}

void DebugUIHelper::updateObjChild() {
    constexpr double HEIGHT = 20;
    if (!obj || !root) return;
    Node& content = layer->content();
    content.removeAllChildren();
    const Node* listed = listsChildren() ? obj.get() : obj->parent();
    if (!listed) return;
    // At least as high as the view, so that a short list begins at its top: in a view 300 high, 5
    // entries give 300 and 20 entries give 400. Rows are then laid from the top down.
    double y = std::max(HEIGHT * static_cast<double>(listed->children().size()), layer->contentSize().height);
    layer->setInnerSize({layer->contentSize().width, y});
    for (const Ref<Node>& child : listed->children()) {
        // The row holds only a handle, because the child may be gone by the time of the tap. Then
        // get() gives null and the selection stays.
        const auto select = [this, node = Handle<Node>(child)] { setNewObj(node.get()); };
        addTextButton(content, className(*child), {0, y}, {120, HEIGHT}, 16, select)->setAnchor({0, 1});
        y -= HEIGHT;
    }
}

void DebugUIHelper::updateObjBorder() {
    // The frame is a sibling of the node, placed by the bounding box in their common parent, so a
    // node without a parent gets none.
    if (!obj || !obj->parent()) return;
    if (!border) {
        const auto made = make<DrawingNode>();
        obj->parent()->addChild(made, 100000);
        border = made;
        obj->set("draw_border", made);
    }
    const Rect box = obj->boundingBox();
    // The same drawing serves until the selection changes, and the old outline has to go before
    // the new one.
    border->clear();
    border->setContentSize({box.width, box.height});
    border->setPosition({box.x, box.y});
    border->outline({0, 0, box.width, box.height}, 1, GREEN);
}

void DebugUIHelper::removeBorder() {
    if (border) border->removeFromParent();
    border = nullptr;
    if (obj) obj->set("draw_border", {});
}

// The press itself moves the node by one step without asking for the key. Each later step needs
// the key still held, and typing in a box or losing the selection ends the run.
void DebugUIHelper::updatePos(Point way, int key, int repeats) {
    const bool typing = theKeyboard().focus();
    if (!obj || typing || (repeats > 0 && !GlobalKeybordEvent::getInstance().inKeyCode(key))) return;
    obj->setPosition(obj->position() + way);
    updateInfo();
    // The wait shrinks from 0.2 to 0.1 at the fifth repeat and stops at 0.01. The count is held at
    // 11 at most, where the formula would already be below zero.
    delayRun(root.get(), std::max(0.01, 0.2 - 0.02 * repeats),
             [=, this] { updatePos(way, key, std::min(repeats, 10) + 1); });
}

}
