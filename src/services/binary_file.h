#pragma once

#include "platform/system/files.h"

namespace quest {

/// The bytes of a file, or nothing.
inline std::optional<std::string> readBinaryFile(std::string_view path) {
    return theFiles().read(path);
}

}
