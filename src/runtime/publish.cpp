#include "runtime/publish.h"

#include "runtime/display.h"
#include "runtime/effect_once.h"
#include "runtime/factories.h"
#include "runtime/node_helpers.h"
#include "runtime/resources_cache.h"
#include "runtime/resources_load.h"
#include "runtime/resources_load_mgr.h"
#include "runtime/spines.h"
#include "runtime/texture_loaders.h"
#include "runtime/timing.h"
#include "runtime/view_manager.h"

namespace quest {

void publishRuntime(Names& names) {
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
    publishNodeHelpers(names);
}

}
