#pragma once

#include "engine/core/enums.h"
#include "engine/core/fields.h"

#include <stdexcept>
#include <string>
#include <vector>

/// A value of any registered enum. Written as "ResourcesType.Alloy"; for an enum inside a class as "Class+Enum.Value".
struct SerializedEnum {
    std::string strType; ///< full name, enclosing classes joined by '+'
    int enumValue = 0;

    /// Null if no enum of that name is registered.
    const EnumTable* GetEnumType() const;
    bool operator==(const SerializedEnum&) const = default;

    /// Throws when `T` isn't the enum of this value.
    template<NamedEnum T> T As() const {
        if (!Is<T>()) throw std::invalid_argument("the value is of " + (strType.empty() ? "no enum" : strType));
        return T(enumValue);
    }
    template<NamedEnum T> bool Is() const { return GetEnumType() == &EnumTableOf(T{}); }
    template<NamedEnum T> static SerializedEnum GenerateBy(T value) { return {FullName(EnumTableOf(value)), int(value)}; }

    static const std::string& FullName(const EnumTable& table);
    static void Register(std::string fullName, const EnumTable& table);
};
bool ParseValue(SerializedEnum& value, std::string_view text);
std::string FormatValue(const SerializedEnum& value);

/// Registers an enum, so that `SerializedEnum` can hold its values. Use this in a source file: ENUM_TYPE(Contracts::Car::DamageType,
/// "Car+DamageType").
#define ENUM_TYPE_NAME2(n) enumType##n
#define ENUM_TYPE_NAME(n) ENUM_TYPE_NAME2(n)
#define ENUM_TYPE(Enum, fullName) static const int ENUM_TYPE_NAME(__COUNTER__) = (SerializedEnum::Register(fullName, EnumTableOf(Enum{})), 0);

/// Lists that assign an amount, a range or a reward to enum values. One list can contain values of different enums.
namespace MultyEnums {
template<class T> struct EnumElementPair {
    SerializedEnum Current;
    T value{};

    FIELDS(Current, value)
};

/// `operator[]` returns a copy; `Set` changes an item. To add items during an iteration, iterate over a copy of `Items()`.
template<class T> class ListMultyEnums {
public:
    using Item = EnumElementPair<T>;

    int Count() const { return int(_array.size()); }
    Item operator[](int index) const { return _array.at(size_t(index)); }
    void Set(int index, Item item) { _array.at(size_t(index)) = std::move(item); }
    void Add(Item item = {}) { _array.push_back(std::move(item)); }
    const std::vector<Item>& Items() const { return _array; }

    std::vector<Item> _array;

    FIELDS(_array)
};
}
