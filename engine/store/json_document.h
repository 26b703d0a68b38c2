#pragma once

#include "engine/core/fields.h"
#include "engine/core/text.h"

#include <nlohmann/json.hpp>

#include <concepts>
#include <limits>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace Json {
/// How a document gives its values: a number that doesn't fit into a whole one throws, where the library alone would give any.
template<class T, class = void> struct Serializer : nlohmann::adl_serializer<T> {};
template<std::integral T>
requires(!std::same_as<T, bool>) struct Serializer<T> : nlohmann::adl_serializer<T> {
    static void from_json(const auto& json, T& number) {
        using Limits = std::numeric_limits<T>;
        const auto fits = [&] {
            if (json.is_number_unsigned()) return std::in_range<T>(json.template get_ref<const uint64_t&>());
            if (json.is_number_integer()) return std::in_range<T>(json.template get_ref<const int64_t&>());
            const double value = json.is_number() ? json.template get_ref<const double&>() : 0;
            return value >= double(Limits::min()) && value < double(Limits::max()) + 1;
        };
        if (!fits()) throw std::out_of_range(json.dump() + " is too large");
        nlohmann::adl_serializer<T>::from_json(json, number);
    }
};
}

/// A document without a class of its own. Members keep their order, whole numbers of 64 bits stay apart from others. Costly to
/// include: for source files only.
using JsonDocument =
    nlohmann::basic_json<nlohmann::ordered_map, std::vector, std::string, bool, int64_t, uint64_t, double, std::allocator, Json::Serializer>;

namespace Json {
/// Comments are allowed; a discarded document (`is_discarded()`) when it doesn't parse or is nested without end.
JsonDocument Parse(std::string_view text, std::string* reason = nullptr);
std::vector<std::string> Read(const JsonDocument& document, void* object, const Type& type);
JsonDocument ToDocument(const void* object, const Type& type);

/// What a row is called, by its member `id`; empty when it has none.
std::string IdOf(const JsonDocument& row);
/// All that an enum's value may be called.
std::string Names(const EnumTable& table);
/// The value that is called so. Throws when there is none, and says which there are.
template<NamedEnum T> T Named(const std::string& name) {
    if (const auto value = ParseEnum<T>(name)) return *value;
    throw std::invalid_argument(name + " is none of " + Names(EnumTableOf(T{})));
}

/// The number itself, which will be a length, a count or a divisor. Throws when it isn't between the others.
template<class T> T Within(T least, T most, T number) {
    if (!(number >= least && number <= most)) throw std::out_of_range(Format("{} isn't between {} and {}", number, least, most));
    return number;
}
}
