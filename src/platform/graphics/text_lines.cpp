/*
 * Cuts a text into lines that fit a width. The text is first split at line feeds; each paragraph
 * is then walked once, character by character, remembering the last place where a break is allowed
 * and cutting there when the next character no longer fits. The lines are views, so the caller's
 * text must outlive them.
 */
#include "platform/graphics/text_lines.h"

#include "value/utf8.h"

#include <algorithm>

namespace quest {

namespace {

// A line can still begin with one of these when it holds no allowed break and has to be cut where
// it overflows.
constexpr std::u32string_view CLOSING = U"，。、；：！？）」』】》〉”’…％·,.;:!?)]}%";
constexpr std::u32string_view OPENING = U"（「『【《〈“‘([{";

bool isBlank(char32_t character) {
    return character == ' ' || character == '\t' || character == 0x3000;
}

/// Whether the character stands for itself, so that a line may end on either side of it.
bool isIdeograph(char32_t character) {
    return (character >= 0x2E80 && character < 0xFB00) || (character >= 0xFE30 && character < 0xFFDD) ||
           character >= 0x1F000;
}

bool mayBreakBetween(char32_t before, char32_t after) {
    if (isBlank(after)) return false; // the blank stays at the end of the line, where it takes no room
    if (isBlank(before)) return true;
    // Marks come before ideographs: "中" and "。" stay together although "中" alone would allow a
    // break.
    if (OPENING.find(before) != std::u32string_view::npos || CLOSING.find(after) != std::u32string_view::npos)
        return false;
    return isIdeograph(before) || isIdeograph(after);
}

struct Breaker {
    const Font& font;
    double size;
    double widest;
    std::vector<TextLine> lines;

    // With a widest of 50 and 10 per character, "aaa bbb" overflows at the second b. The line is
    // cut at byte 4, where the width was 40, and the next one starts with the 10 of the first b.
    void paragraph(std::string_view text) {
        size_t start = 0, allowed = 0;
        double width = 0, width_at_allowed = 0;
        char32_t before = 0;
        for (size_t position = 0; position < text.size();) {
            const size_t here = position;
            const char32_t character = nextCharacter(text, position);
            if (here > start && mayBreakBetween(before, character)) {
                allowed = here;
                width_at_allowed = width;
            }
            before = character;
            const double advance = font.advance(character) * size;
            // The small margin absorbs rounding. Demanding a character before this one gives each
            // line at least one, however narrow the limit.
            if (widest > 0 && width + advance > widest + 0.001 && here > start && !isBlank(character)) {
                // No break was allowed since the line began, so the word is cut right before this
                // character.
                if (allowed <= start) {
                    allowed = here;
                    width_at_allowed = width;
                }
                add(text.substr(start, allowed - start), true);
                start = allowed;
                width -= width_at_allowed;
            }
            width += advance;
        }
        // Runs for an empty paragraph too, which keeps blank lines.
        add(text.substr(start), false);
    }

    void add(std::string_view line, bool broken) {
        // For a line of nothing but blanks the search gives npos, and npos + 1 is 0, so the line
        // becomes empty.
        if (broken) line = line.substr(0, line.find_last_not_of(" \t") + 1);
        lines.push_back({line, font.width(line, size)});
    }
};

}

std::vector<TextLine> breakLines(const Font& font, std::string_view text, double size, double widest) {
    Breaker breaker{font, size, widest, {}};
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view paragraph = text.substr(0, end);
        if (paragraph.ends_with('\r')) paragraph.remove_suffix(1);
        breaker.paragraph(paragraph);
        if (end == text.size()) break;
        text.remove_prefix(end + 1);
        // A line feed at the very end opens one more, empty line: "a\n" gives two lines, while an
        // empty text gives none.
        if (text.empty()) breaker.add(text, false);
    }
    return std::move(breaker.lines);
}

}
