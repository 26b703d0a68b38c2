#include "engine/core/spare_memory.h"

#include <iterator>
#include <new>
#include <utility>

namespace SpareMemory {
namespace {
struct Piece {
    Piece* next;
};
constexpr size_t Step = 64;

size_t Rounded(size_t size) { return (size + Step - 1) / Step * Step; }

/// Null for large ones.
Piece** ListOf([[maybe_unused]] size_t size) {
#ifdef __SANITIZE_ADDRESS__
    return nullptr; // else it couldn't tell who uses what is gone
#else
    thread_local constinit Piece* lists[32] = {}; // without a destructor, since some of it is given back when the program ends
    const size_t place = Rounded(size) / Step;
    return place < std::size(lists) ? &lists[place] : nullptr;
#endif
}
}

void* Take(size_t size) {
    Piece** list = ListOf(size);
    if (!list || !*list) return ::operator new(Rounded(size));
    return std::exchange(*list, (*list)->next);
}

void Put(void* memory, size_t size) {
    Piece** list = ListOf(size);
    if (!list) return ::operator delete(memory);
    *list = new (memory) Piece{*list};
}
}
