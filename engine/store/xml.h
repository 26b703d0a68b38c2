#pragma once

#include "engine/core/fields.h"

#include <string>
#include <string_view>

/// Saved records as XML: the root is called like the class, each field is an element, a list holds an element an item. Enums
/// stand by name, a value without one by its number; a text or object that is none is left out.
namespace Xml {
std::string Write(const void* object, const Type& type);
/// Fills the object: lists gain items, fields without an element keep what they have, unknown elements are skipped. False with a
/// reason when something can't be read. That alone is left out then, and in lists a record whose first field or kind is
/// lost; all the rest is there.
bool Read(std::string_view text, void* object, const Type& type, std::string& reason);

template<class T> std::string Write(const T& object) { return Write(&object, TypeOf<T>()); }
template<class T> bool Read(std::string_view text, T& object, std::string& reason) { return Read(text, &object, TypeOf<T>(), reason); }
}
