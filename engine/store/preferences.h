#pragma once

#include <string>
#include <string_view>

/// Texts and numbers by key, kept from run to run in one file of the user's. Read on first use; written by `Flush`, at the end
/// of a frame that asked for it, and when the program quits. A damaged file is set aside, never overwritten.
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
/// Writes what stands here at the end of this frame, without holding the game up.
void FlushSoon();
/// Forgets what is in memory, so that the file is read again. For tests that play a restart.
void Reload();
}
