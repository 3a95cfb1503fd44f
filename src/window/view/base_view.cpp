/*
 * Takes a window from its opening through loading, building and hooks to its release. Opening
 * loads the resources, makes the root from a layout, a hook or a standard frame, attaches it to
 * its parent and runs the hooks. Closing leaves the window stack, plays the exit animation if
 * there is one that can run, and ends in the release. Hooks may close the view while a step is
 * still running, so several steps hold a reference to the view and test the root or the state
 * again before they go on.
 */
#include "window/view/base_view.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "core/log.h"
#include "core/strings.h"
#include "platform/nodes/layout_file.h"
#include "runtime/device/display.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/timing.h"
#include "services/event_ids.h"
#include "services/feature_functions.h"
#include "window/view/action_help.h"

namespace quest {

namespace {

constexpr double CLICK_SCALE = 1.1;

/// Keeps the views that are on their way or open.
struct LivingViews : Object {
    // Each entry is a reference that keeps its view alive without any other owner, until the
    // release erases it.
    std::vector<Ref<BaseView>> views;
};

std::vector<Ref<BaseView>>& livingViews() {
    return Game::current().the<LivingViews>().views;
}

void keep(BaseView& view) {
    auto& living = livingViews();
    if (std::ranges::find(living, &view, &Ref<BaseView>::get) == living.end()) living.push_back(&view);
}

/// A close always finishes: an error in one of its steps is reported, and the next one is taken.
void runClosingHook(BaseView& view, const Hook<>& hook, std::string_view name) {
    theClock().guard([&] { runHook(view, hook, name); });
}

std::string defaultBackground() {
    return PathTool::getPlistImgForDownLoad("bigbg", "bigbg_2");
}

}

// A view that has a root is only raised and shown, and the new arguments are dropped. Otherwise
// is_start_to_load lets the first call through and turns away later ones, until runOpenHooks
// clears it after openRootWnd.
void BaseView::open(Args arguments) {
    if (root_wnd) {
        setCommonUIZOrder(root_wnd.get());
        if (!is_visible) setVisible(true);
        return;
    }
    if (std::exchange(is_start_to_load, true)) return;
    keep(*this);
    close_by_other = false;
    open_params.assign(arguments.begin(), arguments.end());
    loadResources();
}

// With nothing to load, the opening goes on at once, inside the call to open; otherwise the
// loader's callback continues it. A background that res_list already names isn't added a second
// time.
void BaseView::loadResources() {
    if (layout_name.empty() && is_use_csb && is_full_screen) {
        if (background_path.empty()) background_path = defaultBackground();
        if (std::ranges::count(res_list.items(), background_path, &ResourceEntry::path) == 0)
            res_list.push_back({background_path});
    }
    if (res_list.empty()) return loadResListCompleted();
    if (!resources_load) resources_load = make<ResourcesLoad>(true);
    resources_load->addAllList(res_list.items(), whileAlive(this, [this] { loadResListCompleted(); }));
}

void BaseView::loadResListCompleted() {
    // A hook may release the view, which takes it off the living list; this reference keeps the
    // members valid until the return.
    const Ref<BaseView> self = this;
    constructBaseView();
    if (!isStaying()) return; // one of its hooks has closed it
    playEnterAnimatian();
    openCacheView();
    if (build().MAKELIFEBETTER) FeatureFunctions::getInstance().ios_log_report(layout_name);
    if (!layout_name.empty()) game_print("当前窗口名称: " + layout_name);
}

// The flags are set before any hook runs, because isStaying tests is_opening. A root that exists
// already is kept: of the hooks called here only open_callback runs, and it may close the view,
// hence the second test of the root.
void BaseView::constructBaseView() {
    is_opening = is_visible = true;
    if (!root_wnd) return openOnlyReal();
    runHook(*this, open_callback, "open_callback");
    if (!root_wnd) return;
    if (!root_wnd->parent()) attachParent();
    root_wnd->setVisible(true);
    setCommonUIZOrder(root_wnd.get());
}

void BaseView::openOnlyReal() {
    if (!std::exchange(is_loading, true)) loadFiles();
}

void BaseView::loadFiles() {
    buildRoot();
    if (!root_wnd) return;
    showRoot();
    if (root_wnd) runHook(*this, load_callback, "load_callback");
    if (isStaying()) runOpenHooks();
    is_loading = false;
}

// There are three sources, in this order: the view's own layout, createRootWnd if it is set, a
// standard frame. Tabs count before size: with entries in both tab lists the frame is
// common_window_tab, whatever is_full_screen says.
void BaseView::buildRoot() {
    if (!layout_name.empty()) return initLayoutFile(layout_name);
    if (runHook(*this, createRootWnd, "createRootWnd")) return;
    const std::string_view frame = !tab_info_list.empty()    ? "common/common_window_tab"
                                   : !tab_info_list2.empty() ? "common/common_window_tab2"
                                   : is_full_screen          ? "common/common_window"
                                                             : "common/common_window_2";
    initLayoutFile(frame, true);
}

void BaseView::showRoot() {
    // The handlers have to be on the root before it is attached, or onEnter would miss the moment
    // it enters the scene.
    registerNodeScriptHandler();
    attachParent();
    if (!root_wnd) return; // closed by onEnter
    root_wnd->setVisible(is_visible);
    root_wnd->setAnchor({0.5, 0.5});
    root_wnd->setPosition({build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2});
    is_load_finish = true;
    setCommonUIZOrder(root_wnd.get());
}

void BaseView::runOpenHooks() {
    safeCallFunc([this] { runHook(*this, open_callback, "open_callback"); });
    setTextContentList(root_wnd.get(), text_name_list.items());
    // Each of them may close the view.
    if (isStaying()) runHook(*this, register_event, "register_event");
    // The hook reads from this copy, so a change of open_params while it runs doesn't touch its
    // arguments.
    const auto arguments = open_params;
    // Without an openRootWnd hook runHook gives false and the function ends here: insertFunc is
    // skipped and is_start_to_load stays true, so after a release another open returns at its
    // check.
    if (!isStaying() || !runHook(*this, openRootWnd, "openRootWnd", Args(arguments.data(), arguments.size())))
        return;
    if (isStaying()) runHook(*this, insertFunc, "insertFunc");
    is_start_to_load = false;
}

void BaseView::initLayoutFile(std::string_view layout, bool is_frame) {
    runHook(*this, preLoadLayoutFile, "preLoadLayoutFile");
    loadLayoutFile(layout, is_frame);
    runHook(*this, loadComplete, "loadComplete");
    if (!BIND_TOUCH_EVENTS.empty()) createResoueceBinding(BIND_TOUCH_EVENTS.items());
}

void BaseView::loadLayoutFile(std::string_view layout, bool is_frame) {
    const std::string path = PathTool::getTargetCSB(layout);
    const Ref<LayoutFile> file = LayoutFile::load(path);
    if (!file) error("there is no layout " + path);
    root_wnd = file->build();
    if (is_frame) getObjFromCSB();
    if (is_csb_action) loadTimeline(*file);
}

void BaseView::loadTimeline(const LayoutFile& file) {
    const Ref<Timeline> timeline = file.timeline(*root_wnd);
    is_exist_ui_end = timeline->has("ui_end");
    anim_vo_list.push_back({root_wnd, timeline});
    timeline->on_event = whileAlive(this, [this](std::string_view event) {
        if (event == "start_frame") runHook(*this, onEnterAnim, "onEnterAnim");
        if (event == "end_frame") exitAnimationEnded();
    });
}

void BaseView::exitAnimationEnded() {
    const Ref<BaseView> self = this;
    runClosingHook(*this, onExitAnim, "onExitAnim");
    setVisible(false);
    const auto finish = [this] {
        if (root_wnd) closeInternal();
    };
    // The release clears on_event, which is the very function running now, so it has to wait for a
    // later frame. At 50 frames a second the delay would be 0.02 seconds. Something else may
    // release the view by then, hence the test of the root.
    delayOnce(whileAlive(this, finish), 1.0 / Display::DEFAULT_FPS);
}

// A close that is found by name runs in place of beginClose. The flag has_failed turns false only
// when that call returns, so after an error in it beginClose still takes the view down, unless the
// closing had already begun.
void BaseView::close(std::optional<bool> by_other) {
    const Value method = get("close");
    if (!method.function()) return beginClose(by_other);
    const Ref<BaseView> self = this;
    bool has_failed = true;
    theClock().guard([&] {
        callMethod(method, *this, by_other);
        has_failed = false;
    });
    if (has_failed && isStaying()) beginClose(by_other);
}

void BaseView::beginClose(std::optional<bool> by_other) {
    if (std::exchange(is_closeing, true)) return;
    const Ref<BaseView> self = this;
    if (by_other) close_by_other = *by_other;
    theClock().guard([this] { closeCacheView(); });
    const bool is_running = root_wnd && root_wnd->isRunning(); // elsewhere animations stand still
    if (is_exist_ui_end && is_running)
        playExitAnimation(); // its last event goes on
    else
        closeInternal();
}

void BaseView::closeInternal() {
    const Ref<BaseView> self = this;
    if (root_wnd) {
        root_wnd->stopAllActions();
        setVisible(false);
    }
    finishClose();
    // This comes after the release, so listeners get a view whose root_wnd is already null, kept
    // alive by self.
    theClock().guard([&] { GlobalEvent::getInstance().Fire(EventId::CLOSE_BASE_VIEW, self); });
}

// The flag is_opening is set in constructBaseView, so a view that is closed while its resources
// still load is released without its close_callback.
void BaseView::finishClose() {
    if (is_opening) runClosingHook(*this, close_callback, "close_callback");
    release();
}

// The member root_wnd stays set until releaseMem has run, so all the closing hooks can reach the
// root, but its children are removed after deleteMe. Erasing the view from the living list comes
// last, and self keeps it valid up to the return.
void BaseView::release() {
    const Ref<BaseView> self = this;
    runClosingHook(*this, deleteMe, "deleteMe");
    is_visible = is_load_finish = is_loading = is_exist_ui_end = false;
    if (const Ref<Node> root = root_wnd) {
        root->stopAllActions();
        theClock().guard([&] { root->removeAllChildren(); }); // they have hooks of their own
        root->removeFromParent();
    }
    for (const LayoutAnimation& animation : anim_vo_list) animation.timeline->on_event = nullptr;
    anim_vo_list.clear();
    if (const auto loader = std::exchange(resources_load, nullptr)) loader->DeleteMe();
    removeGlobalEvent();
    runClosingHook(*this, releaseMem, "releaseMem");
    tab_btn_list.clear();
    cur_selected = nullptr;
    root_wnd = nullptr;
    is_opening = is_closeing = false;
    std::erase(livingViews(), self);
}

// This works before there is a root: showRoot applies the stored value, so preLoadLayoutFile can
// keep the window hidden. Hiding it before constructBaseView has no effect, as that sets the flag
// to true.
void BaseView::setVisible(bool visible) {
    is_visible = visible;
    if (root_wnd) root_wnd->setVisible(visible);
}

void BaseView::openAction(bool run) {
    if (run) runHook(*this, action_callback, "action_callback");
}

void BaseView::addChild(Ref<Node> child, std::optional<int> order, std::optional<int> tag) {
    if (root_wnd) root_wnd->addChild(std::move(child), order, tag);
}
void BaseView::removeChild(Node* child) {
    if (root_wnd) root_wnd->removeChild(child);
}
void BaseView::removeAllChildren() {
    if (root_wnd) root_wnd->removeAllChildren();
}
void BaseView::setPosition(Point position) {
    if (root_wnd) root_wnd->setPosition(position);
}
Point BaseView::getPosition() const {
    return root_wnd ? root_wnd->position() : Point();
}

Node* BaseView::getRootParent() {
    if (!parent_wnd) parent_wnd = &ViewManager::getInstance().getLayerByTag(view_tag);
    return parent_wnd.get();
}

void BaseView::attachParent() {
    if (root_wnd) getRootParent()->addChild(root_wnd);
}

void BaseView::registerNodeScriptHandler() {
    if (!root_wnd) return;
    root_wnd->on_enter = whileAlive(this, [this] { runHook(*this, onEnter, "onEnter"); });
    root_wnd->on_exit = whileAlive(this, [this] { runClosingHook(*this, onExit, "onExit"); });
}

// Walks down one name at a time: "main_panel/ok_btn" looks for main_panel in the start node, then
// for ok_btn in that. The null test stands at the head of the loop, so a missing main_panel is
// logged, while a missing ok_btn, being the last name, gives null without a word.
Node* BaseView::findChild(std::string_view path) const {
    Node* node = layout_name.empty() && container ? container->childByName("container") : root_wnd.get();
    for (const std::string& name : Split(path, "/")) {
        if (!node) {
            game_print("node: " + std::string(path));
            return nullptr;
        }
        node = node->childByName(name);
    }
    return node;
}

Node& BaseView::part(std::string_view path) const {
    if (Node* node = findChild(path)) return *node;
    error("the layout " + layout_name + " lacks its \"" + std::string(path) + "\"");
}

// Takes the place of any earlier on_touch of the node. The scale goes to 1.1 on the press and to
// exactly 1 at the end or on a cancel, so the node should have a scale of 1 to begin with. Moves
// are ignored.
void BaseView::onClicked(Node* node, ClickHandler released, ClickHandler pressed, ClickHandler cancelled) {
    if (!node) return;
    node->setTouchEnabled(true);
    node->on_touch = [=](Node& node, const Touch& touch) {
        if (touch.phase == Touch::MOVED) return;
        const bool began = touch.phase == Touch::BEGAN, ended = touch.phase == Touch::ENDED;
        if (ended) playButtonSound2();
        node.setScale(began ? CLICK_SCALE : 1);
        const ClickHandler& handler = began ? pressed : ended ? released : cancelled;
        if (handler) handler({&node, began ? "began" : ended ? "ended" : "cancelled"});
    };
}

void BaseView::createResoueceBinding(const std::vector<TouchBinding>& bindings) {
    if (!root_wnd) error("root_wnd should not be null");
    for (const auto& [widget, events] : bindings) {
        Node* node = getChildByName(widget);
        for (const TouchEvent& event : events) {
            if (event.event != "click") continue;
            // The method is looked up by name at the click, not at the binding, so a later
            // replacement is the one called.
            const auto clicked = [this, method = event.hander](const ClickEvent& click) {
                callMethod(get(method), *this, click);
            };
            onClicked(node, whileAlive(this, clicked));
        }
    }
}

// After removeGlobalEvent the list is null and nothing more is bound. Events that arrive while the
// view has no root are dropped.
void BaseView::addGlobalEvent(const Value& event_id, Listener listener) {
    if (!base_view_event_list || base_view_event_list->get(event_id)) return;
    const auto heard = [this, listener = std::move(listener)](Args arguments) {
        if (root_wnd) listener(arguments);
    };
    const auto handle = GlobalEvent::getInstance().Bind(event_id, whileAlive(this, heard));
    base_view_event_list->set(event_id, handle);
}

void BaseView::removeGlobalEvent() {
    const Ref<Table> events = std::exchange(base_view_event_list, nullptr);
    if (!events) return;
    for (const auto& [_, handle] : *events) GlobalEvent::getInstance().UnBind(handle);
}

void BaseView::playEnterAnimatian() {
    if (!is_csb_action) return;
    for (const LayoutAnimation& animation : anim_vo_list) animation.timeline->play("ui_start");
}

void BaseView::playExitAnimation() {
    if (!is_csb_action) return;
    for (const LayoutAnimation& animation : anim_vo_list) animation.timeline->play("ui_end");
}

void BaseView::playEnterAnimatianByObj(Node* node, int kind) {
    kind == 2 ? ActionHelp::itemScaleAction(node) : ActionHelp::itemUpAction(node);
}

void BaseView::playButtonSound() {
    // Without the qualifier this would call the member itself, without end.
    quest::playButtonSound();
}

}
