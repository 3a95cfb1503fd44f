#pragma once

struct lua_State;

namespace quest {

/// Leaves on the stack what the scripting language itself offers to scripts: the parts that reach nothing
/// outside the interpreter and end in good time.
void openScriptLibrary(lua_State* state);

/// Handles the error on the stack: a fault found in the library is one of the line that called it.
int placeInScript(lua_State* state);

}
