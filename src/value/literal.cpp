/*
 * Reads a literal by recursive descent: `value` chooses a reader by the first character, and
 * `table` comes back to `value` for its keys and values. The methods share `position_`, and those
 * that look ahead in vain put it back. Entries of unfinished tables lie on two common stacks,
 * `keys_` and `values_`. Lines and columns are worked out only when asked for, as `fail` does for
 * its message.
 */
#include "value/literal.h"

#include "value/error.h"
#include "value/table.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>

namespace quest {

namespace {

// Each level of nesting takes several calls on the stack, so the input may not choose the depth
// freely.
constexpr size_t DEEPEST = 200; // tables inside tables

bool isDigit(char character) {
    return character >= '0' && character <= '9';
}
bool startsName(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           character == '_';
}
bool isInName(char character) {
    return startsName(character) || isDigit(character);
}

}

Value readLiteral(std::string_view text, const ReadOptions& options) {
    LiteralReader reader(text, options);
    Value value = reader.value();
    if (!reader.atEnd()) reader.fail("nothing may follow the value");
    return value;
}

Value tryReadLiteral(std::string_view text) {
    try {
        return readLiteral(text);
    } catch (const Error&) {
        // Only an Error counts as unreadable text; other exceptions pass through.
        return {};
    }
}

LiteralReader::LiteralReader(std::string_view text, ReadOptions options)
    : text_(text), options_(std::move(options)), line_(options_.line) {}

void LiteralReader::skipMoreBlanks() {
    for (; position_ < text_.size(); ++position_) {
        const char next = text_[position_];
        // Stops on the newline, which the loop then steps over. Without one, `find` gives npos and
        // the last character is taken, so that the step ends exactly at the end of the text.
        if (next == '#' && options_.comments)
            position_ = std::min(text_.find('\n', position_), text_.size() - 1);
        else if (next != ' ' && next != '\n' && next != '\t' && next != '\r')
            return;
    }
}

bool LiteralReader::atEnd() {
    skipBlanks();
    return position_ == text_.size();
}

bool LiteralReader::take(char mark) {
    // The blanks stay skipped even if the mark isn't there; `table` and `entry` look at the next
    // character right after a failed take.
    skipBlanks();
    if (position_ == text_.size() || text_[position_] != mark) return false;
    ++position_;
    return true;
}

void LiteralReader::expect(char mark) {
    if (!take(mark)) fail(std::string("'") + mark + "' expected");
}

std::string_view LiteralReader::name() {
    skipBlanks();
    return word();
}

std::string_view LiteralReader::word() {
    const size_t start = position_;
    if (startsName(peek()))
        while (isInName(peek())) ++position_;
    return text_.substr(start, position_ - start);
}

// Steps over blanks but not over the newline, so the position stays on this line.
bool LiteralReader::atLineEnd() {
    while (peek() == ' ' || peek() == '\t' || peek() == '\r') ++position_;
    return position_ == text_.size() || peek() == '\n' || (peek() == '#' && options_.comments);
}

std::string_view LiteralReader::restOfLine() {
    const size_t start = position_;
    position_ = std::min(text_.find('\n', position_), text_.size());
    return text_.substr(start, position_ - start);
}

Value LiteralReader::value() {
    skipBlanks();
    const char first = peek();
    if (first == '{') return table();
    if (first == '"' || first == '\'') return quotedText();
    if (first != '-' && !isDigit(first)) return namedValue();
    const Value read = number();
    if (std::abs(read.number()) > options_.largest) fail("the number is too large");
    return read;
}

Value LiteralReader::table() {
    if (++depth_ > DEEPEST) fail("tables are nested too deep");
    // In {1, {2, 3}} the inner table starts at index 1, above the first entry of the outer one. It
    // takes its two entries off again before the outer table adds it as a value.
    const size_t first = keys_.size();
    size_t items = 0;
    expect('{');
    while (!take('}')) {
        entry(items);
        // A separator may follow the last entry, because the loop tries the closing brace next:
        // {1; 2,} has two entries.
        if (!take(',') && !take(';') && peek() != '}') fail("',' or '}' expected");
    }
    const Value table =
        shared_keys_.table(std::span(keys_).subspan(first), std::span(values_).subspan(first));
    keys_.resize(first);
    values_.resize(first);
    --depth_;
    return table;
}

// An entry is [key] = value, name = value, or a bare value, which takes the next position.
void LiteralReader::entry(size_t& items) {
    if (take('[')) {
        Value key = value();
        expect(']');
        expect('=');
        return keep(std::move(key), value());
    }
    // A name without `=` behind it may be a value such as `true`, so the reader goes back and
    // reads it as one. Only bare values count: in {true, a = 2, 5} the 5 gets position 2.
    const size_t start = position_;
    const std::string_view name = word();
    if (!name.empty() && take('=')) return keep(texts_.text(name), value());
    position_ = start;
    keep(Value(++items), value());
}

void LiteralReader::keep(Value key, Value value) {
    keys_.push_back(std::move(key));
    values_.push_back(std::move(value));
}

Value LiteralReader::quotedText() {
    const char quote = text_[position_];
    const size_t start = position_ + 1;
    const size_t end = text_.find(quote, start);
    if (end == text_.npos) fail("the text has no closing quote");
    const std::string_view plain = text_.substr(start, end - start);
    // The quote that was found may be an escaped one, so the text is read again from its opening
    // quote, character by character.
    if (plain.find('\\') != plain.npos) return escapedText(quote);
    if (plain.find('\n') != plain.npos) fail("the text has no closing quote on its line");
    position_ = end + 1;
    return texts_.text(plain);
}

std::string LiteralReader::escapedText(char quote) {
    const size_t start = position_++;
    std::string result;
    // A bare newline ends the loop, while one after a backslash is taken by `escapedCharacter` and
    // stays in the text.
    while (position_ < text_.size() && text_[position_] != '\n') {
        const char next = text_[position_++];
        if (next == quote) return result;
        result += next == '\\' ? escapedCharacter() : next;
    }
    // Lets the error point at the opening quote and not at the place where the search ended.
    position_ = start;
    fail("the text has no closing quote on its line");
}

char LiteralReader::escapedCharacter() {
    const char next = peek();
    if (isDigit(next)) {
        int code = 0;
        // Takes three decimal digits at most: \65 is "A", and \0651 is "A" followed by "1".
        for (int digits = 0; digits < 3 && isDigit(peek()); ++digits)
            code = code * 10 + (text_[position_++] - '0');
        if (code > 255) fail("there is no character " + std::to_string(code));
        return static_cast<char>(code);
    }
    ++position_;
    switch (next) {
    case 'n':
        return '\n';
    case 'r':
        return '\r';
    case 't':
        return '\t';
    case '\n':
    case '\\':
    case '"':
    case '\'':
        return next;
    }
    // Back to the backslash, where the error is to point.
    position_ -= 2;
    fail("unknown character after a backslash");
}

Value LiteralReader::number() {
    const size_t start = position_;
    if (peek() == '-') ++position_;
    const size_t first = position_;
    double whole = 0;
    for (; isDigit(peek()); ++position_) whole = whole * 10 + (text_[position_] - '0');
    if (position_ == first) fail("a number has digits");

    constexpr size_t EXACT = 15; // so many digits of a whole number fit a double
    const bool is_whole = !takeFraction() & !takeExponent();
    // Up to 15 digits the sum above is exact, so short whole numbers need no further parsing.
    if (is_whole && position_ - first <= EXACT) return first == start ? whole : -whole;

    double number = 0;
    const auto result = std::from_chars(text_.data() + start, text_.data() + position_, number);
    // The characters were checked above, so only the size can be at fault. `from_chars` then
    // leaves the number unset, whereas `strtod` gives infinity for 1e999 and 0 for 1e-999.
    if (result.ec == std::errc::result_out_of_range) // too large or too small for a double
        number = std::strtod(std::string(text_.substr(start, position_ - start)).c_str(), nullptr);
    return number;
}

bool LiteralReader::takeFraction() {
    // A dot without a digit behind it is not taken: "1." reads as 1, and the dot is left for the
    // caller to refuse.
    if (peek() != '.' || position_ + 1 == text_.size() || !isDigit(text_[position_ + 1])) return false;
    ++position_;
    while (isDigit(peek())) ++position_;
    return true;
}

bool LiteralReader::takeExponent() {
    const size_t start = position_;
    if (peek() != 'e' && peek() != 'E') return false;
    ++position_;
    if (peek() == '+' || peek() == '-') ++position_;
    const size_t first = position_;
    while (isDigit(peek())) ++position_;
    if (position_ > first) return true;
    // An `e` without digits is no exponent, so "3e+" reads as 3 and leaves "e+" behind.
    position_ = start;
    return false;
}

Value LiteralReader::namedValue() {
    const size_t start = position_;
    const std::string_view name = word();
    if (name == "true") return true;
    if (name == "false") return false;
    if (name == "TI18N" && options_.translate) {
        expect('(');
        skipBlanks();
        // `quotedText` takes whatever character it stands on for the quote, so this has to be
        // checked first.
        if (peek() != '"' && peek() != '\'') fail("a quoted text expected");
        const Value text = quotedText();
        expect(')');
        return options_.translate(text);
    }
    // Lets the error point at the start of the name.
    position_ = start;
    if (position_ == text_.size()) fail("a value expected");
    fail(name.empty() ? "a value expected" : "the name " + std::string(name.substr(0, 40)) + " is no value");
}

size_t LiteralReader::line() const {
    // Counts on from the last line start that was found, so that asking again doesn't search the
    // text from its beginning.
    for (size_t end = text_.find('\n', line_start_); end < position_; end = text_.find('\n', line_start_)) {
        line_start_ = end + 1;
        ++line_;
    }
    return line_;
}

size_t LiteralReader::column() const {
    // Called to bring `line_start_` up to date. Only the first line starts at the column from the
    // options; with a line start of 4, position 7 is column 4.
    line();
    return position_ - line_start_ + (line_start_ == 0 ? options_.column : 1);
}

void LiteralReader::fail(const std::string& problem) const {
    const std::string file = options_.file.empty() ? "" : options_.file + ", ";
    // Thrown directly and not through `error`, so `on_raise` hears nothing of texts that
    // `tryReadLiteral` gives up on.
    throw Error(file + "line " + std::to_string(line()) + ", column " + std::to_string(column()) + ": " +
                problem);
}

}
