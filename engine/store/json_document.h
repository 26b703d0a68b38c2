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
/// Converts JSON numbers to C++ types. Throws if a number doesn't fit into an integer type; nlohmann::json itself would return a
/// wrong value.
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

/// A JSON document of any structure, for data that no class describes. Members keep their order, and 64-bit integers stay exact. This
/// header is slow to compile: include it in source files only.
using JsonDocument =
    nlohmann::basic_json<nlohmann::ordered_map, std::vector, std::string, bool, int64_t, uint64_t, double, std::allocator, Json::Serializer>;

namespace Json {
/// Parses a document; comments are allowed. Returns a discarded one (`is_discarded()`) when the text doesn't parse or is nested too
/// deeply.
JsonDocument Parse(std::string_view text, std::string* reason = nullptr);
std::vector<std::string> Read(const JsonDocument& document, void* object, const Type& type);
JsonDocument ToDocument(const void* object, const Type& type);

/// Returns a row's member `id` as text; empty when it has none.
std::string IdOf(const JsonDocument& row);
/// Returns the names of an enum's members, separated by commas.
std::string Names(const EnumTable& table);
/// Returns the enum member of that name. Throws when there is none; the message lists all members.
template<NamedEnum T> T Named(const std::string& name) {
    if (const auto value = ParseEnum<T>(name)) return *value;
    throw std::invalid_argument(name + " is none of " + Names(EnumTableOf(T{})));
}

/// Returns `number`, or throws when it isn't between `least` and `most`. For lengths, counts and divisors.
template<class T> T Within(T least, T most, T number) {
    if (!(number >= least && number <= most)) throw std::out_of_range(Format("{} isn't between {} and {}", number, least, most));
    return number;
}
}
