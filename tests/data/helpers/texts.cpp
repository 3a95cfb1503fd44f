/*
 * Searches game texts for words, numbers and quoted settings. numbersIn builds on matchesIn and
 * serves namesNumber, while expectQuotes fills settings into patterns and looks for them with
 * mentions.
 */
#include "data/helpers/texts.h"

#include <algorithm>
#include <array>

namespace quest::test {

bool mentions(const Value& text, const Value& part) {
    // An empty part would be found in every text, so the check would pass without testing a thing.
    if (part.isText("")) error("nothing to look for in " + toText(text));
    return text.text().find(toText(part)) != std::string_view::npos;
}

ptrdiff_t characters(const Value& text) {
    // Counts the bytes that begin a UTF-8 character and leaves out continuation bytes, so "水" is 1
    // and not 3.
    return std::ranges::count_if(text.text(), [](char byte) { return (byte & 0xC0) != 0x80; });
}

std::vector<std::string> matchesIn(const Value& text, const std::regex& pattern) {
    const std::string written(text.text());
    // With a capture group in the pattern the first group is returned, otherwise the whole match.
    const int group = pattern.mark_count() > 0 ? 1 : 0;
    return {std::sregex_token_iterator(written.begin(), written.end(), pattern, group),
            std::sregex_token_iterator()};
}

Numbers numbersIn(const Value& text) {
    // Tags come first so that they are consumed whole, and digits in a color or size don't count
    // as numbers.
    static const std::regex TAG_OR_NUMBER("<[^>]*>|[0-9]+(?:萬|W|w)?");
    Numbers numbers;
    for (const std::string& match : matchesIn(text, TAG_OR_NUMBER)) {
        if (match.starts_with('<')) continue;
        size_t digits = 0;
        const int64_t number = std::stoll(match, &digits);
        // Characters left behind the digits are the unit for ten thousand, so "3萬" gives 30000.
        numbers.push_back(digits < match.size() ? number * 10000 : number);
    }
    return numbers;
}

bool namesNumber(const Value& text, int64_t number) {
    return std::ranges::count(numbersIn(text), number) > 0;
}

std::string campName(const Value& camp) {
    // Camps count from 1 to 5, and at throws for others.
    return std::array{"水", "火", "風", "光", "暗"}.at(camp.integer() - 1);
}

void expectQuotes(const Value& text, std::string_view settings, std::initializer_list<Quote> quotes) {
    for (const auto& [key, words, unit] : quotes) {
        const Value number = setting(settings, key).number() / unit;
        // Only the first "{}" is filled in, and the words must contain one, or replace throws.
        const std::string quote = std::string(words).replace(words.find("{}"), 2, toText(number));
        EXPECT_TRUE(mentions(text, quote)) << settings << "." << key << " should read " << quote;
    }
}

}
