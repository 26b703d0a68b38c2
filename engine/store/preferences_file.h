#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

/// The format of the preferences file, and how to recover a corrupt one.
namespace PreferencesFile {
struct Entry {
    bool isNumber;
    std::string text;
};
using Entries = std::map<std::string, Entry, std::less<>>;

std::string Compose(const Entries& entries);
/// Appends the checksums to a text from `Compose`. Slow, but can be called on any thread.
std::string AppendChecksums(std::string text);
/// Returns nothing if even a single character is wrong.
std::optional<Entries> Parse(std::string_view text);

struct Salvaged {
    Entries entries;
    std::set<std::string, std::less<>> doubtful; ///< keys whose text doesn't match its checksum
};
/// Finds every entry that is still readable in a corrupt file.
Salvaged Salvage(std::string_view text);
}
