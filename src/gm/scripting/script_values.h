#pragma once

#include "gm/scripting/script.h"

#include <lua.hpp>

namespace quest {

/// Carries values between scripts and C++. Tables, functions and objects are the same thing on both sides:
/// a script holds a face of them, and a table that a script made becomes shared when it leaves the script.
struct ScriptValues {
    /// Prepares the interpreter; the language's own functions are the table on top of its stack, which is
    /// taken off.
    static void open(lua_State* state);

    static void push(lua_State* state, const Value& value);
    static Value read(lua_State* state, int index, int depth = 0);

    /// Runs C++ code that a script called; what it raises becomes an error of the script, with its line.
    template<class Body>
    static int guard(lua_State* state, Body body) {
        try {
            return body();
        } catch (const std::exception& failure) {
            pushFailure(state, failure.what());
        }
        return lua_error(state);
    }

    /// The text of an error with the line of the script that came to it, unless the text names one.
    static void pushFailure(lua_State* state, std::string_view text);

    static Script& script(lua_State* state);
    /// Counts bytes that a script hands over to C++.
    static void charge(lua_State* state, size_t bytes) { script(state).charge(bytes); }

private:
    class Exported;

    static Value readTable(lua_State* state, int index, int depth);
    static Value readFunction(lua_State* state, int index);
};

}
