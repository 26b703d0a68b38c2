#pragma once

#include "engine/core/fields.h"

#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Thrown where a table of the game is needed that isn't there.
class MissingConfig : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The tables of the game: one file each in `assets/config`, read on first use and kept for the run. They may be changed in
/// memory, never on the disk.
namespace Configs {
/// False when the file is missing, is damaged or holds another class.
bool Read(const std::string& resource, void* object, const Type& type);
/// Reads every table there is. The names of those that are missing or damaged, or lack rows that the game can't do without.
std::vector<std::string> LoadAll();
/// Something in that file can't be read. Whatever the player has of it would be taken for rubbish.
void TellDamaged(const std::string& file);
const std::set<std::string>& Damaged();
/// Forgets them, so that the next use reads them again.
void Reload();
/// What was made from them is to be forgotten as well. Asking again changes nothing.
void AddReloader(void (*reload)());
}

/// Base of the tables that are called like their class.
template<class T> class AbstractConfig {
public:
    static T& Instance() {
        if (T* loaded = Find()) return *loaded;
        throw MissingConfig("Missing config " + T::ResourceName());
    }
    /// Null when there is none. Defined once for all, in all_configs.cpp: what reads a table costs the compiler seconds.
    static T* Find();
    static std::string ResourceName() { return TypeName<T>(); }
};

void LogMissingConfig(const std::string& className);

/// Base of the tables whose file has a name of its own, `ISNSettingsAssetName`. A missing one is logged at each use.
template<class T> class NamedConfig : public AbstractConfig<T> {
public:
    static T& Instance() {
        if (!AbstractConfig<T>::Find()) LogMissingConfig(TypeName<T>());
        return AbstractConfig<T>::Instance();
    }
    static T& instance() { return Instance(); }
    static std::string ResourceName() { return T::ISNSettingsAssetName; }
};

/// The first row that fits, or null.
template<class Rows, class Test> auto FindRow(Rows& rows, Test&& test) -> decltype(&*rows.begin()) {
    for (auto& row : rows)
        if (test(row)) return &row;
    return nullptr;
}
