/*
 * Checks the reader of literals: which values it accepts, what it says about faulty text, and how
 * a caller can walk through a file with it piece by piece. Expected problems are compared word for
 * word, positions included, so a changed message or column shows up here. The last test feeds it
 * damaged text and asks only that it ends with a value or a proper error.
 */
#include "value/error.h"
#include "value/literal.h"
#include "value/table.h"

#include <gtest/gtest.h>

#include <random>

using namespace quest;

namespace {

// Answers "none" when the text can be read. Only Error is caught; anything else that is thrown
// fails the test.
std::string problemOf(std::string_view text, const ReadOptions& options = {}) {
    try {
        readLiteral(text, options);
        return "none";
    } catch (const Error& error) {
        return error.what();
    }
}

// Translation puts the text in angle brackets, so a test can see which texts went through it.
ReadOptions dataFile() {
    ReadOptions options;
    options.comments = true;
    options.translate = [](const Value& text) { return Value("<" + std::string(text.text()) + ">"); };
    return options;
}

}

TEST(Literal, ReadsSingleValues) {
    // A number after a backslash has at most three decimal digits: \0651 is character 65, "A",
    // followed by a "1". A backslash before a line break keeps the break in the text, and 1e-999,
    // too small to be told from zero, reads as 0.
    const std::pair<std::string_view, Value> cases[] = {
        {"5", 5},
        {" -12.5 ", -12.5},
        {"2e3", 2000},
        {"4893000000", 4893000000},
        {"true", true},
        {"false", false},
        {"\"a 'b' #c\"", "a 'b' #c"},
        {"'a \"b\"'", "a \"b\""},
        {R"('a\'\"\\\n\t\r\0651')", "a'\"\\\n\t\rA1"},
        {"'a\\\nb'", "a\nb"},
        {"''", ""},
        {"-0", 0},
        {"1e-999", 0},
        {"0.1", 0.1},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(readLiteral(text), value) << text;
}

TEST(Literal, ReadsTablesOfItemsNamesAndKeys) {
    // Items without a key are counted on their own: 10, "x" and 30 get 1, 2 and 3, whatever keys
    // stand between them. A later entry wins, so [2] replaces "x" and the second id replaces 7.
    // That leaves the keys 1, 2, 3, 9, id and "a b", six in all.
    const Value row =
        readLiteral("{10, id = 7, \"x\"; [9] = {1, {}}, ['a b'] = true, 30, id = 8, [2] = 'y',}");
    const Table& table = *row.table();
    EXPECT_EQ(table[1], Value(10));
    EXPECT_EQ(table[2], Value("y"));
    EXPECT_EQ(table[3], Value(30));
    EXPECT_EQ(table["id"], Value(8));
    EXPECT_EQ(table["a b"], Value(true));
    EXPECT_EQ(table[9].table()->length(), 2u);
    EXPECT_EQ(table.size(), 6u);
}

TEST(Literal, TranslatesAndCommentsOnlyWhereAsked) {
    // The first text has a # inside its quotes, which must not begin a comment.
    const std::string_view text = "{ # first\n TI18N('a # b'), TI18N ( \"c\" ) # last\n}";
    const Value row = readLiteral(text, dataFile());
    EXPECT_EQ(row[Value(1)], Value("<a # b>"));
    EXPECT_EQ(row[Value(2)], Value("<c>"));
    // Without a translate function TI18N is a name like any other and is refused.
    EXPECT_EQ(problemOf("{\n TI18N('a')}"), "line 2, column 2: the name TI18N is no value");
    EXPECT_TRUE(tryReadLiteral("1 # one").isNothing());
}

TEST(Literal, SaysWhatIsWrongAndWhere) {
    // Lines and columns count from one. A text that ends too early is reported just behind its
    // last character, column 6 for the five characters of "{1, 2", but a missing quote is reported
    // where the text was opened.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", "line 1, column 1: a value expected"},
        {"{1 2}", "line 1, column 4: ',' or '}' expected"},
        {"{1,\n  x = }", "line 2, column 7: a value expected"},
        {"{1, 2", "line 1, column 6: ',' or '}' expected"},
        {"{[1} = 2}", "line 1, column 4: ']' expected"},
        {"'abc", "line 1, column 1: the text has no closing quote"},
        {"{'abc\n'}", "line 1, column 2: the text has no closing quote on its line"},
        {"'a\\qb'", "line 1, column 3: unknown character after a backslash"},
        {"1 + 2", "line 1, column 3: nothing may follow the value"},
        {"-x", "line 1, column 2: a number has digits"},
        {"os.exit()", "line 1, column 1: the name os is no value"},
        {"{}{}", "line 1, column 3: nothing may follow the value"},
    };
    for (const auto& [text, problem] : cases) EXPECT_EQ(problemOf(text), problem) << text;

    ReadOptions options;
    options.file = "config/item_data.data";
    // The literal may start in the middle of a file. Its first character is then at column 20, and
    // the x behind the brace at 21.
    options.line = 12;
    options.column = 20;
    EXPECT_EQ(problemOf("{x}", options), "config/item_data.data, line 12, column 21: the name x is no value");
    // The 201st brace is refused, so the depth stays bounded however long the text is.
    EXPECT_EQ(problemOf(std::string(100000, '{')), "line 1, column 201: tables are nested too deep");
}

