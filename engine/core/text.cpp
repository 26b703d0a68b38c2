#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {
template<class T> std::string Shortest(T value) {
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    return {buffer, end};
}

template<class T> std::optional<T> Parse(std::string_view text) {
    text = Trim(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::is_floating_point_v<T>)
        if (!std::isfinite(value)) return std::nullopt; // from_chars also accepts "nan" and "inf"
    return value;
}
}

std::string ToText(float value) { return Shortest(value); }
std::string ToText(double value) { return Shortest(value); }
std::string ToText(int64_t value) { return Shortest(value); }

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> ParseLong(std::string_view text) { return Parse<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return Parse<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return Parse<double>(text); }

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (text == "true" || text == "1") return true;
    if (text == "false" || text == "0") return false;
    return std::nullopt;
}

std::string_view Trim(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

std::string_view TakeBefore(std::string_view& text, char separator) {
    const std::string_view part = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return part;
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return lower;
}

uint32_t TakeCharacter(std::string_view& text) {
    const auto first = uint8_t(text[0]);
    const size_t length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    uint32_t codepoint = length == 1 ? first : first & (0x7Fu >> length);
    size_t read = 1;
    for (; read < length && read < text.size() && (uint8_t(text[read]) & 0xC0) == 0x80; ++read)
        codepoint = codepoint << 6 | (uint8_t(text[read]) & 63);
    text.remove_prefix(read);
    static constexpr uint32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isWhole = read == length && codepoint >= Least[length] && codepoint <= 0x10FFFF && (codepoint < 0xD800 || codepoint > 0xDFFF);
    return isWhole && (first < 0x80 || first >= 0xC2) ? codepoint : 0xFFFD;
}

std::string FormatList(std::string_view pattern, const FormatArgument* arguments, size_t count) {
    std::string result;
    size_t next = 0;
    for (size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '{' && i + 1 < pattern.size() && pattern[i + 1] == '}' && next < count) {
            result += arguments[next++].Text();
            ++i;
        } else {
            result += pattern[i];
        }
    }
    return result;
}
