#pragma once

#include <string>
#include <string_view>

namespace quest {

/// Reads the character at a byte position and moves the position behind it. Bytes that are no UTF-8 read as
/// the replacement character, one at a time.
inline char32_t nextCharacter(std::string_view text, size_t& position) {
    constexpr char32_t BROKEN = 0xFFFD;
    const auto first = static_cast<unsigned char>(text[position++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first >= 0xF5 || position + more > text.size()) return BROKEN;
    char32_t character = first & (0x3F >> more);
    for (int index = 0; index < more; ++index) {
        const auto next = static_cast<unsigned char>(text[position + index]);
        if ((next & 0xC0) != 0x80) return BROKEN;
        character = character << 6 | (next & 0x3F);
    }
    const char32_t smallest = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
    if (character < smallest || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
        return BROKEN;
    position += more;
    return character;
}

inline size_t countCharacters(std::string_view text) {
    size_t count = 0;
    for (size_t position = 0; position < text.size(); ++count) nextCharacter(text, position);
    return count;
}

/// The byte position behind that many characters, or the end of the text.
inline size_t characterPosition(std::string_view text, size_t characters) {
    size_t position = 0;
    while (characters-- > 0 && position < text.size()) nextCharacter(text, position);
    return position;
}

}
