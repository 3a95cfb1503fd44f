/*
 * Works through a list of files, where the end of one step starts the next. loadResouces drives
 * the chain: it takes the front entry, and load reads it in the background or has it fetched
 * first, after which whenLoaded leads back to loadResouces with the entry that is ready. hold
 * counts that entry in the cache and notes it in del_list, and release gives it back later. A
 * del_list without a value means that the loader is freed, and the chain then ends at its next
 * hold.
 */
#include "runtime/resources/resources_load.h"

#include "core/log.h"
#include "platform/graphics/sheets.h"
#include "runtime/resources/resources_cache.h"
#include "services/features.h"
#include "value/depth.h"

namespace quest {

// Transfers may still come back after this. With del_list gone, hold answers false for them and
// loadResouces stops without going on to the rest of res_list.
void ResourcesLoad::DeleteMe() {
    load_completed_back = nullptr;
    showDownloadView(false);
    release();
}

void ResourcesLoad::release() {
    // Taking the list out first makes a second call do nothing, so no count is lowered twice.
    const auto held = std::exchange(del_list, std::nullopt);
    if (!held) return;
    for (const ResourceEntry& entry : *held)
        ResourcesCacheMgr::getInstance().decreaseReferenceCount(entry.path, entry.delete_time);
}

void ResourcesLoad::addAllList(const std::vector<ResourceEntry>& list, std::function<void()> callback) {
    if (list.empty()) return;
    // The new list replaces the old one. What was held is given back, and emplace starts an empty
    // del_list, so a loader can be used again even after DeleteMe.
    release();
    del_list.emplace();
    res_list.assign(list.begin(), list.end());
    load_completed_back = std::move(callback);
    loadResouces();
}

void ResourcesLoad::addDownloadList(std::string_view path, ResourcesType type, std::function<void()> callback,
                                    std::optional<double> delete_time) {
    res_list.push_back({std::string(path), type, delete_time});
    // This replaces the previous callback, while del_list and what it holds stay as they are.
    load_completed_back = std::move(callback);
    loadResouces();
}

void ResourcesLoad::loadResouces(const std::optional<ResourceEntry>& ready) {
    checkStack();
    const Ref<ResourcesLoad> alive(this); // the callback may free the owner
    if (ready && !hold(*ready)) return;
    while (!res_list.empty()) {
        // The entry leaves the list before load begins, since it comes back through ready and not
        // through the list.
        const ResourceEntry entry = std::move(res_list.front());
        res_list.erase(res_list.begin());
        if (!ResourcesCacheMgr::getInstance().checkCacheResources(entry.path)) return load(entry);
        if (!hold(entry)) return;
    }
    complete();
}

bool ResourcesLoad::hold(const ResourceEntry& entry) {
    ResourcesCacheMgr& cache = ResourcesCacheMgr::getInstance();
    // For a freed loader the count goes up and straight down again, so the entry still passes
    // through the cache's own release with its delete_time.
    cache.increaseReferenceCount(entry.path, entry.type);
    if (del_list)
        del_list->push_back(entry);
    else
        cache.decreaseReferenceCount(entry.path, entry.delete_time);
    return del_list.has_value();
}

void ResourcesLoad::load(const ResourceEntry& entry) {
    const bool is_there = PathTool::checkResourcesExist(entry.path);
    if (entry.type == ResourcesType::plist)
        is_there ? loadSheet(entry) : fetch(entry, [alive = Ref(this), entry] { alive->loadSheet(entry); });
    else
        is_there ? theTextures().loadInBackground(entry.path, whenLoaded(entry))
                 : fetch(entry, whenLoaded(entry));
}

void ResourcesLoad::loadSheet(const ResourceEntry& entry) {
    const auto list = frameListOf(entry.path);
    const bool is_freed = !del_list;
    // A freed loader fetches no further file, and an entry without a frame list goes on to
    // handleLoadPlist, which logs it.
    if (is_freed || !list || PathTool::checkResourcesExist(*list)) return handleLoadPlist(entry);
    fetch({*list, entry.type}, [alive = Ref(this), entry] { alive->handleLoadPlist(entry); });
}

std::function<void()> ResourcesLoad::whenLoaded(const ResourceEntry& entry) {
    return [alive = Ref(this), entry] { alive->loadResouces(entry); };
}

void ResourcesLoad::fetch(const ResourceEntry& file, std::function<void()> then) {
    game_print("當前資源 " + file.path + " 不存在，因此需要去cdn上面下載回來！");
    // Once open, the view stays from one fetch to the next until complete or DeleteMe closes it.
    if (need_lock) showDownloadView(true);
    PathTool::downloadResources(file, [then = std::move(then)](const ResourceEntry&) { then(); });
}

void ResourcesLoad::handleLoadPlist(const ResourceEntry& entry) {
    if (entry.type != ResourcesType::plist) return;
    const auto list = frameListOf(entry.path);
    // Such an entry is passed over: loadResouces gets no ready entry, so nothing is held for it
    // and the rest of the list goes on.
    if (!list) {
        game_print("加載資源路徑出錯，路徑為：\t" + entry.path);
        return loadResouces();
    }
    if (theSheets().isLoaded(*list)) return loadResouces(entry);
    theSheets().loadInBackground(*list, whenLoaded(entry));
}

void ResourcesLoad::complete() {
    showDownloadView(false);
    // A copy is called, since the callback may itself replace load_completed_back through
    // addAllList or clear it through DeleteMe.
    if (const auto callback = load_completed_back) callback();
}

void ResourcesLoad::showDownloadView(bool shown) {
    // The old state is compared with the new one, so the controller hears of changes and not of
    // repeated calls.
    if (std::exchange(shows_download_view_, shown) != shown)
        LoginController::getInstance().openDownLoadView(shown);
}

void publishResourcesLoad(Names& names) {
    names.type<ResourcesLoad>("ResourcesLoad")
        .constructor<bool>()
        .field("res_list", &ResourcesLoad::res_list)
        .field("del_list", &ResourcesLoad::del_list)
        .property("need_lock", [](ResourcesLoad& loader) { return loader.need_lock; })
        .field("load_completed_back", &ResourcesLoad::load_completed_back)
        .method("addAllList", &ResourcesLoad::addAllList)
        .method("addDownloadList",
                [](ResourcesLoad& loader, const Value& path, std::optional<ResourcesType> type,
                   std::function<void()> callback, std::optional<double> delete_time) {
                    if (path.isText() && type)
                        loader.addDownloadList(path.text(), *type, std::move(callback), delete_time);
                })
        .method("loadResouces", &ResourcesLoad::loadResouces)
        .method("handleLoadPlist", &ResourcesLoad::handleLoadPlist)
        .method("DeleteMe", &ResourcesLoad::DeleteMe);
}

}
