/*
 * Checks how bytes become characters, how fonts are chosen and measured, and where lines break.
 * The tests of fonts and lines take their fonts from a Game of their own. To test the fallback,
 * two tiny font collections are put together by hand that differ only in their table of names.
 */
#include "platform/graphics/text_lines.h"

#include "platform/system/files.h"
#include "value/utf8.h"

#include <gtest/gtest.h>
#include <map>

using namespace quest;

namespace {

/// Each in two bytes, the higher one first.
std::string words(std::initializer_list<size_t> numbers) {
    std::string bytes;
    for (const size_t number : numbers) bytes += {char(number >> 8), char(number)};
    return bytes;
}

/// A font file with two faces of one empty glyph each.
std::string fontCollection(bool with_names) {
    // The map sorts the tables by tag, the order in which a font's directory lists them. The zeros
    // fill head, hhea and maxp up to their fixed sizes of 54, 36 and 32 bytes.
    std::map<std::string, std::string> tables = {
        {"glyf", words({0, 0})},
        {"head", words({1, 0, 0, 0, 0, 0, 0x5F0F, 0x3CF5, 0, 1000}) + std::string(34, 0)},
        {"hhea", words({1, 0}) + std::string(30, 0) + words({1})},
        {"hmtx", words({500, 0})},
        {"loca", words({0, 0})},
        {"maxp", words({1, 0, 1}) + std::string(26, 0)},
    };
    // The text starts at byte 18, after a header of 6 bytes and one record of 12.
    if (with_names) tables["name"] = words({0, 1, 18, 3, 1, 0x409, 1, 2, 0, 'A'});

    // Both faces point to the same directory at byte 20, right behind the collection's header.
    std::string directory = "ttcf" + words({1, 0, 0, 2, 0, 20, 0, 20, 1, 0, tables.size(), 0, 0, 0}),
                contents;
    // Taken before the loop makes the directory longer. Offsets count from the start of the file:
    // 32 bytes and 16 for each table, so 128 with six tables.
    const size_t start = directory.size() + 16 * tables.size();
    for (const auto& [tag, table] : tables) {
        directory += tag + words({0, 0, 0, start + contents.size(), 0, table.size()});
        contents += table;
    }
    return directory + contents;
}

}

TEST(Utf8, ReadsAnyBytes) {
    const std::string_view text = "a說\xF0\x9F\x98\x80\xE8\xAA\xC0\x80\xED\xA0\x80";
    std::u32string read;
    for (size_t position = 0; position < text.size();) read += nextCharacter(text, position);
    // Each byte that belongs to no valid character gives one replacement character: two for the
    // cut-off one, two for C0 80 and three for the surrogate.
    EXPECT_EQ(read, U"a說\U0001F600\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(characterPosition("說明", 1), 3u);
    // A count beyond the end stops at the end, 6 bytes for two characters.
    EXPECT_EQ(characterPosition("說明", 9), 6u);
}

TEST(Font, MeasuresPiecesThatAddUp) {
    Game game;
    const Font& font = game.the<Fonts>().get();
    EXPECT_DOUBLE_EQ(font.width("戰鬥", 20), 40);
    // A and V are a pair that fonts often kern. The sum holds only without kerning, so pieces can
    // be measured apart.
    EXPECT_DOUBLE_EQ(font.width("戰鬥AV120", 20), font.width("戰鬥A", 20) + font.width("V120", 20));
    EXPECT_EQ(&font, &game.the<Fonts>().get("fonts/no_such_font.ttf"));
}

TEST(Font, TheHouseFontStandsInForFacesWithoutNames) {
    Game game;
    theFiles().addSearchPath(theFiles().writablePath());
    writeFile(theFiles().writablePath() + "named.ttc", fontCollection(true));
    writeFile(theFiles().writablePath() + "nameless.ttc", fontCollection(false));
    Fonts& fonts = game.the<Fonts>();
    EXPECT_NE(&fonts.get("named.ttc"), &fonts.get());
    EXPECT_EQ(&fonts.get("nameless.ttc"), &fonts.get());
}

TEST(TextLines, BreakWhereReadersExpectIt) {
    Game game;
    const Font& font = game.the<Fonts>().get();
    const struct {
        const char* text;
        double characters; // the widest line, in Chinese characters
        std::vector<std::string_view> lines;
    } cases[] = {
        {"", 5, {}},
        {"一二三四五六七", 0, {"一二三四五六七"}},
        {"一二三四五六七", 5, {"一二三四五", "六七"}},
        {"一二三四五，六七", 5, {"一二三四", "五，六七"}},
        {"一二三四「五六」七", 5, {"一二三四", "「五六」七"}},
        {"第一行\n\n第二行\n", 5, {"第一行", "", "第二行", ""}},
        {"say hello world", 4, {"say", "hello", "world"}},
        {"獲得Diamond", 4.5, {"獲得", "Diamond"}},
        {"WWWWWW", 2, {"WW", "WW", "WW"}},
        {"字", 0.5, {"字"}},
    };
    for (const auto& expected : cases) {
        std::vector<std::string_view> lines;
        for (const TextLine& line : breakLines(font, expected.text, 20, expected.characters * 20)) {
            lines.push_back(line.text);
            EXPECT_DOUBLE_EQ(line.width, font.width(line.text, 20));
        }
        EXPECT_EQ(lines, expected.lines) << expected.text;
    }
}
