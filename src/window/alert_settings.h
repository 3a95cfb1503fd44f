#pragma once

#include "core/constants.h"
#include "platform/nodes/label.h"
#include "runtime/view_manager.h"
#include "window/win_type.h"

namespace quest {

/// What a button of a dialog does. It gets the dialog, or what was typed into it; nothing when a countdown
/// has run out.
using AlertAction = std::function<void(Args)>;

/// How a message is shown: as a plain label, or as rich text, which may hold links.
struct AlertText {
    enum { common = 1, rich = 2 };
};

/// What a dialog is made with.
struct AlertFrame {
    int type = AlertText::common;
    /// "提示" without one.
    std::optional<std::string> title;
    /// Whether the confirm button closes the dialog.
    int auto_close = TRUE;
    int is_show_title = TRUE;
    int view_tag = ViewMgrTag::DIALOGUE_TAG;
    int win_type = WinType::Tips;
    template<class Visit>
    void members(Visit&& visit) {
        visit("type", type), visit("title", title), visit("auto_close", auto_close);
        visit("is_show_title", is_show_title), visit("view_tag", view_tag), visit("win_type", win_type);
    }
};

/// A further line of text in a dialog.
struct AlertLine {
    std::string extend_str;
    double extend_size = 22;
    /// From the middle of the panel.
    double extend_offy = 0;
    int extend_type = AlertText::common;
    HorizontalAlign extend_aligment = HorizontalAlign::LEFT;
    template<class Visit>
    void members(Visit&& visit) {
        visit("extend_str", extend_str), visit("extend_size", extend_size);
        visit("extend_offy", extend_offy), visit("extend_type", extend_type);
        visit("extend_aligment", extend_aligment);
    }
};

struct AlertOptions {
    int view_tag = ViewMgrTag::DIALOGUE_TAG;
    int win_type = WinType::Tips;
    std::optional<std::string> title;
    /// Seconds that one of the buttons counts down.
    int timer = 0;
    /// TRUE: does what the button does when the count ends.
    int timer_auto_close = FALSE;
    /// FALSE: the button can't be tapped during the count.
    int pk_status = FALSE;
    /// Whether the confirm button counts, else the cancel button.
    bool timer_for = true;
    /// Whether the cancel button can't be tapped at all.
    bool is_lock = false;
    /// Of the message, from the middle of the panel.
    double off_y = 0;
    AlertLine line;
    /// Several lines, used without a single one.
    std::vector<AlertLine> extend_list;
    template<class Visit>
    void members(Visit&& visit) {
        visit("view_tag", view_tag), visit("win_type", win_type), visit("title", title);
        visit("timer", timer), visit("timer_auto_close", timer_auto_close), visit("pk_status", pk_status);
        visit("timer_for", timer_for), visit("is_lock", is_lock), visit("off_y", off_y);
        line.members(visit);
        visit("extend_list", extend_list);
    }
};

/// Labels that are left out: "確定" to confirm, no button to cancel.
struct AlertSettings {
    std::string message;
    std::optional<std::string> confirm_label;
    AlertAction confirm_callback;
    std::optional<std::string> cancel_label;
    AlertAction cancel_callback;
    int type = AlertText::common;
    /// Shows the close button.
    AlertAction close_callback;
    AlertOptions options;
    double font_size = 24;
    bool show_close_btn = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("message", message), visit("confirm_label", confirm_label);
        visit("confirm_callback", confirm_callback), visit("cancel_label", cancel_label);
        visit("cancel_callback", cancel_callback), visit("type", type);
        visit("close_callback", close_callback), visit("options", options);
        visit("font_size", font_size), visit("show_close_btn", show_close_btn);
    }
};

