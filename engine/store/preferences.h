#pragma once

#include "engine/core/event.h"

#include <string>
#include <string_view>
#include <vector>

/// Persistent texts and numbers by key, stored in one file in the user's folder. Read on first use; written by `Flush`, at the end of
/// a frame that called `FlushSoon`, and when the game is paused or quits. The previous save stays beside the file as
/// `preferences.last`. If the file is corrupt, its intact entries are used, and the others come from the previous save; the file
/// itself is kept under another name, never overwritten.
namespace Preferences {
bool Has(std::string_view key);
std::string GetText(std::string_view key, std::string_view fallback = {});
int GetInt(std::string_view key, int fallback = 0);
void SetText(std::string_view key, std::string text);
void SetInt(std::string_view key, int value);
void Delete(std::string_view key);
void DeleteAll();
/// Writes any changes immediately. Returns whether all entries are safely on the disk.
bool Flush();
/// Writes all entries at the end of this frame, in the background. After a failure it tries again.
void FlushSoon();
/// Fired when writing fails, and again every few minutes as long as it keeps failing.
Event<>& onCantWrite();
/// True when writing fails because the file is no longer the one that was read: another computer has replaced it, or its disk was
/// unmounted for a while. That file is left alone, and read at the next start.
bool IsFileReplaced();

/// The result of recovering a corrupt file. `file` is empty if there was none.
struct Rescue {
    std::string file;                  ///< where the corrupt file is now
    std::vector<std::string> older;    ///< keys whose values come from the previous save
    std::vector<std::string> doubtful; ///< keys whose text is corrupt, with no intact copy
};
const Rescue& LastRescue();
/// Path of the preferences file if it exists but couldn't be read, otherwise empty. After such a failure nothing is saved, so that the
/// file isn't overwritten.
std::string UnreadableFile();

/// Forgets what is in memory, so that the file is read again. For tests that simulate a restart.
void Reload();
}
