#include "game/weapons/equipment_system.h"

#include "engine/sound/sound.h"
#include "game/contracts/items.h"
#include "game/foundation/pool_v2.h"
#include "game/weapons/bomb.h"

COMPONENT(BombEquipmentSystem)

void AbstractEquipmentSystem::Init(IEquipmentable& equipmentable, IActor* attacker) {
    _equipmentable = &equipmentable;
    _attacker = attacker;
}
void AbstractEquipmentSystem::Apply(const EquipmentSlots& slots, Teams team) {
    _slots = slots;
    Team = team;
}

EquipmentType BombEquipmentSystem::Type() const { return EquipmentType::Bomb; }
void BombEquipmentSystem::Apply(const EquipmentSlots& bombsSlots, Teams team) {
    AbstractEquipmentSystem::Apply(bombsSlots, team);
    IsEquippedBomb = !bombsSlots.empty() && bombsSlots.front()->IsBusy();
    if (!IsEquippedBomb) return;
    CurrentBombTier = bombsSlots.front()->EquipmentData.tier;
    CurrentBombID = bombsSlots.front()->EquipmentData.id;
    onEquippedBomb();
}

void BombEquipmentSystem::AddBomb(int quantity) {
    const int before = std::exchange(CurrentBombCount, CurrentBombCount + quantity);
    onChangedBombCount(before, CurrentBombCount);
}

bool BombEquipmentSystem::TryUseBomb() {
    if (!canBomb) return false;
    const Vec3 position = (_generatePoint ? *_generatePoint : GetTransform()).Position();
    if (CurrentBombCount <= 0) {
        Sound::PlayOnce("event:/Actors/Player/Mechanics/bomb_deploy_01_denided", position);
        onCantDropBomb_NoBombs();
        return false;
    }
    // Don't use up a bomb whose kind or tier doesn't exist.
    const auto* row = Bombs_Config::Instance().GetBomb_ID(CurrentBombID);
    if (!row || CurrentBombTier < 1 || CurrentBombTier > int(row->Upgrades.size())) return false;
    if (IsSpending) AddBomb(-1);
    if (_timeToNextBomb > 0) Start(Reload());
    auto* bomb = PoolV2::Spawn<Bomb>(row->type, {position});
    if (!bomb) return true;
    bomb->setDmgBoss = true;
    bomb->SetDmgPlayer(true); // hurts players' cars of other teams
    bomb->Init(Team, _attacker.Get(), AsWeapon());
    bomb->Init(row->GetUpgradeByTier(CurrentBombTier));
    bomb->StartDelayToBoom();
    bomb->SetBombPlace_Effect(isOpponents);
    bomb->EnableCheckCollision();
    Sound::PlayOnce("event:/Actors/Player/Mechanics/bomb_deploy_01", position);
    onSpawnBomb(*bomb);
    return true;
}
Routine BombEquipmentSystem::Reload() {
    canBomb = false;
    co_await Seconds(_timeToNextBomb);
    canBomb = true;
}
