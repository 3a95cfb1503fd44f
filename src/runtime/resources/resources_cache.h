#pragma once

#include "core/game.h"
#include "services/constants.h"

namespace quest {

/// A file that is in memory.
struct CachedResource : Object {
    std::string path;
    ResourcesType type = ResourcesType::single;
    int count = 1;
    /// When the count last fell to zero, in whole seconds of the device's clock.
    double timetick = 0;
    bool is_battle = false;
    std::optional<double> delete_time;
};

/// The one owner of loaded textures and sprite sheets. Loaders count their references here; a file that
/// nobody holds any more is unloaded after a while, so that a window that opens again needs no reload.
class ResourcesCacheMgr : public Singleton<ResourcesCacheMgr> {
public:
    ResourcesCacheMgr();
    void DeleteMe();

    /// Whether the file counts as in memory, held or not.
    bool checkCacheResources(std::string_view path) const;
    /// Whether anybody holds the file.
    bool checkResource(std::string_view path) const;

    void increaseReferenceCount(std::string_view path, ResourcesType type);
    /// A delay, in seconds, stays with the file for its later unloads too.
    void decreaseReferenceCount(std::string_view path, std::optional<double> delay = std::nullopt);

    /// Unloads what has waited long enough; a timer calls it every second.
    void checkRemoveRes();
    /// Removes every recorded file from memory, held or not. The records stay.
    void cleanAllTexture();

    /// Every path that was held during this run, under itself; collected on test and shipping builds.
    Ref<Table> getLoadRes() const { return resources_count_list; }

    /// Path to CachedResource: all of them, and those that wait for their unload.
    Ref<Table> resources_list = make<Table>();
    Ref<Table> wait_del_list = make<Table>();
    Ref<Table> resources_count_list = make<Table>();
    /// Path to whether battles use it.
    Ref<Table> is_battle_path = make<Table>();
    /// Seconds until an unload, and the same for what battles use.
    double step_interval = 10;
    double battle_step_interval = 60;
    std::string plat_form;
    std::optional<int> queue_timer;

private:
    CachedResource* find(std::string_view path) const;
    double delayOf(const CachedResource& resource) const;
    bool isBattlePath(std::string_view path);
};

/// The frame list of a sprite sheet that is known by its image, "x/y.plist" for "x/y.png"; nothing for a path
/// without exactly one dot.
std::optional<std::string> frameListOf(std::string_view image_path);

void publishResourcesCache(Names& names);

}
