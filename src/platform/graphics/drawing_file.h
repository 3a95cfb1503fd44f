#pragma once

#include "platform/graphics/geometry.h"
#include "value/error.h"
#include "value/literal.h"

namespace quest {

// The files that say what is drawn where: sheets, skeletons and layouts. They may have been downloaded.

/// The literal in such a file; nothing if there is no file. A number beyond any place or size is an error.
Value readDrawingFile(const std::string& path, std::function<Value(const Value& text)> translate = nullptr);

/// Where a picture lies in an image: {x, y, width, height}.
Rect readFrame(const Value& frame);

/// Runs what makes sense of a file, so that an error in it names the file.
template<class Reading>
auto namingFile(const std::string& path, const Reading& reading) {
    try {
        return reading();
    } catch (const Error& wrong) {
        error(path + ": " + wrong.what());
    }
}

}
