/*
 * Carries values across the border between Lua and C++ so that both sides keep working on the same
 * thing. push gives a script a face: an empty table with a metatable, or a closure, that holds the
 * C++ value in a box. read goes the other way: it unwraps faces, moves a script's own table into a
 * shared one and wraps a script's function in an Exported. Two tables in the registry keep
 * identity: faces finds the face of an address, and exported links script functions with their C++
 * counterparts in both directions. open must have run before any of this is used.
 */
#include "gm/scripting/script_values.h"

#include "gm/inspectors/variable_list.h"
#include "value/error.h"

namespace quest {

namespace {

constexpr int DEEPEST = 100;
constexpr size_t ENTRY = 64;      // what a new entry of a table takes at most, in bytes
constexpr size_t CALLBACK = 2048; // the same for a function, with the timer or action that waits to call it

// Their addresses are keys of the interpreter: the thing behind a face, what faces are made with, the faces
// that are in use, and the functions of scripts that C++ holds.
char box, box_type, face_type, faces, exported;

void pushRegistered(lua_State* state, const void* key) {
    lua_rawgetp(state, LUA_REGISTRYINDEX, key);
}

// Copies the value into memory that Lua owns. The metatable makes the collector call freeBox, so
// the copy is destroyed together with the face that holds it.
void pushBox(lua_State* state, const Value& value) {
    new (lua_newuserdata(state, sizeof(Value))) Value(value);
    pushRegistered(state, &box_type);
    lua_setmetatable(state, -2);
}

const Value& boxed(lua_State* state, int index) {
    return *static_cast<const Value*>(lua_touserdata(state, index));
}

// Runs only the destructor, because Lua releases the memory of the userdata itself.
int freeBox(lua_State* state) {
    boxed(state, 1).~Value();
    return 0;
}

// Stands behind each function face; the box with the function to call is its first upvalue. It
// answers exactly one value, which is nil when the function returns nothing.
int callFunction(lua_State* state) {
    return ScriptValues::guard(state, [&] {
        ScriptValues::charge(state, 0);
        std::vector<Value> arguments;
        // The top of the stack is asked anew in each round, so read has to leave the stack as it
        // found it.
        for (int index = 1; index <= lua_gettop(state); ++index)
            arguments.push_back(ScriptValues::read(state, index));
        ScriptValues::push(state,
                           boxed(state, lua_upvalueindex(1)).call(Args(arguments.data(), arguments.size())));
        return 1;
    });
}

/// What the face at the index stands for; null where there is none, as for a table of the script's own.
const Value* behind(lua_State* state, int index) {
    // A function face is known by its C function, a table face by its entry under the address of
    // box. The entry is read raw, since a normal read would end in readMember, which calls this
    // function again.
    if (lua_tocfunction(state, index) == callFunction)
        lua_getupvalue(state, index, 1);
    else if (lua_istable(state, index))
        lua_rawgetp(state, index, &box);
    else
        return nullptr;
    // A missing entry is nil, for which this gives null. The pointer stays good after the pop, as
    // the face still holds the box, but not longer than the face lives.
    const void* value = lua_touserdata(state, -1);
    lua_pop(state, 1);
    return static_cast<const Value*>(value);
}

// Raises a C++ exception, so it may be called only inside a guard.
Value self(lua_State* state) {
    const Value* value = behind(state, 1);
    if (!value || value->isNothing()) error("the object is gone");
    return *value;
}

/// A name that the global table lacks may be one of the language.
int readMember(lua_State* state) {
    return ScriptValues::guard(state, [&] {
        const Value owner = self(state);
        ScriptValues::push(state, owner[ScriptValues::read(state, 2)]);
        // Only the global table falls back to the language, and only for names it lacks: a global
        // called "math" would hide the library of that name. The library table is the upvalue that
        // open bound to this function.
        if (!lua_isnil(state, -1) || owner.object() != &Game::current().names) return 1;
        lua_pushvalue(state, 2);
        lua_rawget(state, lua_upvalueindex(1));
        return 1;
    });
}

int writeMember(lua_State* state) {
    return ScriptValues::guard(state, [&] {
        const Value owner = self(state);
        const Value key = ScriptValues::read(state, 2);
        const Value value = ScriptValues::read(state, 3);
        // Charged before the assignment, so that an error raised here leaves the owner unchanged.
        ScriptValues::charge(state, ENTRY);
        assign(owner, key, value);
        return 0;
    });
}

int countItems(lua_State* state) {
    return ScriptValues::guard(state, [&] {
        const Value owner = self(state);
        // Objects have no length; only shared tables do.
        if (!owner.table()) error("attempt to get the length of an object");
        lua_pushnumber(state, static_cast<lua_Number>(owner.table()->length()));
        return 1;
    });
}

/// The keys as a list, so that a walk may change what it walks.
int listKeys(lua_State* state) {
    return ScriptValues::guard(state, [&] {
        const Value owner = self(state);
        lua_newtable(state);
        int position = 0;
        eachEntry(owner, [&](const Value& key, const Value&) {
            ScriptValues::push(state, key);
            lua_rawseti(state, -2, ++position);
        });
        return 1;
    });
}

/// The function that goes through any table or object in the order of its keys.
constexpr char WALK[] = R"(
local keysOf = ...
return function(owner)
    local keys, position = keysOf(owner), 0
    return function()
        while true do
            position = position + 1
            local key = keys[position]
            if key == nil then return nil end
            local value = owner[key]
            if value ~= nil then return key, value end
        end
    end
end
)";

}

