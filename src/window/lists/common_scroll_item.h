#pragma once

#include "core/hook.h"
#include "platform/nodes/layout.h"

namespace quest {

class CommonScrollItem;

/// What an item does when it is tapped; lists only pass it on.
using ItemCallback = std::function<void(CommonScrollItem& item)>;

/// What a list shows for one record. A class of items sets the hooks that it needs in its constructor:
///
///     struct MailItem : CommonScrollItem {
///         MailItem() {
///             setData = [this](const Value& mail, bool) { title_->setText(mail["title"].text()); };
///         }
///     };
class CommonScrollItem : public Layout {
public:
    /// Shows the record. An item shows many of them in turn.
    Hook<const Value&, bool /* is_hide_effect */> setData;
    Hook<const ItemCallback&> addCallBack;
    /// Gets what the owner of the list gives to all items.
    Hook<const Value&> setExtendData;
    /// Before the item is hidden or shows another record.
    Hook<> suspendAllActions;

    void clearInfo() { removeFromParent(); }
    virtual void DeleteMe();

    /// The position in the list that the item shows.
    size_t tmp_index = 0;
};

/// A class of items: `ItemClass::of<MailItem>()`, or one that was made while the program runs.
class ItemClass {
public:
    ItemClass() = default;
    ItemClass(Ref<Class> type) : type_(std::move(type)) {}
    template<std::derived_from<CommonScrollItem> Item>
    static ItemClass of() {
        ItemClass result;
        result.construct_ = []() -> Ref<CommonScrollItem> { return make<Item>(); };
        return result;
    }

    Ref<CommonScrollItem> New() const;
    explicit operator bool() const { return construct_ || type_; }
    bool operator==(const ItemClass&) const = default;
    /// Null for a C++ class.
    const Ref<Class>& type() const { return type_; }

private:
    Ref<CommonScrollItem> (*construct_)() = nullptr;
    Ref<Class> type_;
};

template<>
struct Convert<ItemClass> {
    static Value toValue(const ItemClass& item_class) { return item_class.type(); }
    static ItemClass fromValue(const Value& value) { return quest::fromValue<Ref<Class>>(value); }
};

void publishCommonScrollItem(Names& names);

}
