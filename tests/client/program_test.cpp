/*
 * Starts the real program as a child process and judges it by its exit status, what it prints and
 * what it logs. The fixture builds a folder around the program, and run() forks: the child turns
 * into the program in become(), while the parent reads its output to the end and then collects its
 * status and log. The folder lasts for one test, so settings and saved data carry over between the
 * runs of that test but not to the next.
 */
#include "platform/system/files.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

using namespace quest;
namespace fs = std::filesystem;

namespace {

using Words = std::vector<std::string>;

/// The program in a folder of its own, started from another one by a new user who has no display.
struct ProgramTest : testing::Test {
    struct Result {
        int status; // -1 if it was killed
        std::string output, log;
    };

    // A hard link makes the program a real file of this folder, where a symbolic link would lead
    // back to where it was built. It needs both places on one file system, which holds because the
    // folder lies beside the program.
    ProgramTest() {
        fs::create_directories(folder / "home");
        fs::create_directories(folder / "bin");
        fs::create_hard_link(QUEST_PROGRAM, folder / "bin/questline");
        for (const char* name : {"assets", "config"})
            fs::create_directory_symlink(fs::absolute(QUEST_ROOT) / name, folder / name);
    }
    // The links to assets and config are removed themselves; what they point to stays.
    ~ProgramTest() override { fs::remove_all(folder); }

    /// A signal is sent as soon as the program has printed something.
    Result run(Words arguments, int signal = 0) {
        int ends[2];
        // O_CLOEXEC keeps the pipe's own descriptors out of the started program. Its standard
        // output still works, because dup2() makes a copy without that flag.
        EXPECT_EQ(pipe2(ends, O_CLOEXEC), 0);
        const pid_t child = fork();
        if (child == 0) become(std::move(arguments), ends[1]);
        // The parent must give up its writing end, or read() would never report the end and the
        // loop would hang.
        close(ends[1]);
        std::string output;
        // The letter is added after the check, so the output is empty just for the first one and
        // the signal is sent once.
        for (char letter; read(ends[0], &letter, 1) == 1; output += letter)
            if (signal && output.empty()) kill(child, signal);
        close(ends[0]);
        int status = 0;
        waitpid(child, &status, 0);
        // The log is read after the child has ended, so it is complete.
        return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, output, readFile(folder / "log").value_or("")};
    }
    Result runCommands(const Words& lines) {
        Words arguments = {"--headless", "--frames", "3"};
        for (const std::string& line : lines) arguments.insert(arguments.end(), {"--command", line});
        return run(arguments);
    }

    // Runs in the child and never returns, so the child cannot go on with the parent's test. The
    // folder's path must be absolute, since it is used again after the directory has changed.
    [[noreturn]] void become(Words arguments, int output) {
        constexpr int SECONDS_TO_LIVE = 120; // one that never ends fails its test
        dup2(output, STDOUT_FILENO);
        // creat() empties the file, so the log holds the latest run alone.
        dup2(creat((folder / "log").c_str(), 0600), STDERR_FILENO);
        fs::current_path(folder / "home");
        setenv("XDG_DATA_HOME", (folder / "home").c_str(), true);
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR", "SDL_VIDEODRIVER"})
            unsetenv(name);
        arguments.insert(arguments.begin(), folder / "bin/questline");
        std::vector<char*> words;
        // The pointers lead into the strings of arguments, which must not change from here on.
        for (std::string& argument : arguments) words.push_back(argument.data());
        words.push_back(nullptr);
        // The alarm outlives execv(). When it goes off it kills the program, and run() reports -1.
        alarm(SECONDS_TO_LIVE);
        execv(words[0], words.data());
        // Reached if execv() fails. _exit() skips the clean-up of the copied test process.
        _exit(127);
    }

    const fs::path folder = QUEST_PROGRAM "-" + std::to_string(getpid());
};

bool has(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

}

