#pragma once

#include "core/game.h"

namespace quest {

/// The bytes of a file; nothing for what is no file. Safe on any thread.
std::optional<std::string> readFile(const std::string& path);
/// Replaces a file as a whole: whatever happens, it holds the old or the new bytes. Safe on any thread.
bool writeFile(const std::string& path, std::string_view bytes, bool only_for_this_user = false);
/// Keeps a file that is there but can't be read for whoever wants to rescue it, so that it is never written
/// over. The log tells what was in it, such as "the stored settings".
void setAsideDamaged(const std::string& path, const std::string& contents);

/// The folder with `assets` and all else that comes with the program: the program's own, or the nearest above
/// it, as in a build folder. Ends with "/".
std::string programFolder();
/// Where programs of this desktop keep what their user has, such as "~/.local/share/questline".
std::string userFolder();

/// The files of a game: its own, which are only read, and those that it writes.
class Files : public Object {
public:
    Files();
    ~Files() override;

    /// The one folder that the game writes to; ends with "/". Until it is set, a temporary one that ends with
    /// the game.
    const std::string& writablePath();
    void setWritablePath(std::string folder);
    /// In it, the folder of the files that were downloaded.
    std::string downloadPath() { return writablePath() + DOWNLOADED; }

    /// The full path of a file; empty if there is none among those of the game. Relative paths are looked for
    /// among the downloaded files first, then among the program's assets; a full one has to lie in the
    /// writable folder.
    std::string find(std::string_view path) const;
    /// A folder that is looked through before the program's assets.
    void addSearchPath(std::string folder);

    // These take relative paths too.
    bool exists(std::string_view path) const { return !find(path).empty(); }
    std::optional<std::string> read(std::string_view path) const { return readFile(find(path)); }
    std::optional<uint64_t> size(std::string_view path) const;

    // These take full paths, create no folders, and answer whether it worked.
    static bool rename(const std::string& from, const std::string& to);
    static bool remove(const std::string& path);
    static bool append(const std::string& path, std::string_view bytes);
    /// Creates the folders above it too. One that is there already is fine.
    static bool makeFolder(const std::string& path);

private:
    static constexpr const char* DOWNLOADED = "assets/res/";

    void removeTemporary();

    std::string writable_path_;
    bool temporary_ = false;
    std::vector<std::string> search_paths_;
};

inline Files& theFiles() {
    return Game::current().the<Files>();
}

}
