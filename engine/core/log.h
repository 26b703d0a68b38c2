#pragma once

#include "engine/core/text.h"

#include <functional>
#include <string>
#include <vector>

/// Messages for developers. They are printed to standard error, and the newest ones are kept for reading back.
namespace Log {
enum class Kind { Info, Warning, Error };

struct Entry {
    Kind kind;
    std::string text;
};

void Write(Kind kind, std::string text);
template<class... Arguments> void Info(std::string_view pattern, const Arguments&... arguments) { Write(Kind::Info, Format(pattern, arguments...)); }
template<class... Arguments> void Warning(std::string_view pattern, const Arguments&... arguments) {
    Write(Kind::Warning, Format(pattern, arguments...));
}
template<class... Arguments> void Error(std::string_view pattern, const Arguments&... arguments) {
    Write(Kind::Error, Format(pattern, arguments...));
}

/// Returns the newest entries, at most 1,000, oldest first. Thread-safe, like writing.
std::vector<Entry> Entries();
/// True when an entry of that kind contains the text.
bool Contains(Kind kind, std::string_view part);
void Clear();
/// Sets the lowest kind that is printed: players and tests only want to see problems.
void PrintFrom(Kind kind);
/// Sets a function that is called for each new entry, on the thread that logs it. Entries that the function itself logs don't call it
/// again.
void SetReceiver(std::function<void(const Entry&)> receiver);
}
