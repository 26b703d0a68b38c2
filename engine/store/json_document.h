#pragma once

#include "engine/core/fields.h"
#include "engine/core/text.h"

#include <nlohmann/json.hpp>

#include <stdexcept>
#include <string>
#include <vector>

/// A document without a class of its own. Members keep their order, whole numbers of 64 bits stay apart from others. Costly to
/// include: for source files only.
using JsonDocument = nlohmann::ordered_json;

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
