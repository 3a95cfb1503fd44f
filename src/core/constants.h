#pragma once

#include "core/game.h"

#include <random>

namespace quest {

// Yes and no in design data.
constexpr int TRUE = 1;
constexpr int FALSE = 0;

// How an image is loaded: from a file of its own, or as a frame of a sprite sheet.
constexpr int LOADTEXT_TYPE = 0;
constexpr int LOADTEXT_TYPE_PLIST = 1;

/// Constants that features may still change, each under the same name in the global table.
struct Constants : Object {
    bool DEBUG_MODE = false;
    bool DISABLE_LOWPOWER_FREE = false;
    bool HAS_USER_CENTER = true;
    /// Seconds without a tap before the game saves power.
    double LOW_PERFORMANCE_TIMEOUT = 300;
    bool IS_SHOW_VOICE = false;
    /// Whether this is the test server's build, as the build globals stood when the constants were loaded.
    bool IS_TEST_SERVER = false;
    double FPS_RATE = 1;
    int ADD_OBJ_RATE = 15;
    int DEL_PLAYER_RATE = 25;
    int RECONNEST_INTERVAL = 5;

    /// The random numbers of this run.
    std::mt19937 random;
};

inline Constants& constants() {
    return Game::current().the<Constants>();
}

void publishConstants(Names& names);

}
