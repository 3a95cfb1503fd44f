/*
 * Makes the window class available by name, so that code which finds members at run time can set
 * up, open and close views. One function starts the type and hands it to helpers, which add the
 * settings, hooks, operations, steps, frame parts, window stack and state in turn. The strings are
 * the contract with such code: when a C++ member is renamed, its string has to stay as it is.
 */
#include "window/view/base_view.h"

namespace quest {

namespace {

// What a window sets before it opens. A value counts only if it is there when its step reads it:
// res_list when the resources load, layout_name and the tab lists when the root is built.
void publishSettings(Publishing<BaseView>& type) {
    type.field("view_tag", &BaseView::view_tag)
        .field("layout_name", &BaseView::layout_name)
        .field("is_full_screen", &BaseView::is_full_screen)
        .field("is_use_csb", &BaseView::is_use_csb)
        .field("is_csb_action", &BaseView::is_csb_action)
        .field("win_type", &BaseView::win_type)
        .field("is_before_battle", &BaseView::is_before_battle)
        .field("is_show_func_icon", &BaseView::is_show_func_icon)
        .field("res_list", &BaseView::res_list)
        .field("text_name_list", &BaseView::text_name_list)
        .field("BIND_TOUCH_EVENTS", &BaseView::BIND_TOUCH_EVENTS)
        .field("check_class_name", &BaseView::check_class_name)
        .field("background_path", &BaseView::background_path)
        .field("show_close_btn", &BaseView::show_close_btn)
        .field("title_str", &BaseView::title_str)
        .field("tab_info_list", &BaseView::tab_info_list)
        .field("tab_info_list2", &BaseView::tab_info_list2)
        .field("tab_max", &BaseView::tab_max);
}

// Where base_view.cpp runs one of these hooks, it passes runHook the same string as here. The two
// have to stay equal, odd spellings included.
void publishHooks(Publishing<BaseView>& type) {
    publishHook(type, "createRootWnd", &BaseView::createRootWnd);
    publishHook(type, "preLoadLayoutFile", &BaseView::preLoadLayoutFile);
    publishHook(type, "loadComplete", &BaseView::loadComplete);
    publishHook(type, "onEnter", &BaseView::onEnter);
    publishHook(type, "load_callback", &BaseView::load_callback);
    publishHook(type, "open_callback", &BaseView::open_callback);
    publishHook(type, "register_event", &BaseView::register_event);
    publishHook(type, "openRootWnd", &BaseView::openRootWnd);
    publishHook(type, "insertFunc", &BaseView::insertFunc);
    publishHook(type, "onEnterAnim", &BaseView::onEnterAnim);
    publishHook(type, "onExitAnim", &BaseView::onExitAnim);
    publishHook(type, "action_callback", &BaseView::action_callback);
    publishHook(type, "selectedTabCallBack", &BaseView::selectedTabCallBack);
    publishHook(type, "beforeClose", &BaseView::beforeClose);
    publishHook(type, "close_callback", &BaseView::close_callback);
    publishHook(type, "deleteMe", &BaseView::deleteMe);
    publishHook(type, "onExit", &BaseView::onExit);
    publishHook(type, "releaseMem", &BaseView::releaseMem);
}

// The view's working state. Some of it has a method that does more than the bare field: is_visible
// is only the flag, while setVisible also shows or hides the root.
void publishState(Publishing<BaseView>& type) {
    type.field("root_wnd", &BaseView::root_wnd)
        .field("parent_wnd", &BaseView::parent_wnd)
        .field("is_exist_ui_end", &BaseView::is_exist_ui_end)
        .field("resources_load", &BaseView::resources_load)
        .field("base_view_event_list", &BaseView::base_view_event_list)
        .field("open_params", &BaseView::open_params)
        .field("is_start_to_load", &BaseView::is_start_to_load)
        .field("is_loading", &BaseView::is_loading)
        .field("is_load_finish", &BaseView::is_load_finish)
        .field("is_opening", &BaseView::is_opening)
        .field("is_visible", &BaseView::is_visible)
        .field("is_closeing", &BaseView::is_closeing)
        .field("close_by_other", &BaseView::close_by_other)
        .field("top_win", &BaseView::top_win)
        .field("next_win", &BaseView::next_win)
        .field("enter_battle_status", &BaseView::enter_battle_status)
        .field("background", &BaseView::background)
        .field("main_container", &BaseView::main_container)
        .field("main_panel", &BaseView::main_panel)
        .field("container", &BaseView::container)
        .field("title_label", &BaseView::title_label)
        .field("close_btn", &BaseView::close_btn)
        .field("cur_selected", &BaseView::cur_selected)
        .property("anim_vo_list",
                  [](BaseView& view) {
                      // Every read builds a new table from the C++ vector, so adding to the result
                      // doesn't add an animation to the view. The records hold the same root and
                      // timeline objects that the view uses.
                      const auto list = make<Table>();
                      for (const auto& [root, timeline] : view.anim_vo_list)
                          list->append(Table::record({{"root", root}, {"timeline", timeline}}));
                      return list;
                  })
        .property("tab_btn_list", [](BaseView& view) {
            const auto list = make<Table>();
            // The keys are the tab indexes, not positions in a row: tabs 1 and 3 give the keys 1
            // and 3, with nothing at 2. As above, the table is a copy made for this read.
            for (const auto& [index, tab] : view.tab_btn_list) list->set(index, tab);
            return list;
        });
}

// The name open is overloaded in C++, so a lambda picks the version that takes Args. The functions
// onClicked, playEnterAnimatianByObj and playButtonSound are static, yet they are called on a view
// here; their lambdas take that view as the first value and ignore it.
void publishOperations(Publishing<BaseView>& type) {
    type.constructor<>()
        .method("open", [](BaseView& view, Args arguments) { view.open(arguments); })
        .method("close",
                [](BaseView& view, const Value& by_other) {
                    // This goes to beginClose and not to BaseView::close, which looks up "close"
                    // by name: a class with its own close that calls this one would be sent back
                    // to itself. Only a real boolean is passed on. With anything else
                    // close_by_other keeps the value it has, which is false since open unless
                    // something has set it.
                    view.beginClose(by_other.type() == Value::Type::BOOLEAN
                                        ? std::optional(by_other.boolean())
                                        : std::nullopt);
                })
        .method("release", &BaseView::release)
        .method("closeDestroy", &BaseView::closeDestroy)
        .method("DeleteMe", &BaseView::DeleteMe)
        .method("isOpen", &BaseView::isOpen)
        .method("isLayout", &BaseView::isLayout)
        .method("setVisible", &BaseView::setVisible)
        .method("getVisible", &BaseView::getVisible)
        .method("setRootWndVisible", &BaseView::setRootWndVisible)
        .method("openAction", &BaseView::openAction)
        .method("addChild", &BaseView::addChild)
        .method("removeChild", &BaseView::removeChild)
        .method("removeAllChildren", &BaseView::removeAllChildren)
        .method("setPosition", &BaseView::setPosition)
        .method("getPosition", &BaseView::getPosition)
        .method("__setParent", &BaseView::setParent)
        .method("__getRootParent", &BaseView::getRootParent)
        .method("__getRootWnd", &BaseView::getRootWnd)
        .method("attachParent", &BaseView::attachParent)
        .method("registerNodeScriptHandler", &BaseView::registerNodeScriptHandler)
        .method("getChildByName", &BaseView::getChildByName<>)
        .method(
            "onClicked",
            [](const Value&, Node* node, BaseView::ClickHandler released, BaseView::ClickHandler pressed,
               BaseView::ClickHandler cancelled) { BaseView::onClicked(node, released, pressed, cancelled); })
        .method("createResoueceBinding", &BaseView::createResoueceBinding)
        .method("addGlobalEvent", &BaseView::addGlobalEvent)
        .method("removeGlobalEvent", &BaseView::removeGlobalEvent)
        .method("playEnterAnimatian", &BaseView::playEnterAnimatian)
        .method("playExitAnimation", &BaseView::playExitAnimation)
        .method("playEnterAnimatianByObj",
                [](const Value&, Node* node, std::optional<int> kind) {
                    // A call that leaves out the kind gets 1, which slides the node in; only 2
                    // makes it grow.
                    BaseView::playEnterAnimatianByObj(node, kind.value_or(1));
                })
        .method("playButtonSound", [](const Value&) { BaseView::playButtonSound(); });
}

// The steps in the order in which open and close take them. In base_view.cpp they call each other
// directly, not through these names. Note that "__close" is finishClose: it runs close_callback
// and the release, but neither leaves the window stack nor fires CLOSE_BASE_VIEW, which "close"
// does.
void publishSteps(Publishing<BaseView>& type) {
    type.method("loadResListCompleted", &BaseView::loadResListCompleted)
        .method("constructBaseView", &BaseView::constructBaseView)
        .method("openOnlyReal", &BaseView::openOnlyReal)
        .method("loadFiles", &BaseView::loadFiles)
        .method("initLayoutFile", &BaseView::initLayoutFile)
        .method("loadLayoutFile", &BaseView::loadLayoutFile)
        .method("closeInternal", &BaseView::closeInternal)
        .method("__close", &BaseView::finishClose);
}

// These need the parts of a standard frame, which getObjFromCSB is called for only when the layout
// was loaded as a frame.
void publishFrame(Publishing<BaseView>& type) {
    type.method("getObjFromCSB", &BaseView::getObjFromCSB)
        .method("createTabList2", &BaseView::createTabList2)
        .method("setSelecteTab", &BaseView::setSelecteTab)
        .method("setTabTips", &BaseView::setTabTips)
        .method("setTabTipsII", &BaseView::setTabTipsII)
        .method("setTabBtnTouchStatus", &BaseView::setTabBtnTouchStatus)
        .method("changeTitleName", &BaseView::changeTitleName);
}

// The two maps are static, so all views share them, and the type hands out the tables themselves,
// not copies as with the tab list. The first three methods work on one view; the others are static
// and concern the whole stack.
void publishWindowStack(Publishing<BaseView>& type) {
    type.value("winMap", BaseView::winMap())
        .value("winTipsMap", BaseView::winTipsMap())
        .method("openCacheView", &BaseView::openCacheView)
        .method("closeCacheView", &BaseView::closeCacheView)
        .method("needHideMainScene", &BaseView::needHideMainScene)
        .method("isFullWinExist", BaseView::isFullWinExist)
        .method("isBigWinExist", BaseView::isBigWinExist)
        .method("checkWinExist", BaseView::checkWinExist)
        .method("closeAllView", BaseView::closeAllView)
        .method("closeAllTipsview", BaseView::closeAllTipsview)
        .method("closeViewAndTips", BaseView::closeViewAndTips)
        .method("closeSomeWin", BaseView::closeSomeWin)
        .method("printWinLog", BaseView::printWinLog);
}

}

void publishBaseView(Names& names) {
    // Gives names to the numbers that the win_type field takes, so a window can be set up without
    // writing the numbers out.
    names.set("WinType", Table::record({{"Tips", WinType::Tips},
                                        {"Mini", WinType::Mini},
                                        {"Big", WinType::Big},
                                        {"Full", WinType::Full}}));
    publishTabButton(names);
    // CommonUI is named as the base type, matching the C++ inheritance. The helpers below take
    // this object by reference and all add to the same type.
    auto type = names.type<BaseView, CommonUI>("BaseView");
    publishSettings(type);
    publishHooks(type);
    publishOperations(type);
    publishSteps(type);
    publishFrame(type);
    publishWindowStack(type);
    publishState(type);
}

}
