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
    template<class T>
    T& the();

private:
    static inline size_t kinds_ = 0;
    template<class T>
    static size_t kind() {
        static const size_t number = kinds_++;
        return number;
    }

    Game* outer_;
    std::vector<Ref<Object>> parts_; // by kind
    std::vector<size_t> order_;
};

/// Whether a singleton has been set up.
struct SetUp {
    bool is_init = false;
};
void publishSingleton(Names& names, std::string_view name, Class& type, Object* (*find)(),
                      Object* (*getInstance)());

/// Base of what there is one of: `class AudioManager : public Singleton<AudioManager>`.
template<class T, class Base = Object>
class Singleton : public Base, public SetUp {
public:
    /// The first call also runs `setUp`.
    static T& getInstance() {
        T& instance = Game::current().the<T>();
        if (!std::exchange(instance.is_init, true)) instance.setUp();
        return instance;
    }

    /// A derived class may have its own.
    void setUp() {
        if constexpr (requires(Base & base) { base.setUp(); }) Base::setUp();
    }
};

template<class T>
T& Game::the() {
    const size_t kind = Game::kind<T>();
    if (kind < parts_.size() && parts_[kind]) return static_cast<T&>(*parts_[kind]);
    auto made = make<T>();
    T& result = *made;
    if (parts_.size() <= kind) parts_.resize(kind + 1);
    parts_[kind] = std::move(made);
    order_.push_back(kind);
    return result;
}

template<class T, class Base>
Publishing<T> Names::singleton(std::string_view name) {
    const Ref<Class> type = publish<T, Base>(name);
    publishSingleton(
        *this, name, *type, [] { return static_cast<Object*>(&Game::current().the<T>()); },
        [] { return static_cast<Object*>(&T::getInstance()); });
    return Publishing<T>(type);
}

}
