/*
 * Turns a drawing file into a literal value, and a frame's four numbers into a rectangle.
 */
#include "platform/graphics/drawing_file.h"

#include "platform/system/files.h"

namespace quest {

Value readDrawingFile(const std::string& path, std::function<Value(const Value& text)> translate) {
    constexpr double LARGEST = 1e8;
    const auto text = theFiles().read(path);
    if (!text) return {};
    return readLiteral(
        *text, {.file = path, .comments = true, .largest = LARGEST, .translate = std::move(translate)});
}

Rect readFrame(const Value& frame) {
    const auto side = [&frame](int position) {
        // A side that is missing reads as -1, so it fails the same test as a negative one.
        if (frame[position].number(-1) < 0) error("a frame is four numbers, none below 0");
        return frame[position].number();
    };
    return {side(1), side(2), side(3), side(4)};
}

}
