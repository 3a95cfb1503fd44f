#pragma once

#include "core/game.h"

namespace quest {

/// What the variable browser lists: the entries of one table of the running program, and the way there.
class VariableList {
public:
    /// Starts at the root of another table; nothing stands for the global table. Answers false for the same
    /// one.
    bool open(const Value& root);
    /// Down into an entry.
    void enter(const Value& key);
    // Each answers whether there was anywhere to go.
    bool toRoot();
    bool toParent();
    /// Goes back and forth between a level and the one above it.
    bool back();

    /// The table that the path leads to. Keys that no longer lead to one are dropped from the path.
    Value table();
    /// The keys of the path, joined by points.
    std::string pathText() const;
    const Value& root() const { return root_; }

    struct Entries {
        std::vector<Value> keys;
        size_t functions = 0;
        size_t tables = 0;
    };
    /// The entries that match: "@table" by kind, "/data_" by how the name begins, "#New" by a field that they
    /// have, anything else by a part of the name.
    Entries entries(std::string_view filter);

private:
    Value root_;
    std::vector<Value> path_;
    Value back_;
};

/// Visits what a table or an object holds.
void eachEntry(const Value& owner, const std::function<void(const Value& key, const Value& value)>& visit);
/// Writes a member of a table or an object.
void assign(const Value& owner, const Value& key, const Value& value);

}
