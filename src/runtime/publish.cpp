/*
 * Makes the runtime callable by name. The one function here registers nothing itself: it hands the
 * same Names to the publish function of each part in turn, so that all their entries end up in one
 * place. Errors and debug printing come first, the device parts precede the view manager and the
 * resource classes, and the helpers follow. An exception from one part would leave those after it
 * unpublished.
 */
#include "runtime/publish.h"

#include "runtime/device/audio_manager.h"
#include "runtime/device/device.h"
#include "runtime/device/display.h"
#include "runtime/device/native_calls.h"
#include "runtime/device/save_local_data.h"
#include "runtime/device/version.h"
#include "runtime/device/voice_talk.h"
#include "runtime/diagnostics/client_log.h"
#include "runtime/diagnostics/debug_print.h"
#include "runtime/diagnostics/errors.h"
#include "runtime/diagnostics/node_counts.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/effect_once.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/marks.h"
#include "runtime/helpers/money_tool.h"
#include "runtime/helpers/motions.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/node_search.h"
#include "runtime/helpers/spines.h"
#include "runtime/helpers/texts.h"
#include "runtime/helpers/texture_loaders.h"
#include "runtime/helpers/timing.h"
#include "runtime/resources/resources_cache.h"
#include "runtime/resources/resources_load.h"
#include "runtime/resources/resources_load_mgr.h"
#include "runtime/view_manager.h"

namespace quest {

// A new part of the runtime needs its header above and one call here. publishTiming, for example,
// adds "delayOnce", "delayRun" and "safeCallFunc".
void publishRuntime(Names& names) {
    publishErrors(names);
    publishDebugPrint(names);
    publishDevice(names);
    publishVersion(names);
    publishAudioManager(names);
    publishNativeCalls(names);
    publishVoiceTalk(names);
    publishClientLog(names);
    publishSaveLocalData(names);
    publishDisplay(names);
    publishViewManager(names);
    publishResourcesCache(names);
    publishResourcesLoad(names);
    publishResourcesLoadMgr(names);
    publishFactories(names);
    publishSpines(names);
    publishTextureLoaders(names);
    publishTiming(names);
    publishEffectOnce(names);
    publishNodeGuards(names);
    publishNodeFilters(names);
    publishNodeSearch(names);
    publishNodeCounts(names);
    publishTexts(names);
    publishMoneyTool(names);
    publishButtons(names);
    publishMarks(names);
    publishMotions(names);
}

}
