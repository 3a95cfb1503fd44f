#include "platform/system/output_file.h"

#include <cerrno>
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
        bytes.remove_prefix(written);
    }
    return true;
}

bool OutputFile::sync() const {
    return fsync(number_) == 0;
}

bool OutputFile::close() {
    return number_ < 0 || ::close(std::exchange(number_, -1)) == 0;
}

}
