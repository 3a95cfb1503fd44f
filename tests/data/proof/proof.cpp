/*
 * Checks loaded modules and their text against claims read from reference lines, and gathers what
 * is wrong as texts in faults_. prove walks down each table, holding the claims about every path
 * it meets; claims that compare rows first collect points, which are judged once the table is
 * done. count works on the outlines of the text instead and handles the claims about keys, rows
 * and holes. Both mark the claims and exceptions they needed, so conclude must come after them to
 * tell which were superfluous. table_ names the current table in faults and has to be set before
 * anything is held.
 */
#include "data/proof/proof.h"

#include "core/data.h"
#include "data/fixture.h"
#include "data/proof/markup.h"

#include <algorithm>

namespace quest::test {

namespace {

bool isPairOrTriple(const Value& value) {
    const size_t size = value.table() ? value.table()->size() : 0;
    return value[1].isNumber() && value[2].isNumber() && (size == 2 || (size == 3 && value[3].isNumber()));
}

bool isLink(const Value& field) {
    return field.isText("next_id") || field.isText("pre_id") || field.isText("link_id") ||
           field.isText("limit_id");
}

/// A module that gives a value goes by the name that its namespace would have.
std::string spaceOf(const std::string& path, std::string_view text) {
    const std::string space = readDataHeader(path, text).space;
    return space.empty() ? readDataHeader(path, "").space : space;
}

// A caption may belong to a list of rewards: the loop follows first members until it reaches a
// plain id, so {{1, 5}} is named after 1. A claim without a table looks the name up among the
// items.
std::string captionFault(const Claim& claim, const Value& caption, Value id) {
    while (id.table()) id = id[1];
    const Value name = (claim.table.empty() ? data_get_data(id) : table(claim.table)[id])["name"];
    return caption == name ? "" : toText(id) + " is called " + toText(name) + ", not " + toText(caption);
}

/// Whether the claim expects a fault in that row, which is hereby found.
bool excuses(Claim& claim, const std::string& row) {
    // An exception covers the row and what lies below it: "1" excuses "1/gift" but not "11/gift".
    // The binding is a reference, so the mark stays in the claim for conclude to read.
    for (auto& [exception, was_found] : claim.exceptions)
        if (matches(exception, row) || matches(exception + "/*", row)) return was_found = true;
    return false;
}

}

std::string Proof::Place::row() const {
    if (!outer) return {};
    // The whole table has no key, so a row directly in it starts the name without a slash.
    return outer->outer ? outer->row() + "/" + toText(key) : toText(key);
}

void Proof::readReferences(std::istream& lines, const std::string& file) {
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        const std::string origin = file + ":" + std::to_string(++number);
        try {
            claims_.read(line, origin);
        } catch (const std::exception& error) {
            // A line that can't be read becomes a fault of its own and the next lines are still
            // read. Catching std::exception also covers what std::stod throws for a malformed
            // number.
            faults_.push_back(origin + ": " + error.what());
        }
    }
}

void Proof::prove(const std::string& module) try {
    const std::string path = "config/" + module;
    const Value given = theModules().require(path);
    const std::string space = spaceOf(path, *theModules().read(path));
    spaces_.insert(space);

    // Settings that are no tables, and members under number keys, are gathered here and proved as
    // one table that goes by the name of the namespace.
    const auto own_rows = make<Table>();
    for (const auto& [key, member] : entries(given.table() ? given : table(space))) {
        if (member.function()) continue;
        const std::string name = space + "." + toText(key);
        // An object such as "Sample.t_table" is proved under the path "Sample.t", the name that
        // readLine also gives its rows.
        if (member.object() && name.ends_with("_table"))
            proveTable(name.substr(0, name.rfind('_')), table(name.substr(0, name.rfind('_'))));
        else if (!key.isText() || !member.table())
            own_rows->set(key, member);
        else if (!name.ends_with("_cache"))
            proveTable(name, member);
    }
    proveTable(space, own_rows);
} catch (const Error& error) {
    faults_.push_back(module + ": " + error.what());
}

