#pragma once

#include "value/sharing.h"

#include <limits>

namespace quest {

/// What a data literal may hold, and where it stands.
struct ReadOptions {
    /// Named in errors; empty for a text that comes from no file.
    std::string file;
    /// Where the text starts in its file.
    size_t line = 1;
    size_t column = 1;
    /// Whether `#` outside quotes starts a comment that ends with its line.
    bool comments = false;
    /// A number further from 0 is an error.
    double largest = std::numeric_limits<double>::infinity();
    /// Gives the text to show for one written TI18N("..."). Without it that name is not known.
    std::function<Value(const Value& text)> translate;
};

/// Reads the one value that a text holds: a number, a quoted text, true, false or a table. Anything else
/// raises an error that says what is wrong, with line and column. Nothing that is read is ever run.
Value readLiteral(std::string_view text, const ReadOptions& options = {});
/// For typed and stored text: one that is not a data literal reads as nothing.
Value tryReadLiteral(std::string_view text);

/// Reads literals off a longer text, such as a design data file, from front to back. Blanks, line ends and
/// comments in front of what is asked for are passed over.
class LiteralReader {
public:
    /// The text must outlive the reader.
    explicit LiteralReader(std::string_view text, ReadOptions options = {});

    bool atEnd();
    /// Passes over the mark if it comes next.
    bool take(char mark);
    /// Passes over the mark, which must come next.
    void expect(char mark);
    /// The name that comes next; empty if none does.
    std::string_view name();
    Value value();

    /// Whether nothing but blanks and a comment is left on the line.
    bool atLineEnd();
    /// What is left of the line, as it stands, for reading it later.
    std::string_view restOfLine();

    /// Where the reader stands, counted from 1; columns count bytes.
    size_t line() const;
    size_t column() const;
    /// Raises an error that names the place.
    [[noreturn]] void fail(const std::string& problem) const;

private:
    void skipBlanks() {
        if (const char next = peek(); next <= ' ' || next == '#') skipMoreBlanks();
    }
    void skipMoreBlanks();
    char peek() const { return position_ < text_.size() ? text_[position_] : '\0'; }
    std::string_view word();

    Value table();
    void entry(size_t& items);
    void keep(Value key, Value value);
    Value quotedText();
    std::string escapedText(char quote);
    char escapedCharacter();
    Value number();
    bool takeFraction();
    bool takeExponent();
    Value namedValue();

    std::string_view text_;
    size_t position_ = 0;
    ReadOptions options_;
    SharedTexts texts_;
    SharedKeys shared_keys_;
    // What the tables that are still open hold, the outermost first.
    size_t depth_ = 0;
    std::vector<Value> keys_;
    std::vector<Value> values_;
    // The start of the line that was asked for last: a loader asks at every row.
    mutable size_t line_start_ = 0;
    mutable size_t line_;
};

}
