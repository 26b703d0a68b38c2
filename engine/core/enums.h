#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The members of one enum with their names, in the order in which they were written.
class EnumTable {
public:
    struct Member {
        std::string name;
        int value;
    };

    /// `members` is the text between the braces: names, some followed by "= number".
    EnumTable(std::string_view name, std::string_view members);

    std::string_view Name() const { return _name; }
    const std::vector<Member>& Members() const { return _members; }
    const Member* Find(int value) const;
    const Member* Find(std::string_view name) const;
    /// Another member, with the next free number unless it is there already. Only before `main`: readers keep what they found.
    int Add(std::string name);

    /// From now on saved records keep members that only a newer version knows. A name gets a number for this run; `Find` gives none of them.
    void KeepForeign() { _keepsForeign = true; }
    bool KeepsForeign() const { return _keepsForeign; }
    /// Nothing when they aren't kept, or when it can't be a name.
    std::optional<int> FindForeign(std::string_view name) const;
    const std::string* ForeignName(int value) const;

private:
    static constexpr int FirstForeign = 1'000'000'000;

    std::string _name;
    std::vector<Member> _members;
    bool _keepsForeign = false;
    mutable std::vector<std::string> _foreign;
};

#define ENUM_TABLE(Name, text, members)                                                                                                              \
    EnumTable& EnumTableOf(Name) {                                                                                                                   \
        static EnumTable table(text, members);                                                                                                       \
        return table;                                                                                                                                \
    }

/// An enum that knows its names: ENUM(Effects, Shock = 11, Revive = 200). Values are whole numbers.
#define ENUM(Name, ...)                                                                                                                              \
    enum class Name : int { __VA_ARGS__ };                                                                                                           \
    [[maybe_unused]] inline ENUM_TABLE(Name, #Name, #__VA_ARGS__)

/// The same inside a class.
#define CLASS_ENUM(Name, ...)                                                                                                                        \
    enum class Name : int { __VA_ARGS__ };                                                                                                           \
    [[maybe_unused]] friend ENUM_TABLE(Name, #Name, #__VA_ARGS__)

/// The same for numbers that have names; they belong into a namespace of their own.
#define NUMBERS(Name, ...)                                                                                                                           \
    enum Name : int { __VA_ARGS__ };                                                                                                                 \
    [[maybe_unused]] inline ENUM_TABLE(Name, #Name, #__VA_ARGS__)

template<class T>
concept NamedEnum = requires(T value) {
    EnumTableOf(value);
};

/// The member's name; a value without one gives its number.
template<NamedEnum T> std::string EnumName(T value) {
    const auto* member = EnumTableOf(value).Find(int(value));
    return member ? member->name : std::to_string(int(value));
}
template<NamedEnum T> bool IsNamed(T value) { return EnumTableOf(value).Find(int(value)) != nullptr; }
template<NamedEnum T> std::optional<T> ParseEnum(std::string_view name) {
    const auto* member = EnumTableOf(T{}).Find(name);
    return member ? std::optional(T(member->value)) : std::nullopt;
}
template<NamedEnum T> std::vector<T> EnumValues() {
    std::vector<T> values;
    for (const auto& member : EnumTableOf(T{}).Members()) values.push_back(T(member.value));
    return values;
}
