#pragma once

#include "data/proof/curves.h"
#include "data/proof/outline.h"

#include <set>

namespace quest::test {

/// Holds design data against the references, and collects what is wrong with either.
class Proof {
public:
    void readReferences(std::istream& lines, const std::string& file);
    /// What the rows of a module say. It goes by its name, such as "item_data".
    void prove(const std::string& module);
    /// That none of its rows is lost.
    void count(const std::string& module);
    /// All faults, with the lines about the proved modules that no row has needed. Whether a line about any
    /// module is needed shows only when all of them were proved.
    std::vector<std::string> conclude(bool were_all_proved);

private:
    /// A value, and what stands around it.
    struct Place {
        const Place* outer; // null for a whole table
        Value key;
        Value value;
        const std::string& path;

        /// The keys that lead here from the table, such as "3/award/1".
        std::string row() const;
        /// The member beside this one.
        Value sibling(std::string_view field) const { return outer->value[field]; }
    };
    using Curve = std::vector<CurvePoint>;

    void proveTable(const std::string& path, const Value& table);
    void walk(const Place& place, bool is_explained);
    void hold(Claim& claim, const Place& place);
    void holdMarkup(const Place& place);
    void addToCurve(Claim& claim, const Place& place);
    void holdCurves();
    void holdKeys(const Outline& outline);
    void holdRows(const Outline& outline);
    void holdRuns(const Outline& outline);
    void holdCount(Claim& claim, size_t count, bool is_needed);
    void report(Claim& claim, const std::string& row, const std::string& fault);
    void reportUnexplained(const Place& place);

    Claims claims_;
    std::string table_; // that is being proved
    std::map<std::pair<Claim*, std::string>, Curve> curves_;
    std::set<std::string> spaces_;
    std::set<std::string> unexplained_;
    std::vector<std::string> faults_;
};

}
