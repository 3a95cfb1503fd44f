/*
 * Loads each module under config/, then walks the published Config tables value by value, checking
 * that ids lead to something and that markup is well formed. Which fields hold ids is told by
 * patterns from references.txt, found by the last name of a path. The walk alternates between
 * check, which applies a pattern, and checkMembers, which goes down into tables. Problems all pass
 * through complain, and the test ends by asking for a count of zero. Patterns that no value used
 * are reported as well, so that step has to follow the walk.
 */
#include "core/modules.h"
#include "core/publish.h"
#include "lookups/item_data.h"
#include "lookups/publish.h"
#include "printing.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

using namespace quest;

namespace {

/// What a field refers to, as a line of references.txt tells it.
struct Reference {
    std::string path;   // "*" stands for anything
    std::string target; // "item", or the table whose keys are meant; empty for nothing
    int depth = 0;      // 0: the id itself, 1: a list of ids, 2: a list of {id, numbers ...}
    // Lets an id of 0 or an empty text pass without a lookup.
    bool may_be_none = false;
    // Mutable because the fixture holds its references as const, yet check has to mark the ones it
    // applied.
    mutable bool is_used = false;
};

// Compares the whole path, with '*' standing for any run of characters, points and the empty run
// included. "*.id" fits "A.rows.id", as the star takes "A.rows", but not "A.rows.idx", where an
// "x" is left over when the pattern ends.
bool matches(std::string_view pattern, std::string_view path) {
    if (pattern.empty()) return path.empty();
    if (pattern[0] != '*')
        return !path.empty() && pattern[0] == path[0] && matches(pattern.substr(1), path.substr(1));
    for (size_t skipped = 0; skipped <= path.size(); ++skipped)
        if (matches(pattern.substr(1), path.substr(skipped))) return true;
    return false;
}

// Without a point rfind gives npos, and adding 1 wraps it to 0, so the whole path comes back.
std::string_view lastName(std::string_view path) {
    return path.substr(path.rfind('.') + 1);
}

/// What references.txt tells.
struct References {
    // Keyed by the last name of each pattern, which therefore has to be written out without a star
    // for check to find it.
    std::map<std::string, std::vector<Reference>, std::less<>> by_field;
    std::set<std::string> absent_items;
};

// A line holds a path, a separator word and a target, and whatever follows '#' is dropped. Lines
// with fewer than three words are passed over.
References readReferences() {
    References references;
    std::ifstream file(QUEST_ROOT "/tests/data/references.txt");
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line.substr(0, line.find('#')));
        std::string path, equals, target;
        if (!(words >> path >> equals >> target)) continue;
        if (path == "absent") {
            // The first id was already read as the target, so the loop only takes the rest of the
            // line.
            references.absent_items.insert(target);
            while (words >> target) references.absent_items.insert(target);
            continue;
        }
        Reference reference{.path = path};
        // Each pair of braces peeled off adds a level: "{{item}}" ends as "item" with depth 2. A
        // question mark has to stand inside the braces, as in "{item?}", since behind them it
        // would keep this loop from starting.
        while (target.starts_with('{') && target.ends_with('}')) {
            target = target.substr(1, target.size() - 2);
            ++reference.depth;
        }
        if (target.ends_with('?')) {
            reference.may_be_none = true;
            target.pop_back();
        }
        // "nothing" leaves the target empty, so such a line can exempt a field that a broader
        // pattern above it covers.
        if (target != "nothing") reference.target = target;
        references.by_field[std::string(lastName(path))].push_back(reference);
    }
    return references;
}

/// What is wrong with the markup of a text; empty if nothing is.
std::string markupProblem(const std::string& text) {
    static const std::set<std::string> ATTRIBUTES = {"fontname", "fontsize", "fontcolor", "shadow", "outline",
                                                     "glow",     "href",     "click",     "src",    "scale",
                                                     "rotate",   "visible",  "width",     "height"};
    std::vector<std::string> open;
    for (size_t start = text.find('<'); start != text.npos; start = text.find('<', start + 1)) {
        // A '<' opens a tag only before a slash or a letter, so "a < b" and "<3" pass as plain
        // text.
        if (text[start + 1] != '/' && !std::isalpha(static_cast<unsigned char>(text[start + 1]))) continue;
        std::string tag = text.substr(start + 1, text.find('>', start) - start - 1);
        // Names are compared in lower case, so "<DIV>" may be closed by "</div>".
        std::ranges::transform(tag, tag.begin(), [](unsigned char letter) { return std::tolower(letter); });
        if (tag.starts_with('/')) {
            // Elements close in the reverse order of opening, so only the innermost open one may
            // end here.
            if (open.empty() || open.back() != tag.substr(1)) return "nothing to close with <" + tag + ">";
            open.pop_back();
            continue;
        }
        const bool closes_itself = tag.ends_with('/');
        // The slash goes before the words are split, or "<img/>" would yield the name "img/".
        if (closes_itself) tag.pop_back();
        std::istringstream words(tag);
        std::string name, attribute;
        words >> name;
        if (name != "div" && name != "img") return "unknown element <" + tag + ">";
        while (words >> attribute)
            if (!ATTRIBUTES.contains(attribute.substr(0, attribute.find('='))))
                return "unknown attribute in <" + tag + ">";
        if (!closes_itself) open.push_back(name);
    }
    return open.empty() ? "" : "<" + open.back() + "> is not closed";
}

/// Reads all design data as code would, and collects what is wrong with it.
struct ConfigTest : testing::Test {
    ConfigTest() {
        publishCore(game.names);
        publishLookups(game.names);
        theModules().addData(QUEST_ROOT);
    }

