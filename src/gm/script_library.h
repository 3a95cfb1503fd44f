#pragma once

struct lua_State;

namespace quest {

/// Leaves on the stack what the scripting language itself offers to scripts: the parts that reach nothing
/// outside the interpreter and end in good time.
void openScriptLibrary(lua_State* state);

}
