#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quest {

/// The files that were downloaded. Until one is known to be whole it lies beside its place, under a temporary
/// name. Resource paths are relative.
struct FetchedFiles {
    /// Follows the name of a file in transit.
    static constexpr std::string_view SUFFIX = ".quorvel";

    static std::string folder();
    /// Both raise an error for a path that leads out of the folder.
    static std::string inPlace(std::string_view path);
    static std::string inTransit(std::string_view path) { return inPlace(path).append(SUFFIX); }

    /// Puts files in place that are of no use without each other. Should the program end in between, the next
    /// run does what was left.
    static void putInPlace(const std::vector<std::string>& paths);
    /// To be called before anything looks for files.
    static void finishInterrupted();
};

}
