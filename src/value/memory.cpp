/*
 * Serves blocks of up to 512 bytes from free lists kept per thread, one for each multiple of 8,
 * and larger ones from operator new. An empty list is helped out by cutting a piece off the
 * current chunk. Both functions find the list from the size alone, so a wrong size on freeing
 * would put the block among those of another length.
 */
#include "value/memory.h"

#include <new>
#include <utility>

namespace quest {

#ifdef __SANITIZE_ADDRESS__

// The sanitizer finds a use after free only in memory of its own.
void* allocateSmall(size_t size) {
    return ::operator new(size);
}
void freeSmall(void* memory, size_t) noexcept {
    ::operator delete(memory);
}

#else

namespace {

constexpr size_t STEP = 8;
constexpr size_t LARGEST = 512;
constexpr size_t CHUNK = 64 * 1024;

// Lies in the freed block itself; even the smallest, of 8 bytes, holds the pointer.
struct Free {
    Free* next;
};

// Constant-initialised, so that they serve whatever runs before or after main.
thread_local constinit Free* free_blocks[LARGEST / STEP + 1] = {};
thread_local constinit char* fresh = nullptr;
thread_local constinit size_t fresh_size = 0;

void* allocateFresh(size_t size) {
    if (fresh_size < size) {
        fresh = static_cast<char*>(::operator new(CHUNK));
        fresh_size = CHUNK;
    }
    fresh_size -= size;
    return std::exchange(fresh, fresh + size);
}

}

void* allocateSmall(size_t size) {
    if (size > LARGEST) return ::operator new(size);
    // Rounds up: 20 bytes make 3 steps, a block of 24.
    const size_t steps = (size + STEP - 1) / STEP;
    Free*& first = free_blocks[steps];
    if (!first) return allocateFresh(steps * STEP);
    return std::exchange(first, first->next);
}

void freeSmall(void* memory, size_t size) noexcept {
    if (size > LARGEST) return ::operator delete(memory);
    Free*& first = free_blocks[(size + STEP - 1) / STEP];
    first = new (memory) Free{first};
}

#endif

}
