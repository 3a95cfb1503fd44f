#include "battle/publish.h"
#include "client/download_view.h"
#include "client/item_icon.h"
#include "client/start_screen.h"
#include "client/toast.h"
#include "client/typed_commands.h"
#include "core/build_globals.h"
#include "core/clock.h"
#include "core/game_config.h"
#include "core/modules.h"
#include "core/publish.h"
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
#include "value/literal.h"
#include "window/dialogs/common_alert.h"
#include "window/dialogs/error_message.h"
#include "window/publish.h"

#include <chrono>
#include <iostream>
#include <span>
#include <thread>

using namespace quest;

namespace {

/// Loads the design data that play needs from the start, and says what there was.
void loadStartUpList() {
    const auto start = std::chrono::steady_clock::now();
    Modules& modules = theModules();
    std::vector<std::string_view> missing;
    for (const std::string_view path : GAME_CONFIG) {
        if (modules.has(path))
            theClock().guard(
                [&] { modules.require(path); }); // a fault in one is reported, and the others load
        else
            missing.push_back(path);
    }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::cout << "Loaded " << GAME_CONFIG.size() - missing.size() << " of " << GAME_CONFIG.size()
              << " start-up modules in " << static_cast<int>(time.count()) << " ms\n";
    for (const std::string_view path : missing) std::cout << "  not supplied: " << path << '\n';
}

/// The settings of this build, with its keys, if it has some of its own.
constexpr const char* SETTINGS = "build.settings";

struct Options {
    bool headless = false;
    std::optional<uint64_t> frames;
    std::string screenshot;
    std::vector<std::string> commands;
};

constexpr const char* USAGE = R"(Options:
  --headless         draw without a window, as happens where there is no display
  --frames N         end after N frames
  --screenshot FILE  write the last frame as a PNG file
  --command LINE     turn on the game-master tools and type LINE into their command box; may be repeated
)";

std::optional<Options> readOptions(std::span<char*> arguments) {
    Options options;
    for (size_t index = 0; index < arguments.size(); ++index) {
        const std::string_view name = arguments[index];
        const char* value = index + 1 < arguments.size() ? arguments[index + 1] : nullptr;
        if (name == "--headless") {
            options.headless = true;
        } else if (name == "--frames" && value) {
            const Value frames = tryReadLiteral(value);
            if (frames.number() < 1) return std::nullopt;
            options.frames = frames.integer();
            ++index;
        } else if (name == "--screenshot" && value) {
            options.screenshot = value;
            ++index;
        } else if (name == "--command" && value) {
            options.commands.emplace_back(value);
            ++index;
        } else {
            return std::nullopt;
        }
    }
    return options;
}

/// What must stand before anything loads or shows.
void startUp(Game& game, const Options& options) {
    const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    theClock().setWall(now.count());
    theFiles().setWritablePath(userFolder());
    if (const auto settings = readFile(SETTINGS)) readBuildSettings(*settings, SETTINGS);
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
    theModules().addData(".");
    theSheets().load("resource/common/common.plist");
    if (!options.headless) theAudio().open();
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
void runFrames(const Options& options) {
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::duration<double> FRAME(Clock::FRAME);
    constexpr double LONGEST = 0.25; // a client that was held up goes on from there
    const Ref<DesktopWindow> window = options.headless ? nullptr : DesktopWindow::open("Questline");
    if (!window && !options.headless) std::cerr << "There is no display: drawing without a window\n";
    auto last = Time::now();
    for (uint64_t frame = 0; !theClock().hasEnded() && frame < options.frames.value_or(UINT64_MAX); ++frame) {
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

}

int main(int count, char** arguments) try {
    const auto options = readOptions({arguments + 1, static_cast<size_t>(count - 1)});
    if (!options) {
        std::cerr << USAGE;
        return 2;
    }
    Game game;
    startUp(game, *options);
    loadStartUpList();
    installFeatures();
    StartScreen::getInstance().show();
    theScreen().run(ViewManager::getInstance().main_scene);
    ViewManager::getInstance().initMainFunBar();
    startDownloads();
    runTypedCommands(options->commands);
    runFrames(*options);
    if (options->screenshot.empty() || writeFile(options->screenshot, theScreen().frame().png())) return 0;
    std::cerr << "can't write " << options->screenshot << '\n';
    return 1;
} catch (const std::exception& failure) {
    std::cerr << "Questline can't start: " << failure.what() << '\n';
    return 1;
}
