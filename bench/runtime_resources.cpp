/*
 * Times two jobs of resource management that could hold up a frame: the check for textures to
 * unload, and the scan of a large manifest for files to download. The first is an ordinary loop,
 * while the second drives the manager frame by frame and reports the slowest frame itself.
 */
#include "core/build_globals.h"
#include "core/clock.h"
#include "runtime/resources/resources_cache.h"
#include "runtime/resources/resources_load_mgr.h"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace quest;

/// The check that runs every second while 5,000 textures wait for their unload.
static void checkOfWaitingTextures(benchmark::State& state) {
    Game game;
    ResourcesCacheMgr& cache = ResourcesCacheMgr::getInstance();
    for (int texture = 0; texture < 5000; ++texture) {
        const std::string path = "resource/item/" + std::to_string(texture) + ".png";
        // Counting up and down again leaves the texture known but unused, which is what makes it
        // wait.
        cache.increaseReferenceCount(path, ResourcesType::single);
        cache.decreaseReferenceCount(path);
    }
    for (auto _ : state) cache.checkRemoveRes();
}
BENCHMARK(checkOfWaitingTextures)->Unit(benchmark::kMicrosecond);

/// A manifest of 50,000 files in 500 directories, none of them there yet.
static void longestFrameOfAScan(benchmark::State& state) {
    for (auto _ : state) {
        // A new game for every round, so that no scan finds results of the one before.
        Game game;
        auto manifest = make<Table>();
        for (int file = 0; file < 50000; ++file) {
            // File 12345 lands in group123, which gives 100 files to a directory.
            const std::string directory = "resource/group" + std::to_string(file / 100);
            manifest->set(directory + "/" + std::to_string(file) + ".png",
                          Table::list({"name", 1000, directory}));
        }
        build().ALL_DOWNLOAD_RES_FILE = Table::list({manifest, make<Table>()});
        ResourcesLoadMgr& manager = ResourcesLoadMgr::getInstance();

        double longest = 0;
        const auto frame = [&](const auto& work) {
            const auto start = std::chrono::steady_clock::now();
            work();
            const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
            longest = std::max(longest, time.count());
        };
        frame([&] { manager.downloadResAll(); });
        while (manager.in_calc) frame([] { theClock().step(); });
        // Reports the longest single frame instead of the sum. Building the manifest stays out of
        // the result, as UseManualTime() takes only this number.
        state.SetIterationTime(longest);
    }
}
BENCHMARK(longestFrameOfAScan)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
