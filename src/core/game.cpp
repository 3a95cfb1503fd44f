/*
 * Keeps the current game and ends its parts. Each `Game` remembers the one before it and puts that
 * back at its end, so nested games must end in reverse order.
 */
#include "core/game.h"

namespace quest {

namespace {

Game* current_game = nullptr;

}

Game::Game() : outer_(std::exchange(current_game, this)) {
    Object::find_type = [](const Object& object) {
        return current_game ? current_game->names.typeOf(object) : nullptr;
    };
}

Game::~Game() {
    // What the names held may ask for parts anew while it ends.
    do {
        // A part asked for again meanwhile finds its slot empty, is made anew and joins `order_`,
        // so the loop runs until none is left.
        while (!order_.empty()) {
            const size_t last = order_.back();
            order_.pop_back();
            // Taken out first: it may ask for other parts while it ends.
            const Ref<Object> part = std::move(parts_[last]);
        }
        names.clear();
    } while (!order_.empty());
    current_game = outer_;
}

bool Game::isRunning() {
    return current_game;
}

Game& Game::current() {
    if (!current_game) error("no game is running");
    return *current_game;
}

void publishSingleton(Names& names, std::string_view name, Class& type, Object* (*find)(),
                      Object* (*getInstance)()) {
    // Reading the name makes the object but does not set it up; `getInstance` does.
    names.computed(name, [find] { return Value(find()); });
    addMethod(type, "getInstance", makeFunction(getInstance));
    Property is_init;
    is_init.read = [](Object& object) { return Value(dynamic_cast<SetUp&>(object).is_init); };
    // Writing false makes the next `getInstance` run `setUp` again.
    is_init.write = [](Object& object, const Value& value) {
        dynamic_cast<SetUp&>(object).is_init = static_cast<bool>(value);
    };
    type.addProperty("is_init", std::move(is_init));
}

}
