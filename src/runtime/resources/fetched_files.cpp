/*
 * Moves downloaded files from their temporary names to their final ones, and keeps a list on disk
 * while a group is moved, from which finishInterrupted completes the work in the next run.
 */
#include "runtime/resources/fetched_files.h"

#include "core/paths.h"
#include "core/strings.h"
#include "platform/system/files.h"

#include <algorithm>

namespace quest {

namespace {

std::string listOfUnfinished() {
    return FetchedFiles::inPlace("unfinished").append(FetchedFiles::SUFFIX);
}

void rename(const std::vector<std::string>& paths) {
    // Paths that lead out of the folder are skipped, since inPlace would raise an error and keep
    // the rest from being moved.
    for (const std::string& path : paths)
        if (staysInside(path)) Files::rename(FetchedFiles::inTransit(path), FetchedFiles::inPlace(path));
}

}

std::string FetchedFiles::folder() {
    return theFiles().downloadPath();
}

std::string FetchedFiles::inPlace(std::string_view path) {
    if (!staysInside(path)) error(std::string(path) + " leads out of the download folder");
    return folder().append(path);
}

void FetchedFiles::putInPlace(const std::vector<std::string>& paths) {
    if (paths.size() < 2) return rename(paths);
    // Must be on disk before the first rename and go only after the last. A single file can't be
    // left half done and needs no list.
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
