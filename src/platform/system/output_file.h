#pragma once

#include <string>
#include <string_view>

namespace quest {

/// A file that is being written. Safe on any thread.
class OutputFile {
public:
    enum Start { EMPTY, AT_END };

    explicit OutputFile(const std::string& path, Start start = EMPTY, bool only_for_this_user = false);
    ~OutputFile() { close(); }
    OutputFile(const OutputFile&) = delete;

    /// Whether it could be opened.
    explicit operator bool() const { return number_ >= 0; }
    bool write(std::string_view bytes) const;
    /// Returns once the bytes would survive a power cut.
    bool sync() const;
    bool close();

private:
    int number_;
};

/// Takes the place of a file as a whole or not at all: until then it lies beside it. Safe on any thread.
class NewFile {
public:
    explicit NewFile(const std::string& path, bool only_for_this_user = false);
    /// Leaves nothing behind of one that was not put in place.
    ~NewFile();

    bool write(std::string_view bytes) const { return file_.write(bytes); }
    bool putInPlace();

private:
    const std::string path_;
    const std::string unfinished_;
    OutputFile file_;
    bool in_place_ = false;
};

}
