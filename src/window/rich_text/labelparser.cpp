/*
 * Cuts a text in markup into a flat list of elements. First the brackets are matched, then tags
 * are cut out and opening tags paired with closing ones, and last the Parser walks the tags with a
 * stack of open elements and gives each stretch of content to the top one. Pairing comes before
 * the walk because an opening tag is treated differently when nothing closes it. Tags and contents
 * are views into the caller's text, which must outlive them. Faulty markup yields elements too,
 * and loneTags reports the unpaired tags.
 */
#include "window/rich_text/labelparser.h"

#include "core/log.h"
#include "value/allowance.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace quest {

namespace {

constexpr std::string_view RUN = "div";
constexpr std::string_view VALUE_ENDS = " \t\n\v\f\r>";
constexpr std::string_view QUOTES = "'\"";
constexpr std::string_view HEXADECIMAL = "0123456789abcdefABCDEF";

bool isDigit(char character) {
    return character >= '0' && character <= '9';
}
// Setting bit 0x20 folds upper case onto lower case. Bytes of characters beyond ASCII fall outside
// the range, so they end a name.
bool isLetter(char character) {
    return (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
}
bool isNamePart(char character) {
    return isDigit(character) || isLetter(character);
}

std::string lowerCase(std::string_view text) {
    std::string result(text);
    for (char& character : result)
        if (character >= 'A' && character <= 'Z') character |= 0x20;
    return result;
}

// The text is a view into the source, but the name is a copy because it is put in lower case.
struct Tag {
    enum Kind { OPENING, CLOSING, SELF_CLOSING };

    size_t start;
    std::string_view text;
    Kind kind;
    std::string name;
    bool has_partner = false;
};

// The closing form is tested first, so `</b/>` closes.
Tag::Kind kindOf(std::string_view tag) {
    if (tag.starts_with("</")) return Tag::CLOSING;
    return tag.ends_with("/>") ? Tag::SELF_CLOSING : Tag::OPENING;
}

// Skips `<` or `</` and stops at the first character that is no letter or digit. `< >` has no
// name: it is logged and gives an empty one.
std::string parseLabelname(std::string_view tag) {
    const auto start = std::ranges::find_if(tag, isNamePart);
    const auto end = std::find_if_not(start, tag.end(), isNamePart);
    if (start == end) game_print("labelparser # error: label name not found");
    return lowerCase({start, end});
}

bool checkLabelMatch(std::string_view opening, std::string_view closing) {
    return opening == closing;
}

/// For each "<" the place of its matching ">", or 0.
std::vector<size_t> matchBrackets(std::string_view text) {
    // Zero can mean "no match" because a `>` that closes something stands behind its `<`, at place
    // 1 or later.
    std::vector<size_t> ends(text.size());
    std::vector<size_t> open;
    for (size_t place = 0; place < text.size(); ++place) {
        if (text[place] == '<') open.push_back(place);
        if (text[place] != '>' || open.empty()) continue;
        // The latest open bracket takes the match: in `a<b<i>` the one at 3 gets 5, and the one at
        // 1 stays content.
        ends[open.back()] = place;
        open.pop_back();
    }
    return ends;
}

/// A closing tag belongs to the innermost open element of its name. Those left open inside it have no
/// partner, and neither has a closing tag without such an element.
void findPartners(std::vector<Tag>& tags) {
    // The pointers, and the views used as keys below, refer into the vector, so it must not grow
    // while this runs.
    std::vector<Tag*> open;
    std::map<std::string_view, int> open_by_name;
    for (Tag& tag : tags) {
        if (tag.kind == Tag::OPENING) {
            open.push_back(&tag);
            ++open_by_name[tag.name];
        }
        // The count guarantees that the loop below meets the name before the stack runs empty. It
        // also keeps a stray closing tag from closing everything around it.
        if (tag.kind != Tag::CLOSING || open_by_name[tag.name] == 0) continue;
        Tag* opening = nullptr;
        // For `<div><b></div>` this drops `b` without a partner and then pairs the two `div` tags.
        do {
            opening = open.back();
            open.pop_back();
            --open_by_name[opening->name];
        } while (!checkLabelMatch(opening->name, tag.name));
        opening->has_partner = tag.has_partner = true;
    }
}

std::vector<Tag> findTags(std::string_view text) {
    std::vector<Tag> tags;
    const std::vector<size_t> ends = matchBrackets(text);
    for (size_t place = 0; place < text.size(); ++place) {
        if (ends[place] == 0) continue;
        const std::string_view tag = text.substr(place, ends[place] + 1 - place);
        tags.push_back({place, tag, kindOf(tag), parseLabelname(tag)});
        // Goes on behind the tag, so brackets nested inside it make no tags of their own.
        place = ends[place];
    }
    findPartners(tags);
    return tags;
}

// The whole text must be a number: `12px` gives nothing, and neither does a number too large for
// its type. `-0x10` gives -16.
std::optional<double> parseNumber(std::string_view text) {
    const bool is_negative = text.starts_with('-');
    // The sign is taken off by hand, as from_chars accepts no plus and would not see `0x` behind a
    // minus.
    if (is_negative || text.starts_with('+')) text.remove_prefix(1);
    double number = 0;
    std::from_chars_result result = {text.data(), std::errc::invalid_argument};
    if (text.starts_with("0x") || text.starts_with("0X")) {
        uint64_t whole = 0;
        result = std::from_chars(text.data() + 2, text.data() + text.size(), whole, 16);
        number = static_cast<double>(whole);
    } else if (!text.empty() && (isDigit(text[0]) || text[0] == '.')) {
        result = std::from_chars(text.data(), text.data() + text.size(), number);
    }
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return is_negative ? -number : number;
}

/// 001122 and 12e456 are colours: as numbers they would lose what they say.
bool isOnlyColour(std::string_view text, double number) {
    return text.size() == 6 && text.find_first_not_of(HEXADECIMAL) == text.npos && toText(number) != text;
}

// Finds attributes by their equals signs, reading the name backwards and the value forwards. A
// sign without a name before it or a value behind it is skipped.
Ref<Table> parseLabelHead(std::string_view tag) {
    const auto isPart = [](char character) { return isNamePart(character) || character == '_'; };
    auto attributes = make<Table>();
    for (size_t equals = tag.find('='); equals != tag.npos; equals = tag.find('=', equals + 1)) {
        size_t start = equals;
        while (start > 0 && isPart(tag[start - 1])) --start;
        const std::string_view name = tag.substr(start, equals - start);
        if (name.empty()) continue;
        const std::string_view behind = tag.substr(equals + 1);
        const std::string_view value = behind.substr(0, behind.find_first_of(VALUE_ENDS));
        if (value.empty()) continue;
        attributes->set(lowerCase(name), labelparser::parseValue(value));
        // Jumps over the value, so that in `href=x?a=1` the second sign does not start an
        // attribute `a`.
        equals += value.size();
    }
    return attributes;
}

/// Goes from tag to tag. What stands between two of them belongs to the element that is open there.
class Parser {
public:
    explicit Parser(std::string_view text) : text_(text) {}

    // Good for one call, since the elements are moved out and the stack is left as the text ended.
    std::vector<LabelElement> parse() {
        size_t start = 0;
        for (const Tag& tag : findTags(text_)) {
            parseLabelWithContent(text_.substr(start, tag.start - start));
            start = tag.start + tag.text.size();
            if (tag.kind == Tag::OPENING) disposeLabelHead(tag);
            if (tag.kind == Tag::CLOSING) disposeLabelTail(tag);
            if (tag.kind == Tag::SELF_CLOSING) disposeLabelSelfClosing(tag);
        }
        // What follows the last tag, or the whole text if there is none.
        parseLabelWithContent(text_.substr(start));
        return std::move(elements_);
    }

private:
    void parseLabelWithContent(std::string_view content) {
        // Empty stretches make no element, so `<div></div>` leaves nothing. Stretches of one open
        // element share its attribute table: a change to one would show in the others.
        if (!content.empty()) elements_.push_back({open_.back().name, content, open_.back().attributes});
    }
    /// A run that is never closed goes on to the end; of anything else only the closing mark was forgotten.
    void disposeLabelHead(const Tag& tag) {
        if (!tag.has_partner && tag.name != RUN) return disposeLabelSelfClosing(tag);
        // Pushes what a closing tag will take off again, or an unclosed run that lasts until an
        // element around it closes.
        open_.push_back({tag.name, parseLabelHead(tag.text)});
    }
    void disposeLabelTail(const Tag& tag) {
        // Without this test a stray closing tag could empty the stack, whose bottom entry
        // parseLabelWithContent relies on.
        if (!tag.has_partner) return;
        while (!checkLabelMatch(open_.back().name, tag.name)) open_.pop_back();
        open_.pop_back();
    }
    void disposeLabelSelfClosing(const Tag& tag) {
        elements_.push_back({tag.name, std::nullopt, parseLabelHead(tag.text)});
    }

    struct Open {
        std::string name;
        Ref<Table> attributes;
    };
    std::string_view text_;
    // The bottom entry stays for the whole walk, as it has no closing tag.
    std::vector<Open> open_ = {{std::string(RUN), make<Table>()}}; // the text as a whole is a plain run
    std::vector<LabelElement> elements_;
};

}

std::vector<LabelElement> labelparser::parse(std::string_view text) {
    Allowance::spend(text.size() * 64); // about what elements and their pieces take
    return Parser(text).parse();
}

std::vector<std::string_view> labelparser::loneTags(std::string_view text) {
    std::vector<std::string_view> lone;
    // Uses the same pairing as the parser, so both agree on what is unclosed.
    for (const Tag& tag : findTags(text))
        if (tag.kind != Tag::SELF_CLOSING && !tag.has_partner) lone.push_back(tag.text);
    return lone;
}

Value labelparser::parseValue(std::string_view text) {
    const size_t first = text.find_first_of(QUOTES), last = text.find_last_of(QUOTES);
    // Quotes keep a value as text: `'12'` is the text 12, while 12 without them is a number.
    if (last != text.npos && last > first + 1) return text.substr(first + 1, last - first - 1);
    const std::string word = lowerCase(text);
    if (word == "true" || word == "false") return word == "true";
    const auto number = parseNumber(text);
    // 249003 may become a number if it is written back the same; 001122 stays text because 1122
    // would be too short for a colour.
    return number && !isOnlyColour(text, *number) ? Value(*number) : Value(text);
}

Value Convert<LabelElement>::toValue(const LabelElement& element) {
    auto record = make<Table>();
    // The attributes go in first, so an attribute called `content` or `labelname` cannot hide the
    // element's own field. A new table is filled because the element's may be shared.
    for (const auto [name, value] : *element.attributes) record->set(name, value);
    record->set("labelname", element.labelname);
    record->set("content", element.content);
    return record;
}

void publishLabelparser(Names& names) {
    names.set("labelparser", Table::record({{"parse", makeFunction(labelparser::parse)}}));
}

}
