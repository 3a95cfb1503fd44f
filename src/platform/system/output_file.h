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

}
