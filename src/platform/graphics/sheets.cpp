/*
 * Keeps track of named frames and the images they are cut from. Loading a list enters its frames
 * by name but leaves the image until a frame is asked for; removing it drops both and remembers
 * which list each frame came from. Asking for such a frame later loads the list again. Frame names
 * are shared by all lists, so the list loaded last wins.
 */
#include "platform/graphics/sheets.h"

#include "core/clock.h"
#include "platform/graphics/drawing_file.h"
#include "platform/system/files.h"

namespace quest {

namespace {

std::string imageOf(std::string_view list_path) {
    // The path without its ending gets that of the image: "a/b.plist" becomes "a/b.png".
    return std::string(list_path.substr(0, list_path.rfind('.'))) + ".png";
}

std::vector<std::pair<std::string, Rect>> readFrames(const std::string& path) {
    const Value list = readDrawingFile(path);
    return namingFile(path, [&] {
        if (!list.table()) error("it holds no list of frames");
        std::vector<std::pair<std::string, Rect>> frames;
        for (const auto& [name, part] : *list.table()) frames.emplace_back(name.text(), readFrame(part));
        return frames;
    });
}

}

bool Sheets::load(std::string_view list_path) {
    if (isLoaded(list_path)) return true;
    if (!theFiles().exists(list_path)) return false;
    const std::string path(list_path);
    std::vector<std::pair<std::string, Rect>> frames;
    theClock().guard([&] { frames = readFrames(path); });
    // The entry is made even if reading failed and there are no frames, so a broken list counts as
    // loaded and is not read again.
    std::vector<std::string>& names = lists_[path];
    for (const auto& [name, part] : frames) {
        frames_[name] = {imageOf(path), part};
        names.push_back(name);
    }
    return true;
}

void Sheets::loadInBackground(std::string_view list_path, std::function<void()> done) {
    theTextures().loadInBackground(imageOf(list_path),
                                   [this, path = std::string(list_path), done = std::move(done)] {
                                       // The list is read after the image has been dealt with, and
                                       // the path is held as a string because the caller's view
                                       // may be gone by then.
                                       load(path);
                                       if (done) done();
                                   });
}

bool Sheets::isLoaded(std::string_view list_path) const {
    return lists_.contains(std::string(list_path));
}

void Sheets::remove(std::string_view list_path) {
    const auto list = lists_.extract(std::string(list_path));
    if (!list) return;
    for (const std::string& name : list.mapped()) {
        const auto frame = frames_.find(name);
        // A later list may have replaced the frame by one of its own.
        if (frame == frames_.end() || frame->second.image_path != imageOf(list_path)) continue;
        frames_.erase(frame);
        removed_[name] = list_path;
    }
    theTextures().remove(imageOf(list_path));
}

Image Sheets::frame(std::string_view name) {
    if (name.empty()) return {};
    auto found = frames_.find(std::string(name));
    if (found == frames_.end()) {
        // The note is taken out before loading, so a list that no longer has the frame is not
        // tried again for it.
        const auto removed = removed_.extract(std::string(name));
        if (removed && load(removed.mapped())) found = frames_.find(std::string(name));
    }
    if (found == frames_.end()) return theTextures().missing();
    Image image = theTextures().load(found->second.image_path);
    // The part is set only if the image itself is found; otherwise what was loaded is returned
    // whole.
    if (theTextures().find(found->second.image_path)) image.part = found->second.part;
    return image;
}

}
