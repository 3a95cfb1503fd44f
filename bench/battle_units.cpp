/*
 * Times one battle frame for sixty units. The setup publishes ten buff rows, puts the units on a
 * running scene and steps the clock once, so that the loop starts with units that already stand
 * there. Each round then changes health and buffs of every unit before a single clock step.
 */
#include "battle/spine_renderer.h"
#include "core/clock.h"
#include "core/modules.h"
#include "core/publish.h"
#include "platform/scene/screen.h"

#include <benchmark/benchmark.h>

using namespace quest;

/// Sixty units run, lose health and get their ten buffs anew, all in one frame.
static void frameOfSixtyUnits(benchmark::State& state) {
    Game game;
    publishCore(game.names);
    BattleController::getInstance().getIsNoramalBattle = [] { return false; };
    // Ten buffs share six icons, as buffs 1 and 7 both get 3001, but each has a group of its own.
    const auto rows = make<Table>();
    for (int buff = 1; buff <= 10; ++buff)
        rows->set(buff, Table::record({{"icon", 3000 + buff % 6}, {"join_type", 1}, {"group", buff}}));
    // `Config` has to exist by now, so publishCore() runs first.
    game.names.get("Config").object()->set("SkillData", Table::record({{"data_get_buff", rows}}));

    const auto scene = make<Scene>();
    theScreen().run(scene);
    std::vector<Ref<SpineRenderer>> units;
    std::vector<BattleBuff> buffs;
    for (int buff = 1; buff <= 10; ++buff) buffs.push_back({double(buff), double(buff)});
    for (int place = 0; place < 60; ++place) {
        const auto unit =
            make<SpineRenderer>(Point{place * 10.0, place * 20.0}, UnitOptions{.body_spine_name = "H30001"});
        unit->addToLayer(scene.get());
        unit->setupUI({.level = 60, .camp = 1});
        unit->doRun();
        units.push_back(unit);
    }
    theClock().step();
    scene->setVisible(false); // only the drawing is left out

    double health = 100;
    for (auto _ : state) {
        // Falls from 100 to about 10 and starts over, so every frame brings a new value and none
        // reaches 0.
        health = health > 10 ? health - 0.1 : 100;
        for (const auto& unit : units) {
            unit->setHpPercent(health);
            unit->updataBuffList(buffs);
        }
        theClock().step();
    }
}
BENCHMARK(frameOfSixtyUnits)->Unit(benchmark::kMicrosecond);
