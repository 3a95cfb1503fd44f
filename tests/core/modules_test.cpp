/*
 * Covers what scripts reach by name: modules that load when one of their names is first read, the
 * published core helpers, translation, and classes derived at run time. The module tests count
 * loader runs, since the point is when a loader runs and how often. The class tests install hooks
 * that write into calls, so the order of construction and destruction can be compared as a list.
 * Each test has its own Game, and publishCore() has to run before the core names or BaseClass can
 * be read from it.
 */
#include "core/build_globals.h"
#include "core/constants.h"
#include "core/modules.h"
#include "core/publish.h"
#include "core/translation.h"

#include "printing.h"

using namespace quest;

namespace {

struct ModulesTest : testing::Test {
    Game game;
    Modules& modules = theModules();
    Names& names = game.names;
};

}

TEST_F(ModulesTest, LoadAModuleAtTheFirstReadingOfItsName) {
    int loads = 0;
    modules.add("common/mail", {"Mail", "Letter"}, [&](Names& names) {
        ++loads;
        EXPECT_TRUE(names.get("Mail").isNothing()); // reading its own name does not load it again
        names.set("Mail", "defined");
    });
    EXPECT_EQ(names.get("Mail"), Value("defined"));
    EXPECT_EQ(names.get("Mail"), Value("defined"));
    // The module promises this name but leaves it unset. Reading it gives nothing and does not
    // start a second load.
    EXPECT_TRUE(names.get("Letter").isNothing());
    EXPECT_TRUE(names.get("Nobody").isNothing());
    modules.require("common/mail");
    EXPECT_EQ(loads, 1);
    EXPECT_TRUE(modules.loaded->get("common/mail"));

    modules.loaded->set("common/mail", {});
    // Dropping the loaded mark is what lets require() run the loader again. Mail has to go too,
    // because the loader expects to find it unset.
    names.set("Mail", {});
    modules.require("common/mail");
    EXPECT_EQ(loads, 2);
}

TEST_F(ModulesTest, TryAFailingModuleOnce) {
    int loads = 0;
    modules.add("common/broken", {"Broken"}, [&](Names&) {
        ++loads;
        error("broken");
    });
    EXPECT_THROW(names.get("Broken"), Error);
    // The failed attempt counts as the one load, so the error is reported once and later readings
    // just find nothing.
    EXPECT_TRUE(names.get("Broken").isNothing());
    EXPECT_EQ(loads, 1);
    // Requiring an unknown module throws, whereas reading an unknown name gives nothing.
    EXPECT_THROW(modules.require("common/unknown"), Error);
}

TEST_F(ModulesTest, HandOutAValueOnce) {
    // Every path yields this same text, so no file is needed.
    modules.read = [](const std::string&) { return "value\nbg = 7\n"; };
    modules.files->set("Config_SceneData", "config/dungeon_scene_data");
    EXPECT_EQ(names.get("Config")["SceneData"]["bg"], Value(7));
    // The first reading gave the table away, so Config no longer has it. require() still returns
    // it.
    EXPECT_TRUE(names.get("Config")["SceneData"].isNothing());
    EXPECT_EQ(modules.require("config/dungeon_scene_data")["bg"], Value(7));
}

TEST(Publish, OffersTheCoreByName) {
    Game game;
    build().PLATFORM_NAME = "demo";
    // Set before publishing, so that publishCore() has a value to carry over into the C++
    // constants.
    game.names.set("DEBUG_MODE", true);
    publishCore(game.names);
    EXPECT_TRUE(constants().DEBUG_MODE);
    EXPECT_EQ(game.names.get("IS_TEST_SERVER"), Value(true));
    EXPECT_EQ(game.names.get("GameConfig")[15], Value("config/item_data1"));
    EXPECT_TRUE(game.names.get("GlobalTimeTicket").object());
    EXPECT_EQ(game.names.get("Split")("a,b", ",")[2], Value("b"));
    EXPECT_EQ(game.names.get("Join")(Table::list({1, "b"}), "-"), Value("1-b"));
    const Value strings = game.names.get("StringUtil");
    // Counts width rather than characters or bytes: 1 for the letter and 2 for each Chinese
    // character, so 1 + 2 + 2 = 5.
    EXPECT_EQ(strings["getStrLen"]("a冒險"), Value(5));
    // Here both numbers are character positions, counted from 1, and the end is included.
    EXPECT_EQ(strings["SubStringUTF8"]("a冒險者", 2, 3), Value("冒險"));
    const Value list = game.names.get("List")["New"]();
    list["PushBack"](list, 7);
    EXPECT_EQ(list["PopFront"](list), Value(7));
    EXPECT_EQ(list["Empty"](list), Value(true));
}

