#include "runtime/publish.h"

#include "runtime/audio_manager.h"
#include "runtime/buttons.h"
#include "runtime/client_log.h"
#include "runtime/debug_print.h"
#include "runtime/device.h"
#include "runtime/display.h"
#include "runtime/effect_once.h"
#include "runtime/errors.h"
#include "runtime/factories.h"
#include "runtime/marks.h"
#include "runtime/money_tool.h"
#include "runtime/motions.h"
#include "runtime/native_calls.h"
#include "runtime/node_counts.h"
#include "runtime/node_filters.h"
#include "runtime/node_guards.h"
#include "runtime/node_search.h"
#include "runtime/resources_cache.h"
#include "runtime/resources_load.h"
#include "runtime/resources_load_mgr.h"
#include "runtime/save_local_data.h"
#include "runtime/spines.h"
#include "runtime/texts.h"
#include "runtime/texture_loaders.h"
#include "runtime/timing.h"
#include "runtime/version.h"
#include "runtime/view_manager.h"
#include "runtime/voice_talk.h"

namespace quest {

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
