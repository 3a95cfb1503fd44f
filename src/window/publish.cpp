#include "window/publish.h"

#include "window/common_num.h"
#include "window/rich_label.h"

namespace quest {

void publishWindow(Names& names) {
    publishLabelparser(names);
    publishRichLabel(names);
    publishCommonNum(names);
}

}
