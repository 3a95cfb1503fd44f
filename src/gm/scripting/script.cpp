/*
 * Runs typed code in a Lua interpreter under limits of time and memory. `run`, `evaluate` and the
 * constructor all go through `enter`, which sets the limits, makes a protected call and turns a
 * failure into a C++ error. `callBack` does the same for functions that scripts left behind, which
 * share one time budget in each frame.
 */
#include "gm/scripting/script.h"

#include "core/clock.h"
#include "core/log.h"
#include "gm/scripting/script_library.h"
#include "gm/scripting/script_values.h"

#include <chrono>

namespace quest {

namespace {

constexpr int STEPS_BETWEEN_CHECKS = 100;

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}

Script::Script() {
    const auto allocate = [](void* script, void* block, size_t old_size, size_t size) -> void* {
        auto& self = *static_cast<Script*>(script);
        if (!block) old_size = 0; // then it tells the kind of what is made
        // Only growth is tested, so shrinking and freeing work even at the limit. Returning null
        // makes Lua report that memory has run out.
        if (size > old_size && self.used_ + size - old_size > self.memory_limit) return nullptr;
        void* result = size ? std::realloc(block, size) : (std::free(block), nullptr);
        if (result || !size) self.used_ += size - old_size;
        return result;
    };
    state_ = lua_newstate(allocate, this);
    if (!state_) error("no memory for scripts");
    enter([this] {
        openScriptLibrary(state_);
        ScriptValues::open(state_);
        return Value();
    });
}

Script::~Script() {
    lua_close(state_);
}

bool Script::load(std::string_view code) {
    // The mode `t` accepts source text only and refuses precompiled chunks.
    return luaL_loadbufferx(state_, code.data(), code.size(), "=gm", "t") == LUA_OK;
}

Value Script::run(std::string_view code) {
    return enter([&] {
        if (!load(code)) lua_error(state_);
        return call();
    });
}

Value Script::evaluate(std::string_view code) {
    return enter([&] {
        // `1 + 2` compiles with `return` in front; `x = 1` doesn't, so its error message is popped
        // and the code is compiled as typed.
        if (load("return " + std::string(code))) return call();
        lua_pop(state_, 1);
        if (!load(code)) lua_error(state_);
        return call();
    });
}

size_t Script::collectGarbage() {
    lua_gc(state_, LUA_GCCOLLECT, 0);
    return used_;
}

Value Script::call() {
    ScriptValues::push(state_, &Game::current().names);
    // The first upvalue of a loaded chunk is its `_ENV`, so this makes the published names its
    // globals.
    lua_setupvalue(state_, -2, 1);
    lua_call(state_, 0, 1);
    return ScriptValues::read(state_, -1);
}

Value Script::callBack(const Function* function, const std::function<Value()>& body) {
    if (allowed && !allowed()) return {};
    if (allowance_) return enter(body); // part of a run
    if (!left_behind_.contains(function)) return {};

    if (called_back_.frame != theClock().frame()) called_back_ = {.frame = theClock().frame()};
    if (++called_back_.calls > calls_a_frame) {
        dropLeftBehind();
        error("scripts are called too often in one frame");
    }
    const double start = now();
    const auto count = [&] {
        called_back_.seconds += now() - start;
        if (called_back_.seconds >= time_limit) dropLeftBehind();
    };
    try {
        // Time already used in this frame shortens the deadline: with a limit of 1 and 0.7 spent,
        // 0.3 seconds remain.
        const Value result = enter(body, called_back_.seconds);
        count();
        return result;
    } catch (const Error&) {
        count();
        throw;
    }
}

void Script::dropLeftBehind() {
    left_behind_.clear();
    called_back_ = {};
    game_print("the functions that scripts left behind hold up the game, and are not called any more");
}

Value Script::enter(const std::function<Value()>& body, double seconds_spent) {
    const bool outermost = !allowance_;
    // A nested call keeps the deadline and allowance of the outer one, so nesting gains no extra
    // time. Setting the hook anew also undoes the count of 1 left by `checkTime`.
    if (outermost) {
        deadline_ = now() + time_limit - seconds_spent;
        allowance_.emplace(memory_limit);
        lua_sethook(
            state_, [](lua_State* state, lua_Debug*) { ScriptValues::script(state).checkTime(); },
            LUA_MASKCOUNT, STEPS_BETWEEN_CHECKS);
    }

    struct Call {
        const std::function<Value()>& body;
        Value result;
    } call{body, {}};
    const int top = lua_gettop(state_);
    lua_pushcfunction(state_, placeInScript);
    lua_pushcfunction(state_, [](lua_State* state) {
        return ScriptValues::guard(state, [&] {
            auto& call = *static_cast<Call*>(lua_touserdata(state, 1));
            call.result = call.body();
            return 0;
        });
    });
    // A C function for Lua can't capture anything, so the body and the place for its result travel
    // as a pointer.
    lua_pushlightuserdata(state_, &call);
    const bool failed = lua_pcall(state_, 1, 0, top + 1) != LUA_OK;
    // Copied before `lua_settop` drops the original from the stack.
    const std::string message =
        failed && lua_type(state_, -1) == LUA_TSTRING ? lua_tostring(state_, -1) : "the script failed";
    lua_settop(state_, top);
    // Must precede the error, or the next run would count as nested.
    if (outermost) allowance_.reset();
    if (failed) error(message);
    return call.result;
}

void Script::charge(size_t bytes) {
    if (!allowance_) return;
    allowance_->check(); // a script may have caught the error
    Allowance::spend(bytes);
}

// Once the time is up, every further step fails, so that a script can't catch the error and go on.
void Script::checkTime() {
    if (now() < deadline_) return;
    lua_sethook(state_, lua_gethook(state_), LUA_MASKCOUNT, 1);
    ScriptValues::pushFailure(state_, "the script takes too long");
    lua_error(state_);
}

}
