#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enums.h"
#include "engine/core/tracked.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class FieldVisitor;
struct Vec2;
struct Vec3;
struct Quat;
struct Color;

/// Describes a field's type, for generic code that reads, writes or copies fields. There is one static instance per type.
struct Type {
    enum class Kind {
        Bool,
        Int,
        Long,
        Float,
        Double,
        Text,
        Date,
        Span,
        Enum,      ///< stored as int; uses `names`
        Value,     ///< a small value written as one string, such as a vector; uses `parse`, `format`
        Object,    ///< a class with fields; uses `visit`
        List,      ///< a std::vector; uses `count`, `at`, `add`, `clear`, `item`
        Optional,  ///< a std::optional; uses `item`, `inner`, `make`, `clear`
        Pointer,   ///< a std::shared_ptr or std::unique_ptr to a value; uses the same members as Optional
        Reference, ///< a Ref, accessed as RefBase; `name` is the class that it can refer to
    };

    Kind kind;
    std::string name; ///< class name without scopes; for a list, pointer or optional, the class name of its content
    size_t size;
    const EnumTable* names = nullptr;
    const Type* item = nullptr;

    void (*visit)(void* object, FieldVisitor& visitor) = nullptr;
    bool (*parse)(void* value, std::string_view text) = nullptr;
    std::string (*format)(const void* value) = nullptr;
    size_t (*count)(const void* list) = nullptr;
    void* (*at)(void* list, size_t index) = nullptr;
    void* (*add)(void* list) = nullptr;                 ///< appends a default item and returns it
    void* (*inner)(void* value) = nullptr;              ///< returns the content of an optional or pointer, or null
    void* (*make)(void* value) = nullptr;               ///< puts a default value into an optional or pointer, and returns that value
    void (*clear)(void* value) = nullptr;               ///< empties a list, optional or pointer
    void (*copy)(void* to, const void* from) = nullptr; ///< null if the type can't be copied
};

template<class T> const Type& TypeOf();

/// Visits the fields of an object, base classes first, in the order in which the classes list them.
class FieldVisitor {
public:
    virtual ~FieldVisitor() = default;
    virtual void Field(const char* name, void* value, const Type& type) = 0;

    template<class T> void operator()(const char* name, T& value) { Field(name, &value, TypeOf<T>()); }
};

#define FIELDS_EXPAND(...) FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(__VA_ARGS__))))
#define FIELDS_EXPAND3(...) FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(__VA_ARGS__))))
#define FIELDS_EXPAND2(...) FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(__VA_ARGS__))))
#define FIELDS_EXPAND1(...) __VA_ARGS__
#define FIELDS_PARENS ()
#define FIELDS_EACH(macro, first, ...) macro(first) __VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(macro, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_EACH
#define FIELDS_VISIT(field) visitor(#field, field);

/// Lists the fields of a class (at most 86) for reading, writing, copying and debug views. Members declared below FIELDS are public.
#define FIELDS(...)                                                                                                                                  \
public:                                                                                                                                              \
    using FieldsBase = void;                                                                                                                         \
    template<class = void> void VisitFields([[maybe_unused]] FieldVisitor& visitor) {                                                                \
        __VA_OPT__(FIELDS_EXPAND(FIELDS_EACH(FIELDS_VISIT, __VA_ARGS__)))                                                                            \
    }

/// `FIELDS` for a class whose base has fields too. Components always use this one, naming their direct base.
#define FIELDS_OF(Base, ...)                                                                                                                         \
public:                                                                                                                                              \
    using FieldsBase = Base;                                                                                                                         \
    template<class = void> void VisitFields([[maybe_unused]] FieldVisitor& visitor) {                                                                \
        Base::VisitFields(visitor);                                                                                                                  \
        __VA_OPT__(FIELDS_EXPAND(FIELDS_EACH(FIELDS_VISIT, __VA_ARGS__)))                                                                            \
    }

template<class T>
concept HasFields = requires(T& value, FieldVisitor& visitor) {
    value.VisitFields(visitor);
};

/// Text form of the `Kind::Value` types. A new type needs its own pair of overloads.
bool ParseValue(Vec2& value, std::string_view text);
bool ParseValue(Vec3& value, std::string_view text);
bool ParseValue(Quat& value, std::string_view text);  ///< Euler angles in degrees
bool ParseValue(Color& value, std::string_view text); ///< #RRGGBB or #RRGGBBAA
std::string FormatValue(const Vec2& value);
std::string FormatValue(const Vec3& value);
std::string FormatValue(const Quat& value);
std::string FormatValue(const Color& value);

/// Extracts the class name from __PRETTY_FUNCTION__, without namespaces and enclosing classes.
std::string SimpleName(std::string_view prettyFunction);
template<class T> std::string TypeName() { return SimpleName(__PRETTY_FUNCTION__); }

