#pragma once

#include "platform/nodes/edit_box.h"
#include "platform/nodes/scroll_view.h"
#include "services/back_pack_item.h"
#include "window/alert_settings.h"
#include "window/tabs/radio_button.h"
#include "window/view/base_view.h"

namespace quest {

/// The dialog of the game: a message with one or two buttons.
///
///     CommonAlert::show({.message = TI18N("是否離開隊伍？"),
///                        .confirm_callback = [](Args) { leave(); },
///                        .cancel_label = TI18N("取消")});
///
/// It closes after a tap on any of its buttons, and is not opened again.
class CommonAlert : public BaseView {
public:
    static Ref<CommonAlert> show(const AlertSettings& settings);
    /// With a line to type in.
    static Ref<CommonAlert> showInputApply(const InputAlertSettings& settings);
    /// With a row of items.
    static Ref<CommonAlert> showItemApply(const ItemAlertSettings& settings);
    /// Closes all but those with items.
    static void closeAllWin();
    /// Whether a check box of that key was ticked today.
    static bool countIsToday(const Value& key);

    explicit CommonAlert(const AlertFrame& frame = {});

    void initParam(std::optional<std::string> confirm_label, AlertAction confirm_callback,
                   std::optional<std::string> cancel_label, AlertAction cancel_callback,
                   AlertAction external_close_callback);
    using BaseView::open;
    void open(Args arguments) override;
    /// The last step of `open`: labels and places the buttons, and starts the countdown.
    void openCallBack();
    void beginClose(std::optional<bool> by_other) override;

    /// In place of the message before.
    void setTextString(std::string_view text, double font_size = 24, double off_y = 0);
    /// Each line takes the place of the one before in its slot.
    void setExtendTextString(const AlertLine& line, int slot = 1);
    /// Items that there aren't leave a gap.
    void showItemList(const std::vector<ItemCount>& items, bool show_need = false, double spacing = 40);
    void createInputContainer(const InputBox& box);
    /// The button counts the seconds of `timer`, then does what a tap on it does.
    void setTimerBtn(Node& button, const std::string& label, const AlertAction& action);

    // "Don't remind me again": today, or while an event lasts. The key is for `countIsToday`.
    void showCheckBox(const Value& key);
    void ActionshowCheckBox(const Value& key);
    /// Nothing without a check box.
    std::optional<bool> isSelected() const;

    /// Ticked keys with the server's time, 0 for those that were cleared again.
    static const Ref<Table>& SaveLocalTime();
    /// The dialogs that `closeAllWin` closes.
    static const Ref<Table>& map_list();

    double WIDTH = 572;
    static constexpr double HEIGHT = 350;
    const int type;
    const int auto_close;
    const int is_show_title;

    int timer = 0;
    int timer_type = 0;
    bool timer_for = true;
    int timer_auto_close = FALSE;
    int pk_status = FALSE;
    std::optional<int> timer_id;
    bool is_lock = false;

    std::optional<std::string> confirm_label, cancel_label;
    AlertAction confirm_callback, cancel_callback, external_close_callback;

    Handle<Node> alert_panel, ok_btn, cancel_btn;
    Handle<Node> alert_txt;
    std::map<int, Handle<Node>> extend_txt_list;
    Handle<EditBox> input_edit;
    Handle<RadioButton> check_box;
    Handle<ScrollView> item_scroll_view;
    std::vector<Ref<BackPackItem>> item_list;

private:
    void findNodes();
    void bindButtons();
    void confirmed();
    /// Does what a button does, once, and closes the dialog.
    void finish(AlertAction& action);
    void showCount(Node& button, const std::string& label);
    void countDown(Node& button, const std::string& label, const AlertAction& action);
    Ref<Node> createText(std::string_view text, int type, double font_size, int colour);
    void linkTapped(const Value& target);
    void moveTextBelowInput();
    void addItem(const ItemCount& item, Point position, bool show_need);
    void addCheckBox(const Value& key, const CheckBoxImages& images, std::string_view caption, int colour,
                     Point position);
    void cleanUp();
};

void publishCommonAlert(Names& names);

}
