#include "game/level/train_drop_controller.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/prizes.h"
#include "game/level/resource_pickups.h"
#include "game/level/traps/damage_zones.h"
#include "game/level/traps/explosive_trap.h"

COMPONENT(TrainDrop_Controller)

namespace {
bool IsTurret(const TrainDrop_Controller::Drop& drop) { return drop.Type == ITrainDrop::Type::Alien_turret_01; }
}

void TrainDrop_Controller::OnCreated() {
    TrainDrop() = this;
    const auto* level = Level_Controller::Instance();
    if (level && level->LevelInfo) SetDrops(level->LevelInfo->TrainConfig.Drops);
}
void TrainDrop_Controller::SetDrops(std::vector<Drop> drops) {
    _drops = std::move(drops);
    _requiredDrops.clear();
    _generatedDrops.clear();
}

void TrainDrop_Controller::GenerateDropInWagons(const std::vector<CivilWagonDrop*>& wagons) {
    std::ranges::copy_if(_drops, std::back_inserter(_requiredDrops), &Drop::Required);
    auto left = wagons;
    while (!left.empty()) {
        const auto next = left.begin() + Random::Range(0, int(left.size()));
        _generatedDrops[(*next)->Object().Id()] = GetRandomDrop((*next)->CanTransformToTurret);
        left.erase(next);
    }
}

std::optional<TrainDrop_Controller::Drop> TrainDrop_Controller::GetRandomDrop(bool canGenTurrets) {
    const bool isRequired = !_requiredDrops.empty();
    auto candidates = isRequired ? _requiredDrops : _drops;
    auto chosen = candidates.end();
    if (isRequired && canGenTurrets) chosen = std::ranges::find_if(candidates, IsTurret); // turrets first, since few wagons can carry them
    if (!canGenTurrets) std::erase_if(candidates, IsTurret), chosen = candidates.end();
    if (chosen == candidates.end()) {
        int sum = 0;
        for (const Drop& drop : candidates) sum += drop.Percent;
        float draw = Random::Range(0.0f, float(sum));
        chosen = std::ranges::find_if(candidates, [&](const Drop& drop) { return (draw -= float(drop.Percent)) <= 0; });
        if (chosen == candidates.end()) return {};
        if (chosen->Type == Type::none) {
            Log::Error("Drop is null, can't spawn");
            return {};
        }
    }
    const Drop drop = *chosen;
    if (isRequired) _requiredDrops.erase(std::ranges::find(_requiredDrops, drop));
    return drop;
}

ITrainDrop::Type TrainDrop_Controller::SpawnDropByWagon(CivilWagonDrop& wagon) {
    std::optional<Drop>& loaded = _generatedDrops[wagon.Object().Id()];
    if (!loaded) loaded = GetRandomDrop(wagon.CanTransformToTurret);
    if (!loaded) return Type::none;
    SpawnDrop(wagon.Position(), *loaded, wagon);
    return loaded->Type;
}
void TrainDrop_Controller::SpawnDrop(Vec3 pos, const Drop& drop, CivilWagonDrop& wagon) {
    PoolV2::Show(Pool::Exp::exp1, {pos});
    using Gift = Contracts::GiftBoxesConfig::GiftBox_Type;
    using Resource = ResourcesCollectibles_Controller::Type;
    const auto bonus = [&](Pool::Bonus type) {
        if (auto* thrower = Scenes::FindFirst<BonusCollectibles_Controller>()) thrower->SpawnBonus(pos, type, true);
    };
    const auto gift = [&](Gift type) {
        if (auto* thrower = Scenes::FindFirst<GiftBoxesCollectibles_Controller>()) thrower->SpawnGiftBox(pos, type, true);
    };
    const auto key = [&](Resource type) {
        if (auto* thrower = Scenes::FindFirst<ResourcesCollectibles_Controller>()) thrower->SpawnResource(pos, type, true);
    };
    const auto enemy = [&](Pool::Enemy type) {
        if (const auto& factory = AbstractLevelController::AliensFactory) factory->CreateEnemyByType(type, pos + Vec3::Up() * 6, Quat());
    };
    switch (drop.Type) {
    case Type::none: break;
    case Type::bonus_box_bombs: return bonus(Pool::Bonus::bonus_box_bombs);
    case Type::bonus_box_turbo: return bonus(Pool::Bonus::bonus_box_turbo);
    case Type::bonus_box_armor: return bonus(Pool::Bonus::bonus_box_armor);
    case Type::bonus_box_rubies: return bonus(Pool::Bonus::bonus_box_rubies);
    case Type::enemy_01_01: return enemy(Pool::Enemy::enemy_01_01);
    case Type::enemy_01_01_minion: return enemy(Pool::Enemy::enemy_01_01_minion);
    case Type::Alien_turret_01: return wagon.ShowTurrets(drop.Health, drop.Damage);
    case Type::trap_acid: Start(SpawnTrap(pos, Pool::Trap::long_duration_poison, drop.Damage)); break;
    case Type::trap_exp: Start(SpawnTrap(pos, Pool::Trap::explosion_with_flame, drop.Damage)); break;
    case Type::giftBox_basic: return gift(Gift::Basic);
    case Type::giftBox_bronze: return gift(Gift::Bronze);
    case Type::giftBox_silver: return gift(Gift::Silver);
    case Type::giftBox_golden: return gift(Gift::Golden);
    case Type::silver_key_box: return key(Resource::SilverKey_Box);
    case Type::gold_key_box: return key(Resource::GoldKey_Box);
    }
}

Routine TrainDrop_Controller::SpawnTrap(Vec3 pos, Pool::Trap type, float damage) {
    const Vec3 toward = GetTransform().Position() - GetTransform().Forward() * 5 - pos; // so that traps in different places face different ways
    const Ref<Trap> trap = PoolV2::Spawn<Trap>(type, {pos.Flat(), Quat::Look(toward.Flat())});
    if (!trap) co_return;
    if (auto* poison = dynamic_cast<TrapPoison*>(trap.Get())) poison->SetDamage(damage);
    if (auto* explosive = dynamic_cast<Trap_ExplosionDamage*>(trap.Get())) {
        explosive->Damage = damage;
        co_await NextFrame(); // the wagon is still being destroyed
        if (trap) explosive->Destruct();
    }
}
