#include "core/clock.h"
#include "core/game_config.h"
#include "core/modules.h"
#include "core/publish.h"

#include <chrono>
#include <iostream>

using namespace quest;

namespace {

/// Loads the design data that play needs from the start, and says what there was.
void loadStartUpList() {
    const auto start = std::chrono::steady_clock::now();
    Modules& modules = theModules();
    std::vector<std::string_view> missing;
    for (const std::string_view path : GAME_CONFIG) {
        if (modules.has(path))
            modules.require(path);
        else
            missing.push_back(path);
    }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::cout << "Loaded " << GAME_CONFIG.size() - missing.size() << " of " << GAME_CONFIG.size()
              << " start-up modules in " << static_cast<int>(time.count()) << " ms\n";
    for (const std::string_view path : missing) std::cout << "  not supplied: " << path << '\n';
}

}

int main() {
    Game game;
    const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    theClock().setWall(now.count());
    publishCore(game.names);
    theModules().addData(".");
    loadStartUpList();
}
