/*
 * Builds the table of language functions that scripts may use and moves faults found in it to the
 * script's own line. openScriptLibrary opens four of Lua's standard libraries, then runs the
 * embedded Lua chunk, which picks from them, rewrites the list functions, wraps the pattern
 * searches and leaves its table on the stack for ScriptValues::open. The wrapped searches go
 * through checkPattern first, which estimates their cost and refuses those that could run too
 * long. placeInScript works on error texts afterwards and knows the chunk by its name, "library".
 */
#include "gm/scripting/script_library.h"

#include "gm/scripting/script_values.h"
#include "value/error.h"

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
    table.sort(items, before or function(one, other) return one < other end)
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
    string[name] = function(text, pattern, third, ...)
        checkPattern(text, pattern, name == "find" and ...)
        if name == "gsub" and type(third) == "function" then
            local replace = third
            third = function(...) return (replace(...)) end
        end
        return search(text, pattern, third, ...)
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
/// it off. So the number of steps is limited beforehand. A repeat at the end of the pattern costs nothing:
/// whatever it takes fits.
double mostSteps(double length, std::string_view pattern) {
    double ways = 1;
    int repeats = 0;
    for (size_t position = 0; position < pattern.size(); ++position) {
        const char character = pattern[position];
        const bool is_repeat = std::string_view("*+-?").find(character) != std::string_view::npos;
        if (character == '%') { // "%b()" and "%1" look through the text themselves
            const char kind = ++position < pattern.size() ? pattern[position] : ' ';
            if (kind == 'b' || (kind >= '0' && kind <= '9')) ways *= 1 + length;
            if (kind == 'b') position += 2;
        } else if (character == '[') {
            // Skips a whole set, so that the "-" in "[a-z]" is not counted as a repeat. A "%"
            // takes the next character with it, so an escaped "]" does not end the set.
            do position += pattern[position] == '%' ? 2 : 1;
            while (position < pattern.size() && pattern[position] != ']');
        } else if (is_repeat && pattern.find_first_not_of(')', position + 1) != std::string_view::npos) {
            // Repeats share one text, so each further one has fewer ways left: the second counts
            // half the length, the third a third. For "a*b*c" and 1000 bytes that gives 1001 * 501
            // ways, and with the factors below about 2.5e9 steps, which is refused. For "a*b*" the
            // last repeat is free and about 4e6 steps pass.
            ways *= 1 + length / ++repeats;
        }
    }
    // A search may begin at each byte of the text, hence the factor of the length.
    return length * ways * static_cast<double>(pattern.size());
}

/// Takes the text, the pattern, and whether the pattern is to be found as it stands.
int checkPattern(lua_State* state) {
    constexpr double MOST = 1e9;
    size_t length, size;
    luaL_checklstring(state, 1, &length);
    const char* pattern = luaL_checklstring(state, 2, &size);
    // A plain find has no repeats, so its cost is at most the text times the pattern. The wrapper
    // passes a third argument only for find.
    const double steps = lua_toboolean(state, 3) ? static_cast<double>(length) * static_cast<double>(size)
                                                 : mostSteps(static_cast<double>(length), {pattern, size});
    if (steps <= MOST) return 0;
    // The exception must not leave a C function that Lua called, so guard turns it into an error
    // of the script.
    return ScriptValues::guard(state, [&]() -> int {
        error("the pattern repeats too much for a text of " + std::to_string(length) + " bytes");
    });
}

}

int placeInScript(lua_State* state) {
    if (lua_type(state, 1) != LUA_TSTRING) return 1;
    const std::string_view text = lua_tostring(state, 1);
    constexpr std::string_view PLACE = "library:", BEHIND_LINE = ": ";
    const size_t start = text.starts_with(PLACE) ? text.find(BEHIND_LINE) : std::string_view::npos;
    if (start == std::string_view::npos) return 1;
    ScriptValues::pushFailure(state, text.substr(start + BEHIND_LINE.size()));
    return 1;
}

void openScriptLibrary(lua_State* state) {
    luaL_requiref(state, "_G", luaopen_base, 1);
    luaL_requiref(state, "string", luaopen_string, 1);
    luaL_requiref(state, "table", luaopen_table, 1);
    luaL_requiref(state, "math", luaopen_math, 1);
    // Each luaL_requiref leaves its module on the stack; the chunk finds them as globals instead.
    lua_pop(state, 4);
    // The "=" makes Lua use the name as it stands, which is what placeInScript compares with.
    if (luaL_loadbuffer(state, LIBRARY, sizeof LIBRARY - 1, "=library") != LUA_OK) lua_error(state);
    // Handed over as an argument, so the check stays a local of the chunk and scripts find no name
    // for it.
    lua_pushcfunction(state, checkPattern);
    lua_call(state, 1, 1);
}

}
