/*
 * Builds the game's scene as one centred base layout with a stack of tagged layers, and routes
 * nodes to those layers. A tag serves as child tag, drawing order and key in layout_list, so a
 * lookup by tag finds the same node that was placed at that height. setUp has to run before any
 * node is added, because getLayerByTag reports an error while the UI layer is absent. The last
 * function publishes the tags and the manager under the names by which other code looks them up.
 */
#include "runtime/view_manager.h"

#include "core/build_globals.h"
#include "runtime/device/display.h"

namespace quest {

void ViewManager::setUp() {
    const Size design = {build().SCREEN_WIDTH, build().SCREEN_HEIGHT};
    const auto base = make<Layout>(design);
    // The anchor is the layout's own middle, so setting the position to the display's centre
    // centres the whole design area, whatever the screen size.
    base->setAnchor({0.5, 0.5});
    base->setPosition(display().center);
    base_layout = base;
    main_scene = make<Scene>();
    main_scene->addChild(base);

    // The first tag passed to addChild is the drawing order, the second the child's tag. Stacking
    // therefore follows the numbers in ViewMgrTag and not the order of the calls below: loading
    // (11) lies above debug (10) although it is added first.
    const auto add = [&](int tag, const Ref<Node>& layer) {
        base->addChild(layer, tag, tag);
        layout_list->set(tag, layer);
        return layer;
    };
    scene_layer = add(ViewMgrTag::Scene_LAYER_TAG, make<Node>());
    battle_layer = add(ViewMgrTag::BATTLE_LAYER_TAG, make<Node>());
    effect_layer = add(ViewMgrTag::EFFECT_TAG, make<Node>());
    ui_layer = add(ViewMgrTag::UI_TAG, make<Node>());
    win_layer = add(ViewMgrTag::WIN_TAG, make<Node>());
    top_layer = add(ViewMgrTag::TOP_TAG, make<Node>());
    dialogue_layer = add(ViewMgrTag::DIALOGUE_TAG, make<Node>());
    msg_layer = add(ViewMgrTag::MSG_TAG, make<Node>());
    reconnect_layer = add(ViewMgrTag::RECONNECT_TAG, make<Node>());
    loading_layer = add(ViewMgrTag::LOADING_TAG, make<Node>());
    // Kept in a variable of its own because add returns a plain Node reference, while gm_layer
    // needs the Layout type.
    const auto gm = make<Layout>();
    add(ViewMgrTag::DEBUG_TAG, gm);
    gm_layer = gm;
}

void ViewManager::DeleteMe() {
    // The member is emptied before the children go, so code that runs during the removal finds no
    // main_scene, and a second call skips this step. The local reference keeps the scene alive
    // until the removal is done.
    if (const Ref<Scene> scene = std::exchange(main_scene, nullptr)) scene->removeAllChildren();
    is_init = false;
}

void ViewManager::addToLayerByTag(Ref<Node> node, const Value& tag, std::optional<int> order) {
    Node& layer = getLayerByTag(tag);
    // The counter is stored on the layer itself, so each layer numbers its nodes independently. It
    // advances by one even when the caller gives an order: with 4 stored and an order of 100, the
    // node stands at 100, the counter becomes 5, and the next node without an order gets 6.
    const double next = layer.get("zorder").number() + 1;
    layer.set("zorder", next);
    layer.addChild(std::move(node), order.value_or(static_cast<int>(next)));
}

Node& ViewManager::getLayerByTag(const Value& tag) const {
    if (!ui_layer) error("the scene is not built");
    Node* layer = layout_list->get(tag).object<Node>();
    // An unknown or empty tag ends up on the UI layer; setLayerVisible looks the tag up itself and
    // has no such fallback.
    return layer ? *layer : *ui_layer;
}

void ViewManager::setLayerVisible(bool visible, const Value& tag) {
    // No tag means nothing to do, but a tag without a layer is an error, so that a wrong tag can't
    // hide the UI layer by way of the fallback.
    if (!tag) return;
    Node* layer = layout_list->get(tag).object<Node>();
    if (!layer) error("沒有相應層給你設置顯示狀態 .." + toText(tag));
    layer->setVisible(visible);
    layer->setEnabled(visible);
}

void ViewManager::initMainFunBar() {
    // Does nothing until both the hook has been assigned and setUp has made the layer.
    if (install_gm_tools && gm_layer) install_gm_tools(*gm_layer);
}

void publishViewManager(Names& names) {
    names.set("ViewMgrTag", Table::record({{"Scene_LAYER_TAG", ViewMgrTag::Scene_LAYER_TAG},
                                           {"BATTLE_LAYER_TAG", ViewMgrTag::BATTLE_LAYER_TAG},
                                           {"EFFECT_TAG", ViewMgrTag::EFFECT_TAG},
                                           {"UI_TAG", ViewMgrTag::UI_TAG},
                                           {"WIN_TAG", ViewMgrTag::WIN_TAG},
                                           {"TOP_TAG", ViewMgrTag::TOP_TAG},
                                           {"DIALOGUE_TAG", ViewMgrTag::DIALOGUE_TAG},
                                           {"MSG_TAG", ViewMgrTag::MSG_TAG},
                                           {"RECONNECT_TAG", ViewMgrTag::RECONNECT_TAG},
                                           {"DEBUG_TAG", ViewMgrTag::DEBUG_TAG},
                                           {"LOADING_TAG", ViewMgrTag::LOADING_TAG}}));
    // setUp and install_gm_tools are left out, so they can be reached from C++ only.
    names.singleton<ViewManager>("ViewManager")
        .field("main_scene", &ViewManager::main_scene)
        .field("base_layout", &ViewManager::base_layout)
        .field("scene_layer", &ViewManager::scene_layer)
        .field("battle_layer", &ViewManager::battle_layer)
        .field("effect_layer", &ViewManager::effect_layer)
        .field("ui_layer", &ViewManager::ui_layer)
        .field("win_layer", &ViewManager::win_layer)
        .field("top_layer", &ViewManager::top_layer)
        .field("dialogue_layer", &ViewManager::dialogue_layer)
        .field("msg_layer", &ViewManager::msg_layer)
        .field("reconnect_layer", &ViewManager::reconnect_layer)
        .field("gm_layer", &ViewManager::gm_layer)
        .field("loading_layer", &ViewManager::loading_layer)
        .field("layout_list", &ViewManager::layout_list)
        .method("addToLayerByTag", &ViewManager::addToLayerByTag)
        .method("getLayerByTag", &ViewManager::getLayerByTag)
        .method("setLayerVisible", &ViewManager::setLayerVisible)
        .method("getBaseLayout", &ViewManager::getBaseLayout)
        .method("getMainScene", &ViewManager::getMainScene)
        .method("initMainFunBar", &ViewManager::initMainFunBar)
        .method("initEvent", &ViewManager::initEvent)
        .method("DeleteMe", &ViewManager::DeleteMe);
}

}
