/*
 * Gives global events their ids as compile-time strings. Each is spelled as its struct and member,
 * so ids from different structs stay distinct even if their members share a name.
 */
#pragma once

#include <string_view>

namespace quest {

// Ids of global events. They are only compared.

struct EventId {
    static constexpr std::string_view CLOSE_BASE_VIEW = "EventId.CLOSE_BASE_VIEW";
    static constexpr std::string_view ON_SPINE_DOWNLOADED = "EventId.ON_SPINE_DOWNLOADED";
};

struct FriendEvent {
    static constexpr std::string_view FRIEND_ADD = "FriendEvent.FRIEND_ADD";
};

struct BattleEvent {
    static constexpr std::string_view Battle_Boss_Hp_Event = "BattleEvent.Battle_Boss_Hp_Event";
};

struct BigworldEvent {
    static constexpr std::string_view GotoPosByGrid = "BigworldEvent.GotoPosByGrid";
};

}
