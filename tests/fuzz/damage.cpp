#include "tests/fuzz/damage.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr size_t Longest = 100'000; // in bytes; damaged texts stop growing there

/// Values that parsers may not expect, separated by spaces.
constexpr std::string_view OddValues =
    "0 -1 1 -0 0.5 255 65536 2147483647 2147483648 -2147483648 4294967295 9223372036854775807 -9223372036854775808 99999999999999999999 "
    "1e9 -1e9 1e30 -1e30 1e300 1e-45 nan inf -inf NaN INF null true [] {}  \"\" \"x\" \"\\u0000\" 9999-12-31T23:59:59";
/// Constructs that can be nested.
constexpr struct {
    std::string_view begin, middle, end;
} Nests[] = {{"[", "", "]"}, {"{\"a\":", "1", "}"}, {"<object>", "", "</object>"}, {"<a>", "", "</a>"}, {"<size=9>", "x", "</size>"}};

bool IsWord(char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '.' || c == '-' || c == '+';
}
bool Parts(char c) { return c == ',' || c == '\n' || c == ';' || c == '>'; }

struct Span {
    size_t begin, length;
};
/// The word at a position, or the next one; empty if there is none.
Span WordAt(const std::string& text, size_t at) {
    while (at < text.size() && !IsWord(text[at])) ++at;
    size_t begin = at;
    while (begin > 0 && IsWord(text[begin - 1])) --begin;
    while (at < text.size() && IsWord(text[at])) ++at;
    return {begin, at - begin};
}
/// The text between two separators, including the second one.
Span PartAt(const std::string& text, size_t at) {
    size_t begin = at;
    while (begin > 0 && !Parts(text[begin - 1])) --begin;
    while (at < text.size() && !Parts(text[at])) ++at;
    return {begin, std::min(at + 1, text.size()) - begin};
}
}

size_t Damage::Draw(size_t count) {
    _state += 0x9E3779B97F4A7C15ull; // so that neighboring seeds give unrelated numbers
    uint64_t mixed = (_state ^ _state >> 30) * 0xBF58476D1CE4E5B9ull;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBull;
    return size_t((mixed ^ mixed >> 31) % count);
}

std::string Damage::operator()(std::string text) {
    do Once(text);
    while (Draw(2) == 0);
    return text;
}

void Damage::Once(std::string& text) {
    const size_t at = Draw(text.size() + 1);
    switch (Draw(8)) {
    case 0:
    case 1: return Bytes(text, at);
    case 2:
    case 3:
    case 4: return Word(text, at);
    case 5:
    case 6: return Part(text, at);
    default: return Repeat(text, at);
    }
}

void Damage::Bytes(std::string& text, size_t at) {
    const size_t rest = text.size() - at;
    switch (Draw(5)) {
    case 0:
        if (rest > 0) text[at] = char(text[at] ^ (1 << Draw(8)));
        break;
    case 1: text.resize(at); break;
    case 2: text.erase(at, Draw(200)); break;
    case 3: std::fill_n(text.begin() + std::ptrdiff_t(at), std::min(rest, Draw(512)), '\0'); break;
    case 4: text.insert(at, 1 + Draw(4), char(Draw(256))); break;
    }
}

/// Replaces a word with an odd value or with another word of the text.
void Damage::Word(std::string& text, size_t at) {
    const Span old = WordAt(text, at);
    const size_t odd = OddValues.rfind(' ', Draw(OddValues.size())) + 1;
    std::string value(OddValues.substr(odd, OddValues.find(' ', odd) - odd));
    if (Draw(3) == 0) {
        const Span other = WordAt(text, Draw(text.size() + 1));
        value = text.substr(other.begin, other.length);
    }
    text.replace(old.begin, old.length, value);
}

/// Deletes, duplicates or moves a line, member or element.
void Damage::Part(std::string& text, size_t at) {
    const Span part = PartAt(text, at);
    const std::string copy = text.substr(part.begin, part.length);
    if (Draw(2) == 0) text.erase(part.begin, part.length);
    if (Draw(3) > 0 && text.size() < Longest) text.insert(PartAt(text, Draw(text.size() + 1)).begin, copy);
}

/// Inserts a piece many times in a row, or many nested pairs of brackets or tags.
void Damage::Repeat(std::string& text, size_t at) {
    auto [begin, middle, end] = Nests[Draw(std::size(Nests))];
    const std::string piece = text.substr(at, 1 + Draw(30));
    if (Draw(2) == 0) begin = piece, middle = end = "";
    const size_t length = begin.size() + end.size(), most = text.size() < Longest && length > 0 ? (Longest - text.size()) / length : 0;
    const size_t count = std::min(most, size_t(1) << Draw(Draw(100) == 0 ? 17 : 8)); // long repetitions are slow, so they're rare
    const bool closes = Draw(4) > 0;
    std::string repeated;
    repeated.reserve(count * length + middle.size());
    for (size_t i = 0; i < count; ++i) repeated += begin;
    repeated += middle;
    for (size_t i = 0; closes && i < count; ++i) repeated += end;
    text.insert(at, repeated);
}
