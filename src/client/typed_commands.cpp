#include "client/typed_commands.h"

#include "core/clock.h"
#include "core/log.h"
#include "gm/gm_cmd.h"

#include <iostream>

namespace quest {

void runTypedCommands(const std::vector<std::string>& lines) {
    Log& log = Game::current().the<Log>();
    const auto write =
        std::exchange(log.write, [](std::string_view line) { std::cout << line << std::endl; });
    GmCmd& gm = GmCmd::getInstance();
    for (const std::string& line : lines) {
        gm.gm_editbox->setText(line);
        theClock().guard([&] { gm.gm_callback(*gm.gm_editbox); });
    }
    log.write = write;
}

}
