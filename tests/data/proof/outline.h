#pragma once

#include "value/value.h"

#include <map>
#include <set>
#include <vector>

namespace quest::test {

/// The keys under which the lines of a file write the rows of one table. Once it is loaded, a group of rows
/// can't be told from a row that is a list.
class Outline {
public:
    /// What its `_length` says.
    std::optional<size_t> declared;

    /// A row that is written again counts once.
    void addRow(const std::vector<Value>& keys);

    /// Of a table in groups, these are the outermost groups.
    size_t keys() const { return rows_by_key_.size(); }
    size_t rows() const { return rows_.size(); }
    /// One group alone, or several of different sizes: comparing them would not show that one has lost a row.
    bool hasUnmatchedGroups() const;
    /// What is missing from runs, such as "45", "2/5-10" or "2_45". The numbers of a table or of a group are
    /// a run if they fill more than half of the range from their lowest to their highest.
    std::vector<std::string> holes() const;

private:
    void addToRun(const std::string& group, const Value& key);

    std::set<std::string> rows_;
    std::map<std::string, size_t> rows_by_key_;
    std::map<std::string, std::set<int64_t>> numbers_; // by what stands before them in the name of a row
};

/// By the paths of their tables. What stands in no table goes by the name of the namespace.
using Outlines = std::map<std::string, Outline>;

Outlines readOutlines(const std::string& space, std::string_view text);

}
