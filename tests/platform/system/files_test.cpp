/*
 * Checks writing, finding and refusing files against a real temporary folder. The fixture's game
 * supplies that folder, and a test lays out files in it before asking by relative or full path.
 * The last two tests do without the fixture, because one needs the current folder and the other
 * has to outlive its game.
 */
#include "platform/system/files.h"
#include "support/kill.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace quest;

namespace {

struct FilesTest : testing::Test {
    Game game;
    Files& files = theFiles();
    std::string folder = files.writablePath();
};

}

TEST_F(FilesTest, AWriteThatIsKilledLeavesTheOldFile) {
    const std::string file = folder + "state";
    ASSERT_TRUE(writeFile(file, "the old state"));
    // Of 100 new bytes, these stop the write before the first, after the first and one short of
    // the end.
    for (const size_t written : {0, 1, 99})
        EXPECT_TRUE(test::killedWhileWriting(written, [&] { writeFile(file, std::string(100, 'n')); }))
            << written;
    EXPECT_EQ(readFile(file), "the old state");
    EXPECT_TRUE(writeFile(file, "new"));
    EXPECT_EQ(readFile(file), "new");
    // Writing does not create a folder that is absent.
    EXPECT_FALSE(writeFile(folder + "missing/state", "new"));
}

TEST_F(FilesTest, FindsDownloadedFilesBeforeTheProgramsOwn) {
    const std::string own = folder + "own/";
    Files::makeFolder(own + "resource/item");
    Files::makeFolder(folder + "assets/res/resource/item");
    writeFile(own + "resource/item/3.png", "own");
    files.addSearchPath(own);
    EXPECT_EQ(files.read("resource/item/3.png"), "own");
    // Both folders now hold the same relative path, and the downloaded one wins although the other
    // was added by hand.
    writeFile(folder + "assets/res/resource/item/3.png", "downloaded");
    EXPECT_EQ(files.read("resource/item/3.png"), "downloaded");
}

TEST_F(FilesTest, ReadsNothingButFilesInsideItsFolders) {
    writeFile(folder + "secret", "x");
    files.addSearchPath(folder + "own");
    Files::makeFolder(folder + "own/deep");
    writeFile(folder + "own/deep/open", "x");
    EXPECT_TRUE(files.exists("deep/open"));
    // Several of these do lead to the existing file deep/open and are refused for their form
    // alone. The length 14 keeps the zero byte inside the string, which would otherwise end at
    // "open".
    for (const std::string& path : std::vector<std::string>{
             "", "../secret", "deep/../../secret", "./deep/open", "deep//open",
             std::string("deep/open\0.png", 14), "/proc/self/status", folder + "../../proc/self/status"})
        EXPECT_FALSE(files.exists(path)) << path;
    EXPECT_FALSE(files.size(folder));
    // A full path into the writable folder is accepted, while "../secret" above is not.
    EXPECT_EQ(files.size(folder + "secret"), 1);
}

TEST(Files, AreAlsoWrittenIntoTheCurrentFolder) {
    // The process number keeps test runs at the same time from sharing a file.
    const std::string name = "written-by-a-test-" + std::to_string(getpid());
    EXPECT_TRUE(writeFile(name, "x"));
    EXPECT_TRUE(Files::remove(name));
}

TEST(Files, TheTemporaryFolderEndsWithTheGame) {
    // Declared outside the block, so that the path is still known when the game is gone.
    std::string folder;
    {
        Game game;
        folder = theFiles().writablePath();
        EXPECT_TRUE(Files::append(folder + "log.txt", "one\n"));
        EXPECT_TRUE(Files::append(folder + "log.txt", "two\n"));
        EXPECT_EQ(theFiles().read(folder + "log.txt"), "one\ntwo\n");
    }
    EXPECT_FALSE(std::filesystem::exists(folder));
}
