/*
 * Puts a running scene and a battle in progress under each test, with helpers that make units, add
 * them to the scene and, for hero and enemy, set up their marks.
 */
#pragma once

#include "runtime/fixture.h"

#include "battle/publish.h"
#include "battle/spine_renderer.h"
#include "platform/scene/screen.h"

namespace quest {

/// A fight on an empty field.
struct BattleTest : RuntimeTest {
    BattleTest() {
        publishBattle(game.names);
        theScreen().run(scene);
        battle.isInFight = [] { return true; };
        // Reads the member at each call, so a test can switch is_normal midway and units built
        // afterwards follow it.
        battle.getIsNoramalBattle = [this] { return is_normal; };
    }

    Ref<SpineRenderer> unit(Point position, UnitOptions options) {
        auto unit = make<SpineRenderer>(position, options);
        unit->addToLayer(scene.get());
        return unit;
    }
    Ref<SpineRenderer> hero(int group = BattleGroupTypeConf::TYPE_GROUP_ROLE) {
        auto hero = unit({100, 300}, {.body_spine_name = "H30001", .group = group});
        hero->setupUI({.group = group, .level = 60, .camp = 1});
        return hero;
    }
    Ref<SpineRenderer> enemy() { return hero(BattleGroupTypeConf::TYPE_GROUP_ENEMY); }

    /// Supplies a namespace of the game's features.
    void supply(std::string_view space, std::initializer_list<std::pair<Value, Value>> tables) {
        game.names.get("Config").object()->set(space, Table::record(tables));
    }

    // Initialised before the constructor's body runs, which already uses both.
    Ref<Scene> scene = make<Scene>();
    BattleController& battle = BattleController::getInstance();
    bool is_normal = false;
};

}
