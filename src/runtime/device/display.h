#pragma once

#include "platform/scene/node.h"

namespace quest {

/// The view of the game: its resolution, and how layouts of the design size fit screens of other shapes.
class Display : public Singleton<Display> {
public:
    static constexpr int DEFAULT_FPS = 60;

    /// Prepares the view; runs once, before any scene exists.
    void setUp();
    /// Takes a record like the build's CC_DESIGN_RESOLUTION, and measures the screen anew.
    void setAutoScale(const Value& resolution);

    // How many times larger than the design the screen is: on the axis where it is larger, on the other one,
    // and along its width.
    double getMaxScale() const;
    double getMinScale() const;
    double getScale() const;
    double specialScale() const;

    // The usable edges for a full-screen layout, in the space of a layout of the design size that is centred
    // on the screen; the size of a layout that is given stands in for the design size.
    double getBottom(const Node* layout = nullptr) const;
    double getTop(const Node* layout = nullptr) const;
    double getLeft(const Node* layout = nullptr) const;
    double getRight(const Node* layout = nullptr) const;
    /// The usable width and height.
    Size getScreenWH(const Node* layout = nullptr) const;
    /// As it was when it was first asked for.
    Rect getSafeAreaRect() const;
    /// Answered once a run.
    bool hasNotchInScreen() const;

    static void removeUnusedTextures();
    static void removeUnusedSpine();
    static bool isPrefixExist(std::string_view prefix);
    static bool isSpriteFramesWithFileLoaded(std::string_view list_path);

    // The screen in design units, as `setAutoScale` measured it.
    Size sizeInPixels;
    double contentScaleFactor = 1;
    Size size;
    double width = 0, height = 0;
    double cx = 0, cy = 0;
    double c_left = 0, c_right = 0, c_top = 0, c_bottom = 0;
    double left = 0, right = 0, top = 0, bottom = 0;
    Point center;
    Point left_top, left_bottom, left_center;
    Point right_top, right_bottom, right_center;
    Point top_center, top_bottom;

    mutable std::optional<Rect> safe_size;
    mutable std::optional<bool> NOTICE_IN_SCREEN;

private:
    Point axisScales() const;
    void measure();
    bool knownToHaveNotch() const;

    Size frame_size_;
};

inline Display& display() {
    return Display::getInstance();
}

void publishDisplay(Names& names);

}
