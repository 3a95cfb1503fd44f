/*
 * Writes files through POSIX descriptors. NewFile fills a file with ".new" added to its name and
 * renames it over the target at the end, or deletes it if that never succeeded.
 */
#include "platform/system/output_file.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>
#include <utility>

namespace quest {

OutputFile::OutputFile(const std::string& path, Start start, bool only_for_this_user)
    : number_(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | (start == EMPTY ? O_TRUNC : O_APPEND),
                   only_for_this_user ? 0600 : 0666)) {}

bool OutputFile::write(std::string_view bytes) const {
    while (!bytes.empty()) {
        const ssize_t written = ::write(number_, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        // The system may take only part of the bytes; the loop goes on with the rest.
        bytes.remove_prefix(written);
    }
    return true;
}

bool OutputFile::sync() const {
    return fsync(number_) == 0;
}

bool OutputFile::close() {
    // The number is given up before the result is known, so a second call, such as the
    // destructor's, does nothing and answers true.
    return number_ < 0 || ::close(std::exchange(number_, -1)) == 0;
}

NewFile::NewFile(const std::string& path, bool only_for_this_user)
    : path_(path), unfinished_(path + ".new"), file_(unfinished_, OutputFile::EMPTY, only_for_this_user) {}

NewFile::~NewFile() {
    if (!in_place_) unlink(unfinished_.c_str());
}

bool NewFile::putInPlace() {
    // The bytes must be on disk before the rename, or a power cut could leave the final name on an
    // incomplete file.
    return in_place_ = file_.sync() && file_.close() && std::rename(unfinished_.c_str(), path_.c_str()) == 0;
}

}
