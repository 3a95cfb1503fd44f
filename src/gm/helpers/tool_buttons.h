#pragma once

#include "platform/nodes/button.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/layout.h"

namespace quest {

// What the panels of the tools are made of.

/// Only a title, in black.
Ref<Button> addTextButton(Node& parent, std::string_view title, Point position, Size size, double font_size,
                          std::function<void()> tap);
/// A frame of the common sheet, stretched to the size, with a caption.
Ref<Button> addImageButton(Node& parent, std::string_view frame, Point position, Size size,
                           std::string_view caption, std::function<void()> tap);
/// The cross of a panel, with its upper right corner at the position; without a size as large as its picture.
Ref<Button> addCloseButton(Node& parent, Point position, Size size, std::function<void()> tap);

/// Makes a text smaller, if that is needed to keep it within the width.
void shrinkToFit(Label& text, double width);
/// For a box whose picture suits its text but not its placeholder: lays a colour behind the placeholder while
/// nobody types. The box has its `on_event` already.
void backPlaceholder(EditBox& box, Colour colour);

/// Lets players tap a node: it moves and sounds as buttons do.
void onClick(Node& node, std::function<void()> tap);
/// Lets a finger move the panel.
void makeDraggable(Node& panel);
/// A white panel in the middle of the screen that a finger can move.
Ref<Layout> addToolPanel(Node& parent, Size size);

}
