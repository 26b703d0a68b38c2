#pragma once

#include <cstdint>
#include <string_view>

/// 64-bit FNV-1a hash, the same on every computer. To hash data in parts, pass the previous result as `hash`. Easy to forge; for a
/// secure hash see `Codec::Digest`.
constexpr uint64_t Hash(std::string_view bytes, uint64_t hash = 14695981039346656037ull) {
    for (const char byte : bytes) hash = (hash ^ uint8_t(byte)) * 1099511628211ull;
    return hash;
}
