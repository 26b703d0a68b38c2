#include "game/data/config/missions.h"

#include "engine/core/log.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"

const MissionsConfig::Mission& MissionsConfig::GetMission(Type type) {
    for (const auto& mission : Missions)
        if (mission->Type == type) return *mission;
    Missions.push_back(std::make_shared<Mission>());
    Missions.back()->Type = type;
    return *Missions.back();
}
std::string MissionsConfig::GetCaption(Type type) { return type == Type::none ? "NONE" : GetMission(type).Caption; }
const std::string& MissionsConfig::GetIco(Type type, Pool::Enemy idBoss) {
    const Mission& mission = GetMission(type);
    for (const auto& icon : mission.BossIcons)
        if (icon.bossType == idBoss) return icon.Ico;
    return mission.Ico;
}
const std::string& MissionsConfig::GetIco_Preloader(Contracts::Game::GameState state) const {
    if (const auto* found = FindRow(PreloaderIcos, [&](const PreloaderIco& each) { return each.State == state; })) return found->Ico;
    Log::Error("QOR | Ico null! GetIco_Preloader wrong state {}", EnumName(state));
    return PreloaderIcos.at(0).Ico;
}
std::string MissionsConfig::GetPackSimbol(int pack) const {
    switch (pack) {
    case 0: return _0_;
    case 1: return _A;
    case 2: return _B;
    case 3: return _C;
    default: return "NULL";
    }
}
