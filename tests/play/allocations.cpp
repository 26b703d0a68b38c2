#include "tests/play/allocations.h"

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__) || !defined(__GLIBC__)
size_t Allocations() { return 0; }
#else
namespace {
thread_local size_t count;
}

size_t Allocations() { return count; }

// Replaces the allocation functions of the whole process with ones that count. They call the C library's functions by their internal
// names.
extern "C" {
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t number, size_t size);
void* __libc_realloc(void* memory, size_t size);

void* malloc(size_t size) {
    ++count;
    return __libc_malloc(size);
}
void* calloc(size_t number, size_t size) {
    ++count;
    return __libc_calloc(number, size);
}
void* realloc(void* memory, size_t size) {
    ++count;
    return __libc_realloc(memory, size);
}
}
#endif
