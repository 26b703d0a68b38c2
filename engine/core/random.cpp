#include "engine/core/random.h"

#include <random>

namespace Random {
namespace {
std::mt19937_64& Generator() {
    static std::mt19937_64 generator{std::random_device{}()};
    return generator;
}
}

void Seed(uint64_t seed) { Generator().seed(seed); }

int Range(int min, int max) {
    if (max <= min) return min;
    const uint64_t count = uint64_t(int64_t(max) - min);
    return int(min + int64_t(Generator()() % count));
}

float Range(float min, float max) { return min + (max - min) * Value(); }

float Value() { return float(double(Generator()() >> 32) / 4294967295.0); }
}
