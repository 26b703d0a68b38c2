#pragma once

#include "engine/core/fields.h"

#include <string>
#include <string_view>
#include <vector>

/// Authored and remote documents. Members are fields, found with or without a leading underscore; enums stand by name or
/// number; null is as if the member were absent; comments are allowed. A list in the file replaces the one that the class starts
/// with. A row of numbers may be written as a curve: {"from": 100, "to": 260, "count": 7, "growth": "geometric"}. A member that
/// is no field but names an enum fills the field that can hold a value of any enum: {"ResourcesType": "Ruby", "value": 5}. A
/// class that has nothing but one list may be written as that list.
namespace Json {
/// Fills the object. Each mistake is one text, "car 2, HP[1]: ..."; what is wrong is skipped, the rest is read.
std::vector<std::string> Read(std::string_view text, void* object, const Type& type);
/// The same for documents from outside, perhaps from a newer game: unknown members mean nothing, and a record in a list whose kind
/// is unknown is left out. False with the reason when it doesn't parse or a value doesn't fit; the object may then be half filled.
bool ReadForeign(std::string_view text, void* object, const Type& type, std::string& reason);
std::string Write(const void* object, const Type& type, bool pretty = false);

template<class T> std::vector<std::string> Read(std::string_view text, T& object) { return Read(text, &object, TypeOf<T>()); }
template<class T> bool ReadForeign(std::string_view text, T& object, std::string& reason) { return ReadForeign(text, &object, TypeOf<T>(), reason); }
template<class T> std::string Write(const T& object, bool pretty = false) { return Write(&object, TypeOf<T>(), pretty); }

/// Reads a file of the assets; mistakes are logged with its name. False when it is missing or doesn't parse.
bool ReadAsset(const std::string& path, void* object, const Type& type, std::vector<std::string>* mistakes = nullptr);
template<class T> bool ReadAsset(const std::string& path, T& object, std::vector<std::string>* mistakes = nullptr) {
    return ReadAsset(path, &object, TypeOf<T>(), mistakes);
}
}
