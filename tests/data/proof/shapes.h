#pragma once

#include "data/proof/words.h"
#include "value/table.h"

#include <map>

namespace quest::test {

/// Answers what is wrong with a value; nothing is wrong where the answer is empty.
using Shape = std::function<std::string(const Value&)>;

/// Reads what a value must be, written the way the data looks:
///
///     shape  = choice { "|" choice }
///     choice = "{" [ shape ( "..." | { "," shape } ) ] "}" | row | literal | name
///     row    = ( "item" | table | table "." field ) [ "(" field "=" shape ")" ]
class Shapes {
public:
    Shapes();

    Shape read(Words& words);
    /// A name may be used before it is defined.
    void define(const std::string& name, Shape shape);

private:
    Shape choice(Words& words);
    Shape braces(Words& words);
    Shape row(const std::string& target, Words& words);
    Value find(const std::string& target, const Value& id);

    std::map<std::string, Shape> named_;
    std::map<std::string, Value> rows_by_target_;
};

}
