#pragma once

#include "platform/nodes/layout.h"
#include "platform/scene/scene.h"

namespace quest {

/// The layers of the scene; a higher one is drawn above a lower one.
struct ViewMgrTag {
    enum {
        Scene_LAYER_TAG = 1,
        BATTLE_LAYER_TAG,
        EFFECT_TAG,
        UI_TAG,
        WIN_TAG,
        TOP_TAG,
        DIALOGUE_TAG,
        MSG_TAG,
        RECONNECT_TAG,
        DEBUG_TAG,
        LOADING_TAG,
    };
};

/// The one scene of the game and its layers, to which every window, message and effect is added.
/// Presenting the scene is the caller's business.
class ViewManager : public Singleton<ViewManager> {
public:
    void setUp();
    /// Ends the scene. The next `getInstance` builds a new one.
    void DeleteMe();

    // The UI layer stands in for a layer that there isn't.
    /// Without an order, the node is drawn above those that were added before.
    void addToLayerByTag(Ref<Node> node, const Value& tag = {}, std::optional<int> order = std::nullopt);
    Node& getLayerByTag(const Value& tag = {}) const;
    /// A hidden layer takes no touches either.
    void setLayerVisible(bool visible, const Value& tag);

    Handle<Layout> getBaseLayout() const { return base_layout; }
    Ref<Scene> getMainScene() const { return main_scene; }

    void initEvent() {}
    /// Puts the game-master tools on their layer.
    void initMainFunBar();
    std::function<void(Layout& gm_layer)> install_gm_tools;

    Ref<Scene> main_scene;
    /// Of the design size, in the middle of the screen.
    Handle<Layout> base_layout;
    Handle<Node> scene_layer, battle_layer, effect_layer, ui_layer, win_layer, top_layer, dialogue_layer;
    Handle<Node> msg_layer, reconnect_layer, loading_layer;
    Handle<Layout> gm_layer;
    /// The layers by their tags.
    Ref<Table> layout_list = make<Table>();
};

void publishViewManager(Names& names);

}
