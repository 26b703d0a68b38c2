#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers and texts, never touched by the locale.

/// The shortest text that reads back as the same number.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(int64_t value);

/// The whole text must be the number; surrounding blanks are allowed. None when it isn't one, isn't finite or doesn't fit.
std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
/// "true", "false", "1" or "0".
std::optional<bool> ParseBool(std::string_view text);

std::string_view Trim(std::string_view text);
/// Takes what stands before the separator off the text, and the separator with it; all of the text when it has none.
std::string_view TakeBefore(std::string_view& text, char separator);
std::string ToLower(std::string_view text); // ASCII letters only
/// Takes the first letter off a UTF-8 text that isn't empty. What is none becomes the replacement sign.
uint32_t TakeLetter(std::string_view& text);

/// One value to be put into a text by `Format`.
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

/// Puts the arguments in place of each `{}`, in order: Format("{} of {}", 3, 5).
template<class... Arguments> std::string Format(std::string_view pattern, const Arguments&... arguments) {
    const FormatArgument list[] = {FormatArgument(arguments)..., FormatArgument("")};
    return FormatList(pattern, list, sizeof...(arguments));
}
