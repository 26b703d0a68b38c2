#include "game/actors/revive_system.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/sound/sound.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/pool_v2.h"

namespace {
std::vector<ReviveSystem*>& Items() {
    static std::vector<ReviveSystem*> items;
    return items;
}
}

ReviveSystem* RevivesUtility::Find(int gameObjectInstanceId) {
    for (ReviveSystem* system : Items())
        if (system->GameObjectInstanceId() == gameObjectInstanceId) return system;
    return nullptr;
}

ReviveSystem::ReviveSystem(IReviveble& object, int reviveCount, Ref<IReadOnlyTransform> revivePoint)
    : ReviveCount(reviveCount), revavibleObject(&object), _revivePoint(std::move(revivePoint)), _instanceId(object.GetGameObjectInstanceID()) {
    Items().push_back(this);
}
ReviveSystem::~ReviveSystem() { std::erase(Items(), this); }

void ReviveSystem::Run() {
    if (_isRunning) {
        Log::Error("Can not execute Run when IsRunning = {}", "True");
        return;
    }
    _isRunning = true;
    revavibleObject->onDead().Add(*this, [this](IActor&) { OnDead(); });
}
void ReviveSystem::Stop() {
    _isRunning = false;
    if (revavibleObject) revavibleObject->onDead().Remove(*this);
}
void ReviveSystem::OnDead() {
    if (!IsCanRevive()) return;
    _isWaitForRevive = true;
    OnStartWaitToRevive();
}
bool ReviveSystem::TryRevive() {
    if (!IsCanRevive() || !revavibleObject) return false;
    Revive();
    return true;
}

void ReviveSystem::Revive() {
    if (!revavibleObject) return;
    --ReviveCount;
    _isWaitForRevive = false;
    if (_revivePoint) {
        const Vec3 position = _revivePoint->Position();
        const Quat rotation = _revivePoint->Rotation();
        revavibleObject->SetPosition(position);
        revavibleObject->SetRotation(rotation);
    }
    revavibleObject->Revive();
    SpawnGFXRevive(revavibleObject->Position());
    onRevived(*revavibleObject);
}
void ReviveSystem::SpawnGFXRevive(Vec3 point) {
    Sound::PlayOnce("event:/Actors/Player/Mechanics/revive", point);
    const auto* effect = PoolV2::Spawn<GFX>(Pool::GFXs::gfx_Revive, {point});
    if (auto* animator = effect ? effect->Animator() : nullptr) animator->SetTrigger("is_PICKUP");
}

AutoReviveSystem::AutoReviveSystem(IReviveble& object, int reviveCount, Ref<IReadOnlyTransform> revivePoint, float delay)
    : ReviveSystem(object, reviveCount, std::move(revivePoint)), _delay(delay) {
    _timer.onEnd.Add(*this, [this] { TryRevive(); });
}
void AutoReviveSystem::OnStartWaitToRevive() {
    ReviveSystem::OnStartWaitToRevive();
    if (!_timer.IsRunned()) _timer.Run(_delay); // dying again during the delay doesn't restart it
}
void AutoReviveSystem::Stop() {
    ReviveSystem::Stop();
    _timer.Stop();
}

void MissionLevelCarReviveSystem::Revive() {
    // A car that was killed for being too high or too low would die again immediately, so it's revived at the center of the level.
    const float height = revavibleObject->Position().y;
    if (height <= GameConstants::MinPositionY_ToKillActor || height >= GameConstants::MaxPositionY_ToKillActor)
        revavibleObject->SetPosition({0, 1, 0});
    ReviveSystem::Revive();
}
