/*
 * Tests the bridge between C++ and names: variables, fields and methods read and written from
 * either side, arguments converted to parameter types, and singletons kept per game. Registration
 * comes first, then values pass through game.names, and the tests check the C++ object or the
 * returned Value to see what arrived.
 */
#include "core/game.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

struct Lamp : Object {
    explicit Lamp(std::string colour = "white") : colour(std::move(colour)) {}
    std::string colour;
    std::function<void()> on_switch;
    double dim(double by) { return level -= by; }
    double level = 10;
};

struct Settings3 {
    std::string title = "none";
    double width = 1;
    std::optional<double> height;
    // The order of the visits fixes the positions: title, then width, then height.
    template<class Visit>
    void members(Visit&& visit) {
        visit("title", title);
        visit("width", width);
        visit("height", height);
    }
};

struct Bell : Singleton<Bell> {
    int rung = 0;
    // Counts its own runs, so a rung of 1 proves that set-up happened once.
    void setUp() { ++rung; }
};

}

TEST(Names, SharesVariablesFieldsAndHooksWithCpp) {
    Game game;
    int counter = 1;
    game.names.variable("counter", counter);
    game.names.set("counter", 5);
    EXPECT_EQ(counter, 5);
    EXPECT_EQ(game.names.get("counter"), Value(5));

    Ref<Table> list = Table::list({1, 2});
    game.names.variable("list", list);
    // A table variable is never left null from here: setting nothing gives it an empty table.
    game.names.set("list", {});
    ASSERT_TRUE(list);
    EXPECT_TRUE(list->empty());

    game.names.type<Lamp>("Lamp")
        .constructor<std::string>()
        .field("colour", &Lamp::colour)
        .field("on_switch", &Lamp::on_switch)
        .method("dim", &Lamp::dim);
    const Value made = Value(game.names.get("Lamp"))["New"]("red");
    Lamp& lamp = *made.object<Lamp>();
    EXPECT_EQ(made["colour"], Value("red"));
    EXPECT_EQ(made["dim"](made, 3), Value(7));
    // An empty std::function reads as nothing, so scripts can test whether a hook is set.
    EXPECT_TRUE(made["on_switch"].isNothing());

    int switched = 0;
    lamp.set("on_switch", makeFunction([&] { ++switched; }));
    lamp.on_switch();
    EXPECT_EQ(switched, 1);

    // No such field is registered, so the object keeps the value under that name itself.
    lamp.set("red_point", 4);
    EXPECT_EQ(lamp.get("red_point"), Value(4));
    EXPECT_THROW(made["dim"](Value(1), 3), Error);
    EXPECT_THROW(made["dim"](made, "much"), Error);
}

TEST(Names, FillsSettingsFromPositionsOrFields) {
    Game game;
    Settings3 got;
    game.names.function("show", [&](int, Settings3 settings) { got = settings; });
    // The 1 fills the int and the rest fill the settings in order. Nothing in second place keeps
    // the default width of 1.
    game.names.get("show")(1, "Mail", Value(), 7);
    EXPECT_EQ(got.title, "Mail");
    EXPECT_EQ(got.width, 1);
    EXPECT_EQ(got.height, 7);
    // A table is read by field name instead. Settings start from their defaults on each call, so
    // "Mail" does not linger.
    game.names.get("show")(1, Table::record({{"width", 9}}));
    EXPECT_EQ(got.title, "none");
    EXPECT_EQ(got.width, 9);
}

TEST(Names, TakesANumberForATextAndBlamesTheRightArgument) {
    Game game;
    game.names.function(
        "show", [](std::string_view first, std::optional<std::string_view> second, Settings3 rest) {
            return std::string(first) + " " + std::string(second.value_or("none")) + " " + rest.title;
        });
    const Value show = game.names.get("show");
    EXPECT_EQ(show(500, 1.5, 7), Value("500 1.5 7"));
    EXPECT_EQ(show("a"), Value("a none none"));
    try {
        show("a", "b", "title", 1, "high");
        FAIL();
    } catch (const Error& wrong) {
        // Counts arguments as the caller wrote them: "high" is the fifth, though it lands in the
        // third field of the third parameter.
        EXPECT_STREQ(wrong.what(), "bad argument #5: number expected, got text");
    }
}

TEST(Game, KeepsItsSingletonsApartFromOtherGames) {
    Game outer;
    Bell::getInstance().rung = 7;
    {
        Game inner;
        // The inner game makes a Bell of its own, and asking twice does not set it up again.
        EXPECT_EQ(Bell::getInstance().rung, 1);
        EXPECT_EQ(Bell::getInstance().rung, 1);
    }
    EXPECT_EQ(Bell::getInstance().rung, 7);
}
