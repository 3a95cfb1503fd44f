/*
 * Keeps deep nesting from exhausting the stack. `checkStack` measures how far the present frame
 * lies below the highest one seen on its thread, and `freeInTurn` turns a deep recursion of
 * deletions into a loop over a list. The state is kept per thread.
 */
#include "value/depth.h"

#include "value/error.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace quest {

namespace {

/// Of the usual 8 MB; a call may still walk a deep tree of nodes.
constexpr uintptr_t STACK_FOR_CALLS = 2 << 20;
constexpr size_t DEEPEST_FREED = 100;

struct Waiting {
    const void* thing;
    void (*free)(const void*);
};

thread_local constinit uintptr_t outermost_frame = 0; // stacks grow downwards
thread_local constinit size_t freeing = 0;
thread_local constinit std::vector<Waiting>* waiting = nullptr;

void freeWaiting() {
    while (!waiting->empty()) {
        // Copied and taken off first, since freeing it may add to the list.
        const auto [thing, free] = waiting->back();
        waiting->pop_back();
        free(thing);
    }
    delete waiting;
    waiting = nullptr;
}

}

void checkStack() {
    const auto frame = reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
    // The first check on a thread therefore measures a distance of zero.
    outermost_frame = std::max(outermost_frame, frame);
    if (outermost_frame - frame > STACK_FOR_CALLS) error("calls are nested too deep");
}

void freeInTurn(const void* thing, void (*free)(const void*)) {
    if (freeing == DEEPEST_FREED) {
        if (!waiting) waiting = new std::vector<Waiting>;
        return waiting->push_back({thing, free});
    }
    ++freeing;
    free(thing);
    // `freeing` stays at 1 meanwhile, so deletions started from the list may add to it but never
    // start a second emptying.
    if (freeing == 1 && waiting) freeWaiting();
    --freeing;
}

}
