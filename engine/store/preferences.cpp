#include "engine/store/preferences.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/scene/frame.h"

#include <cstring>
#include <map>
#include <mutex>
#include <optional>
#include <vector>

namespace fs = std::filesystem;

namespace Preferences {
namespace {
// The file: a first line with the format's name, then for each entry its key, its kind and its length in one line, the text
// behind it and a line feed. The last line holds a checksum of all before it.
constexpr std::string_view Head = "autovore preferences 1\n";

struct Entry {
    bool isNumber;
    std::string text;
};

struct State {
    std::map<std::string, Entry, std::less<>> entries;
    bool read = false, changed = false, soon = false;
};

/// Brings the file to the disk, for the main loop or a worker.
class Disk {
public:
    /// False when it can't be written. An older edition never takes the place of a newer one.
    bool Write(const fs::path& file, const std::string& text, int edition) {
        const std::lock_guard lock(_mutex);
        if (edition <= _edition) return true;
        if (!Files::Write(file, text)) return false;
        _edition = edition;
        return true;
    }
    bool Has(int edition) {
        const std::lock_guard lock(_mutex);
        return _edition >= edition;
    }

private:
    std::mutex _mutex;
    int _edition = 0;
};
Disk theDisk;
int lastEdition = 0; // that was asked to be written

State& Raw() {
    static State& state = *new State();
    return state;
}

fs::path File() { return Files::Data() / "preferences"; }

uint64_t Checksum(std::string_view text) {
    uint64_t sum = 14695981039346656037ull;
    for (const char c : text) sum = (sum ^ uint8_t(c)) * 1099511628211ull;
    return sum;
}

std::optional<std::map<std::string, Entry, std::less<>>> Parse(std::string_view text) {
    const auto last = text.size() < 2 ? std::string_view::npos : text.rfind('\n', text.size() - 2);
    if (!text.starts_with(Head) || last == std::string_view::npos || text.back() != '\n') return std::nullopt;
    const std::string_view sum = text.substr(last + 1, text.size() - last - 2), body = text.substr(0, last + 1);
    if (sum != std::to_string(Checksum(body))) return std::nullopt;
    std::map<std::string, Entry, std::less<>> entries;
    for (std::string_view rest = body.substr(Head.size()); !rest.empty();) {
        const auto end = rest.find('\n');
        const std::string_view line = rest.substr(0, end);
        const auto space = line.rfind(' ');
        if (end == std::string_view::npos || space == std::string_view::npos || space < 2) return std::nullopt;
        const auto length = ParseLong(line.substr(space + 1));
        if (!length || *length < 0 || end + 1 + size_t(*length) >= rest.size()) return std::nullopt;
        entries[std::string(line.substr(0, space - 2))] = {line[space - 1] == 'n', std::string(rest.substr(end + 1, size_t(*length)))};
        rest.remove_prefix(end + 1 + size_t(*length) + 1);
    }
    return entries;
}

void FlushAside();

State& Get() {
    State& state = Raw();
    if (state.read) return state;
    state.read = true;
    static const bool joined = [] {
        Frame::On(Frame::Stage::End, [] {
            if (Raw().soon) FlushAside();
        });
        return true;
    }();
    (void)joined;
    std::error_code error;
    if (!fs::exists(File(), error)) return state;
    const auto text = Files::Read(File());
    if (auto entries = text ? Parse(*text) : std::nullopt) {
        state.entries = std::move(*entries);
        return state;
    }
    fs::path aside = File().string() + ".damaged";
    for (int i = 2; fs::exists(aside, error); ++i) aside = File().string() + ".damaged" + std::to_string(i);
    fs::rename(File(), aside, error);
    Log::Error("The preferences were damaged; they lie in {} now", aside.string());
    return state;
}

void Set(std::string_view key, Entry entry) {
    State& state = Get();
    const auto found = state.entries.find(key);
    if (found != state.entries.end()) {
        if (found->second.isNumber == entry.isNumber && found->second.text == entry.text) return;
        found->second = std::move(entry);
    } else {
        std::string name(key);
        for (char& c : name)
            if (c == '\n') c = ' ';
        state.entries.emplace(std::move(name), std::move(entry));
    }
    state.changed = true;
}
}

bool Has(std::string_view key) { return Get().entries.contains(key); }

std::string GetText(std::string_view key, std::string_view otherwise) {
    const auto found = Get().entries.find(key);
    return found == Get().entries.end() ? std::string(otherwise) : found->second.text;
}

int GetInt(std::string_view key, int otherwise) {
    const auto found = Get().entries.find(key);
    return found == Get().entries.end() ? otherwise : ParseInt(found->second.text).value_or(otherwise);
}

void SetText(std::string_view key, std::string text) { Set(key, {false, std::move(text)}); }
void SetInt(std::string_view key, int value) { Set(key, {true, std::to_string(value)}); }

void Delete(std::string_view key) {
    State& state = Get();
    const auto found = state.entries.find(key);
    if (found == state.entries.end()) return;
    state.entries.erase(found);
    state.changed = true;
}

void DeleteAll() {
    Get().entries.clear();
    Get().changed = true;
}

namespace {
std::string Compose(const State& state) {
    std::string text(Head);
    size_t size = text.size() + 32;
    for (const auto& [key, entry] : state.entries) size += key.size() + entry.text.size() + 16;
    text.reserve(size);
    for (const auto& [key, entry] : state.entries) {
        text += key;
        text += entry.isNumber ? " n " : " t ";
        text += std::to_string(entry.text.size());
        text += '\n';
        text += entry.text;
        text += '\n';
    }
    return text;
}
std::string Seal(std::string text) {
    text += std::to_string(Checksum(text)) + "\n";
    return text;
}

/// The disk may take longer than a frame has.
void FlushAside() {
    State& state = Get();
    state.soon = false;
    if (!state.changed) return;
    state.changed = false;
    Workers::Run([text = Compose(state), file = File(), edition = ++lastEdition] { theDisk.Write(file, Seal(text), edition); });
}
}

bool Flush() {
    State& state = Get();
    state.soon = false;
    if (!state.changed && theDisk.Has(lastEdition)) return true;
    if (!theDisk.Write(File(), Seal(Compose(state)), ++lastEdition)) return false;
    state.changed = false;
    return true;
}

void FlushSoon() { Get().soon = true; }

void Reload() {
    Workers::Finish();
    Raw() = {};
}
}
