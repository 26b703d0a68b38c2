#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Files of the game that are fetched when they are needed, in groups. Answers come in a later frame.
namespace Content {
using Groups = std::vector<std::string>;

/// A download on its way.
struct Transfer {
    float progress = 0; ///< 0 to 1
    int64_t total = 0;  ///< bytes
    bool isDone = false, isOk = false;
};

/// Reads the catalogue: which groups there are and what lies in them.
void Start(std::function<void(const std::string& error)> done);
/// Bytes that are still to be fetched; none when that can't be told.
void AskSize(Groups groups, std::function<void(std::optional<int64_t> bytes)> done);
std::shared_ptr<const Transfer> Download(Groups groups);
/// Throws away what was fetched.
void Clear(const Groups& groups);
void ClearAll();

/// The catalogues that are newer than what was fetched.
void CheckForUpdates(std::function<void(std::vector<std::string> catalogues)> done);
std::shared_ptr<const Transfer> Update(std::vector<std::string> catalogues);

/// A fetched file by its name in its group; none while the group isn't complete or a newer one waits.
std::optional<std::filesystem::path> Find(const std::string& group, const std::string& file);
}
