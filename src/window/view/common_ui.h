#pragma once

#include "platform/scene/node.h"

namespace quest {

/// Base of windows, and of panels that tools build by hand.
class CommonUI : public Object {
public:
    /// Draws the node above everything that was raised before it in the same parent.
    static void setCommonUIZOrder(Node* node);
    /// How often a node was raised in this game.
    static int getCommonUIZOrder();

    // Events by which features may close panels.
    static constexpr std::string_view close_panel = "CommonUI_close_panel";
    static constexpr std::string_view close_cur_panel = "CommonUI_close_cur_panel";
    static constexpr std::string_view close_all_panel = "CommonUI_close_all_panel";
};

void publishCommonUI(Names& names);

}
