#pragma once

#include <cstddef>

/// How often this thread has asked for memory, in whatever way: others may have their own reasons. Always 0 under the
/// sanitizers, which do that themselves.
size_t Allocations();
