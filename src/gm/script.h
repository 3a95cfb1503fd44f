#pragma once

#include "core/game.h"

struct lua_State;

namespace quest {

/// Runs the code that game masters type. A script sees the global table as its own: what it reads, calls
/// and changes there is the thing itself. Beside it there are only texts, lists and arithmetic: no files,
/// no processes, no network and no way to load other code.
class Script : public Object {
public:
    /// What errors call the code, before its line.
    static constexpr std::string_view NAME = "gm";

    Script();
    ~Script() override;

    /// Runs code and answers what it returns. A fault in it raises an error that names the line.
    Value run(std::string_view code);
    /// Takes a bare expression too, and answers its value.
    Value evaluate(std::string_view code);

    /// Frees what no script needs any more; answers how many bytes are left in use.
    size_t collectGarbage();

    /// Asked before a function that a script left behind is called; when it refuses, nothing happens.
    std::function<bool()> allowed;
    /// After so many seconds a run ends with an error. A function that a script left behind and that takes
    /// so long is not called again.
    double time_limit = 1;
    /// How many bytes scripts may keep, and how many one run may hand over to the global table.
    size_t memory_limit = 64 << 20;

private:
    friend struct ScriptValues;

    /// Runs the body under the limits; a fault of the script in it becomes an error.
    Value enter(const std::function<Value()>& body);
    /// Compiles code, or leaves what is wrong with it on the stack.
    bool load(std::string_view code);
    /// Calls the code that was compiled last, with the global table as its own.
    Value call();
    /// Counts what a run hands over.
    void charge(size_t bytes);
    bool isTimeUp() const;
    void checkTime();

    lua_State* state_;
    size_t used_ = 0;
    size_t handed_over_ = 0;
    double deadline_ = 0;
    bool running_ = false;
};

}
