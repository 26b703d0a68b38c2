#pragma once

#include "engine/core/fields.h"

#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Thrown when a configuration table is needed but missing.
class MissingConfig : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The game's configuration tables: one file each in `assets/config`, read on first use and cached. Code may change them in memory;
/// they are never written to disk.
namespace Configs {
/// Returns false when the file is missing, corrupt or belongs to another class.
bool Read(const std::string& resource, void* object, const Type& type);
/// Reads every table. Returns the names of those that are missing, corrupt or lack required rows.
std::vector<std::string> LoadAll();
/// Marks a file as partly unreadable. The game then refuses to start, since it would remove the player's items whose rows are missing.
void ReportCorrupt(const std::string& file);
const std::set<std::string>& CorruptFiles();
/// Drops all tables, so that the next use reads them again.
void Reload();
/// Registers a function that drops data derived from tables, called by `Reload`. Adding it twice has no effect.
void AddReloader(void (*reload)());
}

/// Base class of configuration tables. The file is named after the derived class.
template<class T> class AbstractConfig {
public:
    static T& Instance() {
        if (T* loaded = Find()) return *loaded;
        throw MissingConfig("Missing config " + T::ResourceName());
    }
    /// Returns null when the table is missing. Defined once for all tables, in all_configs.cpp, because code that reads a table takes
    /// seconds to compile.
    static T* Find();
    static std::string ResourceName() { return TypeName<T>(); }
};

void LogMissingConfig(const std::string& className);

/// Base class of tables that set their file's name in `ISNSettingsAssetName`. Logs an error at each use of a missing table.
template<class T> class NamedConfig : public AbstractConfig<T> {
public:
    static T& Instance() {
        if (!AbstractConfig<T>::Find()) LogMissingConfig(TypeName<T>());
        return AbstractConfig<T>::Instance();
    }
    static T& instance() { return Instance(); }
    static std::string ResourceName() { return T::ISNSettingsAssetName; }
};

/// Returns the first row that passes `test`, or null.
template<class Rows, class Test> auto FindRow(Rows& rows, Test&& test) -> decltype(&*rows.begin()) {
    for (auto& row : rows)
        if (test(row)) return &row;
    return nullptr;
}