void Proof::count(const std::string& module) try {
    const std::string path = "config/" + module;
    const std::optional<std::string> text = theModules().read(path);
    if (!text) error("there is no such module");
    for (const auto& [table, outline] : readOutlines(spaceOf(path, *text), *text)) {
        table_ = table;
        holdKeys(outline);
        holdRows(outline);
        holdRuns(outline);
    }
} catch (const Error& error) {
    faults_.push_back(module + ": " + error.what());
}

void Proof::proveTable(const std::string& path, const Value& table) {
    table_ = path;
    const Place whole = {nullptr, {}, table, path};
    // Held once here for the whole table. walk meets the same claims again at each row and passes
    // over them there.
    for (Claim* claim : claims_.about(path))
        if (claim->kind == Claim::KEYED_BY) hold(*claim, whole);
    walk(whole, false);
    holdCurves();
}

/// Claims are about rows and about fields. What stands in those under number keys is the claim's own affair.
void Proof::walk(const Place& place, bool is_explained) {
    if (place.value.isText()) return holdMarkup(place);
    if (!place.value.table()) return;
    for (const auto [key, value] : *place.value.table()) {
        // Place keeps its path by reference, so the longer path needs a variable that lives as
        // long as inner. Number keys leave the path as it is: t[1].gift and t[2].gift are both
        // "Sample.t.gift".
        const std::string longer_path = key.isText() ? place.path + "." + toText(key) : "";
        const Place inner = {&place, key, value, key.isText() ? longer_path : place.path};
        // An explanation reaches down through number keys but stops at a named field: a line about
        // "*.a" leaves the pairs in a.b unexplained.
        bool is_inner_explained = is_explained && !key.isText();
        // Below a field, number keys share its path, and its claims were already held on the field
        // itself. Directly in the table they are rows, so claims about the table are held on each.
        if (key.isText() || !place.outer) {
            for (Claim* claim : claims_.about(inner.path)) {
                if (claim->kind != Claim::KEYED_BY || key.isText()) hold(*claim, inner);
                is_inner_explained |= claim->kind == Claim::NAMES;
            }
        }
        if (!is_inner_explained && (key.isText() ? isLink(key) : isPairOrTriple(value)))
            reportUnexplained(inner);
        walk(inner, is_inner_explained);
    }
}

void Proof::hold(Claim& claim, const Place& place) try {
    // These are judged by count. Marking them as used here would hide that they are not needed.
    if (claim.kind == Claim::KEYS || claim.kind == Claim::ROWS || claim.kind == Claim::HOLES) return;
    claim.is_used = true;
    std::string fault;
    switch (claim.kind) {
    case Claim::NAMES:
        fault = claim.shape(place.value);
        break;
    case Claim::CAPTIONS:
        fault = captionFault(claim, place.value, place.sibling(claim.field));
        break;
    case Claim::KEYED_BY:
        // Each key gets a Place of its own so that a fault names the row and not the whole table.
        // The common fault stays empty.
        for (const auto& [key, value] : entries(place.value))
            report(claim, Place{&place, key, value, place.path}.row(), claim.shape(key));
        break;
    case Claim::BROKEN_MARKUP:
        break;
    default:
        addToCurve(claim, place);
    }
    if (!fault.empty()) report(claim, place.row(), fault);
} catch (const Error& error) {
    report(claim, place.row(), error.what());
}

void Proof::holdMarkup(const Place& place) {
    const std::string fault = markupFault(place.value.text());
    if (fault.empty()) return;
    // The claim is asked only once there is a fault, so an exception for a text that has been
    // mended stays unmarked and conclude reports it.
    for (Claim* claim : claims_.about(place.path))
        if (claim->kind == Claim::BROKEN_MARKUP && excuses(*claim, place.row())) return;
    faults_.push_back(table_ + " " + place.row() + ": " + fault);
}

void Proof::addToCurve(Claim& claim, const Place& place) {
    // For t[1].n the row is t[1]; for t[1] = 5 it is the place itself. Either way its key is 1,
    // the default position on the curve.
    const Place& row = place.outer->outer ? *place.outer : place; // which may be a bare number
    const Value position = claim.along.empty() ? row.key : place.sibling(claim.along);
    if (!position.isNumber()) error("the rows have no number to be ordered by");
    std::string group = claim.within.empty() ? row.outer->row() : "";
    // The slash keeps the values 1 and 12 apart from 11 and 2, which would otherwise share a
    // curve.
    for (const std::string& field : claim.within) group += toText(place.sibling(field)) + "/";
    curves_[{&claim, group}].push_back(
        {position.number(), place.value, place.sibling(claim.field), place.row()});
}

