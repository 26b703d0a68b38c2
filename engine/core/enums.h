#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The names and values of one enum's members, in the order of their declaration.
class EnumTable {
public:
    struct Member {
        std::string name;
        int value;
    };

    /// `members` is the text between the enum's braces: names, some followed by "= number".
    EnumTable(std::string_view name, std::string_view members);

    std::string_view Name() const { return _name; }
    const std::vector<Member>& Members() const { return _members; }
    const Member* Find(int value) const;
    const Member* Find(std::string_view name) const;
    /// Adds a member with the next free number, or returns its number if it already exists. Call this only before `main`: it
    /// invalidates pointers to members.
    int Add(std::string name);

    /// Lets saved records keep values whose names only a newer version of the game knows. Each unknown name gets a number for this
    /// run, but `Find` doesn't return it.
    void KeepUnknown() { _keepsUnknown = true; }
    bool KeepsUnknown() const { return _keepsUnknown; }
    /// Returns the number of an unknown name; nullopt if such names aren't kept, or if the text isn't a valid name.
    std::optional<int> FindUnknown(std::string_view name) const;
    const std::string* UnknownName(int value) const;

private:
    static constexpr int FirstUnknown = 1'000'000'000;

    std::string _name;
    std::vector<Member> _members;
    bool _keepsUnknown = false;
    mutable std::vector<std::string> _unknown;
};

#define ENUM_TABLE(Name, text, members)                                                                                                              \
    EnumTable& EnumTableOf(Name) {                                                                                                                   \
        static EnumTable table(text, members);                                                                                                       \
        return table;                                                                                                                                \
    }

/// Defines an enum class that knows the names of its members: ENUM(Effects, Shock = 11, Revive = 200). Values must be plain integers.
#define ENUM(Name, ...)                                                                                                                              \
    enum class Name : int { __VA_ARGS__ };                                                                                                           \
    [[maybe_unused]] inline ENUM_TABLE(Name, #Name, #__VA_ARGS__)

/// `ENUM` for use inside a class.
#define CLASS_ENUM(Name, ...)                                                                                                                        \
    enum class Name : int { __VA_ARGS__ };                                                                                                           \
    [[maybe_unused]] friend ENUM_TABLE(Name, #Name, #__VA_ARGS__)

/// `ENUM` for an unscoped enum, whose members convert to int. Put it into a namespace of its own.
#define UNSCOPED_ENUM(Name, ...)                                                                                                                     \
    enum Name : int { __VA_ARGS__ };                                                                                                                 \
    [[maybe_unused]] inline ENUM_TABLE(Name, #Name, #__VA_ARGS__)

template<class T>
concept NamedEnum = requires(T value) {
    EnumTableOf(value);
};

/// Returns the member's name, or the number if no member has this value.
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
