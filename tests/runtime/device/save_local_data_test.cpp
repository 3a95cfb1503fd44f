/*
 * Checks the store for local settings, where a write waits in memory until the clock has moved on
 * or the game ends. Most tests therefore write, run the clock for 1.1 seconds and only then read.
 * A restart is played by building a second Game on the same folder, which shows what really
 * reached the disk. The tests also cover a kill in the middle of a write, values that can't be
 * stored, the separate handling of the password and the line-up kept for each player.
 */
#include "runtime/fixture.h"

#include "platform/system/key_value_store.h"
#include "runtime/device/save_local_data.h"
#include "support/kill.h"

using namespace quest;

namespace {

struct SaveLocalDataTest : RuntimeTest {
    /// What the next start of the program finds.
    template<class Read>
    auto afterRestart(const Read& read) {
        // The new Game has to exist before the path is set and getInstance() is asked, since both
        // are meant for it and not for the fixture's game. The folder is the one thing the two
        // share.
        Game next;
        theFiles().setWritablePath(folder);
        return read(SaveLocalData::getInstance());
    }

    const std::string folder = theFiles().writablePath();
    SaveLocalData& data = SaveLocalData::getInstance();
};

}

TEST_F(SaveLocalDataTest, TablesComeBackAsTheyWereWhenWritten) {
    const auto inner = Table::record({{7, "a\"b\\c\nd\te"}, {"deep", Table::list({1.5, true, -3})}});
    const auto table = Table::record({{"inner", inner}, {"name", "x"}});
    data.writeLocalData("gm_cmd", table);
    EXPECT_TRUE(data.readTableForKey("gm_cmd")->empty()) << "not yet written";
    // Changes made after writeLocalData but before the clock runs are stored too, as the table is
    // turned into text only when it is written. Infinity and the entry with an object as its key
    // are left out, so inner, name and late remain: 3 entries.
    table->set("late", 1e20);
    table->set("unreadable", std::numeric_limits<double>::infinity());
    table->set(make<Object>(), 1);
    theClock().run(1.1);
    const Ref<Table> stored =
        afterRestart([](SaveLocalData& next) { return next.readTableForKey("gm_cmd"); });
    EXPECT_EQ(stored->size(), 3) << "what can't be written is left out";
    EXPECT_EQ(stored->get("inner")[7], Value("a\"b\\c\nd\te"));
    EXPECT_EQ(stored->get("inner")["deep"][2], Value(true));
    EXPECT_EQ(stored->get("late"), Value(1e20));
    // readNumber gives back the field as it is, here a text, and 0 only when the field is missing.
    EXPECT_EQ(data.readNumber("gm_cmd", "name"), Value("x"));
    EXPECT_EQ(data.readNumber("gm_cmd", "missing"), Value(0));
    EXPECT_EQ(SaveLocalData::writeTableText(*Table::record({{"a", 1}, {"c", Table::list({10, "x"})}})),
              "[\"a\"] = 1,\n[\"c\"] = {\n [1] = 10,\n [2] = \"x\",\n},\n");
}

TEST_F(SaveLocalDataTest, TextsAreNeverRun) {
    // Stored text may look like code or like half a table. It must come back unchanged as text and
    // as an empty table when read as one. Even "x = 1" is no table, as the stored form writes its
    // keys as ["x"].
    for (const std::string_view text : {"os.exit()", "}, {", "[1] = game", "no table", "5", "x = 1"}) {
        data.writeLocalData("setting", text);
        theClock().run(1.1);
        EXPECT_EQ(data.readStringForKey("setting"), text);
        EXPECT_TRUE(data.readTableForKey("setting")->empty()) << text;
    }
}

TEST_F(SaveLocalDataTest, OfTwoWritesTheLaterOneStays) {
    for (int round = 0; round < 20; ++round) {
        // Round n queues the values 0 to n under one key before the clock runs, so up to 20 writes
        // wait together and the last must win.
        for (int number = 0; number <= round; ++number) data.writeLocalData("rid", number);
        theClock().run(1.1);
        ASSERT_EQ(data.readNumberForKey("rid"), round);
    }
    data.writeLocalData("rid", Value());
    // 16777217 is the first whole number a float can't hold and reads back as 16777216. The empty
    // value queued just before it must not win.
    data.writeLocalData("rid", (1 << 24) + 1);
    theClock().run(1.1);
    EXPECT_EQ(data.readNumberForKey("rid"), 1 << 24) << "single precision";
}

