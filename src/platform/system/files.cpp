/*
 * Reads and replaces whole files, and turns the names that a game uses into full paths. A lookup
 * goes through the downloaded files and then the search paths from front to back, and gives an
 * empty string when none has the file. The writable folder is made on first request unless one was
 * set before. If it is a temporary one, it is deleted with its contents when another is set or the
 * object ends.
 */
#include "platform/system/files.h"

#include "core/log.h"
#include "core/paths.h"
#include "platform/system/output_file.h"

#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace quest {

namespace fs = std::filesystem;

namespace {

/// Makes new names in a folder survive a power cut.
bool syncFolder(const std::string& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return false;
    const bool synced = fsync(folder) == 0;
    close(folder);
    return synced;
}

bool isFile(const std::string& path) {
    std::error_code ignored;
    // With an error code to fill, the call answers false for a path that is missing or can't be
    // reached, where the other overload would throw.
    return fs::is_regular_file(path, ignored);
}

std::string asFolder(std::string path) {
    if (!path.ends_with('/')) path += '/';
    return path;
}

}

std::optional<std::string> readFile(const std::string& path) {
    if (!isFile(path)) return std::nullopt;
    const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file) return std::nullopt;
    std::string bytes;
    std::error_code ignored;
    // The size only spares reallocations. The loop reads up to the end of the file, so one that
    // reports 0 or grows meanwhile is still read.
    if (const auto size = fs::file_size(path, ignored); !ignored) bytes.reserve(size);
    char buffer[1 << 16];
    while (const size_t count = std::fread(buffer, 1, sizeof buffer, file.get())) bytes.append(buffer, count);
    if (std::ferror(file.get())) return std::nullopt;
    return bytes;
}

bool writeFile(const std::string& path, std::string_view bytes, bool only_for_this_user) {
    NewFile file(path, only_for_this_user);
    // The leading "." gives a bare name such as "a.txt" the parent "." instead of an empty one; an
    // absolute path replaces it. If only the folder sync fails, the answer is false although the
    // new bytes are already in place.
    return file.write(bytes) && file.putInPlace() && syncFolder(("." / fs::path(path)).parent_path());
}

void setAsideDamaged(const std::string& path, const std::string& contents) {
    const std::string aside = path + ".damaged";
    // Where there is no file, the rename fails and nothing is logged, so callers needn't tell a
    // missing file from a damaged one. An earlier file set aside under this name is replaced.
    if (Files::rename(path, aside)) game_print(contents + " can't be read and are set aside as " + aside);
}

std::string programFolder() {
    std::error_code ignored;
    // For /opt/q/build/game with the assets in /opt/q, this tests /opt/q/build and then /opt/q.
    // The loop ends at the root, and at once if the link can't be read, since neither path has a
    // relative part.
    for (fs::path inner = fs::read_symlink("/proc/self/exe", ignored); inner.has_relative_path();
         inner = inner.parent_path())
        if (fs::is_directory(inner.parent_path() / "assets", ignored)) return asFolder(inner.parent_path());
    return "./";
}

std::string userFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data) return std::string(data) + "/questline";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/questline";
}

Files::Files() : search_paths_{programFolder() + "assets/"} {}
Files::~Files() {
    removeTemporary();
}

void Files::removeTemporary() {
    std::error_code ignored;
    // The flag is set only for a folder made by writablePath, so one that was given from outside
    // is never deleted.
    if (std::exchange(temporary_, false)) fs::remove_all(writable_path_, ignored);
}

const std::string& Files::writablePath() {
    if (!writable_path_.empty()) return writable_path_;
    // mkdtemp writes the name it chose over the six X in place, so the string has to be modifiable
    // and is the real path afterwards.
    std::string folder = fs::temp_directory_path() / "questline-XXXXXX";
    if (!mkdtemp(folder.data())) error("no temporary folder can be made at " + folder);
    temporary_ = true;
    return writable_path_ = asFolder(folder);
}

void Files::setWritablePath(std::string folder) {
    // This has to come first, as it deletes what writable_path_ names, which is overwritten below.
    removeTemporary();
    makeFolder(folder);
    writable_path_ = asFolder(std::move(folder));
}

void Files::addSearchPath(std::string folder) {
    // Inserted at the front, so the folder added last is searched first.
    search_paths_.insert(search_paths_.begin(), asFolder(std::move(folder)));
}

std::string Files::find(std::string_view path) const {
    const std::string given(path);
    if (liesIn(path, writable_path_)) return isFile(given) ? given : std::string();
    if (!staysInside(path)) return {};
    if (!writable_path_.empty())
        if (std::string file = writable_path_ + DOWNLOADED + given; isFile(file)) return file;
    for (const std::string& folder : search_paths_)
        if (std::string file = folder + given; isFile(file)) return file;
    return {};
}

std::optional<uint64_t> Files::size(std::string_view path) const {
    const std::string file = find(path);
    std::error_code failure;
    const uint64_t bytes = file.empty() ? 0 : fs::file_size(file, failure);
    // An empty file has the size 0; only a missing or unreadable one gives nothing.
    if (file.empty() || failure) return std::nullopt;
    return bytes;
}

bool Files::rename(const std::string& from, const std::string& to) {
    return std::rename(from.c_str(), to.c_str()) == 0;
}
bool Files::remove(const std::string& path) {
    return unlink(path.c_str()) == 0;
}

bool Files::append(const std::string& path, std::string_view bytes) {
    OutputFile file(path, OutputFile::AT_END);
    return file && file.write(bytes) && file.close();
}

bool Files::makeFolder(const std::string& path) {
    std::error_code failure;
    fs::create_directories(path, failure);
    // create_directories also answers false for a folder that exists already, so the result comes
    // from looking at the path afterwards.
    return fs::is_directory(path, failure);
}

}
