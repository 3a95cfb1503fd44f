/*
 * Checks that settings and credentials survive restarts, killed writes and damaged files. The
 * fixture ends one game and starts another on the same folder, so what is read afterwards comes
 * from disk and not from memory. Files that can't be read are moved aside under a name ending in
 * ".damaged", with a line in the log, and the store goes on empty. The last test covers signatures
 * by themselves.
 */
#include "core/log.h"
#include "platform/system/files.h"
#include "platform/system/key_value_store.h"
#include "platform/system/protected_store.h"
#include "platform/system/signature.h"
#include "support/kill.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sys/stat.h>

using namespace quest;

namespace {

// Holds what a text format may garble: a quote, a backslash, a line break, a control byte and
// characters beyond ASCII. An octal escape takes three digits at most, so the 7 is a character of
// its own behind the control byte.
const std::string AWKWARD("quote \" slash \\ line\nend \0017 繁體", 33);

struct StoresTest : testing::Test {
    StoresTest() { restart(); }

    /// Ends the game and starts another one on the same folder.
    void restart() {
        // The old game has to be gone first; the assignment below alone would build the new one
        // while the old one still lives.
        game.reset();
        game = std::make_unique<Game>();
        theFiles().setWritablePath(folder);
        game->the<Log>().write = [this](std::string_view line) { log += line; };
    }

    // Its temporary folder lasts as long as it does, so it stays alive through all restarts of the
    // other game. Being the first member, it is also destroyed last.
    Game folder_owner;
    std::string folder = theFiles().writablePath() + "player";
    std::string log;
    // Declared after the log, so that the game goes first and its writer never points to a dead
    // string.
    std::unique_ptr<Game> game;
};

}

TEST_F(StoresTest, EntriesComeBackAtTheNextStart) {
    KeyValueStore& store = theStore();
    EXPECT_EQ(store.text("usrName"), "");
    store.set(AWKWARD, AWKWARD);
    store.setFloat("volume", 0.1);
    // 16777217 is 2^24 + 1, which a float can't hold, so it comes back as 16777216. Set as an
    // integer below, it stays exact.
    store.setFloat("large", 16777217);
    store.set("local_version", 16777217);
    store.set("is_enter_try_srv", true);
    store.set("lines", Table::record({{1, "a"}, {"deep", Table::list({0.1, AWKWARD})}}));
    ASSERT_TRUE(store.flush());
    store.set("forgotten", "never flushed");
    restart();

    // The reference from above belongs to the ended game, so the store is asked for anew.
    EXPECT_EQ(theStore().text(AWKWARD), AWKWARD);
    EXPECT_EQ(theStore().number("volume"), 0.1f);
    EXPECT_EQ(theStore().number("large"), 16777216);
    EXPECT_EQ(theStore().integer("local_version"), 16777217);
    EXPECT_TRUE(theStore().boolean("is_enter_try_srv"));
    EXPECT_EQ(theStore().value("lines")[1], Value("a"));
    // Numbers inside a table keep their full precision, unlike the 0.1 stored as a float.
    EXPECT_EQ(theStore().value("lines")["deep"][1], Value(0.1));
    EXPECT_EQ(theStore().value("lines")["deep"][2], Value(AWKWARD));
    // A number is not turned into text; asking for the wrong kind gives the default.
    EXPECT_EQ(theStore().text("volume"), "");
    EXPECT_EQ(theStore().text("forgotten"), "");
}

TEST_F(StoresTest, AFlushThatIsKilledLeavesTheOldEntries) {
    theStore().set("rid", "old");
    ASSERT_TRUE(theStore().flush());
    for (size_t written = 0; written < 30; ++written)
        EXPECT_TRUE(test::killedWhileWriting(written, [] {
            theStore().set("rid", "a new one, and longer");
            theStore().flush();
        }));
    // Without this the old entry would come from memory and prove nothing about the file.
    restart();
    EXPECT_EQ(theStore().text("rid"), "old");
}

TEST_F(StoresTest, ADamagedStoreIsKeptAside) {
    // The store has not been used since the start, so its first use below reads this unfinished
    // text.
    writeFile(folder + "/store.data", "{[\"rid\"] = \"half");
    EXPECT_EQ(theStore().text("rid"), "");
    EXPECT_TRUE(log.ends_with("set aside as " + folder + "/store.data.damaged")) << log;
    theStore().set("rid", "new");
    EXPECT_TRUE(theStore().flush());
    // The new entries go to a fresh file and leave the damaged one as it was.
    EXPECT_EQ(readFile(folder + "/store.data.damaged"), "{[\"rid\"] = \"half");
}

