#pragma once

#include "data/proof/shapes.h"

#include <deque>
#include <unordered_map>

namespace quest::test {

/// What one line of the references says of a field or a table. references/README.md tells the language.
struct Claim {
    enum Kind {
        NAMES,
        KEYED_BY,
        CAPTIONS,
        RISES,
        NEVER_FALLS,
        SUMS,
        SUMS_EARLIER,
        BROKEN_MARKUP,
        KEYS,
        ROWS,
        HOLES
    };

    std::string origin; // file and line
    std::string path;
    Kind kind = NAMES;
    Shape shape;
    /// The field beside it that it captions or sums.
    std::string field;
    /// Where a caption's name stands, unless with the items.
    std::string table;
    /// What orders the rows of a curve, unless their keys do, and what parts them into several.
    std::string along;
    std::vector<std::string> within;
    /// How many keys or rows a table has.
    size_t count = 0;
    /// The rows that are faulty on purpose, and whether each was found so.
    std::map<std::string, bool> exceptions;
    bool is_used = false;
};

/// "*" stands for anything, at the end of the pattern for anything without a point.
bool matches(std::string_view pattern, std::string_view path);

class Claims {
public:
    /// Raises an error for a line that is none of the language.
    void read(std::string_view line, const std::string& origin);

    /// Those that hold for a field. Of several that tell what it names, that is the one that spells out most
    /// of its path.
    const std::vector<Claim*>& about(const std::string& path);
    /// The first of that kind; null if there is none.
    Claim* find(Claim::Kind kind, const std::string& path);
    const std::deque<Claim>& all() const { return all_; }

private:
    void readVerb(Words& words, Claim& claim);

    Shapes shapes_;
    std::deque<Claim> all_;
    std::unordered_map<std::string, std::vector<Claim*>> by_last_name_; // "*" for one that isn't spelled out
    std::unordered_map<std::string, std::vector<Claim*>> by_path_;
};

}
