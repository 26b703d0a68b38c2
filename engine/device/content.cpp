#include "engine/device/content.h"

#include "engine/core/files.h"
#include "engine/core/hash.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/stand_ins.h"
#include "engine/scene/frame.h"
#include "engine/scene/routine.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <set>

namespace fs = std::filesystem;

namespace Content {
namespace {
constexpr const char* VersionFile = ".version";

struct File {
    std::string name; // path relative to the group's folder, with `/` between folders
    int64_t size;
    uint64_t hash;
};
struct Group {
    std::vector<File> files;
    int64_t size = 0;
    std::string version;
};

fs::path Source() { return StandIns::Get().contentSource.empty() ? Files::Assets() / "content" : StandIns::Get().contentSource; }
fs::path Cached(const std::string& group) { return Files::Cache() / "content" / group; }

/// Returns what a server would report about a group; an unknown group has no files.
Group ReadSource(const std::string& name) {
    Group group;
    std::error_code error;
    if (!Files::IsPlainName(name)) return group;
    for (const auto& entry : fs::recursive_directory_iterator(Source() / name, error))
        if (entry.is_regular_file()) {
            const auto text = Files::Read(entry.path());
            if (text) group.files.push_back({fs::relative(entry.path(), Source() / name).generic_string(), int64_t(text->size()), Hash(*text)});
        }
    std::ranges::sort(group.files, {}, &File::name);
    uint64_t hash = Hash("");
    for (const File& file : group.files) {
        group.size += file.size;
        hash = Hash(Format("{} {}", file.name, int64_t(file.hash)), hash);
    }
    group.version = ToText(int64_t(hash));
    return group;
}

/// Groups and versions whose cached files have been verified in this run.
std::set<std::pair<std::string, std::string>> verified;

/// True if the latest version of a group is cached and intact. Outdated versions are useless, since they may not match the game's
/// tables.
bool IsFetched(const std::string& name) {
    const Group group = ReadSource(name);
    if (Files::Read(Cached(name) / VersionFile) != group.version) return false;
    if (verified.contains({name, group.version})) return true;
    for (const File& file : group.files) {
        const auto text = Files::Read(Cached(name) / file.name);
        if (text && Hash(*text) == file.hash) continue;
        Log::Warning("{} of {} is damaged and has to be fetched anew", file.name, name);
        return false;
    }
    verified.emplace(name, group.version);
    return true;
}
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { verified.clear(); });

int64_t SizeOf(const Groups& groups) {
    int64_t size = 0;
    for (const std::string& group : groups)
        if (!IsFetched(group)) size += ReadSource(group).size;
    return size;
}

/// Downloads a group into a new folder. Once every file is complete, that folder replaces the cached version.
bool Fetch(const std::string& name) {
    const Group group = ReadSource(name);
    if (group.files.empty()) return true;
    const fs::path temporary = Cached(name).string() + ".new";
    const std::string inside = (temporary / "").lexically_normal().string(); // normalized, since the path of the user's folder may begin with "./"
    std::error_code error;
    fs::remove_all(temporary, error);
    for (const File& file : group.files) {
        const fs::path to = temporary / file.name;
        if (!to.lexically_normal().string().starts_with(inside)) return false; // file names aren't trusted: they must not lead out of the folder
        fs::create_directories(to.parent_path(), error);
        const auto text = Files::Read(Source() / name / file.name);
        if (!text || Hash(*text) != file.hash || !Files::WriteUnsynced(to, *text)) return false;
    }
    if (!Files::WriteUnsynced(temporary / VersionFile, group.version)) return false;
    fs::remove_all(Cached(name), error);
    fs::rename(temporary, Cached(name), error);
    return !error;
}

Routine Run(std::shared_ptr<Transfer> transfer, Groups groups) {
    const float seconds = float(transfer->total) / std::max(1.0f, StandIns::Get().bytesPerSecond);
    for (float passed = 0; passed < seconds; passed += Time::RealDelta()) {
        transfer->progress = passed / seconds;
        co_await NextFrame();
    }
    co_await NextFrame();
    transfer->isOk = !StandIns::Get().failsDownloads && std::ranges::all_of(groups, Fetch);
    if (!transfer->isOk) Log::Warning("A download failed");
    transfer->progress = 1;
    transfer->isDone = true;
}

std::shared_ptr<const Transfer> StartTransfer(Groups groups, int64_t total) {
    const auto transfer = std::make_shared<Transfer>();
    transfer->total = total;
    Routines::Start(nullptr, Run(transfer, std::move(groups)));
    return transfer;
}
}

void Start(std::function<void(const std::string&)> done) {
    CallLater([done = std::move(done)] { done(""); });
}

void QuerySize(Groups groups, std::function<void(std::optional<int64_t>)> done) {
    CallLater([groups = std::move(groups), done = std::move(done)] {
        if (StandIns::Get().failsSizes) done(std::nullopt);
        else done(SizeOf(groups));
    });
}

std::shared_ptr<const Transfer> Download(Groups groups) {
    const int64_t total = SizeOf(groups);
    std::erase_if(groups, IsFetched);
    return StartTransfer(std::move(groups), total);
}

void Clear(const Groups& groups) {
    std::error_code error;
    for (const std::string& group : groups)
        if (Files::IsPlainName(group)) fs::remove_all(Cached(group), error);
}

void ClearAll() {
    std::error_code error;
    fs::remove_all(Files::Cache() / "content", error);
}

void CheckForUpdates(std::function<void(std::vector<std::string>)> done) {
    CallLater([done = std::move(done)] {
        std::vector<std::string> newer;
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(Files::Cache() / "content", error)) {
            const std::string group = entry.path().filename().string();
            if (fs::exists(entry.path() / VersionFile) && !IsFetched(group)) newer.push_back(group);
        }
        done(std::move(newer));
    });
}

std::shared_ptr<const Transfer> Update(std::vector<std::string> catalogs) {
    Clear(catalogs);
    const int64_t total = SizeOf(catalogs);
    return StartTransfer(std::move(catalogs), total);
}

std::optional<fs::path> Find(const std::string& group, const std::string& file) {
    if (!Files::IsPlainName(group) || !IsFetched(group)) return std::nullopt;
    const fs::path path = Cached(group) / file;
    if (!fs::is_regular_file(path)) return std::nullopt;
    return path;
}
}
