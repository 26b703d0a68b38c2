#include "engine/core/fields.h"

#include "engine/core/math.h"
#include "engine/core/text.h"

namespace {
/// Parses exactly `count` numbers, separated by commas or whitespace; returns false for anything else.
bool ParseNumbers(std::string_view text, float* numbers, int count) {
    for (int i = 0; i < count; ++i) {
        text = Trim(text);
        const auto end = text.find_first_of(", \t\n");
        const auto number = ParseFloat(text.substr(0, end));
        if (!number) return false;
        numbers[i] = *number;
        text = end == std::string_view::npos ? std::string_view{} : Trim(text.substr(end));
        if (!text.empty() && text[0] == ',') text.remove_prefix(1);
    }
    return Trim(text).empty();
}
}

bool ParseValue(Vec2& value, std::string_view text) {
    float n[2];
    if (!ParseNumbers(text, n, 2)) return false;
    value = {n[0], n[1]};
    return true;
}

bool ParseValue(Vec3& value, std::string_view text) {
    float n[3];
    if (!ParseNumbers(text, n, 3)) return false;
    value = {n[0], n[1], n[2]};
    return true;
}

bool ParseValue(Quat& value, std::string_view text) {
    Vec3 angles;
    if (!ParseValue(angles, text)) return false;
    value = Quat::Euler(angles);
    return true;
}

bool ParseValue(Color& value, std::string_view text) {
    text = Trim(text);
    if (text.size() != 7 && text.size() != 9) return false;
    if (text[0] != '#') return false;
    uint32_t digits = 0;
    for (const char c : text.substr(1)) {
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0) return false;
        digits = digits << 4 | uint32_t(digit);
    }
    value = text.size() == 7 ? Color::Hex(digits) : Color::Hex(digits >> 8, float(digits & 255) / 255);
    return true;
}

std::string FormatValue(const Vec2& value) { return Format("{},{}", value.x, value.y); }
std::string FormatValue(const Vec3& value) { return Format("{},{},{}", value.x, value.y, value.z); }
std::string FormatValue(const Quat& value) { return FormatValue(value.ToEuler()); }

std::string FormatValue(const Color& value) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string text = "#";
    for (const float part : {value.r, value.g, value.b, value.a}) {
        const int byte = int(std::lround(Clamp01(part) * 255));
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    if (text.ends_with("FF")) text.resize(7);
    return text;
}

std::string SimpleName(std::string_view prettyFunction) {
    // g++ gives "std::string TypeName() [with T = A::B<C>; std::string = ...]"
    const auto start = prettyFunction.find("T = ") + 4;
    std::string_view name = prettyFunction.substr(start, prettyFunction.find_first_of(";]", start) - start);
    const auto scope = name.substr(0, name.find('<')).rfind("::");
    if (scope != std::string_view::npos) name.remove_prefix(scope + 2);
    return std::string(name);
}
