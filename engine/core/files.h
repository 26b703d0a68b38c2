#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Where things lie, and files read and written as a whole.
namespace Files {
/// The game's authored files: AUTOVORE_ASSETS, or `assets` beside the program or above it.
const std::filesystem::path& Assets();
/// The user's folders for this game, made when missing. AUTOVORE_HOME puts all three below one folder.
std::filesystem::path Data();
std::filesystem::path Config();
std::filesystem::path Cache();
/// From now on `Data` and `Config` are copies, which go with the program: whatever it does, the user's own stay as they are.
void PlayWithCopies();

/// False also for a path that no file can have: names from files may be of any length.
bool Exists(const std::filesystem::path& path);
/// None when the file can't be read.
std::optional<std::string> Read(const std::filesystem::path& path);
/// To a new file that is synced and takes the old one's place: after a crash either the old or the new text is there.
bool Write(const std::filesystem::path& path, std::string_view bytes);
/// The same without waiting for the disk, which can take longer than several frames. A power cut may cost the file, so it's for what
/// can be made or earned again.
bool WriteInPassing(const std::filesystem::path& path, std::string_view bytes);
/// True for a single name that can't lead out of its folder.
bool IsPlainName(std::string_view name);
}
