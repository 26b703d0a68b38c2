#pragma once

#include "engine/core/fields.h"

#include <string>
#include <string_view>

/// Saved records as XML: the root is named after the class, each field is an element, and a list has an element per item. Enums are
/// written by name, or by number if they have none; an empty optional or null pointer is left out.
namespace Xml {
std::string Write(const void* object, const Type& type);
/// Fills the object: lists are appended to, fields without an element keep their value, unknown elements are skipped. Returns false
/// with a reason when a value can't be read. Skips only that value, or the whole list item if the value is its first field or an enum.
bool Read(std::string_view text, void* object, const Type& type, std::string& reason);

template<class T> std::string Write(const T& object) { return Write(&object, TypeOf<T>()); }
template<class T> bool Read(std::string_view text, T& object, std::string& reason) { return Read(text, &object, TypeOf<T>(), reason); }
}
