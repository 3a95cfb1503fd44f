#include "runtime/resources/fetched_files.h"

#include "core/strings.h"
#include "platform/system/files.h"

#include <algorithm>

namespace quest {

namespace {

std::string listOfUnfinished() {
    return FetchedFiles::inPlace("unfinished").append(FetchedFiles::SUFFIX);
}

void rename(const std::vector<std::string>& paths) {
    for (const std::string& path : paths)
        Files::rename(FetchedFiles::inTransit(path), FetchedFiles::inPlace(path));
}

}

std::string FetchedFiles::folder() {
    return theFiles().writablePath() + "assets/res/";
}

bool FetchedFiles::isInside(std::string_view path) {
    constexpr std::string_view UNWANTED("\0\n", 2); // a line feed would make two names in the list above
    if (path.empty() || path.starts_with('/') || path.find_first_of(UNWANTED) != path.npos) return false;
    if (path.find("..") == path.npos) return true;
    const std::vector<std::string> parts = Split(path, "/");
    return std::ranges::find(parts, "..") == parts.end();
}

void FetchedFiles::putInPlace(const std::vector<std::string>& paths) {
    if (paths.size() < 2) return rename(paths);
    writeFile(listOfUnfinished(), Join(paths, "\n"));
    rename(paths);
    Files::remove(listOfUnfinished());
}

void FetchedFiles::finishInterrupted() {
    const auto list = readFile(listOfUnfinished());
    if (!list) return;
    rename(Split(*list, "\n"));
    Files::remove(listOfUnfinished());
}

}
