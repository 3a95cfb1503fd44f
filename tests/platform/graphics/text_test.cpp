#include "platform/graphics/text_lines.h"

#include "value/utf8.h"

#include <gtest/gtest.h>

using namespace quest;

TEST(Utf8, ReadsAnyBytes) {
    const std::string_view text = "a說\xF0\x9F\x98\x80\xE8\xAA\xC0\x80\xED\xA0\x80";
    std::u32string read;
    for (size_t position = 0; position < text.size();) read += nextCharacter(text, position);
    EXPECT_EQ(read, U"a說\U0001F600\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(characterPosition("說明", 1), 3u);
    EXPECT_EQ(characterPosition("說明", 9), 6u);
}

TEST(Font, MeasuresPiecesThatAddUp) {
    Game game;
    const Font& font = game.the<Fonts>().get();
    EXPECT_DOUBLE_EQ(font.width("戰鬥", 20), 40);
    EXPECT_DOUBLE_EQ(font.width("戰鬥AV120", 20), font.width("戰鬥A", 20) + font.width("V120", 20));
    EXPECT_EQ(&font, &game.the<Fonts>().get("fonts/no_such_font.ttf"));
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
