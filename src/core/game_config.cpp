/*
 * Tells which design data may be absent and hands the list of paths to scripts.
 */
#include "core/game_config.h"

#include <algorithm>

namespace quest {

// Compares only the beginning, so "config/skill_data" also covers "config/skill_data1" to
// "config/skill_data6".
bool comesWithFeatures(std::string_view path) {
    constexpr std::array STEMS = {"config/skill_data",  "config/unit_data",
                                  "config/video_data",  "config/star_tower_data",
                                  "config/sprite_data", "config/training_camp_data"};
    return std::ranges::any_of(STEMS, [path](std::string_view stem) { return path.starts_with(stem); });
}

void publishGameConfig(Names& names) {
    const auto paths = make<Table>();
    for (const std::string_view path : GAME_CONFIG) paths->append(path);
    names.set("GameConfig", paths);
}

}
