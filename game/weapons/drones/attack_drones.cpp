#include "game/weapons/drones/attack_drones.h"

#include "engine/scene/time.h"
#include "game/contracts/fight.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/weapons/bomb.h"
#include "game/weapons/bomb_catapult.h"
#include "game/weapons/box_weapons.h"
#include "game/weapons/hits.h"

COMPONENT(Dron_Saw)
COMPONENT(Dron_Bombastik)
COMPONENT(Dron_Tesla)

using namespace EntitiesEnurableHandler;

void Dron_Saw::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron::Init(upgrade, defaultDronePoint);
    TimeAttack = upgrade.TimeAttack;
    TimeReload = upgrade.TimeReload;
    DamagePerFrame = upgrade.Damage;
    Start(Chase());
}

Routine Dron_Saw::Chase() {
    constexpr float TimeToNextCheck = 0.5f;
    for (;;) {
        co_await NextFrame();
        if (Hunt()) {
            for (float left = TimeAttack; left > 0 && IsValid(_target); left -= Time::Delta()) co_await NextFrame();
            BackToDronePoint();
            co_await Seconds(TimeReload);
        }
        co_await Seconds(TimeToNextCheck);
    }
}

void Dron_Saw::OnStep() {
    Dron::OnStep();
    if (Fight::IsGamePlay()) Cut();
    if (_isAttacking && ++_stepsSinceCut >= 6) ShowCutting(false);
}
void Dron_Saw::Cut() {
    const auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(Team()));
    for (IActor* victim : FilterByIntersectsPhysicts(opponents, _blade->GlobalWorldBounds())) {
        victim->TakeDamage(this, DamageType::Collision, DamagePerFrame, weapon);
        ShowCutting(true);
    }
}
void Dron_Saw::ShowCutting(bool cuts) {
    _stepsSinceCut = 0;
    if (std::exchange(_isAttacking, cuts) == cuts) return;
    if (JawAnimator) JawAnimator->SetBool(GameConstants::AnimatorParam_IsAttack, cuts);
    if (studioEventEmitterController) studioEventEmitterController->StartChangingParamToVal(cuts ? 1 : 0);
}

void Dron_Bombastik::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron::Init(upgrade, defaultDronePoint);
    auto model = _rack->ModelData();
    model.timeReload = upgrade.TimeReload;
    model.upgrade.damage = upgrade.bombasticBombDamage;
    _rack->SetModel(model);
    _rack->Init(Team(), this, weapon);
    _rack->onThrowing.Add(*this, [this](Bomb&, const IReadOnlyPosition&) {
        _rack->StartReload();
        BackToDronePoint();
    });
    _rack->ReloadNow();
}

void Dron_Bombastik::Leave() {
    _rack->Unload(); // otherwise the bomb would drop when the drone is gone
    Dron::Leave();
}

void Dron_Bombastik::OnStep() {
    Dron::OnStep();
    if (!_rack->IsReloaded()) return;
    IActor* prey = Hunt();
    if (prey && Distance(Position(), prey->Position()) < _minDistToTargetToDropBomb) _rack->Use(*prey);
}
Vec3 Dron_Bombastik::TargetPosition() const {
    return _target ? _target->Position() + _target->Forward() * predictionDistance + Vec3{0, offsetY, 0} : Dron::TargetPosition();
}

void Dron_Tesla::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron::Init(upgrade, defaultDronePoint);
    _shocker->Init(Team());
    _shocker->SetModel({upgrade.TimeAttack, upgrade.TimeReload, upgrade.Damage});
    _shocker->onUse.Add(*this, [this](IActor&) { BackToDronePoint(); });
    _shocker->weapon = weapon;
    _shocker->ReloadNow();
}
void Dron_Tesla::OnStep() {
    Dron::OnStep();
    if (!_shocker->IsReloaded) return;
    const bool isHunting = IsValid(_target);
    if (IActor* prey = Hunt(); prey && !isHunting) _shocker->Strike(*prey);
}
bool Dron_Tesla::IsPrey(const IActor& opponent) const { return Has(_shocker->targetsTypes, opponent.CurrentActorType()); }
