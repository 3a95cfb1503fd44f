#pragma once

#include <string>
#include <vector>

namespace quest::test {

/// One line of the references, word by word and without its comment.
class Words {
public:
    explicit Words(std::string_view line);

    bool atEnd() const { return next_ == words_.size(); }
    bool isAt(std::string_view word) const { return !atEnd() && words_[next_] == word; }
    /// Passes over the word if it comes next.
    bool take(std::string_view word);
    /// Each raises an error where the line goes on otherwise.
    void expect(std::string_view word);
    std::string next();

private:
    std::vector<std::string> words_;
    size_t next_ = 0;
};

}
