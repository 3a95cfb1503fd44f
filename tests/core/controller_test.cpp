/*
 * Checks how controllers set themselves up and receive messages, and how timers and the queue
 * share out work over time. A controller's hooks run at its first getInstance(), where it
 * registers handlers by name; ProtoMgr then passes each received record to the handler of its
 * number. The fixture gives every test a fresh Game with the core names published and collects the
 * log. Time moves when a test runs the clock.
 */
#include "core/controller.h"
#include "core/log.h"
#include "core/protocol.h"
#include "core/publish.h"
#include "core/queue_manager.h"
#include "core/timers.h"

#include "printing.h"

using namespace quest;

namespace {

using Calls = std::vector<std::string>;

// Notes the order of its hooks in calls, which the tests compare.
struct MailController : Singleton<MailController, BaseController> {
    MailController() {
        config = [this] { calls.push_back("config"); };
        registerEvents = [this] {
            // Asking for the instance in the middle of its own set-up must neither start the
            // set-up again nor recurse.
            getInstance();
            calls.push_back("events");
        };
        registerProtocals = [this] {
            calls.push_back("protocols");
            RegisterProtocal(10391, "handle10391");
        };
    }
    void handle10391(const Value& record) { calls.push_back(toText(record["text"])); }
    Calls calls;
};

struct ControllerTest : testing::Test {
    ControllerTest() {
        publishCore(game.names);
        game.the<Log>().write = [this](std::string_view line) { log.emplace_back(line); };
    }
    Game game;
    Calls log;
};

}

TEST_F(ControllerTest, SetsItselfUpOnceAndHandlesMessages) {
    // The handler is registered as a text, so the method has to be published under that name.
    game.names.singleton<MailController, BaseController>("MailController")
        .method("handle10391", &MailController::handle10391);
    EXPECT_EQ(MailController::getInstance().calls, (Calls{"config", "events", "protocols"}));
    ProtoMgr::getInstance().receive(10391, Table::record({{"text", "hello"}}));
    // Nobody registered 10392, so it is dropped: three hooks and one message make four calls.
    ProtoMgr::getInstance().receive(10392, {});
    EXPECT_EQ(MailController::getInstance().calls.back(), "hello");
    EXPECT_EQ(MailController::getInstance().calls.size(), 4u);
}

TEST_F(ControllerTest, GivesItselfToHooksThatAreSetByName) {
    game.names.singleton<MailController, BaseController>("MailController");
    const Value mail = game.names.get("MailController");
    Value set_up;
    // Set before the first getInstance(), this replaces the C++ hook, so "config" is missing from
    // calls.
    mail.object()->set("config", makeFunction([&](const Value& controller) { set_up = controller; }));
    mail["getInstance"]();
    EXPECT_EQ(set_up, mail);
    EXPECT_EQ(MailController::getInstance().calls, (Calls{"events", "protocols"}));
    mail["registerEvents"](mail);
    EXPECT_EQ(MailController::getInstance().calls.back(), "events");
}

TEST_F(ControllerTest, CanBeMadeWhileTheProgramRuns) {
    const Value type = game.names.get("BaseClass")(game.names.get("BaseController"));
    int set_up = 0;
    std::string text;
    // Functions set by name receive the controller as their first argument; a handler gets the
    // record after it.
    type.object()->set("registerProtocals", makeFunction([&](const Value& self) {
                           ++set_up;
                           self["RegisterProtocal"](self, 1, "handle1");
                       }));
    type.object()->set("handle1",
                       makeFunction([&](const Value&, const Value& record) { text = toText(record); }));
    // A class made this way is its own instance.
    EXPECT_EQ(type["getInstance"](type), type);
    type["getInstance"](type);
    EXPECT_EQ(set_up, 1);
    ProtoMgr::getInstance().receive(1, "hello");
    EXPECT_EQ(text, "hello");
}

