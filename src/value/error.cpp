#include "value/error.h"

#include <execinfo.h>

#include <cstdlib>

namespace quest {

namespace {

std::vector<void*> callers() {
    std::vector<void*> frames(64);
    frames.resize(static_cast<size_t>(backtrace(frames.data(), static_cast<int>(frames.size()))));
    return frames;
}

std::string describe(const std::vector<void*>& frames) {
    std::string text;
    char** symbols = backtrace_symbols(frames.data(), static_cast<int>(frames.size()));
    for (size_t frame = 0; symbols && frame < frames.size(); ++frame) text += symbols[frame] + std::string("\n");
    std::free(symbols);
    return text;
}

}

Error::Error(const std::string& message) : std::runtime_error(message), frames_(callers()) {}

std::string Error::trace() const { return describe(frames_); }

void error(const std::string& message) { throw Error(message); }

std::string stackTrace() { return describe(callers()); }

}