/// The function of a script that C++ holds: the script must not lose it before C++ does.
class ScriptValues::Exported : public Counted<Exported> {
public:
    // The C++ function owns this object through its closure, so the two end together. Until then
    // the registry keeps the script's function from being collected.
    explicit Exported(Script& script) : script_(&script) {}
    ~Exported() {
        if (!script_) return;
        script_->left_behind_.erase(key_);
        lua_State* state = script_->state_;
        // The last reference may go away in the middle of other work on this stack, so its height
        // is restored at the end.
        const int top = lua_gettop(state);
        pushRegistered(state, &exported);
        lua_rawgetp(state, -1, key_);
        // Without an entry there is nothing to remove, and nil as a key would raise an error in
        // lua_rawset.
        if (!lua_isnil(state, -1)) {
            lua_pushnil(state);
            lua_rawset(state, -3);
            lua_pushnil(state);
            lua_rawsetp(state, -2, key_);
        }
        lua_settop(state, top);
    }

    /// Enters the script's function at the index under the one of C++, and the other way round.
    void enter(lua_State* state, int index, const Function* function) {
        key_ = function;
        script_->left_behind_.insert(function);
        pushRegistered(state, &exported);
        lua_pushvalue(state, index);
        lua_rawsetp(state, -2, key_);
        lua_pushvalue(state, index);
        // A bare address, which does not keep the C++ function alive. The destructor removes it
        // before it can point to something that is gone.
        lua_pushlightuserdata(state, const_cast<Function*>(function));
        lua_rawset(state, -3);
        lua_pop(state, 1);
    }

    Value call(Args arguments) {
        if (!script_) return {};
        // callBack puts the call under the limits for functions left behind. The script's function
        // is looked up inside it, by the same key that enter used.
        return script_->callBack(key_, [&] {
            lua_State* state = script_->state_;
            // Two more than the arguments: one slot for the table of exported functions and one
            // for the function.
            luaL_checkstack(state, static_cast<int>(arguments.size()) + 2, "too many arguments");
            pushRegistered(state, &exported);
            lua_rawgetp(state, -1, key_);
            for (const Value& argument : arguments) push(state, argument);
            lua_call(state, static_cast<int>(arguments.size()), 1);
            return read(state, -1);
        });
    }

private:
    Handle<Script> script_;
    // Only an address: a counted reference back to the function would form a ring in which neither
    // is ever freed.
    const Function* key_ = nullptr;
};

