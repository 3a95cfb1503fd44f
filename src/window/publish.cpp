/*
 * Makes the window layer known by name, by passing one registry of names through a row of
 * publishing functions, one after another. The function keeps no state and returns nothing, so its
 * effect is what those calls leave in the registry. The two rich text calls show the pattern: one
 * sets a plain table that holds a function, the other adds a type with its methods and a function
 * that creates it.
 */
#include "window/publish.h"

#include "window/dialogs/common_alert.h"
#include "window/dialogs/common_explain_window.h"
#include "window/dialogs/common_options_list.h"
#include "window/dialogs/error_message.h"
#include "window/dialogs/pop_wait.h"
#include "window/lists/common_scroll_view_layout.h"
#include "window/lists/common_scroll_view_single_layout.h"
#include "window/lists/custom_page_view.h"
#include "window/lists/empty_icon.h"
#include "window/lists/item_row.h"
#include "window/rich_text/rich_label.h"
#include "window/tabs/common_sub_btn_list.h"
#include "window/tabs/common_tab_btn.h"
#include "window/tabs/editor_tab.h"
#include "window/tabs/radio_group.h"
#include "window/tabs/tab_select_bar.h"
#include "window/view/action_help.h"
#include "window/view/ui_template.h"
#include "window/widgets/attributes.h"
#include "window/widgets/camp_counts.h"
#include "window/widgets/common_num.h"
#include "window/widgets/common_num_bar.h"
#include "window/widgets/countdowns.h"
#include "window/widgets/custom_button.h"
#include "window/widgets/custom_combox.h"
#include "window/widgets/player_head.h"
#include "window/widgets/rolling_label.h"

namespace quest {

// The registry is taken by reference and must be the one that later lookups use.
void publishWindow(Names& names) {
    publishActionHelp(names);
    publishUITemplate(names);
    publishCommonUI(names);
    publishBaseView(names);
    publishCommonAlert(names);
    publishCommonExplainWindow(names);
    publishErrorMessage(names);
    publishPopWait(names);
    // Adds the bare parser as the table `labelparser`, for those who want the elements without a
    // label.
    publishLabelparser(names);
    // Registers the type on top of Node.
    publishRichLabel(names);
    publishCommonNum(names);
    publishRadioButton(names);
    publishRadioGroup(names);
    publishScrollList(names);
    publishCommonScrollItem(names);
    publishCommonScrollViewLayout(names);
    publishCommonScrollViewSingleLayout(names);
    publishCustomCombox(names);
    publishCustomPageView(names);
    publishCustomButton(names);
    publishTabSelectBtn(names);
    publishTabSelectBar(names);
    publishCommonTabBtn(names);
    publishCommonSubBtnList(names);
    publishEditorTab(names);
    publishNumerickeyboard(names);
    publishCommonNumBar(names);
    publishPlayerHead(names);
    publishCommonOptionsList(names);
    publishItemRow(names);
    publishAttributes(names);
    publishCountdowns(names);
    publishRollingLabel(names);
    publishEmptyIcon(names);
    publishCampCounts(names);
}

}
