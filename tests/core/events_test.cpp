/*
 * Drives the global bus, the frame-bound EventSystem and the bus as reached by name, with a fresh
 * Game for each test. Listeners made by note() append their name and arguments to calls, and
 * take() hands that list out and empties it, so each expectation sees just what ran since the
 * take() before it. Log lines go to a second list, which lets the misuse test tell refusals that
 * write to the log from those that stay quiet.
 */
#include "core/events.h"
#include "core/log.h"
#include "core/publish.h"

#include "printing.h"

using namespace quest;

namespace {

struct EventsTest : testing::Test {
    EventsTest() {
        publishCore(game.names);
        game.the<Log>().write = [this](std::string_view line) { log.emplace_back(line); };
    }
    Listener note(std::string name) {
        // The event id is not among the arguments, so Fire("mail", 1, "a") is recorded as "first 1
        // a".
        return [this, name = std::move(name)](Args arguments) {
            calls.push_back(name);
            for (const Value& argument : arguments) calls.back() += " " + toText(argument);
        };
    }
    std::vector<std::string> take() { return std::exchange(calls, {}); }

    // Has to stay ahead of bus: getInstance() answers for the running game, so one must exist when
    // bus is initialised.
    Game game;
    GlobalEvent& bus = GlobalEvent::getInstance();
    std::vector<std::string> calls;
    std::vector<std::string> log;
};

using Calls = std::vector<std::string>;

template<class Body>
std::string failure(const Body& body) {
    try {
        body();
    } catch (const Error& error) {
        return error.what();
    }
    // Returned rather than thrown, so a missing error shows up as a readable mismatch. Exceptions
    // other than Error pass through.
    return "no error";
}

}

TEST_F(EventsTest, CallListenersUntilTheyAreUnbound) {
    const auto first = bus.Bind("mail", note("first"));
    const auto second = bus.Bind("mail", note("second"));
    const auto other = bus.Bind(5, note("other"));
    EXPECT_EQ(second->bind_id, 2);
    bus.Fire("mail", 1, "a");
    bus.Fire("unknown");
    EXPECT_EQ(take(), (Calls{"first 1 a", "second 1 a"}));

    bus.UnBind(first);
    bus.UnBind(first);
    bus.UnBind(Table::record({{"event_id", "mail"}, {"bind_id", 2}})); // made by hand: ignored
    bus.UnBindMacro({});
    // Ids count per event: the binding to 5 took none from "mail", and the released id 1 is not
    // given out again.
    EXPECT_EQ(bus.Bind("mail", note("third"))->bind_id, 3);
    bus.Fire("mail");
    EXPECT_EQ(take(), (Calls{"second", "third"}));

    bus.UnBindAll();
    bus.Fire("mail");
    bus.Fire(5);
    EXPECT_EQ(take(), Calls());
}

TEST_F(EventsTest, LetListenersBindAndUnbindWhileTheyRun) {
    Ref<EventHandle> self, next;
    // Captures the handles by reference because they are assigned only after Bind returns.
    self = bus.Bind("mail", [&](Args) {
        calls.push_back("self");
        bus.UnBind(self);
        // next is still waiting for its turn in this very Fire, and must be skipped.
        bus.UnBind(next);
        // So many additions would upset a walk over a container that moves its elements as it
        // grows. None of them may run before the next Fire.
        for (int times = 0; times < 100; ++times) bus.Bind("mail", note("new"));
    });
    next = bus.Bind("mail", note("next"));
    bus.Bind("mail", note("last"));
    bus.Fire("mail");
    EXPECT_EQ(take(), (Calls{"self", "last"}));
    bus.Fire("mail");
    // last and the hundred new ones; self and next are gone.
    EXPECT_EQ(calls.size(), 101u);
}