TEST_F(ControllerTest, SendsOnlyRequestsWithACommand) {
    Calls sent;
    // The check holds even for the request sent below without a record: an empty table goes out.
    ProtoMgr::getInstance().transport = [&](int command, const Value& record) {
        ASSERT_TRUE(record.table());
        sent.push_back(std::to_string(command));
    };
    BaseController::SendProtocal(0);
    const Value base = game.names.get("BaseController");
    // An empty command is refused just like 0, with the same line in the log.
    base["SendProtocal"](base, Value(), Table::record({}));
    EXPECT_EQ(log, (Calls{"发送失败, 错误的协议号", "发送失败, 错误的协议号"}));
    BaseController::SendProtocal(10399);
    EXPECT_EQ(sent, Calls{"10399"});
}

TEST_F(ControllerTest, TimersKeepTheirRhythm) {
    Clock& clock = theClock();
    GlobalTimeTicket& timers = GlobalTimeTicket::getInstance();
    int endless = 0, thrice = 0, failing = 0, added = 0;
    const int id = timers.add([&] { ++endless; }, 0.1);
    timers.add([&] { ++thrice; }, 0.2, 3);
    timers.add(
        [&] {
            // Adds timers while the timers are being run and then throws. Neither may disturb the
            // others, and the error has to end in on_error.
            ++failing;
            for (int times = 0; times < 50; ++times) timers.add([&] { ++added; }, 0, 1);
            error("broken");
        },
        0.5, 1, "key");
    int errors = 0;
    clock.on_error = [&](const std::exception&) { ++errors; };

    clock.run(0.5);
    // In 0.5 seconds the timer of 0.1 fires five times, and the one of 0.2 twice, at 0.2 and 0.4.
    // Its third and last call comes at 0.6.
    EXPECT_EQ(endless, 5);
    EXPECT_EQ(thrice, 2);
    EXPECT_EQ(failing, 1);
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(added, 0); // what starts in a frame runs in the next
    clock.step();
    EXPECT_EQ(added, 50);
    clock.run(0.5);
    EXPECT_EQ(thrice, 3);
    EXPECT_EQ(failing, 1);
    timers.remove(id);
    // Removing a timer that is gone already does nothing.
    timers.remove(id);
    const int before = endless;
    clock.run(1);
    EXPECT_EQ(endless, before);
}

TEST_F(ControllerTest, ATimerTakesThePlaceOnlyOfOneWithItsKey) {
    GlobalTimeTicket& timers = GlobalTimeTicket::getInstance();
    std::string calls;
    const int first = timers.add([&] { calls += "a"; }, 0.1);
    // This key equals the number of the first timer, yet that one goes on. The next timer has the
    // same key as this one and replaces it, so "a" and "c" are heard.
    timers.add([&] { calls += "b"; }, 0.1, 0, first); // a key that looks like the number of another timer
    timers.add([&] { calls += "c"; }, 0.1, 0, first);
    theClock().run(0.1);
    EXPECT_EQ(calls, "ac");
    // A key is matched before a number: this removes "c", and "a" keeps running.
    timers.remove(first);
    theClock().run(0.1);
    EXPECT_EQ(calls, "aca");
}

TEST_F(ControllerTest, TheQueueRunsOneCallbackATick) {
    QueueManager& queue = QueueManager::getInstance();
    Calls calls;
    const auto note = [&](std::string name) { return [&calls, name] { calls.push_back(name); }; };
    queue.add(1, "a", note("1"));
    // An entry without a callback still uses up a tick, which is why the second run below adds
    // nothing.
    queue.add(2, "b", {});
    queue.add(3, "a", note("3"));
    queue.add(4, "", [&] {
        calls.push_back("4");
        queue.add(5, "", note("5"));
    });
    theClock().run(0.1);
    EXPECT_EQ(calls, Calls{"1"});
    // Drops entry 3, the one still waiting under this name.
    queue.remove("a");
    theClock().run(0.1);
    EXPECT_EQ(calls, Calls{"1"});
    theClock().run(0.1);
    EXPECT_EQ(calls, (Calls{"1", "4"}));
    // Entry 4 added another while it ran, so the queue is still busy.
    EXPECT_TRUE(queue.is_in_require);
    theClock().run(0.1);
    EXPECT_EQ(calls, (Calls{"1", "4", "5"}));
    EXPECT_FALSE(queue.is_in_require);

    queue.add(6, "a", note("6"));
    // Removing the last waiting entry frees the queue at once, without a tick.
    queue.remove("a");
    EXPECT_FALSE(queue.is_in_require);
}
