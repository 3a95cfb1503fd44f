#pragma once

#include "value/table.h"

#include <algorithm>
#include <string>

namespace quest {

/// The name of a field as a template argument.
template<size_t SIZE>
struct FieldName {
    consteval FieldName(const char (&name)[SIZE]) { std::copy_n(name, SIZE, text); }
    std::string_view view() const { return {text, SIZE - 1}; }
    char text[SIZE];
};

/// A typed view on one row of design data. It reads the shared row itself, so an edit reaches every reader.
/// A table lists the fields that code reads, a line each:
///     struct AvatarRow : Row {
///         using Row::Row;
///         int64_t base_id() const { return integer<"base_id">(); }
///     };
class Row {
public:
    Row() = default;
    /// A missing row reads as a row without fields.
    explicit Row(const Value& row) : row_(row.table()) {}

    explicit operator bool() const { return static_cast<bool>(row_); }
    const Ref<Table>& table() const { return row_; }

    /// Each answers the fallback for a field that is missing or of another type.
    template<FieldName NAME>
    const Value& get() const {
        static constinit Keys::Hint hint; // rows of one table have their fields in the same places
        return row_ ? row_->get(NAME.view(), hint) : nothing();
    }
    template<FieldName NAME>
    double number(double fallback = 0) const {
        return get<NAME>().number(fallback);
    }
    template<FieldName NAME>
    int64_t integer(int64_t fallback = 0) const {
        return get<NAME>().integer(fallback);
    }
    template<FieldName NAME>
    std::string_view text() const {
        return get<NAME>().text();
    }
    template<FieldName NAME>
    const Table* list() const {
        return get<NAME>().table();
    }
    /// Yes and no are the numbers 1 and 0.
    template<FieldName NAME>
    bool flag() const {
        return number<NAME>() == 1;
    }

private:
    static const Value& nothing() {
        static const Value NOTHING;
        return NOTHING;
    }

    Ref<Table> row_;
};

}
