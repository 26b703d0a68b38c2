#include "game/actors/enemy_kinds.h"

#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/bomb_catapult.h"

COMPONENT(CarAlternator)
COMPONENT(CarAsh)
COMPONENT(CarCatapult)
COMPONENT(CarEnemyEscaper)

namespace {
template<class Weapon, class Model> void Load(Weapon& weapon, const Model& model, Teams team) {
    weapon.Init(team);
    weapon.SetModel(model);
    weapon.ReloadNow();
}
}

void CarAlternator::OnFirstFrame() {
    Car_Enemy::OnFirstFrame();
    const auto show = [this](bool isActive) {
        if (EatAnimator) EatAnimator->SetBool("is_ACTIVE", isActive);
    };
    _shocker->onActive.Add(*this, [show] { show(true); });
    _shocker->onDeActive.Add(*this, [show] { show(false); });
    Load(*_shocker, _model, Team());
}
std::shared_ptr<AbstractDrive> CarAlternator::MakeDrive() {
    if (DriveTypeEnum() != AbstractDrive::Type::alternator) return Car_Enemy::MakeDrive();
    auto drive = std::make_shared<DriveAlternatorAI>(TargetsTypes(), GameFuncs::TimeToFixedFrames(_model.timeReload));
    _shocker->onUse.Add(*drive, [chase = drive.get()](IActor&) { chase->OnShocked(); });
    return drive;
}

void CarAsh::OnFirstFrame() {
    Car_Enemy::OnFirstFrame();
    Load(*_flamer, _model, Team());
}

std::shared_ptr<AbstractDrive> CarEnemyEscaper::MakeDrive() {
    if (DriveTypeEnum() != AbstractDrive::Type::escapingAI) return Car_Enemy::MakeDrive();
    return std::make_shared<DriveEscapingAI>(radiusWalk);
}

void CarCatapult::OnCreated() {
    Car_Enemy::OnCreated();
    _bombCatapult->onThrowing.Add(*this, [this](Bomb&, const IReadOnlyPosition& target) { OnThrowing(target.Position()); });
}
void CarCatapult::OnEnabled() {
    Car_Enemy::OnEnabled();
    Start(LogicCor());
}

Routine CarCatapult::LogicCor() {
    co_await Until(Fight::IsGamePlay);
    _bombCatapult->Init(Team(), this);
    _bombCatapult->ReloadNow();
    for (;; co_await NextFrame()) {
        const IActor* target = Fight::IsGamePlay() && _bombCatapult->IsReloaded() && !IsDeath() ? FindTargetInRadiusThrow() : nullptr;
        if (!target) continue;
        _aim.SetPosition(_bombCatapult->FindAim(*target, _model.predictionValue));
        _bombCatapult->Use(_aim);
    }
}

IActor* CarCatapult::FindTargetInRadiusThrow() const {
    using namespace EntitiesEnurableHandler;
    const auto near = FilterByDist(FilterByActorTypes(FilterByValid(Fight::GetActors()), _targetsTypes), Position(), _model.maxDistanceToThrow);
    for (IActor* actor : FilterByAngleByAxisXZ(near, *this, _model.minAngleToThrow, _model.maxAngleToThrow)) return actor;
    return nullptr;
}

/// Starts the reload and marks the target area, as a warning.
void CarCatapult::OnThrowing(Vec3 target) {
    _bombCatapult->StartReload();
    if (auto* mark = PoolV2::Spawn<GFX>(_model.gfxPlace, {target + Vec3{0, 0.4f, 0}})) mark->EndIn(1.5f);
}