TEST(Literal, ReadsAFileStepByStep) {
    // Each call goes on where the one before stopped, so the order of the steps below is that of
    // the text.
    LiteralReader reader("# rows\ndata_a = 1 # one\n\ndata_b(id, name)\ndata_b_table[7] = {1, 'x'} \n",
                         dataFile());
    EXPECT_EQ(reader.name(), "data_a");
    reader.expect('=');
    EXPECT_EQ(reader.value(), Value(1));
    // A comment behind the value does not count as something left on the line.
    EXPECT_TRUE(reader.atLineEnd());
    EXPECT_EQ(reader.name(), "data_b");
    EXPECT_EQ(reader.line(), 4u);
    // The reader stands right behind the six letters of "data_b".
    EXPECT_EQ(reader.column(), 7u);
    EXPECT_FALSE(reader.atLineEnd());
    EXPECT_EQ(reader.restOfLine(), "(id, name)");
    EXPECT_EQ(reader.name(), "data_b_table");
    EXPECT_TRUE(reader.take('['));
    EXPECT_EQ(reader.value(), Value(7));
    reader.expect(']');
    // A take that does not match answers false and moves nothing, so the "=" is still there for
    // the next line.
    EXPECT_FALSE(reader.take('('));
    reader.expect('=');
    EXPECT_EQ(reader.value()[Value(2)], Value("x"));
    EXPECT_TRUE(reader.atEnd());
}

TEST(Literal, TakesAnyBytes) {
    const std::string seeds[] = {
        "{10001, TI18N(\"a\\nb\"), {1, 2.5e3, -3}, id = 'x', [8] = {effect_type = 1, val = {true, false}}}",
        "{[\"a\"] = 1,\n [\"b\"] = \"x\\\"\\\\\\065\",\n [\"c\"] = {\n  [1] = 10,\n },\n}",
    };
    const std::string_view pieces[] = {"{",  "}",  "[", "]", "=",  ",",      "'",     "\"",
                                       "\\", "\n", "#", "-", "e9", "TI18N(", "\\999", "1"};
    // A fixed seed gives the same texts on every run, so a failing round can be repeated.
    std::mt19937 random(1);
    const ReadOptions options = dataFile();
    for (int round = 0; round < 20000; ++round) {
        std::string text = seeds[random() % std::size(seeds)];
        // One to six changes are made on top of each other: a byte replaced, up to five erased, a
        // piece of syntax put in, or up to ten bytes of the text copied elsewhere.
        for (size_t changes = 1 + random() % 6; changes > 0; --changes) {
            const size_t place = random() % text.size();
            switch (random() % 4) {
            case 0:
                text[place] = static_cast<char>(random());
                break;
            case 1:
                text.erase(place, 1 + random() % 5);
                break;
            case 2:
                text.insert(place, pieces[random() % std::size(pieces)]);
                break;
            case 3:
                text.insert(place, text.substr(random() % text.size(), 10));
                break;
            }
            // An erase can take the last byte, and the next change would then divide by a size of
            // zero.
            if (text.empty()) text = "{";
        }
        // An own copy of exactly the text's size lets the sanitizer see a read past its end.
        const std::vector<char> exact(text.begin(), text.end());
        const std::string problem = problemOf({exact.data(), exact.size()}, options);
        EXPECT_TRUE(problem == "none" || problem.starts_with("line ")) << problem;
    }
}
