/*
 * Follows an error from where it is raised to where it is told: the log, the server, the native
 * crash bridge or a window for the player. failInFrame raises it inside a scheduled call, so it is
 * handled as an uncaught one, while sendErrorToSrv and print_log enter further along. Messages
 * already reported are remembered and not sent again. Several tests make one of these outlets fail
 * itself, which must neither hide the first error nor start an endless round.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/protocol.h"
#include "platform/scene/scheduler.h"
#include "runtime/diagnostics/errors.h"
#include "services/game_net.h"
#include "services/native_layer.h"

using namespace quest;

namespace {

struct ErrorsTest : RuntimeTest {
    ErrorsTest() {
        ProtoMgr::getInstance().transport = [this](int command, const Value& record) {
            sent.push_back(std::to_string(command) + " " + toText(record["msg"]));
        };
    }
    void failInFrame(const std::string& message) {
        // Raised from the scheduler, the error has no test code around it to catch it, and its
        // trace contains this function's name, which the first test looks for.
        theScheduler().once(0, [message] { error(message); });
        theClock().run(0.1);
    }

    std::vector<std::string> sent;
};

}

TEST_F(ErrorsTest, AnUncaughtErrorIsLoggedWithItsTraceAndReportedOnce) {
    // The "%s" is there to show that a message is never used as a format: it has to come out
    // unchanged in each line.
    failInFrame("lost 100%s");
    ASSERT_EQ(log.size(), 3) << "when it is raised, as a report without a server, and with its trace";
    EXPECT_EQ(log[0], "lost 100%s");
    EXPECT_EQ(log[1], "lost 100%s");
    EXPECT_TRUE(log[2].starts_with(std::string(49, '-') + "\nERROR: lost 100%s\n")) << log[2];
    EXPECT_NE(log[2].find("failInFrame"), std::string::npos) << log[2];
    EXPECT_NE(log[2].find("tests/runtime/diagnostics/errors_test.cpp:"), std::string::npos) << log[2];

    log.clear();
    failInFrame("lost 100%s");
    EXPECT_EQ(log, std::vector<std::string>{"lost 100%s"}) << "only as it is raised";
    // With debugger set the repeated error is logged in full again, giving 2 lines instead of the
    // 1 above.
    build().debugger = true;
    log.clear();
    failInFrame("lost 100%s");
    EXPECT_EQ(log.size(), 2) << "a developer sees each one";
    build().SHOW_ERROR = true;
    failInFrame("lost again");
}

TEST_F(ErrorsTest, TheReportGoesToTheServerOrTheNativeLayer) {
    // With this name present the report goes to the server; without it, as in the test before, it
    // ends up in the log.
    game.names.set("ProtocalRulesMgr", make<Table>());
    failInFrame("lost");
    ASSERT_EQ(sent.size(), 1);
    EXPECT_TRUE(sent[0].starts_with("10999 lost|errors_test,")) << sent[0];

    errors().sendErrorToSrv("gone");
    // A message held back while offline must not be remembered as reported, or the same "gone"
    // would be missing once the connection is there.
    EXPECT_EQ(sent.size(), 1) << "not while offline";
    GameNet::getInstance().IsServerConnect = [] { return true; };
    errors().sendErrorToSrv("lost");
    EXPECT_EQ(sent.size(), 1) << "reported before";
    errors().sendErrorToSrv("gone");
    ASSERT_EQ(sent.size(), 2);
    EXPECT_NE(sent[1].find("\nnow_ver: 100\nERROR: gone\n"), std::string::npos) << sent[1];
    EXPECT_FALSE(errors().writeErrorLog("gone", ""));

    std::string bridge;
    // Once the bridge takes reports, the server gets none: sent stays at 2.
    CrashReport::getInstance().report = [&](std::string_view message, std::string_view) { bridge = message; };
    failInFrame("crashed");
    EXPECT_EQ(bridge, "crashed");
    EXPECT_EQ(sent.size(), 2);

    CrashReport::getInstance().report = [&](auto...) { error("no bridge"); };
    log.clear();
    failInFrame("hidden");
    EXPECT_NE(log.back().find("ERROR: hidden"), std::string::npos) << "a failing report hides no error";
}

TEST_F(ErrorsTest, ShippingBuildsShowErrorsToThePlayer) {
    std::vector<std::string> shown;
    errors().show_error = [&](std::string_view text) {
        shown.emplace_back(text);
        // The window fails while showing an error, which is itself an error to show. Without a
        // guard this would open the window again and again. The guard must also be lifted after
        // the failure, or the second "loud" would not be shown.
        error("the window fails");
    };
    print_log("quiet");
    EXPECT_TRUE(shown.empty());
    build().PLATFORM_NAME = "release";
    print_log("loud");
    EXPECT_EQ(shown, std::vector<std::string>{"loud"}) << "an error of the window doesn't open it again";
    EXPECT_NE(log.back().find("ERROR: the window fails"), std::string::npos);
    print_log("loud");
    EXPECT_EQ(shown.size(), 2) << "the window is still there";
}

TEST_F(ErrorsTest, AFailingLogHidesNoError) {
    // Each error is logged as it is raised, so a failing log could replace it with its own. The
    // caller must still catch "lost".
    game.the<Log>().write = [](std::string_view) { error("the disk is full"); };
    try {
        error("lost");
        FAIL();
    } catch (const Error& failure) {
        EXPECT_STREQ(failure.what(), "lost");
    }
    failInFrame("lost");
}

TEST_F(ErrorsTest, ByNameAMessageAloneIsNoFormat) {
    const auto raise = [&](auto... arguments) {
        try {
            game.names.get("error")(arguments...);
        } catch (const Error& failure) {
            return std::string(failure.what());
        }
        return std::string("nothing was raised");
    };
    // A single argument is taken as it is, so "100%d" keeps its percent sign. With more arguments
    // the first is a format: 3.0 fits %d as 3, and a surplus value such as the 2 is ignored.
    EXPECT_EQ(raise("100%d"), "100%d");
    EXPECT_EQ(raise("%s has %d of %.2f%%", "a", 3.0, 1.5), "a has 3 of 1.50%");
    EXPECT_EQ(raise("no place", 2), "no place");
    EXPECT_EQ(log, (std::vector<std::string>{"100%d", "a has 3 of 1.50%", "no place"}));
}

// A trace is cut down to "|file,line" pieces without folders or endings. The name is the run of
// small letters and underscores right before ".cpp": base_view stays whole, MailView leaves "iew",
// and mail2 leaves nothing because a digit stands before the dot. The same place twice in a row is
// listed once.
TEST(ErrorReport, ShortensTraces) {
    const struct {
        std::string_view trace, pieces;
    } cases[] = {
        {"open (src/window/base_view.cpp:12)\nrun (src/core/events.cpp:94)\n", "|base_view,12|events,94"},
        {"[\"mail.cpp\"]:12 [\"mail.cpp\"]:12 [\"mail.cpp\"]:123 [\"mail.cppc\"]", "|mail,12|mail,"},
        {"mail2.cpp:1 MailView.cpp:2", "|iew,2"},
        {"no file", ""},
        {"cpp .cpp", ""},
    };
    for (const auto& [trace, pieces] : cases) EXPECT_EQ(simpleTrace(trace), pieces) << trace;
    // The message loses its [string "..."] wrapping and its folder, and the shortened trace
    // follows it. With an empty trace the message stands alone.
    EXPECT_EQ(simleLogErrorMsg("[string \"views/mail.cpp\"]:3: lost", "events.cpp:9"),
              "mail.cpp:3: lost|events,9");
    EXPECT_EQ(simleLogErrorMsg("lost", ""), "lost");
}
