#pragma once

#include "engine/core/fields.h"

#include <nlohmann/json.hpp>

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
}
