#pragma once

#include <cstdint>
#include <string_view>

/// A sum that tells bytes apart, the same on every machine; `sum` goes on from that of what came before. Anybody could forge it:
/// see `Packing::Digest`.
constexpr uint64_t Hash(std::string_view bytes, uint64_t sum = 14695981039346656037ull) {
    for (const char byte : bytes) sum = (sum ^ uint8_t(byte)) * 1099511628211ull;
    return sum;
}