void ScriptValues::open(lua_State* state) {
    const auto enter = [&](const void* key, const char* weak) {
        lua_newtable(state);
        if (weak) {
            lua_newtable(state);
            lua_pushstring(state, weak);
            lua_setfield(state, -2, "__mode");
            lua_setmetatable(state, -2);
        }
        lua_rawsetp(state, LUA_REGISTRYINDEX, key);
    };
    // Weak values let the collector take a face that no script uses any more, and with it the box
    // and its value.
    enter(&faces, "v");
    // Strong on purpose of the lookup: C++ may hold the only other trace of such a function, so
    // entries leave through the destructor of Exported.
    enter(&exported, nullptr);

    lua_newtable(state);
    lua_pushcfunction(state, freeBox);
    lua_setfield(state, -2, "__gc");
    lua_rawsetp(state, LUA_REGISTRYINDEX, &box_type);

    lua_newtable(state);
    // The library table lies just below the new metatable; readMember gets it as its upvalue, and
    // the last pop takes it off.
    lua_pushvalue(state, -2);
    lua_pushcclosure(state, readMember, 1);
    lua_setfield(state, -2, "__index");
    lua_pushcfunction(state, writeMember);
    lua_setfield(state, -2, "__newindex");
    lua_pushcfunction(state, countItems);
    lua_setfield(state, -2, "__len");
    if (luaL_loadstring(state, WALK) != LUA_OK) lua_error(state);
    lua_pushcfunction(state, listKeys);
    // Runs the chunk with listKeys as its argument; what it returns is the function for "__pairs".
    lua_call(state, 1, 1);
    lua_setfield(state, -2, "__pairs");
    lua_rawsetp(state, LUA_REGISTRYINDEX, &face_type);
    lua_pop(state, 1);
}

// Climbs from the innermost call to the first level that belongs to the script, so "the object is
// gone" becomes "gm:3: the object is gone". If no level does, luaL_where adds an empty text. A
// message that already begins with "gm:" keeps its place and gets no second one.
void ScriptValues::pushFailure(lua_State* state, std::string_view text) {
    lua_Debug place;
    int level = 0;
    while (lua_getstack(state, level, &place) && lua_getinfo(state, "S", &place) &&
           place.short_src != Script::NAME)
        ++level;
    if (text.starts_with(std::string(Script::NAME) + ":"))
        lua_pushliteral(state, "");
    else
        luaL_where(state, level);
    lua_pushlstring(state, text.data(), text.size());
    lua_concat(state, 2);
}

void ScriptValues::push(lua_State* state, const Value& value) {
    luaL_checkstack(state, 5, "too many values");
    const void* identity = value.object();
    switch (value.type()) {
    case Value::Type::NOTHING:
        return lua_pushnil(state);
    case Value::Type::BOOLEAN:
        return lua_pushboolean(state, value.boolean());
    case Value::Type::NUMBER:
        return lua_pushnumber(state, value.number());
    case Value::Type::TEXT:
        return void(lua_pushlstring(state, value.text().data(), value.text().size()));
    case Value::Type::TABLE:
        identity = value.table();
        break;
    case Value::Type::OBJECT:
        break;
    case Value::Type::FUNCTION:
        identity = value.function();
        // A function that came from a script goes back as itself and not as a wrapped one, so the
        // script can compare it with its own.
        pushRegistered(state, &exported);
        lua_rawgetp(state, -1, identity);
        lua_remove(state, -2);
        if (!lua_isnil(state, -1)) return;
        lua_pop(state, 1);
    }

    pushRegistered(state, &faces);
    lua_rawgetp(state, -1, identity);
    // The address alone is not enough: the face counts only if its box equals the value. Otherwise
    // a new face takes over the entry.
    if (const Value* known = behind(state, -1); known && *known == value) return lua_remove(state, -2);
    lua_pop(state, 1);
    if (value.function()) {
        pushBox(state, value);
        lua_pushcclosure(state, callFunction, 1);
    } else {
        lua_newtable(state);
        pushBox(state, value);
        lua_rawsetp(state, -2, &box);
        pushRegistered(state, &face_type);
        lua_setmetatable(state, -2);
    }
    // While a face is in use, pushing the same thing again gives the same face, so comparing faces
    // and using them as keys works in scripts.
    lua_pushvalue(state, -1);
    lua_rawsetp(state, -3, identity);
    lua_remove(state, -2);
}

