#pragma once

#include "core/names.h"

#include <memory>

namespace quest {

/// One running game: its names and everything of which there is one a run. Nothing else keeps run-wide
/// state, so a test makes a game of its own.
class Game {
public:
    /// Makes itself the current game until it ends.
    Game();
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    static Game& current();
    static bool isRunning();

    Names names;

    /// The one T of this game, made when it is first asked for. They end in reverse order.
    template<class T> T& the();

private:

    Game* outer_;
    std::unordered_map<std::type_index, Ref<Object>> parts_;
    std::vector<std::type_index> order_;
};

/// Base of what there is one of: `class AudioManager : public Singleton<AudioManager>`.
template<class T, class Base = Object>
class Singleton : public Base {
public:
    /// The first call also runs `setUp`.
    static T& getInstance() {
        T& instance = Game::current().the<T>();
        if (!std::exchange(instance.is_init, true)) instance.setUp();
        return instance;
    }

    bool is_init = false;

protected:
    void setUp() {}
    friend T;
};

template<class T>
T& Game::the() {
    if (const auto found = parts_.find(typeid(T)); found != parts_.end()) return static_cast<T&>(*found->second);
    auto made = make<T>();
    T& result = *made;
    parts_.emplace(typeid(T), std::move(made));
    order_.push_back(typeid(T));
    return result;
}

}
