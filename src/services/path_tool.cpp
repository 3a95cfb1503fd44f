/*
 * Builds the paths of images, layouts, skeletons and sounds by joining fixed folders with the
 * given names, without asking whether the file is there. Sprite frames differ in that they load
 * their sheet on demand, and the voice and photo folders in that they are made when asked for.
 * Existence checks and fetching go through the PathTool instance, which holds the downloader's
 * table and its fetch operation.
 */
#include "services/path_tool.h"

#include "platform/graphics/sheets.h"
#include "platform/scene/scheduler.h"
#include "platform/system/files.h"

namespace quest {

namespace {

std::string joined(std::initializer_list<std::string_view> parts) {
    std::string path;
    for (const std::string_view part : parts) path += part;
    return path;
}

std::string image(std::string_view group, std::string_view name) {
    return joined({"resource/", group, "/", name, ".png"});
}
std::string image(std::string_view group, double id) {
    return image(group, toText(id));
}

SpineFiles spine(std::string_view name, std::string_view action) {
    const std::string files = joined({"spine/", name, "/", action});
    return {files + ".json", files + ".atlas"};
}

/// A folder that the client writes to.
std::string ownFolder(std::string_view name) {
    // The trailing slash lets callers append a file name directly.
    const std::string folder = theFiles().writablePath() + std::string(name) + "/";
    Files::makeFolder(folder);
    return folder;
}

}

std::string PathTool::getResFrame(std::string_view group, std::string_view name, bool,
                                  std::optional<std::string_view> sheet) {
    // The frame name alone decides whether a load is needed. Without a sheet the group's own is
    // taken: group "common" loads resource/common/common.plist.
    if (!theSheets().has(name))
        theSheets().load(joined({"resource/", group, "/", sheet.value_or(group), ".plist"}));
    return std::string(name);
}
std::string PathTool::getAttrIconByStr(std::string_view attribute) {
    return getResFrame("common", joined({"attr_", attribute}));
}
std::string PathTool::getNormalCell() {
    return "cell";
}
std::string PathTool::getHeroCampTypeIcon(int camp) {
    return image("campicon", camp);
}

std::string PathTool::getTargetRes(std::string_view group, std::string_view name) {
    return image(group, name);
}
std::string PathTool::getPlistImgForDownLoad(std::string_view group, std::string_view name, bool) {
    return image(group, name);
}
std::string PathTool::getCommonRes(std::string_view name) {
    return image("common", name);
}
std::string PathTool::getBtnRes(std::string_view name) {
    return image("common", name);
}
// The order counts: the first image is the unticked one.
CheckBoxImages PathTool::getCheckBoxRes() {
    return {getCommonRes("gouxuan1"), getCommonRes("gouxuan")};
}
std::string PathTool::getHeadcircle(double frame) {
    return image("headcircle", "txt_cn_headcircle_" + toText(frame));
}
std::string PathTool::getHeadIcon(double head) {
    return image("headicon", head);
}
std::string PathTool::getHeadWearRes(double headwear) {
    return image("headwear", headwear);
}
std::string PathTool::getItemRes(double icon) {
    return image("item", icon);
}
std::string PathTool::getBuffRes(double icon) {
    return image("bufficon", icon);
}
std::string PathTool::getSkillRes(double icon) {
    return image("skillicon", icon);
}

std::string PathTool::getTargetCSB(std::string_view layout) {
    return joined({"csb/", layout, ".csb"});
}

SpineFiles PathTool::getSpineByName(std::string_view name, std::optional<std::string_view> action) {
    return spine(name, action.value_or(PlayerAction::action));
}

SpineFiles PathTool::defaultSpine() {
    return spine("H99999", PlayerAction::action);
}
std::string PathTool::getShaderRes(std::string_view name) {
    return std::string(name);
}

std::string PathTool::getSound(std::string_view group, std::string_view name) {
    return joined({"sound/", group, "/", name, ".ogg"});
}
// Group and name become one file name: "a" and "b" give sound/video/a_b.ogg.
std::string PathTool::getVideoSound(std::string_view group, std::string_view name) {
    return getSound("video", joined({group, "_", name}));
}
// Keeps what follows the last slash, so "x/y.spx" becomes "y.spx". Without a slash rfind gives
// npos, and npos + 1 wraps to 0, so the whole name stays.
std::string PathTool::getVoicePath(std::string_view file) {
    // Names of voice messages come from other players: no folder of theirs counts.
    return ownFolder("voice") + std::string(file.substr(file.rfind('/') + 1));
}
std::string PathTool::getPhotoPath() {
    return ownFolder("photo");
}

// The downloader's table is asked first; an entry that isn't true settles nothing, and the files
// are then looked at.
bool PathTool::isFileExist(std::string_view path) {
    return getInstance()._file_exist_list->get(path).boolean() || theFiles().exists(path);
}

bool PathTool::checkResourcesExist(std::string_view path) {
    return isFileExist(path);
}

void PathTool::downloadResources(const ResourceEntry& entry,
                                 std::function<void(const ResourceEntry&)> callback) {
    const auto& fetch = getInstance().fetch_resource;
    if (fetch) return fetch(entry, callback);
    // Nothing can be fetched, yet the callback still has to come, or a loader would wait for ever.
    // It is left to the scheduler instead of being called here, and the lambda holds its own copy
    // of the entry, as the reference may be gone by then.
    theScheduler().once(0, [entry, callback] { callback(entry); });
}

}