Value ScriptValues::read(lua_State* state, int index, int depth) {
    luaL_checkstack(state, 5, "too many values");
    // The pushes below would shift an index that counts from the top.
    index = lua_absindex(state, index);
    switch (lua_type(state, index)) {
    case LUA_TBOOLEAN:
        return lua_toboolean(state, index) != 0;
    case LUA_TNUMBER:
        return lua_tonumber(state, index);
    case LUA_TSTRING: {
        size_t size;
        // Reached only for real texts. On a number, lua_tolstring would change the value in place,
        // and a changed key would break the lua_next walk in readTable.
        const char* text = lua_tolstring(state, index, &size);
        charge(state, size);
        return std::string_view(text, size);
    }
    case LUA_TFUNCTION:
        // Charged even if the function turns out to be known already.
        charge(state, CALLBACK);
        break;
    case LUA_TTABLE:
        break;
    default:
        return {};
    }
    if (const Value* known = behind(state, index)) return *known;
    return lua_istable(state, index) ? readTable(state, index, depth) : readFunction(state, index);
}

/// The script's own table turns into a face of a shared one, so that both sides go on with the same.
Value ScriptValues::readTable(lua_State* state, int index, int depth) {
    // The outermost table has depth 0, so 100 tables inside each other pass and the next one
    // raises the error.
    if (depth == DEEPEST) error("a table holds tables more than " + std::to_string(DEEPEST) + " deep");
    const auto table = make<Table>();
    // The box goes in before the entries are read. A table that holds itself, as after t.me = t,
    // is then found by behind and the reading comes to an end.
    pushBox(state, table);
    lua_rawsetp(state, index, &box);
    pushRegistered(state, &face_type);
    lua_setmetatable(state, index);
    pushRegistered(state, &faces);
    lua_pushvalue(state, index);
    // Enters the script's table as the face of the new one, so a later push gives back this very
    // table.
    lua_rawsetp(state, -2, table.get());
    lua_pop(state, 1);

    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1)) {
        // Leaves out the box, which is stored under a light userdata.
        if (lua_islightuserdata(state, -2)) continue;
        charge(state, ENTRY);
        table->set(read(state, -2, depth + 1), read(state, -1, depth + 1));
        // Each entry is removed once it has moved. Lua asks "__index" and "__newindex" only for
        // keys that the table itself lacks, so an entry left here would hide the shared one.
        // Clearing an existing entry is allowed during lua_next.
        lua_pushvalue(state, -2);
        lua_pushnil(state);
        lua_rawset(state, index);
    }
    return table;
}

Value ScriptValues::readFunction(lua_State* state, int index) {
    pushRegistered(state, &exported);
    lua_pushvalue(state, index);
    lua_rawget(state, -2);
    Function* known = static_cast<Function*>(lua_touserdata(state, -1));
    lua_pop(state, 2);
    if (known) {
        // Handing a function over anew makes it callable again after the functions left behind
        // were dropped.
        script(state).left_behind_.insert(known);
        return Ref<Function>(known);
    }

    const auto keep = make<Exported>(script(state));
    const auto function = make<Function>([keep](Args arguments) { return keep->call(arguments); });
    // Comes last because the address of the finished function is the key of both entries.
    keep->enter(state, index, function.get());
    return function;
}

// The interpreter must have been created with the Script as the user data of its allocator; that
// is where it is found again.
Script& ScriptValues::script(lua_State* state) {
    void* script;
    lua_getallocf(state, &script);
    return *static_cast<Script*>(script);
}

}
