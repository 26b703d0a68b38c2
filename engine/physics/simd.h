#pragma once

// SSE instructions by their usual names, which SIMDe translates for other processors.
#define SIMDE_ENABLE_NATIVE_ALIASES
#include <simde/x86/sse2.h>
