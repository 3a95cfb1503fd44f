#pragma once

#include "core/convert.h"

namespace quest {

/// A list that C++ fills by type and that is a table by name, so that both sides change the same one. A
/// published `std::vector` reads as a copy.
template<class T>
class SharedList {
public:
    SharedList() = default;
    SharedList(std::initializer_list<T> items) {
        for (const T& item : items) push_back(item);
    }

    void push_back(const T& item) { table_->append(toValue(item)); }
    size_t size() const { return table_->length(); }
    bool empty() const { return size() == 0; }
    /// As they are now.
    std::vector<T> items() const { return fromValue<std::vector<T>>(table_); }

private:
    friend struct Convert<SharedList>;

    Ref<Table> table_ = make<Table>();
};

template<class T>
struct Convert<SharedList<T>> {
    static Value toValue(const SharedList<T>& list) { return list.table_; }
    static SharedList<T> fromValue(const Value& value) {
        SharedList<T> list;
        if (const auto table = quest::fromValue<Ref<Table>>(value)) list.table_ = table;
        return list;
    }
};

}
