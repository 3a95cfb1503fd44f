/*
 * Builds the table of standard functions that scripts may use. `openScriptLibrary` opens four Lua
 * libraries and runs the `LIBRARY` chunk, which picks the allowed functions and rewrites the list
 * functions. It changes `string` in place, because method calls on texts such as `text:find` look
 * there as well. The search functions first pass through `checkPattern`.
 */
#include "gm/script_library.h"

#include <algorithm>
#include <cstring>
#include <lua.hpp>

namespace quest {

namespace {

/// The language's list functions see only a script's own tables, so they work on a copy.
constexpr char LIBRARY[] = R"(
local checkPattern = ...
local library = {string = string, table = {}, math = math}
for name in ("assert error pairs pcall select tonumber tostring type"):gmatch("%a+") do library[name] = _G[name] end

function library.ipairs(list)
    return function(list, position)
        position = position + 1
        local item = list[position]
        if item ~= nil then return position, item end
    end, list, 0
end

local function copy(list)
    local items = {}
    for position, item in library.ipairs(list) do items[position] = item end
    return items
end

function library.table.concat(list, ...) return table.concat(copy(list), ...) end
function library.table.unpack(list, ...) return table.unpack(copy(list), ...) end
function library.table.sort(list, before)
    local items = copy(list)
    table.sort(items, before)
    for position, item in ipairs(items) do list[position] = item end
end
function library.table.insert(list, position, item)
    if item == nil then position, item = #list + 1, position end
    for last = #list, position, -1 do list[last + 1] = list[last] end
    list[position] = item
end
function library.table.remove(list, position)
    position = position or #list
    local item = list[position]
    for next = position, #list do list[next] = list[next + 1] end
    return item
end

string.dump = nil
for _, name in ipairs({"find", "match", "gmatch", "gsub"}) do
    local search = string[name]
    string[name] = function(text, pattern, ...)
        checkPattern(text, pattern)
        return search(text, pattern, ...)
    end
end
local rep = string.rep
function string.rep(text, count, separator)
    if text == "" and (separator or "") == "" then return "" end
    return rep(text, count, separator)
end

return library
)";

/// A search tries every way to share out the text among the repeats of its pattern, and nothing can break
/// it off. So the number of ways is limited beforehand.
int checkPattern(lua_State* state) {
    size_t length, size;
    luaL_checklstring(state, 1, &length);
    const char* pattern = luaL_checklstring(state, 2, &size);
    double ways = 1;
    int repeats = 0;
    for (size_t position = 0; position < size; ++position) {
        // An escaped character is no repeat: `%+` counts none, while `%d+` counts one. The hyphen
        // in `[a-z]` does count, which only makes the limit stricter.
        if (pattern[position] == '%')
            ++position;
        else if (std::strchr("*+-?", pattern[position]))
            ways *= 1 + static_cast<double>(length) / ++repeats;
    }
    constexpr double MOST = 1e8;
    // With 1000 bytes, one repeat gives 1001 ways, about 1e6 in total, and passes. Two give 1001 *
    // 501, about 5e8 in total, and are refused.
    if (ways * static_cast<double>(length) > MOST)
        return luaL_error(state, "the pattern repeats too much for a text of %d bytes",
                          static_cast<int>(length));
    return 0;
}

}

void openScriptLibrary(lua_State* state) {
    luaL_requiref(state, "_G", luaopen_base, 1);
    luaL_requiref(state, "string", luaopen_string, 1);
    luaL_requiref(state, "table", luaopen_table, 1);
    luaL_requiref(state, "math", luaopen_math, 1);
    // Each `luaL_requiref` sets a global, which the chunk needs, and also leaves a copy on the
    // stack.
    lua_pop(state, 4);
    // Raises a Lua error, so the caller must be in a protected call.
    if (luaL_loadstring(state, LIBRARY) != LUA_OK) lua_error(state);
    lua_pushcfunction(state, checkPattern);
    // Passes `checkPattern` in as the chunk's argument and leaves the finished table on the stack.
    lua_call(state, 1, 1);
}

}
