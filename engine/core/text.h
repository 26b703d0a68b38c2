#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Conversions between numbers and text, independent of the locale.

/// The shortest text that reads back as the same number.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(int64_t value);

/// Parses a text that holds only a number, perhaps with whitespace around it. Returns nullopt for any other text, and for numbers that
/// are out of range or not finite.
std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
/// Accepts "true", "false", "1" and "0".
std::optional<bool> ParseBool(std::string_view text);

std::string_view Trim(std::string_view text);
/// Removes and returns the part before the first separator, and drops the separator. Takes the whole text if there is none.
std::string_view TakeBefore(std::string_view& text, char separator);
std::string ToLower(std::string_view text); // changes ASCII letters only
/// Removes and returns the first character of a UTF-8 text, which must not be empty. Invalid bytes give U+FFFD.
uint32_t TakeCharacter(std::string_view& text);

/// An argument of `Format`, converted to text.
class FormatArgument {
public:
    FormatArgument(std::string_view text) : _text(text) {}
    FormatArgument(const std::string& text) : _text(text) {}
    FormatArgument(const char* text) : _text(text) {}
    FormatArgument(bool value) : _text(value ? "true" : "false") {}
    FormatArgument(int value) : _text(ToText(int64_t(value))) {}
    FormatArgument(unsigned value) : _text(ToText(int64_t(value))) {}
    FormatArgument(long value) : _text(ToText(int64_t(value))) {}
    FormatArgument(unsigned long value) : _text(ToText(int64_t(value))) {}
    FormatArgument(long long value) : _text(ToText(int64_t(value))) {}
    FormatArgument(float value) : _text(ToText(value)) {}
    FormatArgument(double value) : _text(ToText(value)) {}

    const std::string& Text() const { return _text; }

private:
    std::string _text;
};

std::string FormatList(std::string_view pattern, const FormatArgument* arguments, size_t count);

/// Replaces each `{}` with the next argument: Format("{} of {}", 3, 5).
template<class... Arguments> std::string Format(std::string_view pattern, const Arguments&... arguments) {
    const FormatArgument list[] = {FormatArgument(arguments)..., FormatArgument("")};
    return FormatList(pattern, list, sizeof...(arguments));
}
