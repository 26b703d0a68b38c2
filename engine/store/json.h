#pragma once

#include "engine/core/fields.h"

#include <string>
#include <string_view>
#include <vector>

/// Reads objects from authored and remote JSON documents, and writes them. Members are named like the fields, with or without a
/// leading underscore. Enums are written by name or number; null counts as a missing member; comments are allowed. A list in the
/// document replaces the default list of the class.
///
/// Short forms:
/// - a list of numbers as a curve: {"from": 100, "to": 260, "count": 7, "growth": "geometric"};
/// - the name of an enum as a member, for a field that can hold a value of any enum: {"ResourcesType": "Ruby", "value": 5};
/// - just a list, for an object whose only field is that list.
namespace Json {
/// Fills the object and returns one text per error: "car 2, HP[1]: ...". Wrong values are skipped, the rest is read.
std::vector<std::string> Read(std::string_view text, void* object, const Type& type);
/// Like `Read`, but for documents from outside, perhaps from a newer version of the game: unknown members are ignored, and list items
/// of an unknown kind are left out. Returns false with a reason when the text doesn't parse or a value doesn't fit; the object may
/// then be partly filled.
bool ReadExternal(std::string_view text, void* object, const Type& type, std::string& reason);
std::string Write(const void* object, const Type& type, bool pretty = false);

template<class T> std::vector<std::string> Read(std::string_view text, T& object) { return Read(text, &object, TypeOf<T>()); }
template<class T> bool ReadExternal(std::string_view text, T& object, std::string& reason) {
    return ReadExternal(text, &object, TypeOf<T>(), reason);
}
template<class T> std::string Write(const T& object, bool pretty = false) { return Write(&object, TypeOf<T>(), pretty); }

/// Reads a file of the assets and logs its errors. False when it is missing or doesn't parse.
bool ReadAsset(const std::string& path, void* object, const Type& type, std::vector<std::string>* mistakes = nullptr);
template<class T> bool ReadAsset(const std::string& path, T& object, std::vector<std::string>* mistakes = nullptr) {
    return ReadAsset(path, &object, TypeOf<T>(), mistakes);
}
}
