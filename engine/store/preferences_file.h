#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

/// How texts and numbers by key stand in the file of the preferences, and what can be had of a damaged one.
namespace PreferencesFile {
struct Entry {
    bool isNumber;
    std::string text;
};
using Entries = std::map<std::string, Entry, std::less<>>;

std::string Compose(const Entries& entries);
/// Checksums come last: they take the longest, so a worker may add them.
std::string Seal(std::string text);
/// None when a single letter is wrong.
std::optional<Entries> Parse(std::string_view text);

struct Salvaged {
    Entries entries;
    std::set<std::string, std::less<>> doubtful; ///< keys whose text isn't what was written
};
/// Whatever can still be found in a damaged file.
Salvaged Salvage(std::string_view text);
}
