#pragma once

#include "core/log.h"
#include "core/modules.h"
#include "core/publish.h"
#include "lookups/publish.h"
#include "platform/graphics/bitmap.h"
#include "platform/publish.h"
#include "platform/system/files.h"
#include "platform/system/workers.h"
#include "runtime/publish.h"
#include "services/publish.h"

#include "printing.h"

#include <filesystem>

namespace quest {

/// A game with a folder of its own, which tests fill with the files that they need.
struct RuntimeTest : testing::Test {
    RuntimeTest() {
        publishCore(game.names);
        theModules().addData(QUEST_ROOT);
        publishPlatform(game.names);
        publishServices(game.names);
        publishLookups(game.names);
        publishRuntime(game.names);
        game.the<Log>().write = [this](std::string_view line) { log.emplace_back(line); };
    }

    /// As if it had been downloaded.
    void putFile(const std::string& path, std::string_view bytes) {
        const std::filesystem::path file = theFiles().writablePath() + "assets/res/" + path;
        std::filesystem::create_directories(file.parent_path());
        ASSERT_TRUE(writeFile(file, bytes));
    }
    void putImage(const std::string& path) { putFile(path, Bitmap(4, 4).png()); }

    /// Frames until nothing is on its way any more.
    void finishLoading() {
        for (int frame = 0; frame < 10; ++frame) {
            theWorkers().finish();
            theClock().step();
        }
    }

    Game game;
    std::vector<std::string> log;
};

}
