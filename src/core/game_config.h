/*
 * Fixes the list and the order of the design data for the start-up, as a constant array that C++
 * code and, through `publishGameConfig`, scripts can walk. The array states its size, so a new
 * path needs the number raised with it: one entry too many does not compile, and one too few
 * leaves an empty path at the end. "config/item_data1" stands in it twice, so whoever walks the
 * list must put up with a repeat.
 */
#pragma once

#include "core/names.h"

#include <array>

namespace quest {

/// The design data that the start-up loads ahead of play, in this order; `GameConfig` in the global table.
inline constexpr std::array<std::string_view, 62> GAME_CONFIG = {
    "config/main_scene_data",
    "config/skill_data",
    "config/skill_data1",
    "config/skill_data2",
    "config/skill_data3",
    "config/skill_data4",
    "config/skill_data5",
    "config/skill_data6",
    "config/unit_data",
    "config/unit_data1",
    "config/unit_data2",
    "config/unit_data3",
    "config/item_data",
    "config/item_data1",
    "config/item_data1",
    "config/item_data2",
    "config/item_data3",
    "config/item_data4",
    "config/item_data5",
    "config/item_data6",
    "config/item_data7",
    "config/item_data8",
    "config/item_data9",
    "config/item_data10",
    "config/drama_data",
    "config/function_data",
    "config/city_data",
    "config/face_data",
    "config/quest_data",
    "config/avatar_data",
    "config/holiday_client_data",
    "config/item_product_data",
    "config/cross_ground_data",
    "config/arena_elite_data",
    "config/resonate_data",
    "config/dungeon_data",
    "config/arena_cluster_data",
    "config/dailyplay_data",
    "config/day_goals_data",
    "config/dial_data",
    "config/halidom_data",
    "config/hallows_data",
    "config/feat_data",
    "config/activity_data",
    "config/room_feat_data",
    "config/video_data",
    "config/star_tower_data",
    "config/dungeon_heaven_data",
    "config/merge_voting_data",
    "config/arena_team_data",
    "config/arena_peak_champion_data",
    "config/shipping_data",
    "config/home_data",
    "config/arena_cluster_champion_data",
    "config/sprite_data",
    "config/monopoly_maps_data",
    "config/training_camp_data",
    "config/secret_dun_data",
    "config/arena_data",
    "config/holiday_big_dial_data",
    "config/holiday_upstars_data",
    "config/holiday_coin_dial_data",
};

/// Whether a module of that list comes with the feature layer, and so may be absent here.
bool comesWithFeatures(std::string_view path);

// Copies the paths into a new table, numbered from 1 in the same order. A script that changes
// `GameConfig` therefore leaves the array as it is.
void publishGameConfig(Names& names);

}
