#pragma once

#include <array>
#include <string_view>

namespace quest {

// Values that features and the rooms below name alike.

enum class ScrollViewDir { vertical = 1, horizontal };
enum class ScrollViewStartPos { top = 1, bottom };

/// How a resource is loaded: a texture in an image file of its own, or a sprite sheet known by its image.
enum class ResourcesType { single = 1, plist };

/// Animations that every model, or every effect, has.
struct PlayerAction {
    static constexpr std::string_view action = "action";
    static constexpr std::string_view action_1 = "action1";
    static constexpr std::string_view battle_stand = "stand";
    static constexpr std::string_view DefaultStand = "stand";
    static constexpr std::string_view run = "run";
};

struct BackPackConst {
    /// The colour index of an item's name, by quality 0 to 5.
    static constexpr std::array<int, 6> quality_color_id = {265, 266, 267, 268, 269, 270};
};

struct MainuiConst {
    /// The icon of the main screen that opens the download of further content.
    static constexpr int download_icon = 501;
};

struct VIPTABCONST {
    static constexpr int PRIVILEGE = 2;
};

struct ContactTypeConst {
    static constexpr int friends = 1;
};

struct FriendGroupType {
    static constexpr int friends = 1;
    static constexpr int cross_friend = 2;
};

}
