/*
 * Checks that a Game still counts as running when it destroys a part that was first asked for by a
 * destructor during its teardown.
 */
#include "core/game.h"

#include <gtest/gtest.h>

using namespace quest;

namespace {

struct Part : Object {
    ~Part() override { ended_in_its_game = Game::isRunning(); }
    static inline bool ended_in_its_game = false;
};

struct AsksForAPart : Object {
    ~AsksForAPart() override { Game::current().the<Part>(); }
};

}

TEST(Game, OutlivesWhatItsNamesAskForAtTheirEnd) {
    {
        Game game;
        game.names.set("last", make<AsksForAPart>());
    }
    EXPECT_TRUE(Part::ended_in_its_game);
}
