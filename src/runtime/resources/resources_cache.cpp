/*
 * Counts the users of each loaded file and unloads it some time after the last one lets go.
 * increaseReferenceCount records a file or raises its count, and takes it off the waiting list;
 * decreaseReferenceCount puts it there at zero and starts the timer that runs checkRemoveRes. Both
 * lists hold the same CachedResource objects, so a change through one shows in the other. DeleteMe
 * stops the timer but unloads nothing.
 */
#include "runtime/resources/resources_cache.h"

#include "core/build_globals.h"
#include "core/strings.h"
#include "core/timers.h"
#include "platform/graphics/sheets.h"
#include "runtime/device/version.h"

namespace quest {

namespace {

double wholeSeconds() {
    // Waits are differences of such rounded times, so they can end up to a second early: a file
    // released at 5.9 is stamped 5 and with a delay of 10 is due at 15.
    return std::floor(theClock().wall());
}

void unload(const CachedResource& resource) {
    if (resource.type == ResourcesType::single) return theTextures().remove(resource.path);
    if (const auto list = frameListOf(resource.path)) {
        // Anything but a single texture is a sheet, with both its frames and its image to remove.
        theSheets().remove(*list);
        theTextures().remove(resource.path);
    }
}

}

std::optional<std::string> frameListOf(std::string_view image_path) {
    // Dots in folder names count too: "a.b/c.png" has three pieces and so no frame list.
    const std::vector<std::string> pieces = Split(image_path, ".");
    if (pieces.size() != 2) return std::nullopt;
    return pieces.front() + ".plist";
}

ResourcesCacheMgr::ResourcesCacheMgr() : plat_form(build().PLATFORM_NAME) {}

void ResourcesCacheMgr::DeleteMe() {
    // The timer's callback holds a bare pointer to this object, so it must not outlive it. The
    // reset lets a later release start a new timer.
    if (queue_timer) GlobalTimeTicket::getInstance().remove(*queue_timer);
    queue_timer.reset();
}

CachedResource* ResourcesCacheMgr::find(std::string_view path) const {
    return resources_list->get(path).object<CachedResource>();
}

bool ResourcesCacheMgr::checkCacheResources(std::string_view path) const {
    // A texture that was loaded without a record here counts as well.
    return find(path) || theTextures().find(path);
}

bool ResourcesCacheMgr::checkResource(std::string_view path) const {
    const CachedResource* resource = find(path);
    return resource && resource->count > 0;
}

bool ResourcesCacheMgr::isBattlePath(std::string_view path) {
    const Value& known = is_battle_path->get(path);
    // A stored false is an answer too; only a path that was never asked about is searched.
    if (!known.isNothing()) return known.boolean();
    const bool is_battle = path.find("battle") != path.npos;
    is_battle_path->set(path, is_battle);
    return is_battle;
}

void ResourcesCacheMgr::increaseReferenceCount(std::string_view path, ResourcesType type) {
    if (CachedResource* known = find(path)) {
        // A file that waits for its unload has a count of 0 and is back at 1 here. A new record
        // starts at 1 and must not be raised again.
        ++known->count;
    } else {
        auto resource = make<CachedResource>();
        resource->path = path;
        resource->type = type;
        resource->is_battle = isBattlePath(path);
        resources_list->set(path, resource);
    }
    if (isHandedOut(plat_form)) resources_count_list->set(path, path);
    // Cancels a pending unload, if there is one.
    wait_del_list->set(path, {});
}

void ResourcesCacheMgr::decreaseReferenceCount(std::string_view path, std::optional<double> delay) {
    CachedResource* resource = find(path);
    // Unknown files and those already at zero are ignored, so the count never goes negative here.
    // From 2 to 1 the function ends; from 1 to 0 the wait begins.
    if (!resource || resource->count <= 0 || --resource->count > 0) return;
    resource->timetick = wholeSeconds();
    if (delay) resource->delete_time = delay;
    wait_del_list->set(path, resource);
    // One timer serves all files and keeps running when none are waiting, until DeleteMe.
    if (!queue_timer) queue_timer = GlobalTimeTicket::getInstance().add([this] { checkRemoveRes(); }, 1);
}

double ResourcesCacheMgr::delayOf(const CachedResource& resource) const {
    // For battle files the longer general wait wins even over a delay of their own; other files
    // use theirs, or step_interval without one.
    return resource.is_battle ? battle_step_interval : resource.delete_time.value_or(step_interval);
}

void ResourcesCacheMgr::checkRemoveRes() {
    const double now = wholeSeconds();
    for (const auto& [path, waiting] : *wait_del_list) {
        // A counted reference, because the record is still used while both lists let go of it
        // below.
        const Ref<CachedResource> resource = waiting.object<CachedResource>();
        if (!resource || resource->count > 0) {
            // Someone took the file again, so it leaves the list without being unloaded.
            wait_del_list->set(path, {});
        } else if (now - resource->timetick >= delayOf(*resource)) {
            unload(*resource);
            // With the record gone, the next increase makes a new one, which starts at 1 and has
            // no delay of its own.
            resources_list->set(resource->path, {});
            wait_del_list->set(resource->path, {});
        }
    }
}

void ResourcesCacheMgr::cleanAllTexture() {
    for (const auto& [path, resource] : *resources_list)
        if (const auto* known = resource.object<CachedResource>()) unload(*known);
}

void publishResourcesCache(Names& names) {
    names.type<CachedResource>("CachedResource")
        .field("path", &CachedResource::path)
        .field("type", &CachedResource::type)
        .field("count", &CachedResource::count)
        .field("timetick", &CachedResource::timetick)
        .field("is_battle", &CachedResource::is_battle)
        .field("delete_time", &CachedResource::delete_time);
    names.singleton<ResourcesCacheMgr>("ResourcesCacheMgr")
        .field("resources_list", &ResourcesCacheMgr::resources_list)
        .field("wait_del_list", &ResourcesCacheMgr::wait_del_list)
        .field("resources_count_list", &ResourcesCacheMgr::resources_count_list)
        .field("is_battle_path", &ResourcesCacheMgr::is_battle_path)
        .field("step_interval", &ResourcesCacheMgr::step_interval)
        .field("battle_step_interval", &ResourcesCacheMgr::battle_step_interval)
        .field("plat_form", &ResourcesCacheMgr::plat_form)
        .field("queue_timer", &ResourcesCacheMgr::queue_timer)
        .method("checkCacheResources",
                [](ResourcesCacheMgr& cache, const Value& path) {
                    // Callers by name may pass something other than a text, which counts as not in
                    // memory.
                    return path.isText() && cache.checkCacheResources(path.text());
                })
        .method("checkResource",
                [](ResourcesCacheMgr& cache, const Value& path) { return cache.checkResource(path.text()); })
        .method("increaseReferenceCount", &ResourcesCacheMgr::increaseReferenceCount)
        .method("decreaseReferenceCount", &ResourcesCacheMgr::decreaseReferenceCount)
        .method("checkRemoveRes", &ResourcesCacheMgr::checkRemoveRes)
        .method("getLoadRes", &ResourcesCacheMgr::getLoadRes)
        .method("cleanAllTexture", &ResourcesCacheMgr::cleanAllTexture)
        .method("DeleteMe", &ResourcesCacheMgr::DeleteMe);
}

}
