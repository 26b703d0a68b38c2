#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Damages texts as disks, networks and careless hands do: bits, lost ends, numbers beyond sense, values of another kind,
/// members twice or none, nesting without end. The same seed gives the same damage.
class Damage {
public:
    explicit Damage(uint64_t seed) : _state(seed) {}

    /// A copy with one or a few damaged places.
    std::string operator()(std::string text);
    /// From 0 up to, but without, `count`, which isn't 0.
    size_t Draw(size_t count);

private:
    void Once(std::string& text);
    void Bytes(std::string& text, size_t at);
    void Word(std::string& text, size_t at);
    void Part(std::string& text, size_t at);
    void Repeat(std::string& text, size_t at);

    uint64_t _state;
};
