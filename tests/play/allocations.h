#pragma once

#include <cstddef>

/// How often memory was asked for since the program started, in whatever way. Always 0 under the sanitizers, which do that
/// themselves.
size_t Allocations();
