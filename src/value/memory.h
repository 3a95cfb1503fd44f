#pragma once

#include <cstddef>
#include <vector>

namespace quest {

/// Memory for the many small things that data is made of. A block carries no header, and one that is freed
/// serves the next of its size. The caller names the same size for both.
void* allocateSmall(size_t size);
void freeSmall(void* memory, size_t size) noexcept;

template<class T>
struct SmallAllocator {
    using value_type = T;

    SmallAllocator() = default;
    template<class U>
    SmallAllocator(const SmallAllocator<U>&) {}

    T* allocate(size_t count) { return static_cast<T*>(allocateSmall(count * sizeof(T))); }
    void deallocate(T* memory, size_t count) noexcept { freeSmall(memory, count * sizeof(T)); }
    template<class U>
    bool operator==(const SmallAllocator<U>&) const {
        return true;
    }
};

template<class T>
using SmallVector = std::vector<T, SmallAllocator<T>>;

}
