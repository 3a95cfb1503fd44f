/*
 * Splits a line of the references into words and hands them out in order. The constructor does all
 * the splitting; take, expect and next then move one position forward.
 */
#include "data/proof/words.h"

#include "value/error.h"

#include <algorithm>

namespace quest::test {

namespace {

size_t wordLength(std::string_view text) {
    if (text.starts_with("...")) return 3;
    // A text without a closing quote runs to the end of the line.
    if (text.starts_with('"')) return std::min(text.find('"', 1), text.size() - 1) + 1;
    // A separator at the start would give the length 0, and the constructor would never get past
    // it.
    return std::max<size_t>(1, std::min({text.find_first_of(" #{}(),|="), text.find("..."), text.size()}));
}

}

Words::Words(std::string_view line) {
    // Quoted texts are passed over whole, so a # inside one, as in a colour, starts no comment.
    while (!line.empty() && line[0] != '#') {
        const size_t length = wordLength(line);
        if (line[0] != ' ') words_.emplace_back(line.substr(0, length));
        line.remove_prefix(length);
    }
}

bool Words::take(std::string_view word) {
    if (!isAt(word)) return false;
    ++next_;
    return true;
}

void Words::expect(std::string_view word) {
    if (!take(word)) error("'" + std::string(word) + "' expected");
}

std::string Words::next() {
    if (atEnd()) error("the line ends too early");
    return words_[next_++];
}

}
