#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json.h"
#include "engine/store/json_document.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/level_name.h"
#include "game/data/config/levels.h"

// Each level is authored as one row with its environment, mission, waves and rewards. This file converts the rows into `LevelsConfig`.

namespace {
using Level = LevelsConfig::LevelClass;
using Mission = Level::Stage::Mission;

constexpr int Most = 1000; // largest number of enemies
constexpr float Longest = 3600, MostRubies = 1e6f, Farthest = 1000;

/// Calls `read`. Adds the member's name to the message of any error.
auto In(const char* member, auto&& read) {
    try {
        return read();
    } catch (const std::exception& error) {
        throw std::invalid_argument(Format("{}: {}", member, error.what()));
    }
}

LevelsConfig::PackAndLevel ReadId(const std::string& id) {
    if (const auto level = LevelName::Parse(id)) return {level->first, level->second};
    throw std::invalid_argument("\"" + id + "\" names no level");
}

ResourcesType ReadLoot(const std::string& name) {
    return name == "Chems" ? ResourcesType::Chem : name == "Electronics" ? ResourcesType::Electronic : Json::Named<ResourcesType>(name);
}

Level::Wave ReadWave(const JsonDocument& row) {
    Level::Wave wave;
    wave.SecToStartWave = Json::Within(0.0f, Longest, row.at(0).get<float>());
    wave.SecToNextCar_inWave = Json::Within(0.0f, Longest, row.at(1).get<float>());
    wave.EnemyCount = Json::Within(0, Most, row.at(2).get<int>());
    wave.PointIndex = row.at(3);
    for (const auto& [enemy, weight] : row.at(4).items()) {
        const std::string_view name = enemy, kind = name.substr(0, name.find(" gun"));
        wave.Enemies.push_back({Json::Named<Pool::Enemy>(std::string(kind)), weight, kind != name});
    }
    return wave;
}

/// Reads a position on the ground: x from element `first`, z from the next one.
Vec3 ReadPosition(const JsonDocument& row, size_t first) {
    const auto read = [&](size_t at) { return Json::Within(-Farthest, Farthest, row.at(at).get<float>()); };
    return {read(first), 0, read(first + 1)};
}

/// Returns the name of a cut scene after checking that its template exists in `cinematics`.
std::string ReadCutscene(const std::string& name) {
    if (!Files::Exists(Files::Assets() / "templates" / "cinematics" / (name + ".xml"))) throw std::invalid_argument("there is no cut scene " + name);
    return name;
}

void Pay(Mission::Rewards& rewards, const JsonDocument& row, float rubies, int loot) {
    const auto add = [&](auto kind, int count) {
        if (count > 0) rewards.Add({SerializedEnum::GenerateBy(kind), {count, 1, int(kind)}});
    };
    add(ResourcesType::Ruby, int(rubies * Json::Within(0.0f, MostRubies, row.value("reward", 0.0f))));
    In("loot", [&] {
        for (const auto& kind : row.at("loot")) add(ReadLoot(kind), loot);
    });
}

Level ReadLevel(const JsonDocument& row, const JsonDocument& waves, const LevelsConfig& config) {
    const auto id = ReadId(row.at("id"));
    Level level;
    level.Level = id.Level;
    level.LevelId = id.Pack * 1000 + id.Level;
    level.type = row.value("type", "Level") == "Arena" ? Level::Types::Arena : Level::Types::Level;
    level.RocketPartID = row.value("rocket", -1);
    level.BlockLevelID = row.value("block", -1);
    level.isExistSecretPlace = row.value("secret", false);
    level.MaxEnemyOnLevel = Json::Within(0, Most, row.at("max").get<int>());
    level.ObjectsPercent = config.everyLevel.ObjectsPercent;
    level.CivilsPercent = config.everyLevel.CivilsPercent;
    level.EnemiesPercent = config.everyLevel.EnemiesPercent;
    level.ResourcesList = config.everyLevel.ResourcesList;
    for (const auto& opened : row.at("opens")) {
        const auto next = ReadId(opened);
        level.LevelsToOpen.push_back({next.Pack, next.Level});
    }
    const auto readFields = [](const char* member, const JsonDocument& from, auto& to) {
        const auto mistakes = Json::Read(from, &to, TypeOf<std::decay_t<decltype(to)>>());
        if (!mistakes.empty()) throw std::invalid_argument(Format("{}.{}", member, mistakes.front()));
    };
    if (row.contains("train")) readFields("train", row["train"], level.TrainConfig);
    const auto& wanted = row.at("mission");
    if (wanted.size() > 2) readFields("mission", wanted[2], level.LevelMission);
    In("mission", [&] {
        level.LevelMission.MissionType = Json::Named<Contracts::Missions_Level::Type>(wanted.at(0));
        level.LevelMission.TargetCount = Json::Within(0.0f, Longest, wanted.at(1).get<float>());
    });
    if (row.contains("boss")) level.LevelMission.BossType = In("boss", [&] { return Json::Named<Pool::Enemy>(row["boss"]); });
    if (level.type == Level::Types::Arena) {
        level.Stages.resize(1);
        return level;
    }
    if (row.contains("begin"))
        level.Begin = In("begin", [&] { return Level::Cutscene{ReadCutscene(row["begin"].at(0)), ReadPosition(row["begin"], 1)}; });
    if (row.contains("boss")) level.BossPlace = In("scene", [&] { return ReadPosition(row.at("scene"), 0); });
    if (row.contains("tough")) {
        level.EnemiesEndurance = row["tough"].at(0);
        level.PlayerDamageFactor = row["tough"].at(1);
    }
    level.StarsToOpen = row.value("stars", 0);
    const auto keys = row.value("keys", JsonDocument::object());
    level.GoldKeyToUnlockLevel = keys.value("Golden", 0);
    level.SilverKeyToUnlockLevel = keys.value("Silver", 0);
    In("waves", [&] {
        for (const auto& wave : waves.at(row.at("waves").get<std::string>())) level.Waves.push_back(ReadWave(wave));
    });
    for (const auto& seconds : row.at("time")) {
        level.Stages.emplace_back();
        level.Stages.back().MaxEnemyOnStage = level.MaxEnemyOnLevel;
        level.Stages.back().Missions[0].TargetCount = Json::Within(0.0f, Longest, seconds.get<float>());
    }
    for (const auto& star : config.stars) {
        Mission& mission = level.Stages.at(size_t(star.stage)).Missions[0];
        Pay(mission.uniqueWinRewards, row, star.firstRuby, star.firstLoot);
        Pay(mission.unUniqueWinRewards, row, star.laterRuby, star.laterLoot);
        if (star.star == 1 && row.contains("gift")) {
            const auto box = In("gift", [&] { return Json::Named<GiftBoxesConfig::GiftBox::GiftBox_Type>(row["gift"]); });
            mission.uniqueWinRewards.Add({SerializedEnum::GenerateBy(box), {1, 1, int(box)}});
        }
    }
    return level;
}
}