TEST_F(EventsTest, PassErrorsOfListenersToTheCaller) {
    bus.Bind("mail", [](Args) { error("broken"); });
    bus.Bind("mail", note("later"));
    EXPECT_EQ(failure([&] { bus.Fire("mail"); }), "broken");
    EXPECT_EQ(take(), Calls());
    // Starts the event afresh: the throwing listener is dropped and ids begin at 1 again.
    bus.CreateEvent("mail");
    EXPECT_EQ(bus.Bind("mail", note("fresh"))->bind_id, 1);
    bus.Fire("mail");
    EXPECT_EQ(take(), Calls{"fresh"});
}

TEST_F(EventsTest, WaitForTheNextUpdate) {
    const auto system = make<EventSystem>();
    system->FireNextFrame("mail"); // nobody has bound it yet: dropped
    const auto early = system->Bind("mail", note("early"));
    system->FireNextFrame("mail", 1);
    system->Bind("mail", [&](Args) {
        // Runs before late, so it sees 0, 1, 2 and then 3 calls. It queues three more events, and
        // the same Update delivers them all.
        if (calls.size() < 3) system->FireNextFrame("mail", "again");
    });
    // Listeners are looked up at delivery: early misses the event queued while it was bound, and
    // late gets it.
    system->UnBind(early);
    system->Bind("mail", note("late"));
    EXPECT_EQ(take(), Calls());
    system->Update();
    EXPECT_EQ(take(), (Calls{"late 1", "late again", "late again", "late again"}));

    system->FireNextFrame("mail", "last");
    EXPECT_EQ(game.names.get("_inner_event_system_list")[system->system_id], Value(system));
    system->DeleteMe();
    EXPECT_TRUE(game.names.get("_inner_event_system_list")[system->system_id].isNothing());
    EXPECT_EQ(system->Bind("mail", note("never")), nullptr);
    system->Fire("mail");
    system->FireNextFrame("mail");
    system->Update();
    // Only the event queued before DeleteMe arrives. Whatever is queued afterwards is dropped.
    EXPECT_EQ(take(), Calls{"late last"});
}

TEST_F(EventsTest, RefuseMisuse) {
    const auto system = make<EventSystem>();
    EXPECT_EQ(failure([&] { bus.UnBind({}); }), "Try to unbind a nil event_id");
    EXPECT_EQ(failure([&] { system->Fire({}); }), "Try to call EventSystem:Fire() with a nil event_id");
    EXPECT_EQ(failure([&] { system->FireNextFrame({}); }),
              "Try to call EventSystem:FireNextFrame() with a nil event_id");
    EXPECT_TRUE(log.empty());
    EXPECT_EQ(failure([&] { bus.Fire({}); }), "Try to call Event:Fire() with a nil event_id");
    EXPECT_EQ(failure([&] { system->Bind({}, note("")); }), "Try to bind to a nil event_id");
    EXPECT_EQ(log.size(), 2u); // the calls that led there
}

TEST_F(EventsTest, WorkByName) {
    const Value events = game.names.get("GlobalEvent")["getInstance"]();
    const Value handle = events["Bind"](events, "mail", make<Function>([&](Args arguments) {
                                            // Args count from 0, unlike tables, so this is the
                                            // second argument after the event id.
                                            calls.push_back(toText(arguments[1]));
                                            return Value();
                                        }));
    EXPECT_EQ(handle["bind_id"], Value(1));
    events["Fire"](events, "mail", 1, "b");
    EXPECT_EQ(take(), Calls{"b"});
    // The list is keyed by bind_id. Calling an entry directly bypasses Fire, so no event id is
    // passed.
    events["event_list"]["mail"]["event_func_list"][1](1, "c");
    EXPECT_EQ(take(), Calls{"c"});
    events["DeleteMe"](events);
    events["Fire"](events, "mail", 1, "d");
    EXPECT_TRUE(events["Bind"](events, "mail", makeFunction([] {})).isNothing());
    EXPECT_EQ(take(), Calls());
}
