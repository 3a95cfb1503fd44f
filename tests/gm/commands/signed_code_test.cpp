#include "gm/fixture.h"

#include "core/log.h"
#include "gm/commands/signed_code.h"
#include "platform/system/signature.h"

#include <algorithm>

namespace quest {
namespace {

struct SignedCodeTest : GmTest {
    SignedCodeTest() {
        build().SERVER_PUBLIC_KEY = keys.open;
        theClock().setWall(1000);
    }

    /// As a server makes it.
    Ref<Table> signedMessage(const std::string& code, int type = 1, int expires = 1060) const {
        const std::string text = "10391\n" + toText(type) + "\n" + toText(expires) + "\n" + code;
        return Table::record(
            {{"data", code}, {"type", type}, {"expires", expires}, {"sign", sign(text, keys.secret)}});
    }
    bool runs(const Ref<Table>& message) {
        game.names.set("ran", {});
        ProtoMgr::getInstance().receive(10391, message);
        return static_cast<bool>(game.names.get("ran"));
    }

    const SigningKeys keys = makeSigningKeys();
};

TEST_F(SignedCodeTest, AnswersWhenItIsAskedTo) {
    EXPECT_TRUE(runs(signedMessage("ran = true", 0)));
    EXPECT_EQ(lastSent(), "none");
    runs(signedMessage("return 6 * 7"));
    EXPECT_EQ(lastSent(), "10391 42");
    runs(signedMessage("ran = true"));
    EXPECT_EQ(lastSent(), "10391 error");
}

TEST_F(SignedCodeTest, RunsOnlyAsItWasSignedAndWhileTheToolsAreOn) {
    for (const auto& [field, forged] : std::initializer_list<std::pair<Value, Value>>{{"data", "ran = 1"},
                                                                                      {"type", 1},
                                                                                      {"expires", 2000},
                                                                                      {"expires", {}},
                                                                                      {"sign", ""},
                                                                                      {"sign", {}}}) {
        const auto message = signedMessage("ran = true", 0);
        message->set(field, forged);
        EXPECT_FALSE(runs(message)) << toText(field);
    }
    EXPECT_FALSE(runs(signedMessage("ran = true", 0, 999)));
    build().SHOW_GM = false;
    EXPECT_FALSE(runs(signedMessage("ran = true")));
    EXPECT_EQ(lastSent(), "none");
}

TEST_F(SignedCodeTest, RunsOnceAlsoAcrossARestart) {
    const auto message = signedMessage("ran = true");
    EXPECT_TRUE(runs(message));
    EXPECT_TRUE(runs(signedMessage("ran = true", 1, 1061)));
    EXPECT_FALSE(runs(message));

    std::string respelled(message->get("sign").text());
    std::ranges::transform(respelled, respelled.begin(), toupper);
    message->set("sign", respelled);
    EXPECT_FALSE(runs(message));

    const std::string folder = theFiles().writablePath();
    Game next;
    theFiles().setWritablePath(folder);
    build().SERVER_PUBLIC_KEY = keys.open;
    EXPECT_FALSE(SignedCode::accept(message));
    EXPECT_TRUE(SignedCode::accept(signedMessage("another = true")));
}

TEST_F(SignedCodeTest, DoesNotRunWhileThatCannotBeRecorded) {
    std::string last_line;
    game.the<Log>().write = [&](std::string_view line) { last_line = line; };
    const std::string in_the_way = theFiles().writablePath() + "store.data.new";
    ASSERT_TRUE(Files::makeFolder(in_the_way));
    const auto message = signedMessage("ran = true");
    EXPECT_FALSE(runs(message));
    EXPECT_EQ(last_line, "signed code is not run, since its signature can't be recorded as spent");

    ASSERT_TRUE(Files::rename(in_the_way, in_the_way + ".away"));
    EXPECT_TRUE(runs(message));
    EXPECT_FALSE(runs(message));
    game.the<Log>().write = [](std::string_view) {};
}

}
}
