#pragma once

#include "core/events.h"
#include "core/hook.h"
#include "core/shared_list.h"
#include "platform/nodes/label.h"
#include "platform/scene/timeline.h"
#include "runtime/helpers/texts.h"
#include "runtime/resources/resources_load.h"
#include "runtime/view_manager.h"
#include "window/view/common_ui.h"
#include "window/view/tab_button.h"
#include "window/win_type.h"

#include <map>

namespace quest {

class LayoutFile;

/// What a click is told by.
struct ClickEvent {
    Handle<Node> target;
    /// "began", "moved", "ended" or "cancelled".
    std::string_view name;
    template<class Visit>
    void members(Visit&& visit) {
        visit("target", target), visit("name", name);
    }
};

/// A window of the game. One derives from it, says in its constructor what differs from the usual, and sets
/// only the hooks that it needs:
///
///     class MailWindow : public BaseView {
///     public:
///         MailWindow() {
///             layout_name = "mail/mail_window";
///             res_list = {{PathTool::getPlistImgForDownLoad("mail", "mail"), ResourcesType::plist}};
///             register_event = [this] {
///                 const auto tapped = whileAlive(this, [this](const ClickEvent&) { close(); });
///                 onClicked(getChildByName("main_panel/close_btn"), tapped);
///             };
///             openRootWnd = [this](Args arguments) { showMail(arguments[0]); };
///         }
///     };
///
///     make<MailWindow>()->open(mail);
///
/// From `open` to its release a view is kept alive, whoever else holds it. In between it loads its resources,
/// builds its layout, runs its hooks, plays its animations and stands in the window stack.
class BaseView : public CommonUI {
public:
    // How the window differs from the usual.
    int view_tag = ViewMgrTag::WIN_TAG;
    /// Such as "common/common_alert". Without one, `createRootWnd` or else a standard frame makes the root.
    std::string layout_name;
    bool is_full_screen = true;
    bool is_use_csb = true;
    /// Whether the animations "ui_start" and "ui_end" of the layout play. The latter tells its end by the
    /// event "end_frame".
    bool is_csb_action = false;
    int win_type = WinType::Full;
    /// Kept behind a battle.
    bool is_before_battle = false;
    /// 1: shows itself again once the main scene is hidden.
    int is_show_func_icon = 0;
    SharedList<ResourceEntry> res_list;
    /// Texts by the names of their nodes.
    SharedList<NamedText> text_name_list;
    struct TouchEvent {
        std::string event;
        std::string hander;
        template<class Visit>
        void members(Visit&& visit) {
            visit("event", event), visit("hander", hander);
        }
    };
    struct TouchBinding {
        std::string widget;
        std::vector<TouchEvent> events;
        template<class Visit>
        void members(Visit&& visit) {
            visit("widget", widget), visit("events", events);
        }
    };
    /// Clicks on nodes of the layout, handled by methods that are found by name.
    SharedList<TouchBinding> BIND_TOUCH_EVENTS;
    /// A name for the log.
    std::string check_class_name;

    // The standard frames.
    std::string background_path;
    bool show_close_btn = true;
    std::string title_str;
    /// Tabs of the first style, in fixed places, or of the second one, in a row that scrolls.
    SharedList<TabInfo> tab_info_list, tab_info_list2;
    int tab_max = 4;

    // The hooks, in the order in which they run.
    Hook<> createRootWnd;
    Hook<> preLoadLayoutFile, loadComplete;
    Hook<> onEnter;
    Hook<> load_callback;
    /// An error in it is reported, and the window goes on opening.
    Hook<> open_callback;
    Hook<> register_event;
    /// Gets what `open` was given. A view without this hook can be opened only once.
    Hook<Args> openRootWnd;
    Hook<> insertFunc;
    Hook<> onEnterAnim, onExitAnim;
    /// By `openAction`.
    Hook<> action_callback;
    Hook<int> selectedTabCallBack;
    /// The close button of a standard frame was tapped.
    Hook<> beforeClose;
    Hook<> close_callback;
    /// The first and the last step of the release.
    Hook<> deleteMe;
    Hook<> onExit;
    Hook<> releaseMem;

    // Opening and closing.
    /// An open view comes to the front. One that is still loading goes on.
    virtual void open(Args arguments);
    template<class... Arguments>
    void open(const Arguments&... arguments) {
        open(Args{Value(arguments)...});
    }
    /// Told true, the window below stays hidden. An error in a hook is reported, and the close goes on.
    /// Where a class that was made while the program runs has a `close` of its own, that one is called.
    void close(std::optional<bool> by_other = std::nullopt);
    /// Frees what the view holds, without a word to anybody.
    void release();
    void closeDestroy() { release(); }
    void DeleteMe() { release(); }

    /// Built and shown.
    bool isOpen() const { return is_load_finish && is_visible; }
    bool isLayout() const { return is_load_finish; }
    void setVisible(bool visible);
    bool getVisible() const { return is_visible; }
    void setRootWndVisible(bool visible) { setVisible(visible); }
    void openAction(bool run);

