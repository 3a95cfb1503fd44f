/*
 * Creates list items from either kind of ItemClass, compiled in or made at run time, and publishes
 * the item's hooks so that published classes can supply them too.
 */
#include "window/lists/common_scroll_item.h"

namespace quest {

void CommonScrollItem::DeleteMe() {
    removeAllChildren();
    removeFromParent();
}

// Needs a class that is set; an empty ItemClass has nothing to construct. The cast is checked
// because a run-time class can produce any object.
Ref<CommonScrollItem> ItemClass::New() const {
    if (construct_) return construct_();
    const Ref<Object> made = type_->New({});
    const Ref<CommonScrollItem> item = dynamic_cast<CommonScrollItem*>(made.get());
    if (!item) error("a class of items has to derive from CommonScrollItem");
    return item;
}

void publishCommonScrollItem(Names& names) {
    auto type = names.type<CommonScrollItem, Layout>("CommonScrollItem");
    publishHook(type, "setData", &CommonScrollItem::setData);
    publishHook(type, "addCallBack", &CommonScrollItem::addCallBack);
    publishHook(type, "setExtendData", &CommonScrollItem::setExtendData);
    publishHook(type, "suspendAllActions", &CommonScrollItem::suspendAllActions);
    type.constructor<>()
        .field("tmp_index", &CommonScrollItem::tmp_index)
        .method("clearInfo", &CommonScrollItem::clearInfo)
        .method("DeleteMe", &CommonScrollItem::DeleteMe);
}

}
