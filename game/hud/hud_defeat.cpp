#include "game/hud/hud_defeat.h"

#include "engine/ui/text_widget.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/enemies.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_Defeat)

namespace {
struct Culprit {
    std::string picture, name;
};

Culprit WhoEnded(const LevelTally& tally) {
    if (!tally.LastWreck) return {"clock-o", "TIME IS UP"};
    const auto& [attacker, kind, damage] = *tally.LastWreck;
    if (const auto type = ParseEnum<Pool::Enemy>(attacker))
        if (const auto* enemy = EnemiesConfig::Instance().GetEnemyByType(*type)) return {enemy->ico, enemy->name};
    if (damage == Contracts::Car::DamageType::Water) return {"tint", "DEEP WATER"};
    if (damage == Contracts::Car::DamageType::Flame) return {"fire", "FIRE"}; // the fire may outlast the car that lit it
    if (kind == ActorType::AlienTurret) return {"model:alien_gun", "ALIEN GUN"};
    if (kind == ActorType::Wagon || kind == ActorType::AlienWagon) return {"train", "TRAIN"};
    return {"warning", "TRAP"};
}
}

void HUD_Defeat::Show(const LevelTally& tally, const Mission& mission) {
    _mission->Init(mission);
    _mission->CounterCheng(mission.Counter);
    const Culprit culprit = WhoEnded(tally);
    Pictures::Show(*_culprit, culprit.picture);
    _say->SetText(Localizator::ByKey(culprit.name));
}
