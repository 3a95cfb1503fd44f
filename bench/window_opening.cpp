/*
 * Times how long a standard window takes from opening to its first picture, once for a plain frame
 * with tabs and once for an alert. Client prepares the game, and openWindow() opens, waits and
 * closes around whichever window the given function makes.
 */
#include "core/log.h"
#include "core/modules.h"
#include "core/publish.h"
#include "lookups/publish.h"
#include "platform/graphics/sheets.h"
#include "platform/scene/screen.h"
#include "platform/system/workers.h"
#include "window/dialogs/common_alert.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

/// A game on a screen, with everything loaded that standard windows show.
struct Client {
    Client() {
        publishCore(game.names);
        publishLookups(game.names);
        theModules().addData(".");
        // Drops log lines, so that writing them does not count.
        game.the<Log>().write = [](std::string_view) {};
        theSheets().load("resource/common/common.plist");
        theScreen().run(ViewManager::getInstance().getMainScene());
    }
    Game game;
};

/// From `open` to the first picture of the window.
template<class Open>
void openWindow(benchmark::State& state, const Open& open) {
    const Client client;
    // Finishes background work and steps the clock in turn until the view is open; one more step
    // then draws it.
    const auto show = [&] {
        const Ref<BaseView> view = open();
        while (!view->isOpen()) theWorkers().finish(), theClock().step();
        theClock().step();
        return view;
    };
    // One opening outside the loop, so that first-time loading is not timed.
    show()->close();
    theClock().run(1);
    for (auto _ : state) {
        const auto view = show();
        // Closing and what follows it in the next tenth of a second are left out.
        state.PauseTiming();
        view->close();
        theClock().run(0.1);
        state.ResumeTiming();
    }
}

void openFrame(benchmark::State& state) {
    openWindow(state, [] {
        const auto view = make<BaseView>();
        view->title_str = "道具";
        view->tab_info_list = {{"裝備", 1}, {"符文", 2}, {"碎片", 3}, {"寶石", 4}};
        view->open();
        return view;
    });
}
BENCHMARK(openFrame)->Unit(benchmark::kMillisecond);

void openAlert(benchmark::State& state) {
    openWindow(state,
               [] { return CommonAlert::show({.message = "是否離開隊伍？", .cancel_label = "取消"}); });
}
BENCHMARK(openAlert)->Unit(benchmark::kMillisecond);

}
