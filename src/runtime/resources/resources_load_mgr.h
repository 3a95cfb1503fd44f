#pragma once

#include "core/game.h"
#include "runtime/resources/fetched_files.h"

#include <deque>

namespace quest {

/// Fetches what the installed package lacks while the player plays. The manifest names every file; one is
/// written under a temporary name, checked by its size and then put in place. Those of a skeleton appear
/// together.
class ResourcesLoadMgr : public Singleton<ResourcesLoadMgr> {
public:
    using Callback = std::function<void(const Value& data, bool failed)>;

    void setUp();

    /// Looks, over many frames, which files of the manifest are missing, and then begins to fetch them.
    void downloadResAll();
    /// With force, the file is fetched before all others and the callback gets the data once that is over,
    /// for better or worse. With a file of a skeleton the others are fetched too, and waited for.
    void checkResouces(std::string_view path, bool force = false, Callback callback = nullptr,
                       const Value& data = {});
    /// Whether a resource can be used: a skeleton only with all its files.
    bool checkDirFull(std::string_view path) const;

    // Progress in bytes.
    double getCurNum() const { return finish_size; }
    double getLeftNum() const;
    double getSumNum() const;
    double getPercentage() const;

    // The steps of a download.
    void addDownloadList(const std::string& directory);
    void startDownloadFile(const std::string& path, bool force = false);
    /// One more file: of the directory if one is given, else of those to fetch first, else any that is
    /// missing.
    void downloadNext(const std::string& directory = {});
    void onResourcesDownLoaded(std::string_view destination);
    struct Checked {
        std::string_view status;
        double bytes = 0;
        template<class Visit>
        void members(Visit&& visit) {
            visit("status", status), visit("bytes", bytes);
        }
    };
    Checked checkResExist(const std::string& path, const Value& record, bool after_transfer);
    void checkFinish(const std::string& directory, const std::string& path = {});
    void checkCallBack(const std::string& path, bool failed);
    bool renameFile(const std::string& path);
    static std::string getDir(std::string_view path);
    static void mkdir(const std::string& directory);

    // States of a missing file. One that has failed three times is fetched only when somebody asks for it.
    static constexpr std::string_view MISSING = "null";
    static constexpr std::string_view DOWNLOADED = "downloaded";
    static constexpr std::string_view FAILED = "error";
    static constexpr std::string_view tag = FetchedFiles::SUFFIX;

    /// The manifest: path to {name on the server, bytes, directory}.
    Ref<Table> res_info = make<Table>();
    std::deque<std::string> first_info_list;
    /// Directory to the paths that the manifest has there.
    std::unordered_map<std::string, std::vector<Value>> resources_dir_list;
    struct File {
        std::string path;
        std::string_view status;
        std::string name;
        template<class Visit>
        void members(Visit&& visit) {
            visit("path", path), visit("status", status), visit("name", name);
        }
    };
    /// Directory to those of its files that were missing when the directory was looked through.
    std::unordered_map<std::string, std::vector<File>> download_list;
    // By path: whether the file is there, how often it has failed, and whether it is on its way.
    Ref<Table> resources_status_list = make<Table>();
    Ref<Table> error_list = make<Table>();
    Ref<Table> is_in_download_list = make<Table>();
    struct Request {
        Callback callback;
        Value data;
        template<class Visit>
        void members(Visit&& visit) {
            visit("callback", callback), visit("data", data);
        }
    };
    /// Path to who waits for it.
    std::unordered_map<std::string, std::vector<Request>> callback_list;

    int download_pro_num = 0;
    bool is_startting = false;
    /// Nothing is fetched before the manifest has been looked through.
    bool in_add_task = true;
    bool in_calc = false;
    double all_res_num = 0, all_res_size = 0;
    double finish_num = 0, finish_size = 0;
    int last_down_status = -1;
    bool allow_print = false;
    /// Whether a failure of this run has been reported.
    bool resources_load_file_ = false;

private:
    void scan();
    void endScan();
    /// Counts a file of the manifest, as present or as one more that its directory misses.
    void enter(const Value& entry, std::vector<File>& missing);
    /// What a later manifest adds to the directories that have been looked through.
    void enterNewFiles();
    /// What the manifest has for the path; nothing where that can't be used.
    Value record(std::string_view path) const;
    bool isPresent(std::string_view path) const {
        return static_cast<bool>(resources_status_list->get(path));
    }
    bool isOnItsWay(std::string_view path) const { return static_cast<bool>(is_in_download_list->get(path)); }
    const File* findMissing(const std::string& directory);
    /// The file itself, then the others of its skeleton if it belongs to one.
    std::vector<std::string> filesThatGoWith(const std::string& path) const;
    /// Starts the next of those files, whatever else is on its way; false if nobody waits for them.
    bool serveRequests(const std::string& path);
    /// Tells all who wait for those files that this one won't come.
    void giveUp(const std::string& path);
    void settle(const std::string& directory, const std::string& path);
    /// Answers the state of the file after one more failure.
    std::string_view countFailure(const std::string& path, const Value& record, double size, bool in_place);
    void reportUnknown(const std::string& path);
    /// Tells the game that something has arrived, whatever comes of that.
    void announce();
    void print(const std::string& line) const;

    std::vector<Value> to_scan_;
    size_t scanned_ = 0;
};

void publishResourcesLoadMgr(Names& names);

}
