#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Game files that are downloaded on demand, in groups. Callbacks are called in a later frame.
namespace Content {
using Groups = std::vector<std::string>;

/// A download in progress.
struct Transfer {
    float progress = 0; ///< 0 to 1
    int64_t total = 0;  ///< bytes
    bool isDone = false, isOk = false;
};

/// Loads the catalog, which lists the groups and their files.
void Start(std::function<void(const std::string& error)> done);
/// Calls `done` with the number of bytes still to be downloaded, or without a value when that is unknown.
void QuerySize(Groups groups, std::function<void(std::optional<int64_t> bytes)> done);
std::shared_ptr<const Transfer> Download(Groups groups);
/// Deletes the downloaded files of these groups.
void Clear(const Groups& groups);
void ClearAll();

/// Calls `done` with the downloaded groups that are outdated or corrupt.
void CheckForUpdates(std::function<void(std::vector<std::string> catalogs)> done);
std::shared_ptr<const Transfer> Update(std::vector<std::string> catalogs);

/// Returns the path of a downloaded file by its name in its group; nothing while the group is incomplete or outdated.
std::optional<std::filesystem::path> Find(const std::string& group, const std::string& file);
}
