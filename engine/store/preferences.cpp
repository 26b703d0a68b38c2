#include "engine/store/preferences.h"

#include "engine/core/files.h"
#include "engine/core/hash.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/store/preferences_file.h"

#include <mutex>
#include <set>

namespace fs = std::filesystem;

namespace Preferences {
namespace {
using PreferencesFile::Compose, PreferencesFile::AppendChecksums;
using Entry = PreferencesFile::Entry;
constexpr double TryAgainAfter = 10, NotifyAgainAfter = 300; // seconds

struct State {
    PreferencesFile::Entries entries;
    bool read = false, changed = false, soon = false, unreadable = false;
    bool isWriting = false; // a worker is writing; there is only one at a time, however slow the disk is
    bool isWaiting = false; // another write has to follow when the worker is done
    double tryAgain = 0;    // when to write again after a failure; 0: there was none
    double notifyAgain = 0; // when `onCantWrite` may fire again
    Rescue rescue;
};

/// Follows links: players may keep the file in a folder that they share between computers.
fs::path File() {
    constexpr int MostLinks = 40;
    fs::path file = Files::Data() / "preferences";
    std::error_code error;
    for (int i = 0; i < MostLinks && fs::is_symlink(file, error); ++i) file = file.parent_path() / fs::read_symlink(file, error);
    return file;
}
fs::path Beside(const fs::path& file, const char* end) { return file.string() + end; }

/// Keeps the current file's content through a hard link while a new file is written. `Keep` turns the link into the previous save.
class Predecessor {
public:
    explicit Predecessor(const fs::path& file) : _file(file), _name(Beside(file, ".last.new")) {
        std::error_code error;
        fs::remove(_name, error);
        fs::create_hard_link(file, _name, error);
    }
    ~Predecessor() {
        std::error_code error;
        fs::remove(_name, error);
    }
    void Keep(const std::string& text) const {
        std::error_code error;
        fs::rename(_name, Beside(_file, ".last"), error);
        if (error) Files::Write(Beside(_file, ".last"), text); // USB sticks don't support hard links
    }

private:
    const fs::path _file, _name;
};

/// Saves a corrupt file under another name, and returns the new name. A hard link needs no space, even on a full disk.
fs::path SetAside(const fs::path& file) {
    std::error_code error;
    fs::path aside = Beside(file, ".damaged");
    for (int i = 2; fs::exists(aside, error); ++i) {
        if (Files::Read(aside) == Files::Read(file)) return aside;
        aside = Beside(file, ".damaged").string() + std::to_string(i);
    }
    fs::create_hard_link(file, aside, error);
    if (const auto text = Files::Read(file); error && text) Files::Write(aside, *text); // all or nothing, since half a copy would only waste space
    return aside;
}

/// Writes the file, from the main loop or a worker.
class Disk {
public:
    /// False when the file can't be written. Never replaces a newer revision, or an intact file that this game hasn't read.
    bool Write(const fs::path& file, const std::string& text, int revision) {
        const std::lock_guard lock(_mutex);
        if (revision <= _revision) return true;
        const auto existing = Files::Read(file);
        const bool isOwn = existing && _knownHashes.contains(Hash(*existing));
        const bool isOther = existing && !isOwn && PreferencesFile::Parse(*existing);
        if (isOther && !_isOther) Log::Error("{} comes from another disk or computer, and stays as it is", file.string());
        _isOther = isOther;
        if (isOther) return false;
        if (!isOwn && Files::Exists(file)) SetAside(file);
        const Predecessor last(file);
        _knownHashes.insert(Hash(text)); // a network drive may report an error and have written the file all the same
        if (!Files::Write(file, text)) return false;
        if (isOwn) last.Keep(*existing); // a corrupt file isn't kept as the previous save
        _revision = revision;
        return true;
    }
    /// Whether this revision, or a newer one, is on the disk. The file may have been deleted since it was written.
    bool Has(const fs::path& file, int revision) {
        const std::lock_guard lock(_mutex);
        return _revision >= revision && Files::Exists(file);
    }
    bool IsOther() {
        const std::lock_guard lock(_mutex);
        return _isOther;
    }
    /// Call when the file is read, with the hash of its text, or with none if there is no intact file. Forgets all other hashes.
    void Begin(std::set<uint64_t> hashes) {
        const std::lock_guard lock(_mutex);
        _knownHashes = std::move(hashes);
        _isOther = false;
    }

private:
    std::mutex _mutex;
    int _revision = 0;
    std::set<uint64_t> _knownHashes; ///< hashes of every text read or written in this run
    bool _isOther = false;
};
Disk theDisk;
int lastRevision = 0; // of the latest text passed to `Write`

State& Raw() {
    static State& state = *new State();
    return state;
}

/// Takes the intact entries of a corrupt file, and the others from the previous save, if it has them.
void Restore(State& state, std::string_view text) {
    auto found = PreferencesFile::Salvage(text);
    const auto before = Files::Read(Beside(File(), ".last"));
    auto last = before ? PreferencesFile::Salvage(*before) : PreferencesFile::Salvaged();
    for (auto& [key, entry] : last.entries) {
        if (found.entries.contains(key) && (!found.doubtful.contains(key) || last.doubtful.contains(key))) continue;
        found.entries.insert_or_assign(key, std::move(entry));
        found.doubtful.erase(key);
        if (last.doubtful.contains(key)) found.doubtful.insert(key);
        state.rescue.older.push_back(key);
    }
    state.rescue.doubtful.assign(found.doubtful.begin(), found.doubtful.end());
    state.entries = std::move(found.entries);
    state.changed = true;
}

/// True when there is no saved file. False for a link to a disk that isn't mounted, since the file may be there.
bool IsNothingSaved() {
    std::error_code error;
    if (fs::exists(File(), error) || error) return false;
    const auto isAway = [&](const fs::path& link, const fs::path& folder) { return fs::is_symlink(link, error) && !fs::exists(folder, error); };
    return !isAway(Files::Data(), Files::Data()) && !isAway(Files::Data() / "preferences", File().parent_path());
}

void ReadFile(State& state) {
    theDisk.Begin({});
    if (IsNothingSaved()) return;
    const auto text = Files::Read(File());
    if (!text) {
        state.unreadable = true;
        Log::Error("{} can't be read, and stays as it is", File().string());
        return;
    }
    if (auto entries = PreferencesFile::Parse(*text)) {
        theDisk.Begin({Hash(*text)});
        state.entries = std::move(*entries);
        return;
    }
    state.rescue.file = SetAside(File()).string();
    Restore(state, *text);
    Flush();
    Log::Error("The preferences were damaged; see {}. {} entries are whole, {} come from the save before, {} are damaged", state.rescue.file,
               state.entries.size() - state.rescue.older.size() - state.rescue.doubtful.size(), state.rescue.older.size(),
               state.rescue.doubtful.size());
}

void FlushAside();

State& Get() {
    State& state = Raw();
    if (state.read) return state;
    state.read = true;
    Frame::AddCallback(Frame::Stage::End, [] {
        if (Raw().soon || (Raw().tryAgain > 0 && Time::RealNow() > Raw().tryAgain)) FlushAside();
    });
    ReadFile(state);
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

std::string GetText(std::string_view key, std::string_view fallback) {
    const auto found = Get().entries.find(key);
    return found == Get().entries.end() ? std::string(fallback) : found->second.text;
}

int GetInt(std::string_view key, int fallback) {
    const auto found = Get().entries.find(key);
    return found == Get().entries.end() ? fallback : ParseInt(found->second.text).value_or(fallback);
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
void OnWritten(bool isWritten) {
    State& state = Raw();
    state.isWriting = false;
    const double now = Time::RealNow();
    state.tryAgain = isWritten ? 0 : now + TryAgainAfter;
    state.changed = state.changed || !isWritten;
    if (isWritten) state.notifyAgain = 0;
    if (isWritten || now < state.notifyAgain || onCantWrite().IsEmpty()) return; // while the game is starting, no one is listening yet
    state.notifyAgain = now + NotifyAgainAfter;
    onCantWrite()();
}

/// Writes on a worker, since the disk may take longer than a frame.
void FlushAside() {
    State& state = Get();
    state.isWaiting = state.isWriting;
    if (state.isWriting) return;
    state.soon = false;
    if (!state.changed || state.unreadable) return;
    state.changed = false;
    state.isWriting = true;
    const auto isWritten = std::make_shared<bool>();
    Workers::RunUrgent([=, text = Compose(state.entries), file = File(),
                        revision = ++lastRevision] { *isWritten = theDisk.Write(file, AppendChecksums(text), revision); },
                       [=] { OnWritten(*isWritten); });
}
}

bool Flush() {
    State& state = Get();
    if (state.unreadable) return false;
    if (!state.changed && theDisk.Has(File(), lastRevision)) return true;
    if (!theDisk.Write(File(), AppendChecksums(Compose(state.entries)), ++lastRevision)) return false;
    state.changed = state.soon = false;
    return true;
}

Event<>& onCantWrite() {
    static Event<>& event = *new Event<>();
    return event;
}
bool IsFileReplaced() { return theDisk.IsOther(); }
const Rescue& LastRescue() { return Get().rescue; }
std::string UnreadableFile() { return Get().unreadable ? File().string() : ""; }

void FlushSoon() { Get().soon = true; }

void Reload() {
    Workers::Finish();
    if (Raw().isWaiting) {
        FlushAside();
        Workers::Finish();
    }
    Raw() = {};
}
}
