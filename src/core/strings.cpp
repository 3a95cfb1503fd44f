/*
 * Cuts, joins and measures UTF-8 text and offers this by name. Split and Join spend from the
 * Allowance as their results grow, while lengths and positions in StringUtil go by characters, not
 * bytes.
 */
#include "core/strings.h"

#include "value/allowance.h"
#include "value/utf8.h"

namespace quest {

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    // An empty separator would be found at position 0 again and again, so it counts as not found
    // and the text stays whole.
    size_t end = separator.empty() ? text.npos : text.find(separator);
    Allowance::spend(text.size());
    while (end != text.npos) {
        Allowance::spend(sizeof(std::string));
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
        end = text.find(separator);
    }
    // The rest is a piece too, even when empty: "a,b," split at "," gives "a", "b" and "".
    pieces.emplace_back(text);
    return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    for (const std::string& piece : pieces) {
        Allowance::spend(separator.size() + piece.size());
        // Compared by address, so a later piece with the same text as the first still gets its
        // separator.
        if (&piece != &pieces.front()) text += separator;
        text += piece;
    }
    return text;
}

int StringUtil::getStrLen(std::string_view text) {
    int length = 0;
    for (size_t position = 0; position < text.size();) length += nextCharacter(text, position) < 0x80 ? 1 : 2;
    return length;
}

int StringUtil::SubStringGetTotalIndex(std::string_view text) {
    return static_cast<int>(countCharacters(text));
}

std::string StringUtil::SubStringUTF8(std::string_view text, int first, int last) {
    const size_t skipped = static_cast<size_t>(std::max(first, 1) - 1);
    // Tested before the subtraction below, which would wrap around if the last character came
    // before the first.
    if (last <= 0 || static_cast<size_t>(last) <= skipped) return "";
    // For "héllo" from 2 to 3, one character is skipped: the start is byte 1, the end is byte 4,
    // and "él" comes out.
    const size_t start = characterPosition(text, skipped);
    return std::string(text.substr(start, characterPosition(text, static_cast<size_t>(last)) - start));
}

bool StringUtil::starts(std::string_view text, std::string_view prefix) {
    return text.starts_with(prefix);
}

void publishStrings(Names& names) {
    names.function("Split", Split);
    names.function("Join", [](const Value& pieces, std::string_view separator) {
        std::vector<std::string> texts;
        // Anything but a table joins to an empty text. Table positions count from 1.
        if (pieces.table())
            for (size_t position = 1; position <= pieces.table()->length(); ++position) {
                texts.push_back(toText(pieces[position]));
                Allowance::spend(texts.back().size());
            }
        return Join(texts, separator);
    });
    names.set("StringUtil",
              Table::record({{"getStrLen", makeFunction(StringUtil::getStrLen)},
                             {"SubStringGetTotalIndex", makeFunction(StringUtil::SubStringGetTotalIndex)},
                             {"SubStringUTF8", makeFunction(StringUtil::SubStringUTF8)},
                             {"starts", makeFunction(StringUtil::starts)}}));
}

}
