#pragma once

#include "engine/core/text.h"

#include <functional>
#include <string>
#include <vector>

/// What the program tells its developers. It goes to standard error, from `PrintFrom` on; the newest entries can all be read back.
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

/// The newest entries (at most 1,000), oldest first. May be called from any thread, like writing.
std::vector<Entry> Entries();
/// True when an entry of that kind contains the text.
bool Contains(Kind kind, std::string_view part);
void Clear();
/// Entries below this kind aren't printed: players and tests want to see only what is wrong.
void PrintFrom(Kind kind);
/// Told of each entry, on the thread that writes it. What the receiver logs itself isn't told again.
void SetReceiver(std::function<void(const Entry&)> receiver);
}