/// A line to type in.
struct InputBox {
    std::string placeholder;
    Size size = {300, 60};
    /// In characters.
    std::optional<size_t> max_length;
    std::optional<std::string> text;
    /// From its usual place.
    double off_y = 0;
    Value unused;
    double off_x = 0;
    bool small_font = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("placeholder", placeholder), visit("size", size), visit("max_length", max_length);
        visit("text", text), visit("off_y", off_y), visit("unused", unused), visit("off_x", off_x);
        visit("small_font", small_font);
    }
};

struct InputAlertOptions {
    int timer = 0;
    /// 0 shows the seconds behind the label, anything else a time in its place.
    int timer_type = 0;
    int timer_auto_close = TRUE;
    bool timer_for = true;
    /// What the box holds at first.
    std::optional<std::string> desc;
    /// Of the box from its usual place. Without a height, the message stands right below the box.
    std::optional<double> off_y;
    double off_x = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("timer", timer), visit("timer_type", timer_type);
        visit("timer_auto_close", timer_auto_close), visit("timer_for", timer_for), visit("desc", desc);
        visit("off_y", off_y), visit("off_x", off_x);
    }
};

struct InputAlertSettings {
    std::string message;
    std::string placeholder;
    std::optional<std::string> confirm_label;
    /// Gets the text.
    AlertAction confirm_callback;
    std::optional<std::string> cancel_label;
    AlertAction cancel_callback;
    Value unused;
    AlertAction close_callback;
    double font_size = 18;
    int type = AlertText::common;
    int auto_close = TRUE;
    Size box_size = {300, 60};
    /// In characters.
    std::optional<size_t> max_length;
    InputAlertOptions options;
    bool small_font = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("message", message), visit("placeholder", placeholder), visit("confirm_label", confirm_label);
        visit("confirm_callback", confirm_callback), visit("cancel_label", cancel_label);
        visit("cancel_callback", cancel_callback), visit("unused", unused);
        visit("close_callback", close_callback), visit("font_size", font_size), visit("type", type);
        visit("auto_close", auto_close), visit("box_size", box_size), visit("max_length", max_length);
        visit("options", options), visit("small_font", small_font);
    }
};

/// An item and how many of it, as reward lists have them: {id, count}.
struct ItemCount {
    double id = 0;
    double count = 0;
};
template<>
struct Convert<ItemCount> {
    static Value toValue(const ItemCount& item) { return Table::list({item.id, item.count}); }
    static ItemCount fromValue(const Value& value) { return {value[1].number(), value[2].number()}; }
};

struct ItemAlertOptions {
    /// Whether the icons show what is needed against what the player owns, and the names of the items.
    bool show_need = false;
    int win_type = WinType::Tips;
    int timer = 0;
    /// The height of the text between message and items.
    double y = 190;
    double off_y = 78;
    template<class Visit>
    void members(Visit&& visit) {
        visit("show_need", show_need), visit("win_type", win_type), visit("timer", timer), visit("y", y);
        visit("off_y", off_y);
    }
};

struct ItemAlertSettings {
    std::string message;
    std::vector<ItemCount> items;
    AlertAction confirm_callback;
    std::optional<std::string> confirm_label;
    AlertAction cancel_callback;
    std::optional<std::string> cancel_label;
    std::optional<std::string> title;
    double font_size = 24;
    int type = AlertText::common;
    bool show_close_btn = false;
    AlertAction close_callback;
    std::string sub_text;
    ItemAlertOptions options;
    int view_tag = ViewMgrTag::DIALOGUE_TAG;
    double spacing = 40;
    template<class Visit>
    void members(Visit&& visit) {
        visit("message", message), visit("items", items), visit("confirm_callback", confirm_callback);
        visit("confirm_label", confirm_label), visit("cancel_callback", cancel_callback);
        visit("cancel_label", cancel_label), visit("title", title), visit("font_size", font_size);
        visit("type", type), visit("show_close_btn", show_close_btn);
        visit("close_callback", close_callback), visit("sub_text", sub_text), visit("options", options);
        visit("view_tag", view_tag), visit("spacing", spacing);
    }
};

}
