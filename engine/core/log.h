#pragma once

#include "engine/core/text.h"

#include <functional>
#include <string>
#include <vector>

/// Messages for developers. They are printed to standard error, and the newest ones are kept for reading back.
namespace Log {
enum class Level { Info, Warning, Error };

struct Entry {
    Level level;
    std::string text;
};

void Write(Level level, std::string text);
template<class... Arguments> void Info(std::string_view pattern, const Arguments&... arguments) { Write(Level::Info, Format(pattern, arguments...)); }
template<class... Arguments> void Warning(std::string_view pattern, const Arguments&... arguments) {
    Write(Level::Warning, Format(pattern, arguments...));
}
template<class... Arguments> void Error(std::string_view pattern, const Arguments&... arguments) {
    Write(Level::Error, Format(pattern, arguments...));
}

/// Returns the newest entries, at most 1,000, oldest first. Like `Write`, this can be called on any thread.
std::vector<Entry> Entries();
/// True when an entry of that level contains the text.
bool Contains(Level level, std::string_view part);
void Clear();
/// Sets the lowest level that is printed: players and tests only want to see problems.
void SetPrintLevel(Level level);
/// Sets a function that is called for each new entry, on the thread that logs it. Entries that the function itself logs don't call it
/// again.
void SetReceiver(std::function<void(const Entry&)> receiver);
}