    void complain(const std::string& place, const std::string& problem) {
        // Only the first 100 problems are printed, but the count goes on for the final check.
        if (++problems <= 100) ADD_FAILURE() << place << ": " << problem;
    }

    void check(const Value& value, const std::string& path, const std::string& place);
    void checkMembers(const Value& value, const std::string& path, const std::string& place);
    void checkReference(const Reference& reference, const Value& value, const std::string& place);
    bool exists(const std::string& target, const Value& id);

    Game game;
    const References references = readReferences();
    int problems = 0;
};

bool ConfigTest::exists(const std::string& target, const Value& id) {
    if (target == "item")
        return !data_get_data(id).isNothing() || references.absent_items.contains(toText(id));
    const size_t point = target.find('.');
    const Table* space = config(target.substr(0, point));
    const Value table = space ? space->get(std::string_view(target).substr(point + 1)) : Value();
    // A row-string table is reached through a function that parses the row of an id, so it is
    // called where a plain table is indexed.
    return !(table.function() ? table(id) : table[id]).isNothing();
}

void ConfigTest::checkReference(const Reference& reference, const Value& value, const std::string& place) {
    if (reference.target.empty()) return;
    if (reference.depth == 0) {
        const bool is_none = reference.may_be_none && (value == Value(0) || value == Value(""));
        if (!is_none && !exists(reference.target, value))
            complain(place, "there is no " + reference.target + " " + toText(value));
        return;
    }
    const Table* list = value.table();
    // A table with other keys beside its list positions has more members than its length and is
    // refused.
    if (!list || list->length() != list->size()) return complain(place, "a list expected");
    for (auto [position, entry] : *list) {
        const std::string entry_place = place + "[" + toText(position) + "]";
        if (reference.depth == 1) {
            // Each entry is judged as a single id, with depth back at its default of 0.
            checkReference({.target = reference.target, .may_be_none = reference.may_be_none}, entry,
                           entry_place);
            continue;
        }
        const Table* numbers = entry.table();
        if (!numbers || numbers->length() < 2) {
            complain(entry_place, "{id, number} expected");
            continue;
        }
        for (size_t index = 2; index <= numbers->length(); ++index)
            if (!numbers->get(index).isNumber()) complain(entry_place, "a number expected behind the id");
        // Only the target is handed on, so at this depth an id of 0 is looked up like the others.
        checkReference({.target = reference.target}, entry[1], entry_place);
    }
}

/// The path names the fields that lead to a value, the place also its row.
void ConfigTest::check(const Value& value, const std::string& path, const std::string& place) {
    const auto known = references.by_field.find(lastName(path));
    if (known != references.by_field.end()) {
        const Reference* last = nullptr;
        // The last fitting line wins, so in references.txt the exceptions have to stand below the
        // general patterns.
        for (const Reference& reference : known->second)
            if (matches(reference.path, path)) last = &reference;
        if (last) checkReference(*last, value, place);
        if (last) last->is_used = true;
    }
    checkMembers(value, path, place);
}

void ConfigTest::checkMembers(const Value& value, const std::string& path, const std::string& place) {
    if (value.text().find('<') != std::string_view::npos)
        if (const std::string problem = markupProblem(toText(value)); !problem.empty())
            complain(place, problem);
    if (!value.table()) return;
    for (auto [key, member] : *value.table()) {
        const std::string member_place = place + "[" + toText(key) + "]";
        // Only text keys lengthen the path. List entries keep the path of their list and skip
        // check, or a pattern meant for the whole list would be applied again to each entry.
        if (key.isText())
            check(member, path + "." + toText(key), member_place);
        else
            checkMembers(member, path, member_place);
    }
}

}

TEST_F(ConfigTest, EveryModuleReadsAndEveryReferenceIsMet) {
    std::set<std::string> paths;
    for (const auto& file : std::filesystem::directory_iterator(QUEST_ROOT "/config"))
        paths.insert("config/" + file.path().stem().string());
    for (const std::string& path : paths) {
        // Caught for each module, so one that fails to load doesn't keep the rest from being read.
        try {
            theModules().require(path);
        } catch (const Error& error) {
            complain(path, error.what());
        }
    }

    game.names.get("Config").object()->each([&](const Value& name, const Value& space) {
        for (auto [entry, value] : *space.table()) {
            const std::string table = toText(name) + "." + toText(entry);
            if (table.ends_with("_cache")) continue;
            if (value.table()) {
                for (auto [key, row] : *value.table()) {
                    const std::string place = table + "[" + toText(key) + "]";
                    check(row, key.isText() ? table + "." + toText(key) : table, place);
                }
            } else if (value.object()) { // the texts of a row-string table
                // The texts lie under the name of their parsing function plus "_table": from
                // "A.data_x_table" this leaves "A.data_x", and the function is then found in the
                // space as "data_x".
                const std::string parsed = table.substr(0, table.size() - std::string_view("_table").size());
                const Value parse = space[lastName(parsed)];
                value.object()->each([&](const Value& key, const Value&) {
                    const std::string place = parsed + "[" + toText(key) + "]";
                    try {
                        // Parsing may raise an error, which is caught for each row so that the
                        // following rows are still checked.
                        check(parse(key), parsed, place);
                    } catch (const Error& error) {
                        complain(place, error.what());
                    }
                });
            }
        }
    });
    // A pattern also counts as unused when a later line overrode it on every path it fits.
    for (const auto& [field, list] : references.by_field)
        for (const Reference& reference : list)
            if (!reference.is_used) complain("references.txt", "no row has the field " + reference.path);
    EXPECT_EQ(problems, 0);
}
