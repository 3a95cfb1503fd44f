#include "core/constants.h"

#include "core/build_globals.h"
#include "core/clock.h"

namespace quest {

void publishConstants(Names& names) {
    Constants& all = constants();
    all.DEBUG_MODE |= static_cast<bool>(names.get("DEBUG_MODE"));
    all.IS_TEST_SERVER = build().PLATFORM_NAME == "demo";
    all.random.seed(static_cast<uint32_t>(theClock().wall()));

    names.set("TRUE", TRUE);
    names.set("FALSE", FALSE);
    names.set("LOADTEXT_TYPE", LOADTEXT_TYPE);
    names.set("LOADTEXT_TYPE_PLIST", LOADTEXT_TYPE_PLIST);
    names.variable("DEBUG_MODE", all.DEBUG_MODE);
    names.variable("DISABLE_LOWPOWER_FREE", all.DISABLE_LOWPOWER_FREE);
    names.variable("HAS_USER_CENTER", all.HAS_USER_CENTER);
    names.variable("LOW_PERFORMANCE_TIMEOUT", all.LOW_PERFORMANCE_TIMEOUT);
    names.variable("IS_SHOW_VOICE", all.IS_SHOW_VOICE);
    names.variable("IS_TEST_SERVER", all.IS_TEST_SERVER);
    names.variable("FPS_RATE", all.FPS_RATE);
    names.variable("ADD_OBJ_RATE", all.ADD_OBJ_RATE);
    names.variable("DEL_PLAYER_RATE", all.DEL_PLAYER_RATE);
    names.variable("RECONNEST_INTERVAL", all.RECONNEST_INTERVAL);
}

}
