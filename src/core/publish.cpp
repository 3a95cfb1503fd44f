/*
 * Fills the global table with the core names, then enters three modules. Two of them wait until
 * their path is required or their name is first read.
 */
#include "core/publish.h"

#include "core/build_globals.h"
#include "core/constants.h"
#include "core/controller.h"
#include "core/events.h"
#include "core/game_config.h"
#include "core/lists.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/protocol.h"
#include "core/queue_manager.h"
#include "core/strings.h"
#include "core/timers.h"
#include "core/translation.h"

namespace quest {

void publishCore(Names& names) {
    publishBuildGlobals(names);
    publishModules(names);
    publishLog(names);
    publishTranslation(names);
    publishStrings(names);
    publishLists(names);
    publishEvents(names);
    publishProtocol(names);
    publishController(names);
    publishQueueManager(names);

    Modules& modules = theModules();
    modules.add("config/config", {"GameConfig"}, publishGameConfig);
    modules.add("sys/global_time_ticket", {"GlobalTimeTicket"}, publishTimers);
    modules.add("sys/constants", {}, publishConstants);
    // This module lists no global name that would load it, so it is run here, after the build
    // globals that its constants follow from.
    modules.require("sys/constants");
}

}
