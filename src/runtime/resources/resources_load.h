#pragma once

#include "services/path_tool.h"

namespace quest {

/// Brings the textures and sprite sheets of one owner, such as a window, into memory: one after the other,
/// fetched from the content server where they are missing. It holds them until it is freed.
class ResourcesLoad : public Object {
public:
    /// With the lock, the download view covers the screen while a missing file is fetched.
    explicit ResourcesLoad(bool need_lock = false) : need_lock(need_lock) {}
    /// Lets go of everything, also of what still arrives. The callback won't run any more.
    void DeleteMe();

    /// Calls back once the whole list is there, at once if it is already; never for an empty list.
    void addAllList(const std::vector<ResourceEntry>& list, std::function<void()> callback);
    /// Adds one file to what is on its way.
    void addDownloadList(std::string_view path, ResourcesType type, std::function<void()> callback,
                         std::optional<double> delete_time = std::nullopt);

    // The steps of the chain: goes on with the list, after the entry that has just become available, if any.
    void loadResouces(const std::optional<ResourceEntry>& ready = std::nullopt);
    void handleLoadPlist(const ResourceEntry& entry);

    /// Still to load.
    std::vector<ResourceEntry> res_list;
    /// What this loader holds; nothing once it is freed.
    std::optional<std::vector<ResourceEntry>> del_list = std::vector<ResourceEntry>();
    const bool need_lock;
    std::function<void()> load_completed_back;

private:
    void release();
    /// Whether the loader is still there to hold it.
    bool hold(const ResourceEntry& entry);
    void load(const ResourceEntry& entry);
    /// Its picture is there, its list of frames may still have to be fetched.
    void loadSheet(const ResourceEntry& entry);
    /// Goes on whatever has come of it.
    void fetch(const ResourceEntry& file, std::function<void()> then);
    /// What to call back once the entry is in memory.
    std::function<void()> whenLoaded(const ResourceEntry& entry);
    void complete();
    void showDownloadView(bool shown);

    bool shows_download_view_ = false;
};

void publishResourcesLoad(Names& names);

}
