/*
 * Checks the helpers that turn game data into text: colour markup, server names, text sizes,
 * layout texts, amounts and prices. The fixture sets up a single colour, and logIn() supplies the
 * player's role, without which names and servers stay unresolved. Most tests run a table of inputs
 * and expected results through a direct call, then try the published name with missing or loosely
 * typed arguments.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/modules.h"
#include "platform/nodes/edit_box.h"
#include "runtime/helpers/money_tool.h"
#include "runtime/helpers/texts.h"
#include "services/features.h"

using namespace quest;

namespace {

struct TextsTest : RuntimeTest {
    TextsTest() {
        // Index 3 is the one colour there is. Its parts 255, 16 and 0 become ff, 10 and 00, so the
        // markup says ff1000.
        const auto colours = Table::record({{3, Table::record({{"r", 255}, {"g", 16}, {"b", 0}})}});
        game.the<Config>().set("ColorData", Table::record({{"data_color3", colours}}));
    }
    void logIn() {
        RoleController& role = RoleController::getInstance();
        // The role carries both s9_1 and s9_2, but isTheSameSvr accepts just s9_1, so tests can
        // tell the two checks apart. The %s in the name has to survive when it replaces ~n, so the
        // name must not be used as a pattern.
        role.getRoleVo = [] { return RoleVo{"s9_1", "s9_2", "Ann%s"}; };
        role.isTheSameSvr = [](std::string_view server) { return server == "s9_1"; };
    }
};

}

TEST_F(TextsTest, ColourRunsBecomeMarkup) {
    // A run ends at a second colon, so {3:a:b} keeps just a. An unknown colour leaves the bare
    // text, whereas braces without a colon or without an end stay as they are.
    const struct {
        std::string_view text, markup;
    } cases[] = {
        {"", ""},
        {"a {3:+50%-x} b {3:two}", "a <div fontcolor=ff1000>+50%-x</div> b <div fontcolor=ff1000>two</div>"},
        {"{3:a:b}", "<div fontcolor=ff1000>a</div>"},
        {"{99:plain} {red:plain}", "plain plain"},
        {"{no run} {3:open", "{no run} {3:open"},
    };
    for (const auto& [text, markup] : cases) EXPECT_EQ(splitDataStr(text), markup);
    EXPECT_TRUE(game.names.get("splitDataStr")().isNothing());
    // Before the login there is no name to put in, so ~n stays.
    EXPECT_EQ(splitDataStr("~n and ~n"), "~n and ~n");
    logIn();
    EXPECT_EQ(splitDataStr("~n and ~n"), "Ann%s and Ann%s");
}

TEST_F(TextsTest, NamesTellTheServerOfOthers) {
    EXPECT_EQ(transformNameByServ("Bob", "s9_3"), "Bob") << "before the login";
    EXPECT_EQ(getServerName("s9_3"), "");
    EXPECT_EQ(getServerIndex("s9_3").number, Value(0));
    logIn();
    // The part after the underscore gives the number, as text: s9_3 becomes S3 and "3". s9_2
    // counts as own but still shows its tag, because the name goes by isTheSameSvr. A foreign
    // prefix such as k2 gets a general tag and the number 0, and ids of robots or without an
    // underscore leave the name plain.
    const struct {
        std::string_view server, name, tag;
        Value number;
        bool is_own;
    } cases[] = {
        {"s9_3", "[S3]Bob", "S3", "3", false},
        {"s9_1", "Bob", "S1", "1", true},
        {"s9_2", "[S2]Bob", "S2", "2", true},
        {"k2_3", "[異域]Bob", "異域", 0, false},
        {"robot_1", "Bob", "", 0, false},
        {"robot", "Bob", "", 0, false},
        {"7", "Bob", "", 0, false},
    };
    for (const auto& [server, name, tag, number, is_own] : cases) {
        const std::string id(server);
        EXPECT_EQ(transformNameByServ("Bob", id), name) << id;
        EXPECT_EQ(getServerName(id), tag) << id;
        EXPECT_EQ(getServerIndex(id).number, number) << id;
        EXPECT_EQ(getServerIndex(id).is_own, is_own) << id;
    }
    // A name that already begins with a server tag does not get another.
    EXPECT_EQ(transformNameByServ("【S3】Bob", "s9_3"), "【S3】Bob");
    EXPECT_EQ(getServerIndex(std::nullopt).number, Value(""));
}

TEST_F(TextsTest, MeasuresAndShortens) {
    EXPECT_EQ(getTextBgSizeByTextContent({.text = "字"}), (Size{80, 80}));
    // Twelve characters need more than one line, so the height grows from 80 to 120 while the
    // width stops at 160. Five fill one line exactly and must not cause a second.
    EXPECT_EQ(getTextBgSizeByTextContent({.text = "一二三四五六七八九十十一"}), (Size{160, 120}));
    EXPECT_EQ(getTextBgSizeByTextContent({.text = "一二三四五"}), (Size{160, 80}))
        << "just as long as the line";
    EXPECT_EQ(game.names.get("getTextBgSizeByTextContent")("字", 0, 0, 0)["width"], Value(20));
    // The limit counts characters, not bytes: each of these takes three bytes in UTF-8. A text of
    // exactly the limit gets no dots.
    EXPECT_EQ(transformTextToShort("一二三四五六", 3), "一二三...");
    EXPECT_EQ(transformTextToShort("一二三四五六", 6), "一二三四五六");
}

TEST_F(TextsTest, SetsTheTextsOfALayout) {
    const auto root = make<Node>();
    const auto label = make<Label>();
    label->setName("title");
    root->addChild(label);
    // Nodes are found by name below the root, and a name that is not there is passed over.
    setTextContentList(root.get(), {{"title", "Mail"}, {"missing", "x"}});
    EXPECT_EQ(label->text(), "Mail");

    const auto box = make<EditBox>();
    box->setName("search");
    root->addChild(box);
    // By name the list holds pairs of name and text, and a number is accepted as text.
    game.names.get("setTextContentList")(
        root, Table::list({Table::list({"title", 500}), Table::list({"search", "Runes"})}));
    EXPECT_EQ(label->text(), "500");
    EXPECT_EQ(box->text(), "Runes");

    const auto widget = make<Node>();
    std::string shown;
    widget->setName("rules");
    // A node that is neither label nor edit box gets its text through its own setString function.
    widget->set("setString", makeFunction([&](Node&, std::string text) { shown = text; }));
    root->addChild(widget);
    setTextContentList(root.get(), {{"rules", "Win"}});
    EXPECT_EQ(shown, "Win");
}

TEST_F(TextsTest, AmountsAreShortenedAndNeverRoundedUp) {
    // Shortening starts at 100000. 萬 stands for 10000 and drops the rest: 99999999 / 10000 =
    // 9999.9999 gives 9999. 億 stands for 100000000 and keeps one decimal, cut off: 1.29999999
    // gives 1.2. Without separators, amounts too small to shorten stay numbers.
    const struct {
        double amount;
        Value with, without;
    } cases[] = {
        {999, "999", 999},
        {-1234, "-1,234", -1234},
        {99999, "99,999", 99999},
        {100000, "10萬", "10萬"},
        {99999999, "9,999萬", "9999萬"},
        {100000000, "1億", "1億"},
        {129999999, "1.2億", "1.2億"},
        {199999999, "1.9億", "1.9億"},
        {123456789012, "1,234.5億", "1234.5億"},
    };
    for (const auto& [amount, with, without] : cases) {
        EXPECT_EQ(MoneyTool::GetMoneyString(amount), with);
        EXPECT_EQ(MoneyTool::GetMoneyString(amount, false), without);
    }
    EXPECT_EQ(MoneyTool::GetMoneyWanString(99999), Value(99999));
    EXPECT_EQ(MoneyTool::GetMoneyWanString(159999), Value("15萬"));
    const Value tool = game.names.get("MoneyTool");
    EXPECT_EQ(tool["GetMoneyString"](), Value(0));
    // The sign is not a digit: three digits after it need no separator.
    EXPECT_EQ(tool["moneyFormat"](-999), Value("-999"));
    EXPECT_EQ(tool["split"]("ab", "")[2], Value("b"));
}

TEST_F(TextsTest, PricesFollowTheChannelThenTheEdition) {
    // The channel decides first, so zu keeps its own currency in the edition india, where other
    // falls back to INR. The second function gives the number without the currency, but for k27wr
    // it returns the price of 7 although the text says $1.
    const struct {
        std::string_view channel, edition;
        double price;
        std::string_view text, number;
    } cases[] = {
        {"vor", "", 7, "30車票", "30"},        {"zu", "india", 7, "Pellik 70", "70"},
        {"tam", "", 7, "58TM幣", "58"},        {"tam", "", 30, "214TM幣", "214"},
        {"korean_1", "", 1, "192韩元", "192"}, {"other", "india", 7, "81 INR", "81"},
        {"k27wr", "", 7, "$1", "7"},           {"other", "en", 14, "$2", "2"},
        {"p802", "", 7, "7元", "7"},
    };
    for (const auto& [channel, edition, price, text, number] : cases) {
        // Set anew for each case, so that no edition carries over to the next.
        build().APP_ROUTE = std::string(edition);
        EXPECT_EQ(MoneyTool::GetChannelMoneyString(std::string(channel), price), text);
        EXPECT_EQ(MoneyTool::GetChannelMoneyString2(std::string(channel), price), number);
    }
    // Which prices are on offer depends on APP_ROUTE: 6 is accepted for p802 but not for other.
    build().PLATFORM = BuildGlobals::WINDOWS;
    build().APP_ROUTE = "p802";
    EXPECT_FALSE(MoneyTool::isSupportPrice(1));
    EXPECT_TRUE(MoneyTool::isSupportPrice(6));
    build().APP_ROUTE = "other";
    EXPECT_FALSE(MoneyTool::isSupportPrice(6));
    EXPECT_TRUE(MoneyTool::isSupportPrice(10));
}
