#include "engine/device/game_services.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/stand_ins.h"
#include "engine/scene/scenes.h"
#include "engine/store/json.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

#include <algorithm>
#include <utility>

namespace GameServices {
namespace {
bool isSignedIn = false;

// The first line of a saved game's file. The game's data and its cover image follow.
struct Head {
    std::string description;
    TimeSpan played;
    int64_t modified = 0; // ticks, UTC
    int version = 0;
    int64_t bytes = 0;

    FIELDS(description, played, modified, version, bytes)
};
struct Stored {
    Head head;
    std::string bytes;
};

std::filesystem::path FileOf(const std::string& name) {
    const auto folder = Files::Data() / "saved_games";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    return folder / name;
}

Stored ReadFile(const std::string& name) {
    Stored stored;
    const auto text = Files::Read(FileOf(name));
    if (!text) return stored;
    const size_t end = text->find('\n');
    if (end == std::string::npos || !Json::Read(text->substr(0, end), stored.head).empty() || stored.head.bytes < 0) {
        Log::Error("The platform's saved game \"{}\" is damaged", name);
        return {};
    }
    stored.bytes = text->substr(end + 1, size_t(stored.head.bytes));
    return stored;
}

void Describe(SavedGame& game, const Head& head) {
    game.modified = DateTime(head.modified, DateTime::Kind::Utc);
    game.description = head.description;
    game.played = head.played;
    game.version = head.version;
}

/// An achievement or leaderboard as the platform defines it, the same for all players. This player's progress is in `Record`.
struct PlatformEntry {
    std::string id;
    int needed = 1;
    FIELDS(id, needed)
};
struct PlatformConfig {
    std::vector<PlatformEntry> achievements, leaderboards;
    FIELDS(achievements, leaderboards)

