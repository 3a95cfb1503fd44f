#include "window/publish.h"

#include "window/common_num.h"
#include "window/common_scroll_view_layout.h"
#include "window/common_scroll_view_single_layout.h"
#include "window/custom_combox.h"
#include "window/custom_page_view.h"
#include "window/radio_group.h"
#include "window/rich_label.h"

namespace quest {

void publishWindow(Names& names) {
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
}

}
