/*
 * Raises errors that remember the calls that led to them. An `Error` stores only raw return
 * addresses when it is made, and `trace` turns them into names, files and lines when asked.
 * `error` tells the thread's hook before it throws.
 */
#include "value/error.h"

#include "value/ref.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace quest {

namespace {

std::vector<void*> callers() {
    // Only the 64 innermost calls are kept.
    std::vector<void*> frames(64);
    frames.resize(static_cast<size_t>(backtrace(frames.data(), static_cast<int>(frames.size()))));
    return frames;
}

/// Where the project's sources stood when it was built.
constexpr std::string_view sourceRoot() {
    // Must match the place of this file, as must the comparison in `describeCall`:
    // "/work/src/value/error.cpp" leaves "/work/" as the root.
    constexpr std::string_view THIS_FILE = "src/value/error.cpp";
    return std::string_view(__FILE__).substr(0, sizeof __FILE__ - 1 - THIS_FILE.size());
}

std::string readableName(const char* function) {
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(function, nullptr, nullptr, nullptr), std::free);
    // A name that can't be demangled, such as that of a C function, stays as it is.
    return readable ? readable.get() : function;
}

// Calls in this file and in headers of libraries say nothing about the fault, and are left out.
int describeCall(void* text, uintptr_t, const char* file, int line, const char* function) {
    if (!file || !function || !std::string_view(file).starts_with(sourceRoot())) return 0;
    const std::string_view place = std::string_view(file).substr(sourceRoot().size());
    // When the compiler is given relative paths, the root is empty and every path starts with it;
    // absolute and dotted ones are sorted out here.
    if (place == "src/value/error.cpp" || place.starts_with('.') || place.starts_with('/')) return 0;
    *static_cast<std::string*>(text) +=
        readableName(function) + " (" + std::string(place) + ":" + std::to_string(line) + ")\n";
    // Zero lets libbacktrace go on, so that functions inlined at one address each get their line.
    return 0;
}

/// Whether the code belongs to this program, not to a library.
bool isOwn(void* code) {
    Dl_info own, other;
    // Addresses from the same loaded image share its base address.
    return dladdr(reinterpret_cast<void*>(&isOwn), &own) && dladdr(code, &other) &&
           own.dli_fbase == other.dli_fbase;
}

void ignoreFault(void*, const char*, int) {}

std::string describe(const std::vector<void*>& frames) {
    // Made once and kept, since libbacktrace has no call to free a state.
    static backtrace_state* const program = backtrace_create_state(nullptr, true, ignoreFault, nullptr);
    std::string text;
    for (void* frame : frames) {
        if (!isOwn(frame)) continue;
        // The return address may already belong to the next line or function.
        const uintptr_t call =
            reinterpret_cast<uintptr_t>(frame) - 1; // a frame holds where its call returns to
        backtrace_pcinfo(program, call, describeCall, ignoreFault, &text);
    }
    return text;
}

}

Error::Error(const std::string& message) : std::runtime_error(message), frames_(callers()) {}

std::string Error::trace() const {
    return describe(frames_);
}

void error(const std::string& message) {
    if (on_raise) on_raise(message);
    throw Error(message);
}

void followedEmpty(const std::type_info& pointer) {
    const std::string name = readableName(pointer.name()); // such as "quest::Node const*"
    // In that example the name starts behind the last colon and ends at the space, which gives
    // "the Node is gone". Without a colon `rfind` gives npos, and adding 1 wraps to 0.
    const size_t start = name.rfind(':') + 1;
    error("the " + name.substr(start, name.find_first_of(" *", start) - start) + " is gone");
}

std::string stackTrace() {
    return describe(callers());
}

}
