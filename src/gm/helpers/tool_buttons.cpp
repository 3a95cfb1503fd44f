/*
 * Makes and adjusts the nodes that tool screens are put together from. The add functions set up a
 * node, hang it into the parent and return it; the others change a node that the caller has. Image
 * buttons take taps through onClick, which asks for an animation, text buttons through
 * handleTouchEnded.
 */
#include "gm/helpers/tool_buttons.h"

#include "core/build_globals.h"
#include "platform/nodes/shapes.h"
#include "platform/scene/touch.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

namespace quest {

// The anchor point of the panel jumps to the finger, so a panel anchored in the middle is held by
// its centre. It needs a parent while it is dragged, and a handler already in on_touch is
// replaced.
void makeDraggable(Node& panel) {
    panel.setTouchEnabled(true);
    panel.on_touch = [](Node& panel, Touch& touch) {
        if (touch.phase == Touch::MOVED) panel.setPosition(panel.parent()->toLocal(touch.position));
    };
}

Ref<Button> addTextButton(Node& parent, std::string_view title, Point position, Size size, double font_size,
                          std::function<void()> tap) {
    const auto button = make<Button>();
    button->title().setText(title);
    button->title().setFontSize(font_size);
    button->title().setTextColour({0, 0, 0});
    button->setContentSize(size);
    button->setPosition(position);
    handleTouchEnded(button.get(), std::move(tap));
    parent.addChild(button);
    return button;
}

void onClick(Node& node, std::function<void()> tap) {
    const auto call = [tap = std::move(tap)](const Value&, Node&, const Touch&) { tap(); };
    registerButtonEventListener(&node, call, {.animation = true});
}

Ref<Button> addImageButton(Node& parent, std::string_view frame, Point position, Size size,
                           std::string_view caption, std::function<void()> tap) {
    const auto button = make<Button>(findImage(PathTool::getResFrame("common", frame), LOADTEXT_TYPE_PLIST));
    button->setNineSlice(true);
    // An empty size leaves the button as the image made it.
    if (!size.isEmpty()) button->setContentSize(size);
    if (!caption.empty()) {
        button->title().setText(caption);
        button->title().setFontSize(26);
        button->title().setOutline({60, 30, 15}, 2);
    }
    button->setPosition(position);
    onClick(*button, std::move(tap));
    parent.addChild(button);
    return button;
}

Ref<Button> addCloseButton(Node& parent, Point position, Size size, std::function<void()> tap) {
    const auto button = addImageButton(parent, "common_1028", position, size, "", std::move(tap));
    button->setNineSlice(false);
    // With this anchor the position is that of the upper right corner.
    button->setAnchor({1, 1});
    return button;
}

// Only shrinks: for a width of 200, a text 300 wide gets a scale of 2/3 and one 100 wide stays at
// 1. The inner bound of 1 keeps an empty text from dividing by 0.
void shrinkToFit(Label& text, double width) {
    text.setScale(std::min(1.0, width / std::max(text.contentSize().width, 1.0)));
}

void backPlaceholder(EditBox& box, Colour colour) {
    constexpr double RIM = 3;
    const Size size = box.contentSize();
    const Rect text = box.placeholder().boundingBox();
    const auto back = make<ColourLayer>(colour, Size{size.width - 2 * RIM, size.height - 2 * RIM});
    // The back is a child of the placeholder, so its place is relative to the text: with the text
    // at x = 10 it goes to 3 - 10 = -7, which is 3 inside the box.
    back->setPosition({RIM - text.x, RIM - text.y});
    box.placeholder().addChild(back, -1);
    // The earlier handler moves into the new one and still gets each event. A handler assigned to
    // the box later replaces both.
    box.on_event = [back, handler = std::move(box.on_event)](EditBox& box, EditBox::Event event) {
        back->setVisible(!box.isFocused()); // the caret has the colour of the text
        if (handler) handler(box, event);
    };
}

Ref<Layout> addToolPanel(Node& parent, Size size) {
    const auto panel = make<Layout>(size);
    panel->setAnchor({0.5, 0.5});
    panel->setPosition({build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2});
    panel->setBackgroundColour(Colour());
    makeDraggable(*panel);
    parent.addChild(panel, 20);
    return panel;
}

}
