#pragma once

#include "platform/graphics/geometry.h"
#include "services/operation.h"

namespace quest {

/// The battle that is running.
struct BattleModel : Singleton<BattleModel> {
    BattleModel() {
        changeGroup = [](int group) { return group; };
    }

    Operation<double()> getTimeScale{1};
    /// The scale at which units stand on the field.
    Operation<double()> getBattleSpineScale{1};
    /// The side on which a group is shown.
    Operation<int(int group)> changeGroup;
    Operation<int()> getFightActionCount;
    /// A unit has come to a stand.
    Operation<void()> addReadySum;
};

/// The battle that the main interface shows while the player does something else.
struct NormalBattleModel : Singleton<NormalBattleModel> {
    Operation<void()> addReadyNum;
};

struct BattleController : Singleton<BattleController> {
    BattleModel& getModel() { return BattleModel::getInstance(); }
    NormalBattleModel& getNormalModel() { return NormalBattleModel::getInstance(); }

    Operation<bool()> isInFight;
    Operation<bool()> getIsNoramalBattle{true};
    Operation<void(bool shown)> handleBattleSceneStatus;
    Operation<void()> closeBattleResultWindow;
    /// Leaves the battle.
    Operation<void()> csFightExit;
    /// Seconds that a named step of a blow takes, such as "hp_effect_time".
    Operation<double(std::string_view step)> getActTime{0.3};
};

struct ElfinModel : Singleton<ElfinModel> {
    /// Asked with true it only answers; without, it also tells the player why the feature is closed.
    Operation<bool(std::optional<bool> quiet)> checkElfinIsOpen;
};

struct ElfinController : Singleton<ElfinController> {
    ElfinModel& getModel() { return ElfinModel::getInstance(); }
};

struct BattleField : Singleton<BattleField> {
    /// Where a cell of the battle's grid lies on the screen.
    Operation<Point(Point cell)> gridPosToScreenPos;
};

struct BattleObjectType {
    enum { Hero = 1, Monster, Hallows, Elfin };
};

struct BattleGroupTypeConf {
    enum { TYPE_GROUP_ROLE = 1, TYPE_GROUP_ENEMY };
};

/// The drawing order of what lies above every unit.
constexpr int BATTLE_VIEW_TOP = 9999;

}