TEST(Translation, ShowsTheSourceUnlessItIsSwitchedOn) {
    Game game;
    publishCore(game.names);
    int loads = 0;
    // Registered without names, so reading a name cannot trigger it. The translation lookup has to
    // load it.
    theModules().add("lang", {}, [&](Names& names) {
        ++loads;
        names.set("Lang", Table::record({{"冒險", "Adventure"}, {"空", "unknow"}}));
    });
    EXPECT_EQ(TI18N("unknow"), "unknow");
    build().Lang_en = true;
    EXPECT_EQ(TI18N("冒險"), "Adventure");
    // An entry whose translation is "unknow" shows as empty text, while a text without an entry,
    // as below, shows itself.
    EXPECT_EQ(TI18N("空"), "");
    EXPECT_EQ(TI18N("其他"), "其他");
    EXPECT_TRUE(translate({}).isNothing());
    // Gives the source back even though translation is on and an entry exists.
    EXPECT_EQ(game.names.get("_T")("冒險"), Value("冒險"));
    EXPECT_EQ(loads, 1);
}

namespace {

/// Calls of class hooks, such as "Root.__init 1 2".
struct ClassesTest : testing::Test {
    ClassesTest() { publishCore(game.names); }

    Value hook(std::string name) {
        return make<Function>([this, name = std::move(name)](Args arguments) {
            std::string call = name;
            // Skips argument 0, the object itself, so New(1, 2) is recorded as "root 1 2".
            for (const Value& argument : arguments.from(1)) call += " " + toText(argument);
            calls.push_back(call);
            return Value();
        });
    }
    Value derive(const Value& base) { return game.names.get("BaseClass")(base); }

    Game game;
    std::vector<std::string> calls;
};

struct Lantern : Object {
    explicit Lantern(int light) : light(light) {}
    // Leaves a visible trace, so a test can tell that the C++ side was run as well.
    void DeleteMe() { light = 0; }
    int light;
};

}

TEST_F(ClassesTest, RunHooksOfTheWholeChain) {
    // middle gets no hooks, which shows that the chain is followed past a class without any.
    const Value root = derive({}), middle = derive(root), leaf = derive(middle);
    root.object()->set("__init", hook("root"));
    leaf.object()->set("__init", hook("leaf"));
    root.object()->set("__delete", hook("~root"));
    leaf.object()->set("__delete", hook("~leaf"));

    const Value made = leaf["New"](1, 2);
    EXPECT_EQ(calls, (std::vector<std::string>{"root 1 2", "leaf 1 2"}));
    EXPECT_EQ(made["_class_type"], leaf);
    calls.clear();
    made["DeleteMe"](made);
    // Nothing remembers the first call: the destructors run again, from the leaf up to the root.
    made["DeleteMe"](made);
    EXPECT_EQ(calls, (std::vector<std::string>{"~leaf", "~root", "~leaf", "~root"}));

    // Added after the instance was made and still seen by it, because members are looked up when
    // they are read.
    root.object()->set("level", 5);
    EXPECT_EQ(made["level"], Value(5));
    EXPECT_EQ(leaf["level"], Value(5));
    made.object()->set("level", 6);
    // Writing to the instance hides the class member for that instance alone.
    EXPECT_EQ(leaf["level"], Value(5));
    EXPECT_TRUE(made["missing"].isNothing());
}

