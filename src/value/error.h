#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace quest {

/// A fault that reaches the player's log: the exact message, and where it was raised.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message);

    /// The calls that led here, innermost first, one "function (file:line)" a line.
    std::string trace() const;

private:
    std::vector<void*> frames_;
};

[[noreturn]] void error(const std::string& message);
/// Told each message before `error` raises it on this thread; the client's log fills it.
inline thread_local void (*on_raise)(const std::string& message) = nullptr;

/// The calls that led to the caller, in the form of Error::trace.
std::string stackTrace();

}
