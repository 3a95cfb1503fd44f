/*
 * Times one event fired to a hundred listeners that only count, with the event name made into a
 * Value before the loop.
 */
#include "core/events.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

void fireTo100Listeners(benchmark::State& state) {
    Game game;
    int calls = 0;
    for (int listener = 0; listener < 100; ++listener)
        GlobalEvent::getInstance().Bind("mail", [&](Args) { ++calls; });
    const Value event = "mail";
    for (auto _ : state) GlobalEvent::getInstance().Fire(event, 1);
    benchmark::DoNotOptimize(calls);
}
BENCHMARK(fireTo100Listeners);

}
