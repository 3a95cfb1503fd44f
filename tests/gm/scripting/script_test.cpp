/*
 * Runs pieces of Lua against the global names of a game and compares what comes back, what has
 * changed on the C++ side, or the text of the error. Tables, functions and objects are passed in
 * both directions, and much here depends on them being the same ones afterwards and no copies. The
 * later tests hold scripts to their limits in time, memory and reachable names, and check that the
 * interpreter can still be used after a run was ended.
 */
#include "gm/scripting/script.h"

#include "value/error.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

struct ScriptTest : testing::Test {
    // Turns the error into a text, so that a test can compare the whole message, including the
    // line.
    std::string failure(std::string_view code) {
        try {
            script.run(code);
        } catch (const Error& failure) {
            return failure.what();
        }
        return "no failure";
    }

    // Declared before the script, so it is there first and ends last.
    Game game;
    Script script;
};

TEST_F(ScriptTest, ReadsCallsAndChangesTheGlobalTableItself) {
    const auto row = Table::record({{"name", "進階石"}, {"price", 20}});
    const auto items = make<Table>();
    items->set(10001, row);
    const auto space = Table::record({{"data_item", items}});
    space->set("data_get_data", makeFunction([items](int id) { return items->get(id); }));
    game.names.set("Config", Table::record({{"ItemData", space}}));
    int width = 720;
    // The name is bound to the variable itself, so an assignment in the script writes to width:
    // 720 / 2 = 360.
    game.names.variable("SCREEN_WIDTH", width);

    EXPECT_EQ(script.evaluate("Config.ItemData.data_get_data(10001).name"), Value("進階石"));
    EXPECT_EQ(script.evaluate("Config.ItemData.data_get_data(1)"), Value());
    script.run(
        "SCREEN_WIDTH = SCREEN_WIDTH / 2  Config.ItemData.data_item[10001].price = 35  fresh = {1, 2}");
    EXPECT_EQ(width, 360);
    EXPECT_EQ(row->get("price"), Value(35));
    EXPECT_EQ(game.names.get("fresh")[2], Value(2));
    // A row reached by two ways has to compare as equal, which holds only if both give the same
    // table.
    EXPECT_EQ(script.evaluate("Config.ItemData.data_item[10001] == Config.ItemData.data_get_data(10001)"),
              Value(true));
    // The division comes before the joining: 2 entries, then 360 / 2 = 180, give "2180".
    EXPECT_EQ(script.evaluate("#fresh .. SCREEN_WIDTH / 2"), Value("2180"));
}

TEST_F(ScriptTest, ATableOfAScriptStaysTheSameAfterItWasHandedOver) {
    // The list is changed after it was shared, and it contains itself, so a copy made at that
    // moment would miss the 6 and the x.
    script.run("local list = {5, inner = {}}  list.me = list  shared = list  list[2] = 6  list.inner.x = 1");
    const Value shared = game.names.get("shared");
    EXPECT_EQ(shared["me"], shared);
    // Ends the circle of references, which would otherwise keep the table alive.
    script.run("shared.me = nil");
    EXPECT_EQ(shared[2], Value(6));
    EXPECT_EQ(shared["inner"]["x"], Value(1));
    shared.table()->append(7);
    // Counts 5, 6 and the 7 that was appended from C++; the inner table is passed over by its
    // type.
    EXPECT_EQ(script.run("local sum = 0  for key, value in pairs(shared) do if type(value) == 'number' then "
                         "sum = sum + value end end  return sum"),
              Value(18));
    // The list goes from 9,5,6,7 to 5,6,7,9 by sorting, and then loses its first.
    EXPECT_EQ(script.run("table.insert(shared, 1, 9)  table.sort(shared)  table.remove(shared, 1)  return "
                         "table.concat(shared, ',')"),
              Value("6,7,9"));
}

TEST_F(ScriptTest, FunctionsPassBothWaysAndKeepTheirIdentity) {
    Value listener;
    game.names.function("Bind", [&](Value function) {
        listener = function;
        return function;
    });
    // Handing over the same function twice has to give the same value, or a listener could not be
    // found again to remove it.
    EXPECT_EQ(script.run("local function double(x) return 2 * x end  return Bind(double) == double and "
                         "Bind(double) == Bind(double)"),
              Value(true));
    EXPECT_EQ(listener(21), Value(42));

    bool tools_are_on = false;
    script.allowed = [&] { return tools_are_on; };
    // When scripts are not allowed, a function kept from before gives nothing and raises no error.
    EXPECT_EQ(listener(21), Value());
}

TEST_F(ScriptTest, ObjectsAnswerMethodsAndReadAsGoneAfterTheirEnd) {
    struct Node : Object {
        // With this, references held by scripts do not keep the object alive; the table and the
        // closure below both hold one.
        bool isOwnedByParent() const override { return true; }
    };
    auto node = make<Node>();
    node->set("getName", makeFunction([](Object& self, std::string suffix) {
                  return std::string(self.get("name").text()) + suffix;
              }));
    node->set("name", "GM");
    game.names.set("node", node);
    EXPECT_EQ(script.run("kept = {node}  return node:getName('!')"), Value("GM!"));
    script.run("local keep = node  function later() return keep.name end");
    // Drops the last reference that counts. The name then reads as empty, while using the object
    // through the closure is an error.
    node = nullptr;
    EXPECT_EQ(script.evaluate("node"), Value());
    EXPECT_EQ(failure("return later()"), "gm:1: the object is gone");
}