TEST_F(StoresTest, AStoreThatCannotBeReadIsKeptAside) {
    // A folder in place of the file can't be read as one, but it can be moved out of the way.
    ASSERT_TRUE(Files::makeFolder(folder + "/store.data"));
    theStore().set("rid", "new");
    EXPECT_TRUE(theStore().flush());
    EXPECT_TRUE(std::filesystem::exists(folder + "/store.data.damaged"));
}

TEST_F(StoresTest, AFlushThatFailsIsInTheLog) {
    ASSERT_TRUE(theStore().flush());
    EXPECT_EQ(log, "") << "a first start is no news";
    // Without its folder the file has no place to be written to.
    std::filesystem::remove_all(folder);
    EXPECT_FALSE(theStore().flush());
    EXPECT_EQ(log, "the settings can't be written to " + folder + "/store.data");
}

TEST_F(StoresTest, CredentialsNeverLieInTheOpen) {
    ASSERT_TRUE(writeProtected("password", AWKWARD));
    ASSERT_TRUE(writeProtected("other", "hunter2"));
    restart();
    EXPECT_EQ(readProtected("password"), AWKWARD);
    EXPECT_EQ(readProtected("missing"), "");
    const std::string stored = readFile(folder + "/protected.data").value();
    EXPECT_EQ(stored.find("hunter2"), stored.npos);
    // Even the names of the entries must not be readable in the file.
    EXPECT_EQ(stored.find("password"), stored.npos);
    for (const char* name : {"/protected.data", "/protected.key"}) {
        struct stat status;
        // Has to succeed before the next line, as a failed call would leave the status unset.
        ASSERT_EQ(stat((folder + name).c_str(), &status), 0);
        EXPECT_EQ(status.st_mode & 0777, 0600) << name;
    }

    EXPECT_TRUE(test::killedWhileWriting(20, [] { writeProtected("password", "new"); }));
    EXPECT_EQ(readProtected("password"), AWKWARD);
    // One changed byte at the end is enough to give up the file.
    writeFile(folder + "/protected.data", stored.substr(0, stored.size() - 1) + "?");
    EXPECT_EQ(readProtected("password"), "") << "a changed file is not to be trusted";
    EXPECT_TRUE(writeProtected("password", "again"));
    EXPECT_EQ(readProtected("password"), "again");
}

TEST_F(StoresTest, CredentialsThatCannotBeReadAreKeptAside) {
    EXPECT_EQ(readProtected("password"), "");
    EXPECT_EQ(log, "") << "a first start is no news";

    // Either the data or the key may be damaged. The last case is a key that can be read but
    // doesn't fit the data.
    const std::pair<std::string, std::string> damages[] = {
        {"/protected.data", "cut"}, {"/protected.key", "cut"}, {"/protected.key", std::string(32, 'x')}};
    for (const auto& [name, bytes] : damages) {
        ASSERT_TRUE(writeProtected("password", "hunter2"));
        writeFile(folder + name, bytes);
        // Read after the damage, so it is "cut" in the first round and the intact data in the
        // other two, where the key was hit.
        const auto stored = readFile(folder + "/protected.data");
        EXPECT_EQ(readProtected("password"), "");
        // Takes the line out of the log, so that the check below sees whether the second read adds
        // another.
        EXPECT_TRUE(std::exchange(log, {}).ends_with("set aside as " + folder + "/protected.data.damaged"));
        EXPECT_EQ(readProtected("password"), "");
        EXPECT_TRUE(writeProtected("password", "again"));
        EXPECT_EQ(readProtected("password"), "again");
        EXPECT_EQ(log, "") << "it is told once";
        EXPECT_EQ(readFile(folder + "/protected.data.damaged"), stored);
    }
    // Still the cut key from the second round: the key of 32 bytes was not set aside, or it would
    // have replaced this one.
    EXPECT_EQ(readFile(folder + "/protected.key.damaged"), "cut");
}

TEST(Signature, HoldsForTheTextAndTheKeyOnly) {
    // The secret key signs and the open one checks, so a reader needs no secret.
    const SigningKeys keys = makeSigningKeys();
    const std::string signature = sign("qx_proto_login", keys.secret);
    EXPECT_TRUE(isSignedBy("qx_proto_login", signature, keys.open));
    EXPECT_FALSE(isSignedBy("qx_proto_logout", signature, keys.open));
    EXPECT_FALSE(isSignedBy("qx_proto_login", signature, makeSigningKeys().open));
    EXPECT_FALSE(isSignedBy("qx_proto_login", "", keys.open));
    EXPECT_FALSE(isSignedBy("qx_proto_login", signature, ""));
    EXPECT_EQ(sign("text", "not a key"), "");
}
