#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Damages texts as disks, networks and careless editing do: flipped bits, missing ends, absurd numbers, values of the wrong type,
/// duplicate or missing members, extreme nesting. The same seed gives the same damage.
class Damage {
public:
    explicit Damage(uint64_t seed) : _state(seed) {}

    /// Returns a copy that is damaged in one or more places.
    std::string operator()(std::string text);
    /// Returns a random number from 0 to `count` - 1. `count` must not be 0.
    size_t Draw(size_t count);

private:
    void Once(std::string& text);
    void Bytes(std::string& text, size_t at);
    void Word(std::string& text, size_t at);
    void Part(std::string& text, size_t at);
    void Repeat(std::string& text, size_t at);

    uint64_t _state;
};