TEST_F(ScriptTest, ErrorsNameTheLine) {
    game.names.function("fail", [] { error("no such hero"); });
    EXPECT_EQ(failure("local x\n\nx.y = 1"), "gm:3: attempt to index local 'x' (a nil value)");
    EXPECT_EQ(failure("\nfail()"), "gm:2: no such hero");
    EXPECT_EQ(failure("\nx = = 1"), "gm:2: unexpected symbol near '='");
    // A script that catches the error sees the same text, with the line in front.
    EXPECT_EQ(script.run("local fine, problem = pcall(fail)  return problem"), Value("gm:1: no such hero"));
}

TEST_F(ScriptTest, ErrorsInTheLanguagesOwnFunctionsNameTheLineThatCalledThem) {
    // These errors arise inside a library function, which has no line of its own, so that of the
    // caller is named.
    EXPECT_EQ(failure("\nlocal place = ('x'):find('[')"), "gm:2: malformed pattern (missing ']')");
    EXPECT_EQ(failure("\n\nlocal text = table.concat({{}})"),
              "gm:3: invalid value (table) at index 1 in table for 'concat'");
}

TEST_F(ScriptTest, OrdinaryPatternsSearchLongTexts) {
    // 50,000 characters are searched here; the bounds on costly patterns must not stop such
    // ordinary work.
    EXPECT_EQ(
        script.run("local count = 0  for word in ('word '):rep(1e4):gmatch('%a+') do count = count + 1 end  "
                   "return count"),
        Value(1e4));
    EXPECT_EQ(script.run("return (('name=5 '):rep(1e3):gsub('([a-z]+)=(%d+)', '%2')):sub(1, 4)"),
              Value("5 5 "));
    // The repeated part has 11 characters, so 1000 of them put the match at 11001.
    EXPECT_EQ(script.run("return (('2026-12-26 '):rep(1e3) .. 'a-b-c-d'):find('a-b-c-d', 1, true)"),
              Value(11001));
}

TEST_F(ScriptTest, AFunctionThatHungIsNotCalledAgain) {
    Value listener;
    game.names.function("Bind", [&](Value function) { listener = function; });
    script.time_limit = 0.05;
    script.run(
        "calls = 0  Bind(function(hangs) calls = calls + 1  while hangs do end  error('no hang') end)");
    // An ordinary error does not bar the function. The second call hangs and is ended by the time
    // limit, and the third gives nothing without running, so the count stays at 2.
    EXPECT_THROW(listener(false), Error);
    EXPECT_THROW(listener(true), Error);
    EXPECT_EQ(listener(true), Value());
    EXPECT_EQ(game.names.get("calls"), Value(2));
    // Only the function that hung is barred, not the script as a whole.
    script.run("Bind(function() return 'fresh' end)");
    EXPECT_EQ(listener(), Value("fresh"));
}

TEST_F(ScriptTest, ReachesNothingOutsideTheGlobalTable) {
    for (const char* name :
         {"io", "os", "require", "load", "loadstring", "dofile", "loadfile", "debug", "package",
          "collectgarbage", "setmetatable", "getmetatable", "rawset", "string.dump"})
        EXPECT_EQ(script.evaluate(name), Value()) << name;
    // A text that begins like compiled Lua is refused, as only source is accepted.
    EXPECT_EQ(failure("\x1bLua"), "attempt to load a binary chunk (mode is 't')");
}

TEST_F(ScriptTest, RunsThatWouldHangOrFillTheMemoryAreEnded) {
    script.time_limit = 0.05;
    // 8 << 20 bytes are 8 MiB.
    script.memory_limit = 8 << 20;
    // Beside plain loops, these are cases that a check between script steps would not catch: a
    // pcall that swallows the time limit, a single search or sort that runs long inside the
    // library, and endless recursion. The last ones fill shared tables or nest them deeply, which
    // costs memory outside the script's own.
    for (const char* code : {
             "while true do end",
             "while true do pcall(function() while true do end end) end",
             "local text = ('a'):rep(5000)  return text:find('.-.-.-.-b')",
             "return (('a'):rep(1e6)):find(('a'):rep(5e5) .. 'b')",
             "return (('a'):rep(1e6)):find(('a'):rep(5e5) .. 'b', 1, true)",
             "return (('('):rep(1e6)):find('%b()')",
             "return (('a'):rep(2e6)):gsub('', string.upper)",
             "local one, other = ('a'):rep(3e6) .. 1, ('a'):rep(3e6) .. 2  local list = {}  "
             "for index = 1, 1e4 do list[index] = index % 2 == 0 and one or other end  table.sort(list)",
             "local text = 'x'  while true do text = text .. text end",
             "local list = {}  while true do list[#list + 1] = {} end",
             "shared = {}  for index = 1, 1e9 do shared[index] = ('x'):rep(1e5) end",
             "local function deeper() return 1 + deeper() end  return deeper()",
             "shared = {}  while true do shared = {shared} end",
             "local inner = {}  for depth = 1, 1e3 do inner = {inner} end  shared = inner",
         })
        EXPECT_NE(failure(code), "no failure") << code;
    EXPECT_EQ(failure("local x\nwhile true do end"), "gm:2: the script takes too long");
    // A huge count with nothing to repeat has to pass the limits, since the result is empty.
    EXPECT_EQ(script.run("return (''):rep(2^31 - 1)"), Value(""));
    // After all those ended runs the same script object still works.
    EXPECT_EQ(script.run("return 1 + 1"), Value(2));
}

}
}
