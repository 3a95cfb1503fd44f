/*
 * Checks the client's log file and the flags that let an event be reported once. Desktop builds
 * append entries to log.txt; a build with a web log keeps its flags in log_flag.data, which the
 * next run reads back. The tests play several runs by building a new Game on the same folder each
 * time, and between runs they inspect or damage the flag file.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "runtime/diagnostics/client_log.h"
#include "services/native_layer.h"

using namespace quest;

namespace {

struct ClientLogTest : RuntimeTest {
    const std::string folder = theFiles().writablePath();

    /// In the next run of a phone that has a web log.
    template<class Act>
    void nextRun(const Act& act) {
        Game next;
        theFiles().setWritablePath(folder);
        build().PLATFORM = BuildGlobals::ANDROID;
        build().LOG_URL = "http://log";
        GameLibrary::getInstance().logsign = [](std::string_view text) { return std::string(text); };
        act();
    }
};

}

TEST_F(ClientLogTest, DesktopsWriteAFile) {
    log_to_write("lost", "x");
    EXPECT_FALSE(theFiles().exists(folder + "log.txt"));
    build().PLATFORM = BuildGlobals::WINDOWS;
    log_to_write("first", "title");
    log_to_write(Table::record({{"a", Table::list({1})}}));
    const std::string text = readFile(folder + "log.txt").value_or("");
    // An entry opens with 19 characters of time, which the test skips. The 13 after them are a
    // space, the title, the text and two line ends, so the second entry starts at 32 and its own
    // time ends at 51.
    EXPECT_EQ(text.substr(19, 13), " title\nfirst\n");
    EXPECT_EQ(text.substr(32 + 19), " \n{\n [\"a\"] = {\n  [1] = 1,\n },\n}\n");
}

TEST_F(ClientLogTest, FlagsOutlastTheRun) {
    EXPECT_FALSE(log_flag("first")) << "without a web log";
    nextRun([] {
        // True means the value is new for this name and has now been saved; the same value again
        // gives false, in later runs too. A name with another value, such as 2 after 1, counts as
        // new.
        EXPECT_TRUE(log_flag("first"));
        EXPECT_FALSE(log_flag("first"));
        EXPECT_TRUE(log_flag("server", "[[s9]]_1"));
    });
    EXPECT_EQ(readFile(folder + "log_flag.data"), "return {\n  first = 1,\n  server = [[[[s9]]_1]],\n}");
    nextRun([] {
        EXPECT_FALSE(log_flag("first"));
        EXPECT_FALSE(log_flag("server", "[[s9]]_1"));
        EXPECT_TRUE(log_flag("first", 2));
    });
    // The first text does hold first = 2 but lacks the closing brace. Each file must be dropped as
    // a whole, so that 2 counts as new again; code such as os.exit() is not run.
    for (const std::string_view broken :
         {"return {\n  first = 2,\n", "return {\n  first = os.exit(),\n}", "x"}) {
        writeFile(folder + "log_flag.data", broken);
        nextRun([&] { EXPECT_TRUE(log_flag("first", 2)) << broken; });
    }
}

TEST_F(ClientLogTest, AFlagThatCouldNotBeSavedIsNotSet) {
    nextRun([&] {
        // A folder in the file's place makes saving fail. The flag must then not stay set in
        // memory either, or the retry after the folder is removed would return false.
        ASSERT_TRUE(Files::makeFolder(folder + "log_flag.data"));
        EXPECT_THROW(log_flag("first"), Error);
        std::filesystem::remove(folder + "log_flag.data");
        EXPECT_TRUE(log_flag("first"));
        // This text contains the very characters that end a text in the file, so it could not be
        // read back. It is refused, as is a table, and neither stops "second" from being saved.
        EXPECT_THROW(log_flag("broken", "a]],\nb"), Error);
        EXPECT_THROW(log_flag("broken", make<Table>()), Error);
        EXPECT_TRUE(log_flag("second"));
    });
    nextRun([] {
        EXPECT_FALSE(log_flag("first"));
        EXPECT_FALSE(log_flag("second"));
    });
}

TEST_F(ClientLogTest, EncodesTextsForForms) {
    // A space becomes '+', a line feed becomes the pair %0D%0A, and other characters are written
    // byte by byte in UTF-8, three for the last one.
    EXPECT_EQ(log_url_encode("aZ9 &+\n字"), "aZ9+%26%2B%0D%0A%E5%AD%97");
    EXPECT_EQ(game.names.get("log_get_device_info")()["network_type"], Value("数据"));
    EXPECT_EQ(game.names.get("log_get_device_info")()["carrier"], Value(""));
}