namespace detail {
template<class T> struct IsList : std::false_type {};
template<class T> struct IsList<std::vector<T>> : std::true_type {};
template<class T> struct IsOptional : std::false_type {};
template<class T> struct IsOptional<std::optional<T>> : std::true_type {};
template<class T> struct IsPointer : std::false_type {};
template<class T> struct IsPointer<std::shared_ptr<T>> : std::true_type {};
template<class T> struct IsPointer<std::unique_ptr<T>> : std::true_type {};
template<class T> struct IsRef : std::false_type {};
template<class T> struct IsRef<Ref<T>> : std::true_type { using Target = T; };

template<class T> Type MakeType() {
    using Kind = Type::Kind;
    if constexpr (std::same_as<T, bool>) return {Kind::Bool, "boolean", sizeof(T)};
    else if constexpr (std::same_as<T, int>) return {Kind::Int, "int", sizeof(T)};
    else if constexpr (std::same_as<T, int64_t>) return {Kind::Long, "long", sizeof(T)};
    else if constexpr (std::same_as<T, float>) return {Kind::Float, "float", sizeof(T)};
    else if constexpr (std::same_as<T, double>) return {Kind::Double, "double", sizeof(T)};
    else if constexpr (std::same_as<T, std::string>) return {Kind::Text, "string", sizeof(T)};
    else if constexpr (std::same_as<T, DateTime>) return {Kind::Date, "dateTime", sizeof(T)};
    else if constexpr (std::same_as<T, TimeSpan>) return {Kind::Span, "TimeSpan", sizeof(T)};
    else if constexpr (std::is_enum_v<T>) {
        static_assert(NamedEnum<T>, "describe the enum with ENUM or CLASS_ENUM");
        return {.kind = Kind::Enum, .name = std::string(EnumTableOf(T{}).Name()), .size = sizeof(T), .names = &EnumTableOf(T{})};
    } else if constexpr (IsRef<T>::value) {
        return {Kind::Reference, TypeName<std::remove_const_t<typename IsRef<T>::Target>>(), sizeof(T)};
    } else if constexpr (IsList<T>::value) {
        using Item = typename T::value_type;
        static_assert(!std::same_as<Item, bool>, "a list of bool has no addressable items");
        Type type{Kind::List, TypeOf<Item>().name, sizeof(T)};
        type.item = &TypeOf<Item>();
        type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
        type.at = [](void* list, size_t index) -> void* { return &static_cast<T*>(list)->at(index); };
        type.add = [](void* list) -> void* {
            auto& items = *static_cast<T*>(list);
            items.emplace_back();
            if constexpr (IsPointer<Item>::value) items.back().reset(new typename Item::element_type());
            return &items.back();
        };
        type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
        return type;
    } else if constexpr (IsOptional<T>::value) {
        using Item = typename T::value_type;
        Type type{Kind::Optional, TypeOf<Item>().name, sizeof(T)};
        type.item = &TypeOf<Item>();
        type.inner = [](void* value) -> void* {
            auto& content = *static_cast<T*>(value);
            return content ? &*content : nullptr;
        };
        type.make = [](void* value) -> void* { return &static_cast<T*>(value)->emplace(); };
        type.clear = [](void* value) { static_cast<T*>(value)->reset(); };
        return type;
    } else if constexpr (IsPointer<T>::value) {
        using Item = typename T::element_type;
        Type type{Kind::Pointer, TypeOf<Item>().name, sizeof(T)};
        type.item = &TypeOf<Item>();
        type.inner = [](void* value) -> void* { return static_cast<T*>(value)->get(); };
        type.make = [](void* value) -> void* {
            static_cast<T*>(value)->reset(new Item());
            return static_cast<T*>(value)->get();
        };
        type.clear = [](void* value) { static_cast<T*>(value)->reset(); };
        return type;
    } else if constexpr (HasFields<T>) {
        Type type{Kind::Object, TypeName<T>(), sizeof(T)};
        type.visit = [](void* object, FieldVisitor& visitor) { static_cast<T*>(object)->VisitFields(visitor); };
        return type;
    } else {
        Type type{Kind::Value, TypeName<T>(), sizeof(T)};
        type.parse = [](void* value, std::string_view text) { return ParseValue(*static_cast<T*>(value), text); };
        type.format = [](const void* value) { return FormatValue(*static_cast<const T*>(value)); };
        return type;
    }
}
}

template<class T> const Type& TypeOf() {
    static const Type type = [] {
        Type made = detail::MakeType<T>();
        if constexpr (std::is_copy_assignable_v<T>)
            made.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        return made;
    }();
    return type;
}
