/*
 * Downloads the files that a manifest lists and the device lacks, in the background or on request.
 * downloadResAll sorts the manifest by directory, scan looks through it in slices, and endScan
 * then opens the way for transfers. startDownloadFile hands one file to the download thread, whose
 * answer comes back through onResourcesDownLoaded: settle checks the size, checkFinish puts files
 * in place and answers those waiting in callback_list, and then the next file is chosen. setUp
 * must run before the first transfer, because it registers the function that takes the answer.
 */
#include "runtime/resources/resources_load_mgr.h"

#include "core/build_globals.h"
#include "core/events.h"
#include "core/log.h"
#include "core/paths.h"
#include "core/timers.h"
#include "platform/scene/scheduler.h"
#include "platform/system/files.h"
#include "runtime/device/display.h"
#include "runtime/resources/fetched_files.h"
#include "services/event_ids.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/native_layer.h"
#include "services/path_tool.h"

#include <algorithm>
#include <unordered_set>

namespace quest {

namespace {

// Slices of 100 files, two frames apart at the default rate, spread the disk checks of a long
// manifest.
constexpr size_t FILES_A_SCAN = 100;
constexpr double FRAMES_A_SCAN = 2;
// The first and second failure leave a file MISSING, so it is picked again; the third makes it
// FAILED, and findMissing then passes it over.
constexpr int MOST_FAILURES = 3;

// What a record of the manifest holds, by position.
constexpr int SERVER_NAME = 1;
constexpr int BYTES = 2;
constexpr int DIRECTORY = 3;

/// A skeleton is of no use before all files of its directory are there.
bool isSkeleton(std::string_view directory) {
    // The word may stand anywhere, so "ui/spine_hero" counts as well as "spine/hero".
    return directory.find("spine") != directory.npos;
}

/// Leaves out what belongs to no directory, and a path that leads out of the download folder.
bool isUsable(std::string_view path, const Value& record) {
    return record[DIRECTORY] && path.find('/') != path.npos && staysInside(path);
}

std::string addressOf(const Value& record) {
    return build().CDN_RES_GY_URL + "/" + toText(record[SERVER_NAME]);
}

bool mayDownload() {
    return build().IS_REQUIRE_RES_GY && build().GAME_INITED && !build().MAKELIFEBETTER &&
           !build().CDN_RES_GY_URL.empty();
}

std::optional<uint64_t> sizeInTransit(const std::string& path) {
    return theFiles().size(FetchedFiles::inTransit(path));
}

/// Whether the file is there, once what an interrupted transfer left behind is removed.
bool isThereFromBefore(const std::string& path) {
    // This deletes the partial file, so the function must not be called for a file whose transfer
    // is under way.
    Files::remove(FetchedFiles::inTransit(path));
    const auto size = theFiles().size(path);
    // An empty file counts as missing and is removed, or later checks that ask just for existence
    // would accept it.
    if (size == 0) Files::remove(FetchedFiles::inPlace(path));
    return size.value_or(0) > 0;
}

}

void ResourcesLoadMgr::setUp() {
    // This comes before the switch is looked at, so it also happens in a run that fetches nothing.
    FetchedFiles::finishInterrupted();
    if (!build().IS_REQUIRE_RES_GY) return;
    Names& names = Game::current().names;
    // The name has to match the one that startDownloadFile hands to the thread.
    names.function("OnFileDownloadRes", [this](int status, std::string_view destination) {
        last_down_status = status;
        theClock().guard([&] { onResourcesDownLoaded(destination); });
        // The count drops after the answer is handled, so the finished transfer is still included
        // while its successor is started. The limit in startDownloadFile relies on that.
        --download_pro_num;
    });
    names.function("downloadProcess", [](const Value&, const Value&) {});
    // A frame later, since whoever asks is never answered within the call.
    PathTool::getInstance().fetch_resource = [this](const ResourceEntry& entry, auto callback) {
        // The failure flag is dropped, so the callback gets its entry whether or not the file
        // came. The entry also travels as data, from which reportUnknown reads path and type.
        theScheduler().once(0, [=, this] {
            checkResouces(
                entry.path, true, [=](const Value&, bool) { callback(entry); }, toValue(entry));
        });
    };
}

Value ResourcesLoadMgr::record(std::string_view path) const {
    const Value& info = res_info->get(path);
    // A record that can't be used reads as none, so startDownloadFile treats such a path as
    // unknown.
    return isUsable(path, info) ? info : Value();
}

void ResourcesLoadMgr::downloadResAll() {
    const Value given = build().ALL_DOWNLOAD_RES_FILE;
    // While this is set the totals are still growing: getLeftNum and getSumNum give fixed figures,
    // and announce doesn't take the files for complete.
    in_calc = true;
    // Position 1 holds the manifest and position 2 the paths to fetch first. Without a manifest an
    // empty table stands in, so lookups keep working.
    res_info = given[1].table() ? given[1].table() : make<Table>();
    first_info_list.clear();
    if (const Table* first = given[2].table())
        for (const auto& [position, path] : *first) first_info_list.emplace_back(path.text());

    resources_dir_list.clear();
    to_scan_.clear();
    scanned_ = 0;
    for (const auto& [path, info] : *res_info) {
        if (!isUsable(path.text(), info)) continue;
        resources_dir_list[getDir(path.text())].push_back(path);
        to_scan_.push_back(path);
    }
    // addDownloadList skips directories that are already in download_list, so what a later
    // manifest adds to them has to be entered here.
    enterNewFiles();
    if (to_scan_.empty()) return;
    // Rounds up, so that the last, shorter slice gets its call: 250 files give (250 + 99) / 100 =
    // 3 calls, 200 files give 2. With a call too few, endScan would not be reached.
    const size_t calls = (to_scan_.size() + FILES_A_SCAN - 1) / FILES_A_SCAN;
    GlobalTimeTicket::getInstance().add([this] { scan(); }, FRAMES_A_SCAN / Display::DEFAULT_FPS, calls,
                                        "re_download_mgr_checkResoucesAll");
}

void ResourcesLoadMgr::scan() {
    const size_t end = std::min(scanned_ + FILES_A_SCAN, to_scan_.size());
    // Without force this just enters the directory. The first path of a directory brings in all
    // its files, and the others return at once. With 250 files the slices end at 100, 200 and 250.
    for (; scanned_ < end; ++scanned_) checkResouces(to_scan_[scanned_].text());
    if (scanned_ == to_scan_.size()) endScan();
}

void ResourcesLoadMgr::endScan() {
    // Both flags must fall before the requests are served, since startDownloadFile starts nothing
    // while in_add_task is set.
    in_calc = in_add_task = false;
    std::vector<std::string> asked_for;
    // The paths are copied because serving a request can remove entries from callback_list, and a
    // callback can add new ones.
    for (const auto& [path, requests] : callback_list) asked_for.push_back(path);
    for (const std::string& path : asked_for) serveRequests(path);
    downloadNext();
    announce();
}

void ResourcesLoadMgr::addDownloadList(const std::string& directory) {
    const auto known = resources_dir_list.find(directory);
    // An entry in download_list, even an empty one, marks the directory as looked through.
    // Entering it twice would count its files twice in the totals.
    if (known == resources_dir_list.end() || download_list.contains(directory)) return;
    std::vector<File>& missing = download_list[directory];
    for (const Value& entry : known->second) enter(entry, missing);
    // With nothing missing there is nothing to move, and checkFinish merely announces the
    // directory.
    if (missing.empty()) checkFinish(directory);
}

void ResourcesLoadMgr::enter(const Value& entry, std::vector<File>& missing) {
    const std::string path(entry.text());
    const double size = res_info->get(entry)[BYTES].number();
    // Every file entered adds to the overall totals, but one that is missing adds to the finished
    // ones later, in settle. Both use the size from the manifest, so the two sums can meet.
    ++all_res_num;
    all_res_size += size;
    if (!isThereFromBefore(path)) return missing.push_back({path, MISSING, path.substr(path.rfind('/') + 1)});
    resources_status_list->set(entry, true);
    ++finish_num;
    finish_size += size;
}

void ResourcesLoadMgr::enterNewFiles() {
    for (auto& [directory, missing] : download_list) {
        const auto files = resources_dir_list.find(directory);
        if (files == resources_dir_list.end()) continue;
        // Files already noted as missing were counted when they were entered. They are skipped
        // like those that are present, and only new ones reach enter.
        std::unordered_set<Value> listed;
        for (const File& file : missing) listed.insert(file.path);
        for (const Value& entry : files->second)
            if (!isPresent(entry.text()) && !listed.contains(entry)) enter(entry, missing);
    }
}

void ResourcesLoadMgr::checkResouces(std::string_view path, bool force, Callback callback,
                                     const Value& data) {
    const std::string directory = getDir(path);
    const std::string wanted(path);
    // A path without a slash has no directory and so no place in the manifest; the request fails
    // at once, with or without force.
    if (directory.empty()) {
        if (callback) callback(data, true);
        return;
    }
    addDownloadList(directory);
    if (!force) return;
    // The request is queued first, since serveRequests does nothing for files that nobody waits
    // for. If the file is already present, the callback runs before this call returns.
    callback_list[wanted].push_back({std::move(callback), data});
    serveRequests(wanted);
}

std::vector<std::string> ResourcesLoadMgr::filesThatGoWith(const std::string& path) const {
    std::vector<std::string> paths = {path};
    const auto files = resources_dir_list.find(getDir(path));
    // A file outside a skeleton, or one that the manifest lacks, stands alone.
    if (files == resources_dir_list.end() || !isSkeleton(files->first) || !record(path)) return paths;
    for (const Value& file : files->second)
        if (!file.isText(path)) paths.emplace_back(file.text());
    return paths;
}

bool ResourcesLoadMgr::serveRequests(const std::string& path) {
    const std::vector<std::string> needed = filesThatGoWith(path);
    if (std::ranges::none_of(needed, [this](const auto& file) { return callback_list.contains(file); }))
        return false;
    // One file is started at a time, the wanted one first. Its arrival leads back here for the
    // next, until none is missing and the request can be answered.
    const auto next = std::ranges::find_if(needed, [this](const auto& file) { return !isPresent(file); });
    next == needed.end() ? checkCallBack(path, false) : startDownloadFile(*next, true);
    return true;
}

void ResourcesLoadMgr::giveUp(const std::string& path) {
    // The file itself counts as failed in any case, while another file of the skeleton fails only
    // if it doesn't exist.
    for (const std::string& file : filesThatGoWith(path))
        checkCallBack(file, file == path || !theFiles().exists(file));
}

void ResourcesLoadMgr::startDownloadFile(const std::string& path, bool force) {
    if (isPresent(path)) return;
    DownloadThread& thread = DownloadThread::getInstance();
    // The thread is started once and runs until downloadNext finds nothing more to start and
    // clears the flag.
    if (!std::exchange(is_startting, true)) thread.startThread(build().RESOURCES_DOWNLOAD_PRO_MAX);
    const Value info = record(path);
    if (!info.table()) {
        // The report comes first because it reads the waiting request, which checkCallBack
        // removes.
        reportUnknown(path);
        return checkCallBack(path, true);
    }
    // With a limit of 2, the answer to a finished transfer still sees a count of 2 and may start
    // the next; the count goes to 3 and then back to 2. Forced files pass regardless of the limit.
    if (!force && download_pro_num > build().RESOURCES_DOWNLOAD_PRO) return;
    if (!mayDownload()) return giveUp(path); // whoever waits would wait for ever
    // Requests made during the first scan stay in callback_list until endScan serves them. A file
    // on its way isn't started again, as both transfers would write to the same temporary file.
    if (in_add_task || isOnItsWay(path)) return;

    is_in_download_list->set(path, true);
    ++download_pro_num;
    const std::string destination = FetchedFiles::inTransit(path);
    mkdir(FetchedFiles::inPlace(getDir(path)));
    // A leftover under the temporary name must go, since the size found there later decides
    // whether the transfer succeeded.
    Files::remove(destination);
    print("==> download url---" + addressOf(info) + " " + destination + " " + getDir(path));
    // The destination comes back with the answer, and onResourcesDownLoaded recovers the path from
    // it. A negative size is passed as 0.
    thread.download(addressOf(info), destination, "OnFileDownloadRes",
                    std::max<int64_t>(info[BYTES].integer(), 0));
}

void ResourcesLoadMgr::downloadNext(const std::string& directory) {
    if (in_add_task) return;
    if (const File* missing = findMissing(directory)) return startDownloadFile(missing->path);
    // Paths leave this queue whether or not they need fetching, and those still missing are forced
    // past the limit.
    while (!first_info_list.empty()) {
        const std::string first = std::move(first_info_list.front());
        first_info_list.pop_front();
        if (!isPresent(first)) return startDownloadFile(first, true);
    }
    if (build().AUTO_DOWN_RES)
        for (const auto& [any, files] : download_list)
            if (const File* missing = findMissing(any)) return startDownloadFile(missing->path);
    // Nothing is left to start, so the thread is stopped; clearing the flag lets the next
    // startDownloadFile start it again.
    is_startting = false;
    DownloadThread::getInstance().stopThread();
}

const ResourcesLoadMgr::File* ResourcesLoadMgr::findMissing(const std::string& directory) {
    const auto files = download_list.find(directory);
    if (files == download_list.end()) return nullptr;
    // The pointer returned leads into the directory's list, so it is good only until that list
    // changes.
    const auto missing = std::ranges::find_if(
        files->second, [this](const File& file) { return file.status == MISSING && !isOnItsWay(file.path); });
    return missing == files->second.end() ? nullptr : &*missing;
}

void ResourcesLoadMgr::onResourcesDownLoaded(std::string_view destination) {
    const std::string folder = FetchedFiles::folder();
    if (!destination.starts_with(folder)) return;
    std::string path(destination.substr(folder.size()));
    const std::string directory = getDir(path);
    if (path.ends_with(tag)) {
        // Folder and suffix are cut off, so the folder followed by "ui/a.png" and the tag gives
        // "ui/a.png", the form used as key in the tables.
        path.resize(path.size() - tag.size());
        // The mark is cleared before settle, or a retry of this file would be refused as already
        // on its way.
        is_in_download_list->set(path, {});
        print("========>download back path is " + path);
        theClock().guard([&] { settle(directory, path); });
    }
    // Waiting requests go before background files. Otherwise a skeleton's directory is continued
    // first, since its files are of use only together.
    if (!serveRequests(path)) downloadNext(isSkeleton(directory) ? directory : std::string());
}

void ResourcesLoadMgr::settle(const std::string& directory, const std::string& path) {
    const auto files = download_list.find(directory);
    if (files == download_list.end()) return;
    const auto file = std::ranges::find(files->second, path, &File::path);
    if (file == files->second.end()) return;
    const auto [status, bytes] = checkResExist(path, record(path), true);
    file->status = status;
    if (status != DOWNLOADED) return;
    // The file is marked present before checkFinish runs callbacks, so a callback that asks for it
    // again doesn't start another transfer.
    resources_status_list->set(path, true);
    ++finish_num;
    finish_size += bytes;
    checkFinish(directory, path);
}

ResourcesLoadMgr::Checked ResourcesLoadMgr::checkResExist(const std::string& path, const Value& record,
                                                          bool after_transfer) {
    const double size = record[BYTES].number();
    const auto fetched = sizeInTransit(path);
    const auto present = theFiles().size(path);
    // An empty or wrongly sized temporary file is deleted and counted as a failure: with 2048
    // bytes in the manifest, 1500 on disk won't do.
    if (fetched && (*fetched == 0 || *fetched != size)) {
        Files::remove(FetchedFiles::inTransit(path));
        return {countFailure(path, record, *fetched, false)};
    }
    if (fetched && !present && !after_transfer) return {MISSING};
    // A matching temporary file is enough after a transfer. Without one, a file already in place
    // must have the manifest's size after a transfer, while at other times its presence suffices.
    if (fetched || (present && (!after_transfer || *present == size))) return {DOWNLOADED, size};
    if (!after_transfer) return {MISSING};
    return {countFailure(path, record, present.value_or(0), true)};
}

std::string_view ResourcesLoadMgr::countFailure(const std::string& path, const Value& record, double size,
                                                bool in_place) {
    // A path without failures counts from 0. Nothing here lowers the count, so a file requested
    // again after its third failure gets one try before it is given up once more.
    const double failures = error_list->get(std::string_view(path)).number() + 1;
    error_list->set(path, failures);
    if (failures < MOST_FAILURES) return MISSING;
    const auto& report = FeatureFunctions::getInstance().error_log_report;
    if (!std::exchange(resources_load_file_, true))
        report(
            (in_place ? "邊玩邊下下載失敗2,url:" : "邊玩邊下下載失敗,url:") + addressOf(record) + "|status:" +
            std::to_string(last_down_status) + "|size:" + toText(size) + ";" + toText(record[BYTES]) +
            (in_place ? "|path:" + FetchedFiles::inPlace(path) : ":path:" + FetchedFiles::inTransit(path)));
    // Answering those who wait also removes their requests, so serveRequests doesn't start the
    // same file over and over.
    giveUp(path);
    return FAILED;
}

void ResourcesLoadMgr::checkFinish(const std::string& directory, const std::string& path) {
    const std::vector<File>& files = download_list[directory];
    std::vector<std::string> arrived;
    // An ordinary file is put in place by itself. For a skeleton, or without a path, the whole
    // directory is gathered.
    if (!path.empty() && !isSkeleton(directory)) {
        arrived = {path};
    } else {
        for (const File& file : files)
            if (file.status == DOWNLOADED) arrived.push_back(file.path);
        // With three files missing and two downloaded, nothing is moved and nobody is answered
        // yet; the third arrival brings all three into place.
        if (isSkeleton(directory) && arrived.size() < files.size()) return;
    }
    FetchedFiles::putInPlace(arrived);
    for (const std::string& file : arrived) {
        // The disk is asked after the move, here and for the answers below, so a file that didn't
        // reach its place is reported as absent and its request as failed.
        PathTool::getInstance()._file_exist_list->set(file, theFiles().exists(file));
        print((path.empty() || isSkeleton(directory) ? "重命名資源 [" : "重命名UI資源 [") + file + "]");
    }
    print("資源 [" + (path.empty() ? directory : path) + "] 下載完畢");
    announce();
    if (path.empty()) return;
    for (const std::string& file : filesThatGoWith(path)) checkCallBack(file, !theFiles().exists(file));
}

void ResourcesLoadMgr::announce() {
    theClock().guard([this] {
        // In the middle of a scan the sums can be equal just because the files entered so far are
        // all present, so in_calc has to be off.
        if (!in_calc && finish_size >= all_res_size)
            MainuiController::getInstance().setFunctionTipsStatus(MainuiConst::download_icon, true);
        GlobalEvent::getInstance().Fire(EventId::ON_SPINE_DOWNLOADED);
    });
}

void ResourcesLoadMgr::checkCallBack(const std::string& path, bool failed) {
    // The requests are taken out before the first callback runs. A callback that asks for the same
    // path again thus forms a new entry, and no request is answered twice.
    const auto requests = callback_list.extract(path);
    if (!requests) return;
    for (const Request& request : requests.mapped())
        if (request.callback) theClock().guard([&] { request.callback(request.data, failed); });
}

void ResourcesLoadMgr::reportUnknown(const std::string& path) {
    const auto& report = FeatureFunctions::getInstance().error_log_report;
    const auto requests = callback_list.find(path);
    // front() is valid because checkResouces adds a request in the same step that creates the
    // entry. Only the first request supplies the details.
    if (!report || requests == callback_list.end() || !requests->second.front().data) return;
    const Value& data = requests->second.front().data;
    report("資源下載失敗,主包內部不存在,cdn上面也不存在===============> 資源路徑-" + toText(data["path"]) +
           ", 資源類型-" + toText(data["type"]) + ", 目標資源路徑-" + path + ", 下載緩存-" +
           build().CDN_ALL_RES_FILE + ", 總資源長度-" + std::to_string(res_info->size()) + ", 堆棧-" +
           stackTrace());
}

bool ResourcesLoadMgr::renameFile(const std::string& path) {
    return staysInside(path) && Files::rename(FetchedFiles::inTransit(path), FetchedFiles::inPlace(path));
}

bool ResourcesLoadMgr::checkDirFull(std::string_view path) const {
    const auto files = resources_dir_list.find(getDir(path));
    // Outside a known skeleton directory, plain existence decides. Within one, a single empty or
    // absent file makes the answer false.
    if (!isSkeleton(path) || files == resources_dir_list.end()) return theFiles().exists(path);
    return std::ranges::all_of(
        files->second, [](const Value& file) { return theFiles().size(file.text()).value_or(0) > 0; });
}

std::string ResourcesLoadMgr::getDir(std::string_view path) {
    // "ui/icon/a.png" gives "ui/icon", and "a.png" gives an empty string.
    const size_t end = path.rfind('/');
    return std::string(end == path.npos ? std::string_view() : path.substr(0, end));
}

void ResourcesLoadMgr::mkdir(const std::string& directory) {
    // The published mkdir can bring in other directories, so the check has to come before the
    // folder is made.
    if (!liesIn(directory, FetchedFiles::folder())) error(directory + " is not in the download folder");
    Files::makeFolder(directory);
}

double ResourcesLoadMgr::getLeftNum() const {
    // Outside a scan the difference is kept from going below zero.
    return in_calc ? 100000 : std::max(all_res_size - finish_size, 0.0);
}

double ResourcesLoadMgr::getSumNum() const {
    return in_calc ? 1000000 : all_res_size;
}

double ResourcesLoadMgr::getPercentage() const {
    // An empty total counts as complete and avoids a division by zero; 300 of 1200 bytes give 25.
    // Unlike the two figures above, this uses the real sums during a scan too.
    return all_res_size == 0 ? 100 : 100 * finish_size / all_res_size;
}

void ResourcesLoadMgr::print(const std::string& line) const {
    if (allow_print) game_print(line);
}

void publishResourcesLoadMgr(Names& names) {
    // Builds a new table at each reading, so changes made to that table don't reach the manager's
    // own map.
    const auto asTable = [](const auto& map) {
        auto table = make<Table>();
        for (const auto& [key, value] : map) table->set(key, toValue(value));
        return table;
    };
    using Manager = ResourcesLoadMgr;
    names.singleton<Manager>("ResourcesLoadMgr")
        .field("res_info", &Manager::res_info)
        .property("first_info_list",
                  [](Manager& manager) {
                      return std::vector(manager.first_info_list.begin(), manager.first_info_list.end());
                  })
        .property("resources_dir_list",
                  [asTable](Manager& manager) { return asTable(manager.resources_dir_list); })
        .property("download_list", [asTable](Manager& manager) { return asTable(manager.download_list); })
        .property("callback_list", [asTable](Manager& manager) { return asTable(manager.callback_list); })
        .field("resources_status_list", &Manager::resources_status_list)
        .field("error_list", &Manager::error_list)
        .field("is_in_download_list", &Manager::is_in_download_list)
        .field("download_pro_num", &Manager::download_pro_num)
        .field("is_startting", &Manager::is_startting)
        .field("in_add_task", &Manager::in_add_task)
        .field("in_calc", &Manager::in_calc)
        .field("all_res_num", &Manager::all_res_num)
        .field("all_res_size", &Manager::all_res_size)
        .field("finish_num", &Manager::finish_num)
        .field("finish_size", &Manager::finish_size)
        .field("last_down_status", &Manager::last_down_status)
        .field("allow_print", &Manager::allow_print)
        .value("tag", Manager::tag)
        .method("downloadResAll", &Manager::downloadResAll)
        .method("checkResouces",
                [](Manager& manager, const Value& path, bool force, Manager::Callback callback,
                   const Value& data) { manager.checkResouces(path.text(), force, callback, data); })
        .method("startDownloadFile", &Manager::startDownloadFile)
        .method("downloadNext",
                [](Manager& manager, std::optional<std::string> directory) {
                    manager.downloadNext(directory.value_or(""));
                })
        .method("onResourcesDownLoaded", &Manager::onResourcesDownLoaded)
        .method("checkResExist", &Manager::checkResExist)
        .method("checkFinish",
                [](Manager& manager, const std::string& directory, std::optional<std::string> path) {
                    // A path left out becomes empty, which makes checkFinish treat the directory
                    // as a whole and answer no requests.
                    manager.checkFinish(directory, path.value_or(""));
                })
        .method("checkCallBack", &Manager::checkCallBack)
        .method("renameFile", &Manager::renameFile)
        .method("addDownloadList", &Manager::addDownloadList)
        .method("checkDirFull", &Manager::checkDirFull)
        .method("getDir", [](Manager&, const Value& path) { return Manager::getDir(path.text()); })
        .method("mkdir", [](Manager&, const std::string& directory) { Manager::mkdir(directory); })
        .method("getCurNum", &Manager::getCurNum)
        .method("getLeftNum", &Manager::getLeftNum)
        .method("getSumNum", &Manager::getSumNum)
        .method("getPercentage", &Manager::getPercentage);
    names.variable("resources_load_file_", Game::current().the<Manager>().resources_load_file_);
}

}
