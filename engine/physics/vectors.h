#pragma once

// Vector instructions by their names on a PC; other processors have their own for them.
#define SIMDE_ENABLE_NATIVE_ALIASES
#include <simde/x86/sse2.h>
