#include "core/game_config.h"

namespace quest {

void publishGameConfig(Names& names) {
    const auto paths = make<Table>();
    for (const std::string_view path : GAME_CONFIG) paths->append(path);
    names.set("GameConfig", paths);
}

}
