#include "engine/physics/memory.h"

#include <LinearMath/btAlignedAllocator.h>

#include <array>
#include <bit>
#include <cstddef>
#include <cstdlib>

namespace {
/// In front of each piece; of a free one it leads to the next free one of its size.
struct alignas(std::max_align_t) Head {
    size_t sizeClass; // the piece has 2 to the power of this
    Head* next;
};
std::array<Head*, 64> unused;

void* Take(size_t size) {
    const size_t sizeClass = size_t(std::bit_width(size + sizeof(Head) - 1));
    Head* head = unused[sizeClass];
    if (head) unused[sizeClass] = head->next;
    else head = static_cast<Head*>(std::malloc(size_t(1) << sizeClass));
    if (!head) return nullptr;
    head->sizeClass = sizeClass;
    return head + 1;
}

void GiveBack(void* memory) {
    if (!memory) return;
    Head* head = static_cast<Head*>(memory) - 1;
    head->next = unused[head->sizeClass];
    unused[head->sizeClass] = head;
}
}

void UseMemoryAgain() { btAlignedAllocSetCustom(Take, GiveBack); }
