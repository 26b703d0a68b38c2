#pragma once

#include "engine/core/event.h"

#include <string>
#include <string_view>
#include <vector>

/// Texts and numbers by key, kept from run to run in one file of the user's. Read on first use; written by `Flush`, at the end
/// of a frame that asked for it, and when the program is put aside or quits. The save before lies beside the file as
/// `preferences.last`. Of a damaged file all whole entries are kept, the others come from there; the file itself is set aside,
/// never overwritten.
namespace Preferences {
bool Has(std::string_view key);
std::string GetText(std::string_view key, std::string_view otherwise = {});
int GetInt(std::string_view key, int otherwise = 0);
void SetText(std::string_view key, std::string text);
void SetInt(std::string_view key, int value);
void Delete(std::string_view key);
void DeleteAll();
/// True when everything is safely on the disk.
bool Flush();
/// Writes what stands here at the end of this frame, without holding the game up. What can't be written is tried again.
void FlushSoon();
/// That fails. Told when it begins, and every few minutes.
Event<>& onCantWrite();
/// Why: the file is another one now, from a disk that was away or from another computer. It stays, and is read at the next start.
bool IsOtherThere();

/// What came of a damaged file. Without a name of the file there was none.
struct Rescue {
    std::string file;                  ///< where it lies now
    std::vector<std::string> older;    ///< keys that stand as the save before has them
    std::vector<std::string> doubtful; ///< keys whose text is damaged, and there is no other
};
const Rescue& LastRescue();
/// The file's name, if it is there but can't be read. Then nothing is kept, and nothing written over it.
std::string Unreadable();

/// Forgets what is in memory, so that the file is read again. For tests that play a restart.
void Reload();
}
