#pragma once

#include "services/constants.h"
#include "services/operation.h"

namespace quest {

/// A file that a loader asks for.
struct ResourceEntry {
    std::string path;
    ResourcesType type = ResourcesType::single;
    /// Seconds that the texture stays in memory after its last use.
    std::optional<double> delete_time;
    template<class Visit>
    void members(Visit&& visit) {
        visit("path", path), visit("type", type), visit("delete_time", delete_time);
    }
};

struct SpineFiles {
    std::string skeleton;
    std::string atlas;
    template<class Visit>
    void members(Visit&& visit) {
        visit("skeleton", skeleton), visit("atlas", atlas);
    }
};

struct CheckBoxImages {
    std::string unticked;
    std::string ticked;
    template<class Visit>
    void members(Visit&& visit) {
        visit("unticked", unticked), visit("ticked", ticked);
    }
};

/// Where everything lies. Paths of resources are relative: they are looked for among the downloaded files
/// first, then in the folder `assets` of the program.
///
///     resource/GROUP/NAME.png      images; a sprite sheet has its frames in NAME.plist beside it
///     csb/GROUP/NAME.csb           layouts
///     spine/NAME/ACTION.json       skeletons, with ACTION.atlas and its image beside them
///     sound/GROUP/NAME.ogg         music, effects and voice lines
struct PathTool : Singleton<PathTool> {
    // Sprite sheets. Frame names are unique in all sheets, so a frame is named without its sheet, which is
    // loaded if it isn't yet.
    static std::string getResFrame(std::string_view group, std::string_view name, bool flag = false,
                                   std::optional<std::string_view> sheet = std::nullopt);
    static std::string getAttrIconByStr(std::string_view attribute);
    static std::string getNormalCell();

    // Images in a file of their own, and sheets known by their image.
    static std::string getTargetRes(std::string_view group, std::string_view name);
    static std::string getPlistImgForDownLoad(std::string_view group, std::string_view name,
                                              bool flag = false);
    static std::string getCommonRes(std::string_view name);
    static std::string getBtnRes(std::string_view name);
    static CheckBoxImages getCheckBoxRes();
    static std::string getHeadcircle(double frame);
    static std::string getHeadIcon(double head);
    static std::string getHeadWearRes(double headwear);
    static std::string getHeroCampTypeIcon(int camp);
    static std::string getItemRes(double icon);
    static std::string getBuffRes(double icon);
    static std::string getSkillRes(double icon);

    // Layouts, skeletons and filters.
    static std::string getTargetCSB(std::string_view layout);
    /// Without an action, the files of an effect.
    static SpineFiles getSpineByName(std::string_view name,
                                     std::optional<std::string_view> action = std::nullopt);
    static SpineFiles defaultSpine();
    static std::string getShaderRes(std::string_view name);

    // Sounds, and what the player records.
    static std::string getSound(std::string_view group, std::string_view name);
    static std::string getVideoSound(std::string_view group, std::string_view name);
    static std::string getVoicePath(std::string_view file);
    static std::string getPhotoPath();

    // Files that may still have to be downloaded.
    static bool isFileExist(std::string_view path);
    static bool checkResourcesExist(std::string_view path);
    /// Calls back with the same entry once the fetch is over.
    static void downloadResources(const ResourceEntry& entry,
                                  std::function<void(const ResourceEntry&)> callback);
    /// Fetches a missing file; the downloader fills it.
    Operation<void(const ResourceEntry& entry, std::function<void(const ResourceEntry&)> callback)>
        fetch_resource;
    /// What the downloader knows about files: resource path to whether it exists.
    Ref<Table> _file_exist_list = make<Table>();
};

}
