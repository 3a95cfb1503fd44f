/*
 * Plays the mail example through, from a server message to an event, a looked-up item name and a
 * command sent back, and then checks that the documentation quotes the example's code word for
 * word. Changing the example therefore means changing the document too.
 */
#include "example/mail_feature.h"

#include "core/modules.h"
#include "core/protocol.h"
#include "core/publish.h"
#include "lookups/publish.h"
#include "printing.h"

#include <fstream>
#include <sstream>

using namespace quest;

TEST(Feature, WorksAsTheDocumentationShowsIt) {
    Game game;
    publishCore(game.names);
    publishLookups(game.names);
    theModules().addData(QUEST_ROOT);
    theModules().add("mail/mail_controller", {"MailController"}, publishMail);

    const Value mail = game.names.get("MailController")["getInstance"](); // loads the feature
    int arrived = 0;
    GlobalEvent::getInstance().Bind(MailEvent::ARRIVED,
                                    [&](Args arguments) { arrived = fromValue<int>(arguments[0]); });
    ProtoMgr::getInstance().receive(10800, Table::record({{"id", 7}, {"title", "歡迎"}, {"gift", 10001}}));
    EXPECT_EQ(arrived, 7);
    const MailController& controller = MailController::getInstance();
    EXPECT_EQ(controller.giftName(controller.letters.at(0)), "進階石");

    int taken = 0;
    // Takes the place of the connection, so the record that takeGift sends can be read here.
    ProtoMgr::getInstance().transport = [&](int, const Value& record) {
        taken = fromValue<int>(record["id"]);
    };
    mail["takeGift"](mail, 7);
    EXPECT_EQ(taken, 7);
}

TEST(Feature, IsShownInTheDocumentationAsItStands) {
    const auto read = [](const char* path) {
        std::stringstream text;
        text << std::ifstream(path).rdbuf();
        return text.str();
    };
    const std::string code = read(QUEST_ROOT "/tests/example/mail_feature.h");
    // The cut ends before the last line break that a closing brace follows. The blank line above
    // that brace leaves one line break in the text, which puts the closing fence on its own line.
    const size_t start = code.find("struct MailEvent"), end = code.rfind("\n}"); // without its namespace
    const std::string block = "```cpp\n" + code.substr(start, end - start) + "```";
    EXPECT_NE(read(QUEST_ROOT "/docs/architecture.md").find(block), std::string::npos);
}
