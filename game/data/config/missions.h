#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"

#include <memory>
#include <string>
#include <vector>

/// Texts and icons of the missions, and the icons of the loading screen.
class MissionsConfig : public NamedConfig<MissionsConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Missions_Config";
    using Type = Contracts::Missions_Level::Type;

    struct BossIcons {
        Pool::Enemy bossType{};
        std::string Ico;
        FIELDS(bossType, Ico)
    };
    struct Mission {
        MissionsConfig::Type Type{};
        std::string Caption, Description, DescriptionOnLevel; // text keys
        bool GoToFinish = false;
        std::string Ico;
        std::vector<MissionsConfig::BossIcons> BossIcons;
        FIELDS(Type, Caption, Description, DescriptionOnLevel, GoToFinish, Ico, BossIcons)
    };
    struct PreloaderIco {
        Contracts::Game::GameState State{};
        std::string Ico;
        FIELDS(State, Ico)
    };

    /// Adds an empty row for a type that has none.
    const Mission& GetMission(Type type);
    std::string GetCaption(Type type);
    const std::string& GetDescription(Type type) { return GetMission(type).Description; }
    const std::string& GetDescriptionOnLevel(Type type) { return GetMission(type).DescriptionOnLevel; }
    bool GetGoToFinishAfterMission(Type type) { return GetMission(type).GoToFinish; }
    const std::string& GetIco(Type type, Pool::Enemy idBoss = {});
    const std::string& GetIco_Preloader(Contracts::Game::GameState state) const;
    std::string GetPackSimbol(int pack) const;

    std::vector<std::shared_ptr<Mission>> Missions;
    std::vector<PreloaderIco> PreloaderIcos;
    std::string _0_ = "0_", _A = "A", _B = "B", _C = "C";
    FIELDS(Missions, PreloaderIcos, _0_, _A, _B, _C)
};