TEST_F(ProgramTest, StartsFromAnywhereAndSaysLittle) {
    const Result start = runCommands({});
    EXPECT_EQ(start.status, 0);
    EXPECT_EQ(start.output, "");
    EXPECT_EQ(std::ranges::count(start.log, '\n'), 2) << start.log;
    EXPECT_FALSE(has(start.log, "skill_data")) << "it comes with the feature layer";

    const std::string log = run({"--frames", "1"}).log;
    EXPECT_EQ(std::ranges::count(log, '\n'), 3) << "one more says that there is no display:\n" << log;
}

TEST_F(ProgramTest, FindsItsSettingsAndRefusesWrongOnes) {
    writeFile(folder / "build.settings", "GAME_CODE = \"trial\"");
    EXPECT_EQ(runCommands({"@GAME_CODE"}).output, "trial\n");

    // The value stands in column 11, after seven letters, a blank, the equals sign and another
    // blank.
    writeFile(folder / "build.settings", "SHOW_GM = 0");
    const Result start = runCommands({});
    EXPECT_EQ(start.status, 1);
    EXPECT_TRUE(has(start.log, "build.settings, line 1, column 11")) << start.log;
}

TEST_F(ProgramTest, PrintsOnlyWhatCommandsPrintAndTellsOfTheirFailure) {
    // The line without @ prints nothing, and the delayed one still gets its turn within the three
    // frames.
    const Result good = runCommands({"@Config.ItemData.data_get_data(10001).id", "for the server",
                                     "@delayOnce(function() print('later') end, 0.01)"});
    EXPECT_EQ(good.status, 0);
    EXPECT_EQ(good.output, "10001\nlater\n");

    // A failed command does not stop the next one, but the exit status remembers it.
    const Result bad = runCommands({"@error('broken')", "@1 + 1"});
    EXPECT_EQ(bad.status, 1);
    EXPECT_EQ(bad.output, "2\n");
    EXPECT_TRUE(has(bad.log, "broken"));

    EXPECT_EQ(runCommands({"@#GmCmd.edit_list .. GmCmd.gm_editbox.text"}).output, "0\n")
        << "none of them is in the history";
}

TEST_F(ProgramTest, ExplainsItsOptions) {
    const Result help = run({"--help"});
    EXPECT_EQ(help.status, 0);
    EXPECT_TRUE(has(help.output, "--screenshot"));
    EXPECT_EQ(help.log, "");

    // Wrong options end with 2, unlike the 1 for wrong settings or failed commands.
    for (const auto& [arguments, problem] : std::initializer_list<std::pair<Words, std::string>>{
             {{"--headless", "--fames", "1"}, "there is no option --fames"},
             {{"--command"}, "--command needs a value"},
             {{"--frames", "0"}, "--frames needs a whole number"},
             {{"--frames", "2x"}, "--frames needs a whole number"}}) {
        const Result wrong = run(arguments);
        EXPECT_EQ(wrong.status, 2) << problem;
        EXPECT_TRUE(has(wrong.log, problem)) << wrong.log;
    }
}

TEST_F(ProgramTest, ASignalEndsItWithTheSettingsWritten) {
    int written = 0;
    // The pairs are copied because the arguments are extended below.
    for (auto [arguments, signal] : std::initializer_list<std::pair<Words, int>>{
             {{}, SIGINT},
             {{}, SIGTERM},
             {{"--headless"}, SIGINT},
             {{"--headless", "--frames", "1000000000000"}, SIGTERM}}) {
        // Each round writes another number, so a value left by an earlier round cannot pass for
        // this one.
        const std::string value = std::to_string(++written);
        // The write comes before the print, since the first printed letter brings the signal.
        arguments.insert(arguments.end(),
                         {"--command", "@SaveLocalData:getInstance():writeLocalData('runs', " + value + ")",
                          "--command", "@'written'"});
        EXPECT_EQ(run(arguments, signal).status, 0) << value;
        EXPECT_EQ(runCommands({"@SaveLocalData:getInstance():readNumberForKey('runs')"}).output,
                  value + "\n");
    }
}
