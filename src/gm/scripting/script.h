#pragma once

#include "core/game.h"
#include "value/allowance.h"

#include <optional>
#include <unordered_set>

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
    /// After so many seconds a run ends with an error.
    double time_limit = 1;
    /// The functions that scripts left behind share one such time and so many calls a frame. Past either,
    /// none of them is called any more until a script hands it over anew.
    size_t calls_a_frame = 10'000;
    /// How many bytes scripts may keep, and how many one run may hand over or have made for it.
    size_t memory_limit = 64 << 20;

private:
    friend struct ScriptValues;

    /// Runs the body under the limits; a fault of the script in it becomes an error.
    Value enter(const std::function<Value()>& body, double seconds_spent = 0);
    /// The same for a body that calls a function that was left behind.
    Value callBack(const Function* function, const std::function<Value()>& body);
    void dropLeftBehind();
    /// Compiles code, or leaves what is wrong with it on the stack.
    bool load(std::string_view code);
    /// Calls the code that was compiled last, with the global table as its own.
    Value call();
    /// Counts what a run hands over.
    void charge(size_t bytes);

    void checkTime();

    lua_State* state_;
    size_t used_ = 0;
    std::optional<Allowance> allowance_; // while a script runs
    double deadline_ = 0;

    std::unordered_set<const Function*> left_behind_;
    struct {
        uint64_t frame = 0;
        size_t calls = 0;
        double seconds = 0;
    } called_back_;
};

}
