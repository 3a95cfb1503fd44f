#include "window/publish.h"

#include "window/action_help.h"
#include "window/attributes.h"
#include "window/camp_counts.h"
#include "window/common_alert.h"
#include "window/common_explain_window.h"
#include "window/common_num.h"
#include "window/common_num_bar.h"
#include "window/common_options_list.h"
#include "window/common_scroll_view_layout.h"
#include "window/common_scroll_view_single_layout.h"
#include "window/common_sub_btn_list.h"
#include "window/common_tab_btn.h"
#include "window/countdowns.h"
#include "window/custom_button.h"
#include "window/custom_combox.h"
#include "window/custom_page_view.h"
#include "window/editor_tab.h"
#include "window/empty_icon.h"
#include "window/error_message.h"
#include "window/item_row.h"
#include "window/player_head.h"
#include "window/pop_wait.h"
#include "window/radio_group.h"
#include "window/rich_label.h"
#include "window/rolling_label.h"
#include "window/tab_select_bar.h"
#include "window/ui_template.h"

namespace quest {

void publishWindow(Names& names) {
    publishActionHelp(names);
    publishUITemplate(names);
    publishCommonUI(names);
    publishBaseView(names);
    publishCommonAlert(names);
    publishCommonExplainWindow(names);
    publishErrorMessage(names);
    publishPopWait(names);
    publishLabelparser(names);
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
