/*
 * Checks a path part by part between slashes and refuses it at the first part that could lead
 * elsewhere or give a second spelling.
 */
#include "core/paths.h"

#include <algorithm>

namespace quest {

bool staysInside(std::string_view path) {
    if (std::ranges::any_of(path, [](unsigned char character) { return character < ' '; })) return false;
    for (;;) {
        const std::string_view part = path.substr(0, path.find('/'));
        if (part.empty() || part == "." || part == "..") return false;
        if (part.size() == path.size()) return true;
        // A trailing slash leaves an empty part, so "a/" is refused.
        path.remove_prefix(part.size() + 1);
    }
}

bool liesIn(std::string_view path, std::string_view folder) {
    return folder.ends_with('/') && path.starts_with(folder) && staysInside(path.substr(folder.size()));
}

}