TEST_F(ClassesTest, ListTheirOwnMembersAndReadThoseOfTheirBases) {
    const Value root = derive({}), leaf = derive(root);
    root.object()->set("level", 5);
    const Value members = game.names.get("getSuperClass")(leaf);
    // The returned table is a live view: writes land in the class, reads fall through to the
    // bases, and each() lists own members only.
    members.object()->set("own", 6);
    EXPECT_EQ(members["level"], Value(5));
    EXPECT_EQ(leaf["own"], Value(6));
    members.object()->each([this](const Value& name, const Value&) { calls.push_back(toText(name)); });
    EXPECT_EQ(calls, std::vector<std::string>{"own"});

    const Value membersOf = game.names.get("getSuperClass");
    EXPECT_TRUE(membersOf(game.names.get("GlobalEvent"))["Fire"].function()) << "a singleton is its class";
    EXPECT_TRUE(membersOf(leaf["New"]()).isNothing());
}

TEST_F(ClassesTest, HideNoInstancesDeleteMe) {
    const Value type = derive({});
    type.object()->set("DeleteMe", hook("member"));
    type.object()->set("__delete", hook("destructor"));
    const Value made = type["New"]();
    // An instance's DeleteMe runs the destructor chain even if the class defines a member of that
    // name. The member is reached through the class itself, as on the next line.
    made["DeleteMe"](made);
    type["DeleteMe"](type);
    EXPECT_EQ(calls, (std::vector<std::string>{"destructor", "member"}));
}

TEST_F(ClassesTest, TakeAnotherNewAndAnotherBase) {
    const Value base = derive({}), type = derive({}), leaf = derive(type);
    base.object()->set("__init", hook("base"));
    type.object()->set("super", base);
    // Fetched before New is replaced, to show that the usual constructor keeps working and picks
    // up the new base.
    const Value usual = type["New"];
    type.object()->set("New", hook("other"));
    type["New"]();
    usual(1);
    // leaf does not inherit the replaced New, but does follow the base that its parent was given
    // after leaf was derived.
    leaf["New"](2);
    EXPECT_EQ(calls, (std::vector<std::string>{"other", "base 1", "base 2"}));

    // A number, the class itself, its own descendant, which would close a loop, and a C++ class
    // are refused, and the old base stays in place.
    for (const Value& wrong : {Value(5), type, leaf, game.names.get("BaseController")})
        EXPECT_THROW(type.object()->set("super", wrong), Error);
    EXPECT_EQ(type["super"], base);
}

TEST_F(ClassesTest, StandOnTopOfCppClasses) {
    game.names.type<Lantern>("Lantern")
        .constructor<int>()
        .field("light", &Lantern::light)
        .method("DeleteMe", &Lantern::DeleteMe);
    const Value red = derive(game.names.get("Lantern"));
    red.object()->set("__init", hook("red"));
    red.object()->set("__delete", hook("~red"));
    // The 7 goes both to the Lantern constructor and to the __init hook.
    const Value made = red["New"](7);
    EXPECT_EQ(made["light"], Value(7));
    made["DeleteMe"](made);
    EXPECT_EQ(made["light"], Value(0));
    EXPECT_EQ(calls, (std::vector<std::string>{"red 7", "~red"}));
}

TEST_F(ClassesTest, MakeNoInstancesWithoutACppConstructor) {
    // Deriving is allowed. The error comes only when an instance is asked for.
    const Value controller = derive(game.names.get("BaseController"));
    EXPECT_THROW(controller["New"](), Error);
    EXPECT_THROW(derive(game.names.get("GlobalEvent"))["New"](), Error);
}

TEST_F(ClassesTest, EndWithTheirRegistry) {
    const Value base = derive({}), type = derive(base);
    base.object()->set("shared", 1);
    type.object()->set("own", 2);
    const Value before = type["New"]();
    game.names.get("clearSuperClass")();
    const Value after = type["New"]();
    EXPECT_EQ(before["own"], Value(2));
    // After the registry is cleared, an older instance still reads its class's own members, but an
    // inherited one reads as an empty table instead of nothing.
    EXPECT_TRUE(before["shared"].table()->empty());
    EXPECT_TRUE(after["own"].isNothing());
    EXPECT_TRUE(game.names.get("getSuperClass")(type).isNothing());
}
