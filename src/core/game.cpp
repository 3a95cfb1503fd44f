#include "core/game.h"

namespace quest {

namespace {

Game* current_game = nullptr;

}

Game::Game() : outer_(std::exchange(current_game, this)) {
    Object::find_type = [](const Object& object) { return current_game ? current_game->names.typeOf(object) : nullptr; };
}

Game::~Game() {
    while (!order_.empty()) {
        const std::type_index last = order_.back();
        order_.pop_back();
        // It may ask for other parts while it ends, so it leaves the table first.
        const auto part = parts_.extract(last);
    }
    current_game = outer_;
}

bool Game::isRunning() { return current_game; }

Game& Game::current() {
    if (!current_game) error("no game is running");
    return *current_game;
}

}
