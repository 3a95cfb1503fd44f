#pragma once

#include "platform/graphics/texture.h"

namespace quest {

/// Sprite sheets: images that hold many frames. The file NAME.plist beside NAME.png lists where each lies,
/// from the top left:
///     {
///         ["common_1017"] = {2, 2, 60, 40},
///     }
class Sheets : public Object {
public:
    /// Loads the frames, and the image when a frame of it is first shown. A broken list is reported, and has
    /// no frames.
    bool load(std::string_view list_path);
    /// Loads frames and image without holding up a frame; then calls back.
    void loadInBackground(std::string_view list_path, std::function<void()> done);
    bool isLoaded(std::string_view list_path) const;
    /// Removes the frames that a list added, together with the image.
    void remove(std::string_view list_path);

    bool has(std::string_view name) const { return frames_.contains(std::string(name)); }
    /// A missing frame shows like a missing image. One that was removed comes back with its list.
    Image frame(std::string_view name);

private:
    struct Frame {
        std::string image_path;
        Rect part;
    };
    std::unordered_map<std::string, Frame> frames_;
    std::unordered_map<std::string, std::vector<std::string>> lists_; // the names of their frames
    std::unordered_map<std::string, std::string> removed_;            // frames, and the lists that have them
};

inline Sheets& theSheets() {
    return Game::current().the<Sheets>();
}

}