    // The root.
    void addChild(Ref<Node> child, std::optional<int> order = std::nullopt,
                  std::optional<int> tag = std::nullopt);
    void removeChild(Node* child);
    void removeAllChildren();
    void setPosition(Point position);
    Point getPosition() const;
    void setParent(Node* parent) { parent_wnd = parent; }
    Node* getRootParent();
    Node* getRootWnd() const { return root_wnd.get(); }
    void attachParent();
    void registerNodeScriptHandler();

    // What is in the layout.
    /// By its path, such as "main_panel/ok_btn"; null if there is none of that type.
    template<class T = Node>
    T* getChildByName(std::string_view path) const {
        return dynamic_cast<T*>(findChild(path));
    }
    /// The same for a node that has to be there.
    Node& part(std::string_view path) const;

    using ClickHandler = std::function<void(const ClickEvent&)>;
    /// The node swells while it is pressed, and clicks.
    static void onClicked(Node* node, ClickHandler released, ClickHandler pressed = nullptr,
                          ClickHandler cancelled = nullptr);
    void createResoueceBinding(const std::vector<TouchBinding>& bindings);

    // Events of the whole game, for as long as the view lives.
    /// One listener an event; later ones are ignored.
    void addGlobalEvent(const Value& event_id, Listener listener);
    void removeGlobalEvent();

    // Animations and sounds.
    void playEnterAnimatian();
    void playExitAnimation();
    /// Kind 2 grows, any other one slides in.
    static void playEnterAnimatianByObj(Node* node, int kind);
    static void playButtonSound();

    // The standard frames. Tabs go by their index; of the second style, by their place.
    void setSelecteTab(int index);
    void setTabTips(bool shown, int index);
    /// Shows how many things wait there.
    void setTabTipsII(int count, int index);
    void setTabBtnTouchStatus(bool can_touch, int index);
    void changeTitleName(std::optional<std::string_view> title);

    // The window stack: every open view but tips. A window hides the one below it when it is at least as big,
    // and a full-screen one hides the main scene; both come back when it closes.
    static constexpr size_t MOST_WINDOWS = 12;
    /// The open windows and the open tips, each in the order of their opening.
    static const Ref<Table>& winMap();
    static const Ref<Table>& winTipsMap();
    void openCacheView();
    void closeCacheView();
    void needHideMainScene();
    /// Those kept behind a battle don't count.
    static bool isFullWinExist();
    static bool isBigWinExist();
    /// Whether there is a full-screen window at all.
    static bool checkWinExist();
    static void closeAllView();
    static void closeAllTipsview();
    static void closeViewAndTips();
    /// Alerts and the windows of some features; those of a summon may stay.
    static void closeSomeWin(bool keep_summon = false);
    static void printWinLog();

    // The steps of `open`.
    void loadResListCompleted();
    void constructBaseView();
    void openOnlyReal();
    void loadFiles();
    void initLayoutFile(std::string_view layout, bool is_frame = false);
    void loadLayoutFile(std::string_view layout, bool is_frame = false);
    void getObjFromCSB();
    void createTabList2();
    // The steps of `close`. The first is what `BaseView.close` means by name.
    virtual void beginClose(std::optional<bool> by_other);
    void closeInternal();
    void finishClose();

    // The state.
    Ref<Node> root_wnd;
    Handle<Node> parent_wnd;
    struct LayoutAnimation {
        Ref<Node> root;
        Ref<Timeline> timeline;
    };
    std::vector<LayoutAnimation> anim_vo_list;
    bool is_exist_ui_end = false;
    Ref<ResourcesLoad> resources_load;
    /// Event id to handle; null once the view was released.
    Ref<Table> base_view_event_list = make<Table>();
    std::vector<Value> open_params;
    bool is_start_to_load = false;
    bool is_loading = false;
    bool is_load_finish = false;
    bool is_opening = false;
    bool is_visible = false;
    bool is_closeing = false;
    bool close_by_other = false;

    /// The window that this one covers, and the one that covers it.
    Handle<BaseView> top_win, next_win;
    /// A window above this one has closed while it was kept behind a battle.
    bool enter_battle_status = false;

    /// Parts of the standard frame.
    Handle<Layout> background;
    Handle<Node> main_container, main_panel, container, close_btn;
    Handle<Label> title_label;
    std::map<int, Ref<TabButton>> tab_btn_list;
    Ref<TabButton> cur_selected;

private:
    /// Open, and not on its way out.
    bool isStaying() const { return is_opening && !is_closeing; }
    void loadResources();
    void buildRoot();
    void showRoot();
    void runOpenHooks();
    void loadTimeline(const LayoutFile& file);
    void exitAnimationEnded();
    Node* findChild(std::string_view path) const;

    // The standard frames.
    void showBackground();
    void bindCloseButton();
    void createTabList();
    Ref<TabButton> createTab(Node& button, const TabInfo& info);
    TabButton* findTab(int index) const;
    void selectTab(Ref<TabButton> tab);

    // The window stack.
    void closeMiniBelow();
    void coverWindowBelow();
    void uncoverWindowBelow();
};

void publishBaseView(Names& names);

}
