#pragma once

#include "platform/scene/node.h"
#include "window/dialogs/common_explain_window.h"

namespace quest {

/// Stands in the place of the game's main scene: buttons that open the standard windows on real design data.
class StartScreen : public Singleton<StartScreen> {
public:
    /// On the lowest layer of the scene.
    void show();

private:
    void addButton(std::string_view caption, std::function<void()> open);
    void openCommonExplainView(bool open);

    Ref<Node> root_;
    Ref<CommonExplainWindow> explain_window_;
    double next_button_ = 620;
};

}
