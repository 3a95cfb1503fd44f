/*
 * Feeds markup and attribute texts to the label parser and compares the results with tables of
 * expected output. For whole texts the parsed elements are flattened into one string, so tag name,
 * attributes, content and order are checked in one comparison. The fixture diverts the log into a
 * vector, which shows which broken markup is reported and which passes in silence.
 */
#include "window/rich_text/labelparser.h"

#include "core/log.h"
#include "value/writer.h"

#include "printing.h"

using namespace quest;

namespace {

struct LabelparserTest : testing::Test {
    LabelparserTest() {
        game.the<Log>().write = [this](std::string_view line) { log.emplace_back(line); };
    }

    /// A line for each element, as in `div {fontcolor=#249003} 1`.
    static std::string elements(std::string_view text) {
        std::string lines;
        for (const LabelElement& element : labelparser::parse(text)) {
            lines += element.labelname + " {";
            // The brace just written tells the first attribute from later ones, so a space stands
            // only between two attributes.
            for (const auto [name, value] : *element.attributes)
                lines += (lines.ends_with('{') ? "" : " ") + toText(name) + "=" + toText(value);
            lines += "}" + (element.content ? " " + std::string(*element.content) : "") + "\n";
        }
        return lines;
    }

    Game game;
    std::vector<std::string> log;
};

}

TEST_F(LabelparserTest, CutsATextIntoElements) {
    // Tag and attribute names come out in lower case, a repeated attribute keeps its last value,
    // and elements without content vanish unless they are images with attributes.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"平凡", "div {} 平凡\n"},
        {"每日登錄<div fontColor=#249003>1</div>次",
         "div {} 每日登錄\ndiv {fontcolor=#249003} 1\ndiv {} 次\n"},
        {"<div fontcolor=#68452a>收益<div fontcolor=#249015>120</div>分鐘</div>",
         "div {fontcolor=#68452a} 收益\ndiv {fontcolor=#249015} 120\ndiv {fontcolor=#68452a} 分鐘\n"},
        {"值<img src='resource/item/3.png' scale=0.3 />鑽",
         "div {} 值\nimg {src=resource/item/3.png scale=0.3}\ndiv {} 鑽\n"},
        {"<DIV outline=2,#6d4f31\thref=xxx>立贈</div>", "div {outline=2,#6d4f31 href=xxx} 立贈\n"},
        {"<div\u00A0fontsize=20 fontsize=30 = a= =b>大</div>", "div {fontsize=30} 大\n"},
        {"<div></div><img></img>", ""},
        {"<b>粗</b>", "b {} 粗\n"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(elements(text), expected) << text;
}

TEST_F(LabelparserTest, KeepsTheContentOfBrokenMarkup) {
    // A closing tag also ends what was opened inside it: in the last case `</b>` ends the inner
    // div too, so 乙 is plain again. One that matches nothing is dropped and the text around it
    // stays.
    const std::pair<const char*, const char*> cases[] = {
        {"1 < 2", "div {} 1 < 2\n"},
        {"> <div>甲</div> <", "div {} > \ndiv {} 甲\ndiv {}  <\n"},
        {"</div></div>", ""},
        {"甲<div fontsize=30>乙", "div {} 甲\ndiv {fontsize=30} 乙\n"},
        {"<div>甲</div>乙<div>丙</div>", "div {} 甲\ndiv {} 乙\ndiv {} 丙\n"},
        {"甲</div>乙</b>丙", "div {} 甲\ndiv {} 乙\ndiv {} 丙\n"},
        {"<div fontsize=30>甲<img src=a>乙</div>丙",
         "div {fontsize=30} 甲\nimg {src=a}\ndiv {fontsize=30} 乙\ndiv {} 丙\n"},
        {"<b><div>甲</b>乙", "div {} 甲\ndiv {} 乙\n"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(elements(text), expected) << text;
    // Checked before the next parse, because the missing label name does write a line.
    EXPECT_TRUE(log.empty());
    EXPECT_EQ(elements("<傷害>甲"), " {}\ndiv {} 甲\n");
    EXPECT_EQ(log, std::vector<std::string>{"labelparser # error: label name not found"});
}

TEST_F(LabelparserTest, TellsTextsNumbersAndBooleansApart) {
    // Quotes keep a number a text, and so do leading zeros, as in 001122 or the exponent of
    // 12e003. Numbers too large for a double stay texts as well.
    const std::pair<const char*, Value> cases[] = {
        {"'3'", "3"},         {"x\"a'/", "a"},    {"''", "''"},         {"True", true}, {"false", false},
        {"249003", 249003},   {"-.5", -0.5},      {"+2e1", 20},         {"0x1F", 31},   {"0.3/", "0.3/"},
        {"inf", "inf"},       {"1e999", "1e999"}, {"0x", "0x"},         {"-", "-"},     {"001122", "001122"},
        {"12e003", "12e003"}, {"20.000", 20},     {"8bff8e", "8bff8e"},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(labelparser::parseValue(text), value) << text;
}
