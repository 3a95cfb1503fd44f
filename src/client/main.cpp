#include "battle/publish.h"
#include "client/download_view.h"
#include "client/item_icon.h"
#include "client/options.h"
#include "client/start_screen.h"
#include "client/toast.h"
#include "client/typed_commands.h"
#include "core/build_globals.h"
#include "core/clock.h"
#include "core/game_config.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/publish.h"
#include "core/strings.h"
#include "gm/publish.h"
#include "lookups/publish.h"
#include "platform/graphics/sheets.h"
#include "platform/graphics/texture.h"
#include "platform/publish.h"
#include "platform/scene/desktop_window.h"
#include "platform/scene/screen.h"
#include "platform/system/audio.h"
#include "platform/system/files.h"
#include "runtime/device/native_calls.h"
#include "runtime/diagnostics/errors.h"
#include "runtime/publish.h"
#include "runtime/resources/resources_load_mgr.h"
#include "runtime/view_manager.h"
#include "services/publish.h"
#include "window/dialogs/common_alert.h"
#include "window/dialogs/error_message.h"
#include "window/publish.h"

#include <chrono>
#include <cmath>
#include <csignal>
#include <iostream>
#include <set>
#include <thread>

using namespace quest;

namespace {

volatile std::sig_atomic_t is_asked_to_end = false;

/// Ctrl-C and SIGTERM end the program after its frame, so that the player's settings are written. Called
/// before anything is opened: the platform's libraries leave alone the signals that somebody handles.
void endInOrderOnSignals() {
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { is_asked_to_end = true; });
}

/// Loads the design data that play needs from the start, and says in one line what there was.
void loadStartUpList() {
    const auto start = std::chrono::steady_clock::now();
    Modules& modules = theModules();
    std::set<std::string_view> loaded;
    std::vector<std::string> missing;
    for (const std::string_view path : GAME_CONFIG) {
        // A fault in one is reported, and the others load.
        if (modules.has(path)) theClock().guard([&] { modules.require(path); });
        if (modules.loaded->get(path))
            loaded.insert(path);
        else if (!comesWithFeatures(path))
            missing.emplace_back(path);
    }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    game_print("Design data: " + std::to_string(loaded.size()) + " start-up modules loaded in " +
               std::to_string(std::lround(time.count())) + " ms" +
               (missing.empty() ? "" : "; missing: " + Join(missing, ", ")));
}

/// The settings of this build, with its keys, if it has some of its own.
void readSettings() {
    const std::string file = programFolder() + "build.settings";
    if (const auto settings = readFile(file)) readBuildSettings(*settings, file);
}

/// What must stand before anything loads or shows.
void startUp(Game& game, const Options& options) {
    const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    theClock().setWall(now.count());
    theFiles().setWritablePath(userFolder());
    readSettings();
    if (!options.commands.empty()) build().SHOW_GM = true;
    theTextures().marks_missing = !build().PLATFORM_NAME.starts_with("release");
    publishCore(game.names);
    publishPlatform(game.names);
    publishServices(game.names);
    publishLookups(game.names);
    publishRuntime(game.names);
    publishWindow(game.names);
    publishBattle(game.names);
    publishGm(game.names);
    theModules().addData(programFolder());
    theSheets().load("resource/common/common.plist");
}

/// Null where there is no display; then there is no sound either.
Ref<DesktopWindow> openWindow() {
    const Ref<DesktopWindow> window = DesktopWindow::open("Questline");
    window ? theAudio().open() : game_print("There is no display: drawing without a window");
    return window;
}

/// What runtime and windows ask of the feature layer, as far as players have to see it.
void installFeatures() {
    installDownloadView();
    installItemIcon();
    installToast();
    errors().show_error = [](std::string_view text) { ErrorMessage::show(text); };
    nativeCalls().show_alert = [](std::string_view text, std::string_view button) {
        CommonAlert::show({.message = std::string(text), .confirm_label = std::string(button)});
    };
}

/// What the installed package lacks is fetched from now on.
void startDownloads() {
    build().GAME_INITED = true;
    ResourcesLoadMgr& downloads = ResourcesLoadMgr::getInstance();
    if (build().IS_REQUIRE_RES_GY) downloads.downloadResAll();
}

/// Frames follow the display, or the clock on the wall. A number of frames without a window needs neither.
void runFrames(DesktopWindow* window, const Options& options) {
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::duration<double> FRAME(Clock::FRAME);
    constexpr double LONGEST = 0.25; // a client that was held up goes on from there
    auto last = Time::now();
    for (uint64_t frame = 0; frame < options.frames.value_or(UINT64_MAX); ++frame) {
        if (is_asked_to_end || theClock().hasEnded()) break;
        if (!window && options.frames) {
            theClock().step();
            continue;
        }
        if (window && !window->handleEvents()) break;
        const auto now = Time::now();
        theClock().step(
            std::min(std::chrono::duration<double>(now - std::exchange(last, now)).count(), LONGEST));
        if (window) window->show();
        // Also where the display doesn't wait for its next picture.
        std::this_thread::sleep_until(now + std::chrono::duration_cast<Time::duration>(FRAME * 0.9));
    }
}

bool writeScreenshot(const std::string& file) {
    if (writeFile(file, theScreen().frame().png())) return true;
    game_print("The screenshot can't be written to " + file);
    return false;
}

/// Answers whether all that the options ask for has worked.
bool play(const Options& options) {
    Game game;
    startUp(game, options);
    const Ref<DesktopWindow> window = options.headless ? nullptr : openWindow();
    loadStartUpList();
    installFeatures();
    StartScreen::getInstance().show();
    theScreen().run(ViewManager::getInstance().main_scene);
    ViewManager::getInstance().initMainFunBar();
    startDownloads();
    const bool commands_worked = runTypedCommands(options.commands);
    runFrames(window.get(), options);
    return (options.screenshot.empty() || writeScreenshot(options.screenshot)) && commands_worked;
}

}

int main(int count, char** arguments) try {
    const Options options = readOptions({arguments + 1, arguments + count});
    if (options.help) {
        std::cout << USAGE;
        return 0;
    }
    endInOrderOnSignals();
    return play(options) ? 0 : 1;
} catch (const WrongOption& wrong) {
    std::cerr << "questline: " << wrong.what() << "\n\n" << USAGE;
    return 2;
} catch (const std::exception& failure) {
    std::cerr << "Questline can't start: " << failure.what() << '\n';
    return 1;
}
