/*
 * Builds the game's message dialogs and carries them from opening to closing. The static makers
 * store the options, call `initParam` and `open`, and only then add text, an input box or items,
 * because these hang on the panel that opening looks up. Taps and the countdown run the callbacks
 * stored in the dialog, and usually close it afterwards. Two tables belong to the current game and
 * not to a dialog: the open dialogs that `closeAllWin` goes through, and the times at which check
 * boxes were ticked. The last function publishes the class, with its fields and both tables, by
 * name.
 */
#include "window/dialogs/common_alert.h"

#include "core/modules.h"
#include "core/timers.h"
#include "core/translation.h"
#include "lookups/item_data.h"
#include "runtime/device/display.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"
#include "services/features.h"
#include "services/game_net.h"
#include "services/time_tool.h"
#include "services/tips_format.h"
#include "window/rich_text/rich_label.h"
#include "window/view/action_help.h"
#include "window/view/object_list.h"

#include <ctime>

namespace quest {

namespace {

// Colours of the palette.
constexpr int MESSAGE = 280, EXTRA_LINE = 188, SUB_TEXT = 86, TYPED = 81;
constexpr int CONFIRM_OUTLINE = 264, CANCEL_OUTLINE = 263, COUNTING_OUTLINE = 84;
constexpr double OUTLINE_WIDTH = 2;

// Places in the panel, and sizes.
/// Of the panel in the dialog.
constexpr double PANEL_LEFT = 16;
// Both plain and rich text wrap at this width. In a panel of 572 it leaves 6 on either side of a
// centred text.
constexpr double TEXT_WIDTH = 560;
constexpr double EXTRA_LINE_LEFT = 20;
constexpr double INPUT_HEIGHT = 105;
// The least distance from the lower edge of the input box to the middle of the message; see
// `moveTextBelowInput`.
constexpr double TEXT_BELOW_INPUT = 22;
constexpr double ITEM_SCALE = 0.9;
constexpr double ITEM_MARGIN = 2;
// Heights of the middle of an icon, counted from the bottom of the scroll view. As that view
// starts 60 below the panel, 98 lies 38 above the panel's lower edge. Icons shown with a name sit
// 22 higher.
constexpr double ITEM_HEIGHT = 98, NAMED_ITEM_HEIGHT = 120;
/// How far the row of items reaches below the panel.
constexpr double ITEMS_BELOW = 60;
// Compared with the number of items, not with the width of the row.
constexpr size_t ITEMS_WITHOUT_SCROLLING = 4;

// Reached through the current game, so a tick outlives the dialog in which it was made.
struct Alerts : Object {
    Ref<Table> open = make<Table>();
    Ref<Table> ticked = make<Table>();
};

// Null for a missing button, for one without a child called "label", and for a child of that name
// that is no `Label`. Callers that can't rule this out have to check.
Handle<Label> labelOf(Node* button) {
    return button ? dynamic_cast<Label*>(button->childByName("label")) : nullptr;
}

void setLabel(Node* button, std::string_view text, int outline) {
    const Handle<Label> label = labelOf(button);
    if (!label) return;
    label->setText(text);
    label->setOutline(PaletteColour(outline).rgba(), OUTLINE_WIDTH);
}

// In the panel's own coordinates, so it fits children of the panel only.
Point middle(const Node& panel) {
    return {panel.contentSize().width / 2, panel.contentSize().height / 2};
}

/// Currencies and the like lie in no bag.
bool isAsset(double item) {
    // An id counts as an asset when the label table has an entry for it. Without the item
    // configuration nothing is an asset.
    const Table* items = config("ItemData");
    return items && !items->get("data_assets_id2label")[Value(item)].isNothing();
}

/// By the calendar of the device.
bool isSameDay(double one, double other) {
    // The year belongs to the comparison because `tm_yday` starts again each year: 1 January has
    // day 0 in every year. Two times a minute apart on either side of midnight are different days.
    const auto dayOf = [](double seconds) {
        const auto time = static_cast<std::time_t>(seconds);
        std::tm day{};
        localtime_r(&time, &day);
        return std::pair(day.tm_year, day.tm_yday);
    };
    return dayOf(one) == dayOf(other);
}

}

// Only stores what opening needs; no node exists yet. The hooks hold a plain `this` because they
// are kept in the dialog itself, and a counted reference there would keep the dialog alive for
// good.
CommonAlert::CommonAlert(const AlertFrame& frame)
    : type(frame.type), auto_close(frame.auto_close), is_show_title(frame.is_show_title) {
    view_tag = frame.view_tag;
    win_type = frame.win_type;
    layout_name = "common/common_alert";
    title_str = frame.title.value_or(TI18N("提示"));
    open_callback = [this] { findNodes(); };
    register_event = [this] { bindButtons(); };
    close_callback = [this] { cleanUp(); };
}

Ref<CommonAlert> CommonAlert::show(const AlertSettings& settings) {
    const AlertOptions& options = settings.options;
    const auto dialog = make<CommonAlert>(AlertFrame{.type = settings.type,
                                                     .title = options.title,
                                                     .view_tag = options.view_tag,
                                                     .win_type = options.win_type});
    // Has to come before `open`, whose last step reads these fields to start the countdown and to
    // lock the cancel button.
    dialog->timer = options.timer;
    dialog->timer_auto_close = options.timer_auto_close;
    dialog->pk_status = options.pk_status;
    dialog->timer_for = options.timer_for;
    dialog->is_lock = options.is_lock;
    dialog->initParam(settings.confirm_label, settings.confirm_callback, settings.cancel_label,
                      settings.cancel_callback, settings.close_callback);
    dialog->open();
    // Opening shows the close button only if there is a close callback. Here it can appear without
    // one, and a tap then just closes the dialog.
    if (settings.show_close_btn) dialog->close_btn->setVisible(true);
    dialog->setTextString(settings.message, settings.font_size, options.off_y);
    if (!options.line.extend_str.empty()) {
        dialog->setExtendTextString(options.line);
    } else {
        // Lines of the list take slots 1, 2, 3 and so on, so that none replaces another. A single
        // line given in `options.line` uses slot 1, and the list is then ignored.
        int slot = 0;
        for (const AlertLine& line : options.extend_list) dialog->setExtendTextString(line, ++slot);
    }
    // The table holds the dialog from here on, until `beginClose` takes it out.
    map_list()->append(dialog);
    return dialog;
}

// Passes `auto_close` on, unlike the other two makers. With a value other than `TRUE` a tap on
// confirm hands over the typed text and leaves the dialog open, so the caller can refuse the text
// and let the player try again.
Ref<CommonAlert> CommonAlert::showInputApply(const InputAlertSettings& settings) {
    const InputAlertOptions& options = settings.options;
    const auto dialog =
        make<CommonAlert>(AlertFrame{.type = settings.type, .auto_close = settings.auto_close});
    dialog->timer = options.timer;
    dialog->timer_type = options.timer_type;
    dialog->timer_auto_close = options.timer_auto_close;
    dialog->timer_for = options.timer_for;
    dialog->initParam(settings.confirm_label, settings.confirm_callback, settings.cancel_label,
                      settings.cancel_callback, settings.close_callback);
    dialog->open();
    // The offsets in the options move the box here, not the message.
    dialog->createInputContainer({.placeholder = settings.placeholder,
                                  .size = settings.box_size,
                                  .max_length = settings.max_length,
                                  .text = options.desc,
                                  .off_y = options.off_y.value_or(0),
                                  .off_x = options.off_x,
                                  .small_font = settings.small_font});
    if (!settings.message.empty()) {
        dialog->setTextString(settings.message, settings.font_size);
        // An offset given by the caller, even 0, leaves the message in the middle of the panel.
        // Only with no offset at all is it moved under the box.
        if (!options.off_y) dialog->moveTextBelowInput();
    }
    map_list()->append(dialog);
    return dialog;
}

// The dialog isn't appended to `map_list`, which is why `closeAllWin` passes it by.
Ref<CommonAlert> CommonAlert::showItemApply(const ItemAlertSettings& settings) {
    const ItemAlertOptions& options = settings.options;
    const auto dialog = make<CommonAlert>(AlertFrame{.type = settings.type,
                                                     .title = settings.title,
                                                     .view_tag = settings.view_tag,
                                                     .win_type = options.win_type});
    // The other countdown fields keep their defaults: the count runs on the confirm button, locks
    // it meanwhile, and at the end unlocks it without confirming.
    dialog->timer = options.timer;
    dialog->initParam(settings.confirm_label, settings.confirm_callback, settings.cancel_label,
                      settings.cancel_callback, settings.close_callback);
    dialog->open();
    dialog->showItemList(settings.items, options.show_need, settings.spacing);
    if (settings.show_close_btn) dialog->close_btn->setVisible(true);
    // Anchored at its top edge, so a longer text grows downwards from `options.y`. It isn't kept
    // in `alert_txt`, so a later `setTextString` leaves it in place.
    if (!settings.sub_text.empty())
        createLabel({.font_size = 24,
                     .text_colour = SUB_TEXT,
                     .x = middle(*dialog->alert_panel).x,
                     .y = options.y,
                     .text = settings.sub_text,
                     .parent = dialog->alert_panel.get(),
                     .anchor = {0.5, 1}});
    if (!settings.message.empty()) dialog->setTextString(settings.message, settings.font_size, options.off_y);
    return dialog;
}

// A missing confirm label gets the default word, while a missing cancel label stays empty: that is
// the sign for `openCallBack` to hide the cancel button. Call it before `open`, since `findNodes`
// already looks at the close callback to decide on the close button.
void CommonAlert::initParam(std::optional<std::string> confirm_label, AlertAction confirm_callback,
                            std::optional<std::string> cancel_label, AlertAction cancel_callback,
                            AlertAction external_close_callback) {
    this->confirm_label = confirm_label.value_or(TI18N("確定"));
    this->confirm_callback = std::move(confirm_callback);
    this->cancel_label = std::move(cancel_label);
    this->cancel_callback = std::move(cancel_callback);
    this->external_close_callback = std::move(external_close_callback);
}

void CommonAlert::open(Args arguments) {
    BaseView::open(arguments);
    // If the base class produced no window, there are no buttons to label and nothing to put in
    // order.
    if (!root_wnd) return;
    openCallBack();
    setCommonUIZOrder(root_wnd.get());
}

void CommonAlert::findNodes() {
    if (!root_wnd) return;
    part("background_panel").setScale(display().getMaxScale());
    main_panel = getChildByName("main_panel");
    ActionHelp::itemScaleAction(main_panel.get());
    alert_panel = getChildByName("main_panel/main_container");
    alert_panel->setTouchEnabled(true);
    // Replaces the default of 572 by the width in the layout. The confirm button and the check
    // boxes are placed by it, so they need `findNodes` to have run.
    WIDTH = alert_panel->contentSize().width;
    part("main_panel/title_container").setVisible(is_show_title == TRUE);
    title_label = getChildByName<Label>("main_panel/title_container/title_label");
    changeTitleName(title_str);
    ok_btn = getChildByName("main_panel/ok_btn");
    cancel_btn = getChildByName("main_panel/cancel_btn");
    close_btn = getChildByName("main_panel/close_btn");
    close_btn->setVisible(static_cast<bool>(external_close_callback));
}

// Cancel and close share `finish`, each with its own callback. Confirm has a method of its own
// because it may hand over typed text and may leave the dialog open.
void CommonAlert::bindButtons() {
    registerButtonEventListener(ok_btn.get(), whileAlive(this, [this](auto&&...) { confirmed(); }),
                                {.animation = true});
    registerButtonEventListener(cancel_btn.get(),
                                whileAlive(this, [this](auto&&...) { finish(cancel_callback); }),
                                {.animation = true});
    registerButtonEventListener(close_btn.get(),
                                whileAlive(this, [this](auto&&...) { finish(external_close_callback); }),
                                {.sound = REGISTER_BUTTON_SOUND_CLOSED_TYPY});
}

void CommonAlert::confirmed() {
    // The callback may drop the last other reference to the dialog, and fields are still read
    // after it.
    const Ref<CommonAlert> self = this;
    // Runs a copy, so a callback that sets `confirm_callback` anew doesn't destroy the function
    // while it is running. With an input box the argument is the typed text, otherwise the dialog.
    if (const AlertAction action = confirm_callback)
        action({input_edit ? Value(input_edit->text()) : Value(self)});
    // A dialog that stays open also keeps its callback, and can be confirmed again.
    if (auto_close != TRUE) return;
    confirm_callback = nullptr;
    // The callback may have closed the dialog already.
    if (root_wnd) close();
}

void CommonAlert::finish(AlertAction& action) {
    const Ref<CommonAlert> self = this;
    // The field is emptied before the call. If the callback leads back here, or a second tap
    // arrives, there is nothing left to run a second time.
    if (const AlertAction last = std::exchange(action, nullptr)) last({self});
    if (root_wnd) close();
}

void CommonAlert::openCallBack() {
    if (!root_wnd) return;
    // Covers a dialog that was opened without `initParam`.
    if (!confirm_label) confirm_label = TI18N("確定");
    setLabel(ok_btn.get(), *confirm_label, CONFIRM_OUTLINE);
    cancel_btn->setVisible(cancel_label.has_value());
    if (cancel_label) setLabel(cancel_btn.get(), *cancel_label, CANCEL_OUTLINE);
    // `timer_for` picks the button that counts: confirm if true, cancel if false. Without a cancel
    // label the second call gets an empty text, and `setTimerBtn` then starts no countdown.
    if (timer > 0 && timer_for) setTimerBtn(*ok_btn, *confirm_label, confirm_callback);
    if (timer > 0 && !timer_for) setTimerBtn(*cancel_btn, cancel_label.value_or(""), cancel_callback);
    // A lone confirm button goes to the middle. It is a child of the main panel and not of the
    // container, so the container's left edge is added: 572 / 2 + 16 = 302. The return also skips
    // the lock, which concerns the cancel button only.
    if (!cancel_label) return ok_btn->setPosition({WIDTH / 2 + PANEL_LEFT, ok_btn->position().y});
    if (!is_lock) return;
    // A locked cancel button stays visible but loses its outline and takes no touches.
    labelOf(cancel_btn.get())->setOutline({}, 0);
    cancel_btn->setTouchEnabled(false);
    setChildUnEnabled(true, cancel_btn.get());
}

// Needs a label on the button and a text to go with the number; otherwise nothing starts. The tick
// keeps its own copies of `label` and `action`, so replacing the dialog's callback later doesn't
// change what happens at the end of the count.
void CommonAlert::setTimerBtn(Node& button, const std::string& label, const AlertAction& action) {
    if (label.empty() || !labelOf(&button)) return;
    showCount(button, label);
    // With `pk_status` at `FALSE` the button can't be tapped until the count is over. Otherwise it
    // counts but can be tapped early.
    if (timer > 0 && pk_status == FALSE) {
        setChildUnEnabled(true, &button);
        button.setTouchEnabled(false);
        labelOf(&button)->setOutline(PaletteColour(COUNTING_OUTLINE).rgba(), OUTLINE_WIDTH);
    }
    // The button is held by a handle and checked at each tick, as it may go before the countdown
    // ends.
    const auto tick = whileAlive(this, [this, button = Handle(&button), label, action] {
        if (button) countDown(*button, label, action);
    });
    // A dialog has one `timer` and so one countdown. Two tickets at once would both lower it, and
    // the numbers would run too fast.
    if (timer_id) GlobalTimeTicket::getInstance().remove(*timer_id);
    timer_id = GlobalTimeTicket::getInstance().add(tick, 1, timer);
}

// With type 0 the number follows the label, as in "OK(5)". With any other type the time stands
// alone, and the label returns when the count ends. The button must have a label node, which
// `setTimerBtn` has checked.
void CommonAlert::showCount(Node& button, const std::string& label) {
    labelOf(&button)->setText(timer_type == 0 ? tipsFormat("%s(%s)", {label, timer})
                                              : TimeTool::GetTimeMS(timer));
}

void CommonAlert::countDown(Node& button, const std::string& label, const AlertAction& action) {
    // From 3 the button shows 3 at once, 2 after the first tick and 1 after the second. The third
    // tick falls through to the end, so the count takes as many ticks as `timer` had seconds.
    if (timer > 1) {
        --timer;
        return showCount(button, label);
    }
    setChildUnEnabled(false, &button);
    button.setTouchEnabled(true);
    // Puts the bare label back in place of the one with the number.
    setLabel(&button, label, CONFIRM_OUTLINE);
    // Unless `timer_auto_close` is `TRUE`, the countdown ends with the button unlocked and the
    // choice left to the player.
    if (timer_auto_close != TRUE) return;
    const Ref<CommonAlert> self = this;
    // Called with no arguments, whereas a tap passes the dialog or the typed text. A callback used
    // with automatic closing must not count on them.
    if (action) action({});
    if (root_wnd) close();
}

// Also runs for item dialogs, which were never in the table. The argument is not used; the base
// class gets an empty one whatever the caller passed.
void CommonAlert::beginClose(std::optional<bool>) {
    removeObject(map_list(), *this);
    BaseView::beginClose(std::nullopt);
}

void CommonAlert::cleanUp() {
    // During a restart of the game neither the timer nor the icons are touched.
    if (Game::current().names.get("_is_game_restart")) return;
    // Stops a countdown that a tap has cut short.
    if (timer_id) GlobalTimeTicket::getInstance().remove(*timer_id);
    // Clearing the list would only drop references, so each icon is told to end itself first.
    for (const Ref<BackPackItem>& item : item_list) item->DeleteMe();
    item_list.clear();
}

// Builds a new node each time instead of changing the old one. `type` decides between plain and
// rich text, and only rich text gets a handler for links. `off_y` counts upwards from the middle
// of the panel.
void CommonAlert::setTextString(std::string_view text, double font_size, double off_y) {
    if (!alert_panel) return;
    doRemoveFromParent(alert_txt.get());
    const Ref<Node> shown = createText(text, type, font_size, MESSAGE);
    if (auto* label = dynamic_cast<Label*>(shown.get())) label->setAlignment(HorizontalAlign::CENTRE);
    if (auto* label = dynamic_cast<RichLabel*>(shown.get()))
        label->addTouchLinkListener(
            whileAlive(this, [this](std::string_view, const Value& target, RichLabel&, Point, bool is_tap) {
                if (is_tap) linkTapped(target);
            }));
    shown->setAnchor({0.5, 0.5});
    shown->setPosition(middle(*alert_panel) + Point{0, off_y});
    alert_txt = shown;
}

// Any type other than `common` gives rich text. The node comes back already added to the panel, so
// the caller has only to align and place it.
Ref<Node> CommonAlert::createText(std::string_view text, int type, double font_size, int colour) {
    Ref<Node> shown;
    if (type == AlertText::common) {
        const auto label =
            createLabel({.font_size = font_size, .text_colour = colour, .text = std::string(text)});
        label->setMaxWidth(TEXT_WIDTH);
        shown = label;
    } else {
        const auto label = createRichLabel(
            {.font_size = font_size, .colour = colour, .line_spacing = 5, .max_width = TEXT_WIDTH});
        label->setString(text);
        shown = label;
    }
    alert_panel->addChild(shown);
    return shown;
}

void CommonAlert::setExtendTextString(const AlertLine& line, int slot) {
    if (!alert_panel) return;
    // A slot used for the first time gets an empty handle here, and there is nothing to remove.
    doRemoveFromParent(extend_txt_list[slot].get());
    const Ref<Node> shown = createText(line.extend_str, line.extend_type, line.extend_size, EXTRA_LINE);
    if (auto* label = dynamic_cast<Label*>(shown.get())) label->setAlignment(line.extend_aligment);
    // The offset counts from the middle of the panel and not from the message or the line before.
    // Lines in different slots need different offsets, or they cover each other.
    const Point centre = middle(*alert_panel) + Point{0, line.extend_offy};
    if (line.extend_aligment == HorizontalAlign::LEFT) {
        // With the anchor on its left edge the line starts 20 from the panel's side, however long
        // it is.
        shown->setAnchor({0, 0.5});
        shown->setPosition({EXTRA_LINE_LEFT, centre.y});
    } else if (line.extend_aligment == HorizontalAlign::CENTRE) {
        shown->setAnchor({0.5, 0.5});
        shown->setPosition(centre);
    }
    extend_txt_list[slot] = shown;
}

// Links with another target do nothing. This one opens the privilege page and then ends the dialog
// as a tap on cancel would, callback included.
void CommonAlert::linkTapped(const Value& target) {
    if (!target.isText("privilege")) return;
    VipController::getInstance().openVipMainWindow(true, VIPTABCONST::PRIVILEGE);
    finish(cancel_callback);
}

void CommonAlert::createInputContainer(const InputBox& settings) {
    // A second call changes nothing, so text already typed isn't lost.
    if (input_edit || !alert_panel) return;
    const Point place = {middle(*alert_panel).x + settings.off_x, INPUT_HEIGHT + settings.off_y};
    const auto box = createEditBox({.parent = alert_panel.get(),
                                    .background = PathTool::getResFrame("common", "common_1021"),
                                    .size = settings.size,
                                    .font_colour = TYPED,
                                    .font_size = settings.small_font ? 22.0 : 25.0,
                                    .placeholder_size = 25,
                                    .placeholder = settings.placeholder,
                                    .position = place,
                                    .max_length = settings.max_length,
                                    .load_type = LOADTEXT_TYPE_PLIST});
    box->setAnchor({0.5, 0.5});
    // Without a text the box stays empty and can show its placeholder.
    if (settings.text) box->setText(*settings.text);
    // From now on `confirmed` passes the typed text instead of the dialog.
    input_edit = box;
}

// Needs both the box and the message. Take a box 40 high with its middle at 105, so its lower edge
// is at 85. A message 30 high has its middle put at 85 - 22 = 63. One 60 high uses its half
// height, 85 - 30 = 55, and its top just touches the box.
void CommonAlert::moveTextBelowInput() {
    const double below = input_edit->boundingBox().y;
    const double half = alert_txt->contentSize().height / 2;
    alert_txt->setPosition({alert_txt->position().x, below - std::max(TEXT_BELOW_INPUT, half)});
}

void CommonAlert::showItemList(const std::vector<ItemCount>& items, bool show_need, double spacing) {
    if (items.empty() || !alert_panel) return;
    const Size panel = alert_panel->contentSize();
    const double width = BackPackItem::Width * ITEM_SCALE;
    // There is one gap fewer than there are items. The subtraction is unsigned and relies on the
    // check for an empty list above.
    const double row = items.size() * width + (items.size() - 1) * spacing;
    const bool fits = row <= panel.width;
    const double height = panel.height + ITEMS_BELOW;
    if (!item_scroll_view)
        item_scroll_view = createScrollView(panel.width, height, 0, -ITEMS_BELOW, alert_panel.get(),
                                            ScrollViewDir::horizontal);
    item_scroll_view->setInnerSize({fits ? panel.width : row + ITEM_MARGIN, height});
    item_scroll_view->setTouchEnabled(items.size() > ITEMS_WITHOUT_SCROLLING);
    // Were an icon 100 wide with gaps of 40, three would take 380. In a panel of 572 they start at
    // 96, so the first middle is at 146. Five take 660 and don't fit: the inner width becomes 662,
    // and the first middle is at 2 + 50 = 52.
    Point place = {(fits ? (panel.width - row) / 2 : ITEM_MARGIN) + width / 2,
                   show_need ? NAMED_ITEM_HEIGHT : ITEM_HEIGHT};
    for (const ItemCount& item : items) {
        addItem(item, place, show_need);
        place.x += width + spacing;
    }
}

void CommonAlert::addItem(const ItemCount& item, Point position, bool show_need) {
    const ItemRow record = itemRow(item.id);
    // An id without a record adds no icon, but the caller still moves on to the next place.
    if (!record) return;
    const Ref<BackPackItem> icon = BackPackItem::New(true, true);
    icon->setAnchor({0.5, 0.5});
    icon->setScale(ITEM_SCALE);
    icon->setPosition(position);
    item_scroll_view->content().addChild(icon);
    // Kept so that `cleanUp` can end the icon.
    item_list.push_back(icon);
    icon->setBaseData(item.id, item.count);
    icon->setDefaultTip();
    if (!show_need) return;
    // The number owned is looked up in the bag, where assets would not be found.
    if (!isAsset(item.id))
        icon->setNeedNum(item.count, BackpackModel::getInstance().getBackPackItemNumByBid(item.id));
    const auto& colours = BackPackConst::quality_color_id;
    // Keeps the index inside the colour table. With six colours, a quality of 9 takes the last one
    // and -1 the first.
    const auto quality = std::clamp<int64_t>(record.quality(), 0, colours.size() - 1);
    icon->setExtendDesc(true, record.name(), colours[quality]);
}

void CommonAlert::showCheckBox(const Value& key) {
    addCheckBox(key, PathTool::getCheckBoxRes(), untranslated("今日不再提示"), 64, {WIDTH / 2 - 104, 12});
}

// Differs from `showCheckBox` in pictures, caption, colour and place. The tick is saved in the
// same way, as a time, so how long it holds is decided by whoever reads it.
void CommonAlert::ActionshowCheckBox(const Value& key) {
    addCheckBox(key, {PathTool::getCommonRes("gouxuan1"), PathTool::getCommonRes("gouxuan")},
                untranslated("活動期間不再提示"), 25, {WIDTH / 2, 12});
}

void CommonAlert::addCheckBox(const Value& key, const CheckBoxImages& images, std::string_view caption,
                              int colour, Point position) {
    if (!alert_panel) return;
    const auto box = make<RadioButton>(RadioButtonOptions{
        .parent = alert_panel.get(), .label = std::string(caption), .gap = 0, .font_size = 20});
    box->setBackground(images.unticked);
    box->setSelectIcon(images.ticked);
    box->setTitleColor(PaletteColour(colour).rgba());
    box->setAnchor({0.5, 0});
    box->setPosition(position);
    // The tick is saved at the tap, not when the dialog closes, so it counts even if the player
    // then cancels. The handler belongs to the box and holds only a handle to it; a counted
    // reference would be a cycle.
    handleTouchEnded(box.get(), [box = Handle(box.get()), key] {
        box->setSelected(!box->isSelected());
        SaveLocalTime()->set(key, box->isSelected() ? GameNet::getInstance().getTime() : 0);
    });
    check_box = box;
}

// Tells a dialog without a check box (empty) from one whose box isn't ticked (false).
std::optional<bool> CommonAlert::isSelected() const {
    return check_box ? std::optional(check_box->isSelected()) : std::nullopt;
}

void CommonAlert::closeAllWin() {
    // Goes through a copy, because closing a dialog takes it out of `map_list` while the loop
    // runs. The copy also keeps the dialogs alive until the loop is done.
    for (const auto& dialog : fromValue<std::vector<Ref<CommonAlert>>>(map_list())) dialog->close();
    map_list()->clear();
}

bool CommonAlert::countIsToday(const Value& key) {
    const double time = SaveLocalTime()->get(key).number();
    // A box that was cleared again has left a 0, which the first test turns down. Both times come
    // from the server, but the device's calendar decides where a day ends.
    return time > 0 && isSameDay(time, GameNet::getInstance().getTime());
}

// The table is changed in place and never replaced, so the one published by name stays the one the
// dialogs use.
const Ref<Table>& CommonAlert::map_list() {
    return Game::current().the<Alerts>().open;
}
const Ref<Table>& CommonAlert::SaveLocalTime() {
    return Game::current().the<Alerts>().ticked;
}

// `WIDTH` exists twice: on the class as the fixed default, and on a dialog as the width measured
// at opening. The three `const` members are published through getters, the plain ones directly as
// fields.
void publishCommonAlert(Names& names) {
    auto type = names.type<CommonAlert, BaseView>("CommonAlert");
    type.constructor<const AlertFrame&>()
        .value("type", Table::record({{"common", AlertText::common}, {"rich", AlertText::rich}}))
        .value("WIDTH", 572)
        .value("HEIGHT", CommonAlert::HEIGHT)
        .value("map_list", CommonAlert::map_list())
        .value("SaveLocalTime", CommonAlert::SaveLocalTime())
        .method("show", CommonAlert::show)
        .method("showInputApply", CommonAlert::showInputApply)
        .method("showItemApply", CommonAlert::showItemApply)
        .method("closeAllWin", CommonAlert::closeAllWin)
        .method("countIsToday", CommonAlert::countIsToday);
    type.property("type", [](CommonAlert& alert) { return alert.type; })
        .property("auto_close", [](CommonAlert& alert) { return alert.auto_close; })
        .property("is_show_title", [](CommonAlert& alert) { return alert.is_show_title; })
        .field("title", &CommonAlert::title_str)
        .field("WIDTH", &CommonAlert::WIDTH)
        .field("timer", &CommonAlert::timer)
        .field("timer_type", &CommonAlert::timer_type)
        .field("timer_for", &CommonAlert::timer_for)
        .field("timer_auto_close", &CommonAlert::timer_auto_close)
        .field("pk_status", &CommonAlert::pk_status)
        .field("timer_id", &CommonAlert::timer_id)
        .field("is_lock", &CommonAlert::is_lock)
        .field("confirm_label", &CommonAlert::confirm_label)
        .field("confirm_callback", &CommonAlert::confirm_callback)
        .field("cancel_label", &CommonAlert::cancel_label)
        .field("cancel_callback", &CommonAlert::cancel_callback)
        .field("external_close_callback", &CommonAlert::external_close_callback)
        .field("alert_panel", &CommonAlert::alert_panel)
        .field("ok_btn", &CommonAlert::ok_btn)
        .field("cancel_btn", &CommonAlert::cancel_btn)
        .field("alert_txt", &CommonAlert::alert_txt)
        .property("extend_txt_list",
                  [](CommonAlert& alert) {
                      // Built anew at each reading, so changes to this table don't reach the
                      // dialog.
                      const auto list = make<Table>();
                      for (const auto& [slot, line] : alert.extend_txt_list) list->set(slot, line);
                      return list;
                  })
        .field("input_edit", &CommonAlert::input_edit)
        .field("check_box", &CommonAlert::check_box)
        .field("item_scroll_view", &CommonAlert::item_scroll_view)
        .field("item_list", &CommonAlert::item_list);
    // A pointer to a method doesn't carry its default arguments. Methods that have them are
    // wrapped, and the wrappers repeat the values of the header: 24 and 0 for text, 40 for
    // spacing. Keep both places the same.
    type.method("initParam", &CommonAlert::initParam)
        .method("openCallBack", &CommonAlert::openCallBack)
        .method("setTextString",
                [](CommonAlert& alert, std::string_view text, std::optional<double> font_size,
                   std::optional<double> off_y) {
                    alert.setTextString(text, font_size.value_or(24), off_y.value_or(0));
                })
        .method("setExtendTextString",
                [](CommonAlert& alert, Args arguments) {
                    // The slot is the sixth argument, behind those that make up the line; without
                    // it, slot 1 is used.
                    const Value& slot = arguments[5];
                    alert.setExtendTextString(Convert<AlertLine>::fromPositions(arguments),
                                              static_cast<int>(slot.integer(1)));
                })
        .method("setTimerBtn",
                [](CommonAlert& alert, Node& button, std::optional<std::string> label, AlertAction action) {
                    // Without a label the text is empty, and `setTimerBtn` does nothing.
                    alert.setTimerBtn(button, label.value_or(""), action);
                })
        .method(
            "showItemList",
            [](CommonAlert& alert, const std::vector<ItemCount>& items, bool show_need,
               std::optional<double> spacing) { alert.showItemList(items, show_need, spacing.value_or(40)); })
        .method("createInputContainer", &CommonAlert::createInputContainer)
        .method("showCheckBox", &CommonAlert::showCheckBox)
        .method("ActionshowCheckBox", &CommonAlert::ActionshowCheckBox)
        .method("isSelected", &CommonAlert::isSelected);
}

}