    static const PlatformConfig& Get() {
        static const PlatformConfig entries = [] {
            PlatformConfig read;
            Json::ReadAsset("config/platform.json", read);
            return read;
        }();
        return entries;
    }
};
struct Progress {
    std::string id;
    int64_t value = 0;
    FIELDS(id, value)
};
struct Record {
    std::vector<Progress> steps, scores;
    FIELDS(steps, scores)
};

std::filesystem::path RecordFile() { return Files::Data() / "achievements.json"; }

Record& TheRecord() {
    static Record record;
    static int start = -1;
    if (start == StandIns::Get().starts) return record;
    start = StandIns::Get().starts;
    record = {};
    if (const auto text = Files::Read(RecordFile())) Json::Read(*text, record);
    return record;
}

int64_t& ValueOf(std::vector<Progress>& list, const std::string& id) {
    for (Progress& each : list)
        if (each.id == id) return each.value;
    list.push_back({id, 0});
    return list.back().value;
}

const PlatformEntry* Find(const std::vector<PlatformEntry>& entries, const std::string& id) {
    const auto found = std::ranges::find(entries, id, &PlatformEntry::id);
    if (found == entries.end()) Log::Error("The platform doesn't know \"{}\"", id);
    return found == entries.end() ? nullptr : &*found;
}

void RaiseTo(std::vector<Progress>& list, const std::string& id, int64_t value) {
    int64_t& reached = ValueOf(list, id);
    if (value <= reached) return;
    reached = value;
    Files::WriteUnsynced(RecordFile(), Json::Write(TheRecord(), true));
}

using NameOf = std::function<std::string(std::string_view)>;
/// Opens a plain window with one row per achievement or leaderboard.
void ShowList(const std::string& title, const std::vector<PlatformEntry>& entries, const NameOf& nameOf,
              const std::function<std::string(const PlatformEntry&)>& value) {
    SceneObject* window = Templates::Make("device/list");
    if (!window) return;
    window->Find("Title")->Get<Text>()->SetText(title);
    SceneObject& line = *window->Find("Line");
    for (const PlatformEntry& entry : entries) {
        SceneObject& copy = Templates::Copy(line, line.GetTransform().Parent());
        copy.Find("Name")->Get<Text>()->SetText(nameOf(entry.id));
        copy.Find("Value")->Get<Text>()->SetText(value(entry));
        copy.SetActive(true);
    }
    window->Find("Close")->Get<Button>()->onClick.Add(*window, [window] { window->Destroy(); });
}
}

void SignIn(std::function<void(bool)> done) {
    CallLater([done = std::move(done)] {
        isSignedIn = StandIns::Get().canSignIn;
        done(isSignedIn);
    });
}
bool IsSignedIn() { return isSignedIn && StandIns::Get().canSignIn; }

void Open(const std::string& name, std::function<void(SavedGameHandle)> done) {
    const bool fails = !IsSignedIn() || !Files::IsPlainName(name) || StandIns::Get().failingOpens > 0;
    if (StandIns::Get().failingOpens > 0) --StandIns::Get().failingOpens;
    CallLater(
        [name, done = std::move(done), fails] {
            if (fails) {
                done(nullptr);
                return;
            }
            const auto game = std::make_shared<SavedGame>();
            game->name = name;
            Describe(*game, ReadFile(name).head);
            done(game);
        },
        StandIns::Get().openSaveDelay);
}

void Read(SavedGameHandle game, std::function<void(std::optional<std::string>)> done) {
    CallLater([game, done = std::move(done)] { done(game && game->isOpen ? std::optional(ReadFile(game->name).bytes) : std::nullopt); });
}

void Commit(SavedGameHandle game, SavedGameUpdate update, std::string bytes, std::function<void(bool)> done) {
    const bool fails = !game || !game->isOpen || !IsSignedIn() || StandIns::Get().failingCommits > 0;
    if (StandIns::Get().failingCommits > 0) --StandIns::Get().failingCommits;
    if (fails) {
        CallLater([done = std::move(done)] { done(false); });
        return;
    }
    const Stored stored = ReadFile(game->name);
    const bool wasWrittenApart = stored.head.version != game->version;
    bool ok = true;
    if (!wasWrittenApart || update.played >= stored.head.played) {
        const Head head{update.description, update.played, DateTime::UtcNow().Ticks(), stored.head.version + 1, int64_t(bytes.size())};
        ok = Files::WriteUnsynced(FileOf(game->name), Json::Write(head) + "\n" + bytes + update.cover);
        if (ok) Describe(*game, head);
    }
    CallLater([done = std::move(done), ok] { done(ok); });
}

bool Delete(SavedGameHandle game) {
    if (!game || !game->isOpen || !IsSignedIn()) return false;
    game->isOpen = false;
    std::error_code error;
    return std::filesystem::remove(FileOf(game->name), error);
}

void Unlock(const std::string& achievement) {
    if (const PlatformEntry* entry = IsSignedIn() ? Find(PlatformConfig::Get().achievements, achievement) : nullptr)
        RaiseTo(TheRecord().steps, achievement, entry->needed);
}

void AddSteps(const std::string& achievement, int steps) {
    if (const PlatformEntry* entry = IsSignedIn() ? Find(PlatformConfig::Get().achievements, achievement) : nullptr)
        RaiseTo(TheRecord().steps, achievement, std::min<int64_t>(entry->needed, ValueOf(TheRecord().steps, achievement) + steps));
}

void SubmitScore(const std::string& leaderboard, int64_t score) {
    if (IsSignedIn() && Find(PlatformConfig::Get().leaderboards, leaderboard)) RaiseTo(TheRecord().scores, leaderboard, score);
}

Achievement GetAchievement(const std::string& achievement) {
    const PlatformEntry* entry = Find(PlatformConfig::Get().achievements, achievement);
    if (!entry) return {};
    const int steps = int(ValueOf(TheRecord().steps, achievement));
    return {steps, entry->needed, steps >= entry->needed};
}
int64_t BestScore(const std::string& leaderboard) { return ValueOf(TheRecord().scores, leaderboard); }

void ShowAchievements(const std::string& title, const NameOf& nameOf) {
    ShowList(title, PlatformConfig::Get().achievements, nameOf, [](const PlatformEntry& entry) {
        const Achievement achievement = GetAchievement(entry.id);
        const bool hasSteps = achievement.needed > 1;
        if (achievement.isDone) return hasSteps ? Format("<icon=check> {}", achievement.needed) : "<icon=check>";
        return hasSteps ? Format("{} / {}", achievement.steps, achievement.needed) : "";
    });
}
void ShowLeaderboards(const std::string& title, const NameOf& nameOf) {
    ShowList(title, PlatformConfig::Get().leaderboards, nameOf, [](const PlatformEntry& entry) { return ToText(BestScore(entry.id)); });
}
}
