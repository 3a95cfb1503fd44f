/*
 * Numbers ids 1, 2, 3 and so on from a counter kept with the current game.
 */
#include "services/auto_id.h"

#include "core/game.h"

namespace quest {

namespace {

struct Ids : Object {
    double last = 0;
};

}

double autoId() {
    return ++Game::current().the<Ids>().last;
}

}
