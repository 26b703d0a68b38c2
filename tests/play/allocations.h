#pragma once

#include <cstddef>

/// Returns how often this thread has allocated memory, in any way. Other threads don't count. Always 0 under the sanitizers, which
/// replace the allocation functions themselves.
size_t Allocations();
