#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// The paths of the game's folders, and functions that read and write whole files.
namespace Files {
/// The folder of the game's assets: AUTOVORE_ASSETS, or the nearest folder called `assets` beside the program or above it.
const std::filesystem::path& Assets();
/// `Data`, `Config` and `Cache` return the user's folders for this game, and create them if they are missing. AUTOVORE_HOME puts all
/// three into one folder.
std::filesystem::path Data();
std::filesystem::path Config();
std::filesystem::path Cache();
/// Makes `Data` and `Config` return temporary copies, which are deleted at exit: the user's own files stay as they are.
void UseTemporaryCopies();

/// Unlike std::filesystem::exists, returns false for invalid paths instead of throwing.
bool Exists(const std::filesystem::path& path);
/// Returns the whole file, or nullopt if it can't be read.
std::optional<std::string> Read(const std::filesystem::path& path);
/// Writes and syncs a new file, then renames it to replace the old one: after a crash, either the old or the new content is there.
bool Write(const std::filesystem::path& path, std::string_view bytes);
/// Writes without waiting for the disk, which can take longer than several frames. A power cut may lose the file, so use this only for
/// data that can be generated or earned again.
bool WriteUnsynced(const std::filesystem::path& path, std::string_view bytes);
/// True for a plain file name, which can't lead out of its folder.
bool IsPlainName(std::string_view name);
}