void Proof::holdCurves() {
    // Takes the curves out and leaves none behind, so that the next table starts afresh. The first
    // point of each curve has null before it.
    for (auto& [key, curve] : std::exchange(curves_, {})) {
        Claim& claim = *key.first;
        std::ranges::stable_sort(curve, {}, &CurvePoint::position);
        const CurvePoint* before = nullptr;
        for (const CurvePoint& point : curve)
            report(claim, point.row, stepFault(claim, std::exchange(before, &point), point));
    }
}

void Proof::holdKeys(const Outline& outline) {
    // A table that declares nothing differs from any count, even from 0.
    const bool is_as_declared = outline.declared == outline.keys();
    if (Claim* claim = claims_.find(Claim::KEYS, table_))
        return holdCount(*claim, outline.keys(), !is_as_declared);
    if (is_as_declared) return;
    const std::string declared = outline.declared ? toText(*outline.declared) : "no count";
    faults_.push_back(table_ + ": has " + toText(outline.keys()) + " keys and declares " + declared);
}

void Proof::holdRows(const Outline& outline) {
    const bool needs_line = outline.hasUnmatchedGroups();
    if (Claim* claim = claims_.find(Claim::ROWS, table_))
        return holdCount(*claim, outline.rows(), needs_line);
    if (!needs_line) return;
    faults_.push_back(table_ + ": has " + toText(outline.rows()) + " rows in " +
                      (outline.keys() == 1 ? "one group" : "groups of different sizes") +
                      ", and no line says so");
}

void Proof::holdRuns(const Outline& outline) {
    Claim* claim = claims_.find(Claim::HOLES, table_);
    // The claim counts as used even if there are no holes; exceptions that match none are then
    // reported one by one.
    if (claim) claim->is_used = true;
    for (const std::string& hole : outline.holes())
        if (!claim || !excuses(*claim, hole))
            faults_.push_back(table_ + " " + hole + ": is missing from its run");
}

void Proof::holdCount(Claim& claim, size_t count, bool is_needed) {
    // A wrong count also counts as use. Otherwise the same claim would bring a second fault, that
    // no row needs it.
    claim.is_used |= is_needed || count != claim.count;
    if (count == claim.count) return;
    faults_.push_back(table_ + ": has " + toText(count) + (claim.kind == Claim::KEYS ? " keys" : " rows") +
                      ", not " + toText(claim.count) + " (" + claim.origin + ")");
}

void Proof::report(Claim& claim, const std::string& row, const std::string& fault) {
    if (fault.empty() || excuses(claim, row)) return;
    faults_.push_back(table_ + " " + row + ": " + fault + " (" + claim.origin + ")");
}

/// Once for each field of a table; every setting has a `val` of its own.
void Proof::reportUnexplained(const Place& place) {
    const std::string field = place.path.substr(place.path.rfind('.') + 1);
    // A field that stands at several depths of a table is reported once: "Sample.t.a.gift" and
    // "Sample.t.b.gift" share a key here.
    if (!unexplained_.insert(field == "val" ? place.path : table_ + field).second) return;
    faults_.push_back(place.path + ": no line tells what its numbers are, as in " + place.row());
}

std::vector<std::string> Proof::conclude(bool were_all_proved) {
    for (const Claim& claim : claims_.all()) {
        // After a partial run, a claim about "Sample.t.gift" is judged only if "Sample" was
        // proved. One that begins with "*" is left out, since a module that wasn't proved may need
        // it.
        if (!were_all_proved && !spaces_.contains(claim.path.substr(0, claim.path.find('.')))) continue;
        if (!claim.is_used) faults_.push_back(claim.origin + ": no row needs the line about " + claim.path);
        for (const auto& [row, was_found] : claim.exceptions)
            if (!was_found) faults_.push_back(claim.origin + ": " + row + " needs no exception");
    }
    return faults_;
}

}