void LevelsConfig::Finish() {
    const auto read = [](const char* name) { return Files::Read(Files::Assets() / "levels" / name).value_or(""); };
    if (!ReadRows(read("levels.json"), read("waves.json"))) Configs::ReportCorrupt("levels");
}

bool LevelsConfig::ReadRows(const std::string& levelsText, const std::string& wavesText) {
    const JsonDocument levels = Json::Parse(levelsText), waves = Json::Parse(wavesText);
    if (!levels.is_object() || !waves.is_object()) {
        Log::Error("The rows of the levels are missing");
        return false;
    }
    bool isWhole = true;
    for (const auto& row : levels.value("levels", JsonDocument::array())) {
        try {
            const PackAndLevel id = ReadId(row.at("id"));
            Level level = ReadLevel(row, waves, *this);
            auto* home = FindRow(Packs, [&](const auto& each) { return each.Pack == id.Pack; });
            if (!home) {
                Packs.emplace_back();
                home = &Packs.back();
                home->Pack = id.Pack;
            }
            home->Levels.push_back(std::move(level));
            const auto replays = row.value("replay", JsonDocument::object());
            for (const auto& [scene, film] : replays.items()) Replays[scene] = {id, In("replay", [&] { return ReadCutscene(film); })};
        } catch (const std::exception& error) {
            Log::Error("levels.json, level {}, {}", Json::IdOf(row), error.what());
            isWhole = false;
        }
    }
    return isWhole;
}