TEST_F(SaveLocalDataTest, WhatWaitsIsWrittenWhenTheGameEnds) {
    {
        // The clock never runs in this block. The Game's destructor at its end has to write what
        // waits, and of the two srv_id values the later one.
        Game other;
        theFiles().setWritablePath(folder);
        SaveLocalData::getInstance().writeLocalData("srv_id", "s9_1");
        SaveLocalData::getInstance().writeLocalData("srv_id", "s9_2");
        SaveLocalData::getInstance().writeLocalData("is_auto", true);
    }
    EXPECT_EQ(afterRestart([](SaveLocalData& next) { return next.readStringForKey("srv_id"); }), "s9_2");
    EXPECT_TRUE(afterRestart([](SaveLocalData& next) { return next.readBooleanForKey("is_auto"); }));
}

TEST_F(SaveLocalDataTest, AKillLosesOnlyWhatStillWaits) {
    data.writeLocalData("srv_id", "s9_1");
    theClock().run(1.1);
    // The first value is already on disk when the second write is cut short. The next start must
    // find the first one whole, not a mixture or an empty entry.
    const bool was_killed = test::killedWhileWriting(10, [&] {
        data.writeLocalData("srv_id", "s9_2");
        theClock().run(1.1);
    });
    EXPECT_TRUE(was_killed);
    EXPECT_EQ(afterRestart([](SaveLocalData& next) { return next.readStringForKey("srv_id"); }), "s9_1");
}

TEST_F(SaveLocalDataTest, TheCredentialStaysOutOfThePlainStore) {
    data.writeLocalData("password", "hunter2");
    theClock().run(1.1);
    EXPECT_EQ(data.readStringForKey("password"), "hunter2");
    EXPECT_EQ(theStore().text("password"), "");
    // The search covers subfolders as well, so the password may not appear in readable form in any
    // file the store leaves behind.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        EXPECT_EQ(readFile(file.path()).value_or("").find("hunter2"), std::string::npos) << file.path();
}

TEST_F(SaveLocalDataTest, TheCredentialReadsBackAsItsKind) {
    data.writeLocalData("password", 123456);
    theClock().run(1.1);
    EXPECT_EQ(data.readNumberForKey("password"), 123456);
    // The plain store answers 0, its value for a missing number, while data still returns the
    // password as the number it was written as.
    EXPECT_EQ(theStore().number("password"), 0);
    data.writeLocalData("password", true);
    theClock().run(1.1);
    EXPECT_TRUE(data.readBooleanForKey("password"));
}

TEST_F(SaveLocalDataTest, EachPlayerHasALineUp) {
    const auto logIn = [&](int role) {
        game.names.set("player", Table::record({{"srv_id", "s9_1"}, {"rid", role}}));
    };
    logIn(1);
    EXPECT_TRUE(data.read_hero_stand_table()->empty());
    data.write_hero_stand_table(Table::list({10101, 10102}));
    theClock().run(1.1);
    logIn(2);
    EXPECT_TRUE(data.read_hero_stand_table()->empty());
    data.write_hero_stand_table(Table::list({10103}));
    theClock().run(1.1);
    logIn(1);
    EXPECT_EQ(data.read_hero_stand_table()->get(2), Value(10102));

    // Player 1's line-up is still waiting when player 3 logs in and writes. It has to be bound to
    // its player at the call: if the key were built when the clock runs, 10104 would land under
    // player 3 or be lost to 10105.
    data.write_hero_stand_table(Table::list({10104}));
    logIn(3);
    data.write_hero_stand_table(Table::list({10105}));
    theClock().run(1.1);
    EXPECT_EQ(data.read_hero_stand_table()->get(1), Value(10105));
    logIn(1);
    EXPECT_EQ(data.read_hero_stand_table()->get(1), Value(10104)) << "written just before another player's";
}
