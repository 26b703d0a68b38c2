#pragma once

#include <cstddef>

/// Memory for small things that are made and dropped all the time: each thread keeps the pieces for the next of their size.
namespace SpareMemory {
void* Take(size_t size);
void Put(void* memory, size_t size);
}

/// The same for containers and shared pointers.
template<class T> struct SpareAllocator {
    using value_type = T;
    SpareAllocator() = default;
    template<class U> SpareAllocator(const SpareAllocator<U>&) {}
    T* allocate(size_t count) { return static_cast<T*>(SpareMemory::Take(count * sizeof(T))); }
    void deallocate(T* memory, size_t count) { SpareMemory::Put(memory, count * sizeof(T)); }
    bool operator==(const SpareAllocator&) const { return true; }
};
