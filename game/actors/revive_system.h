#pragma once

#include "engine/scene/routine.h"
#include "game/contracts/cars.h"
#include "game/foundation/timer.h"

/// Revives an object while it has lives left.
class ReviveSystem : public Tracked {
public:
    ReviveSystem(IReviveble& revavibleObject, int reviveCount, Ref<IReadOnlyTransform> revivePoint);
    ~ReviveSystem() override;

    void Run();
    virtual void Stop();
    bool TryRevive();
    /// Revives the object even if it has no lives left.
    virtual void Revive();
    bool IsCanRevive() const { return ReviveCount > 0; }
    bool IsWaitForRevive() const { return _isWaitForRevive; }
    bool IsRunning() const { return _isRunning; }
    int GameObjectInstanceId() const { return _instanceId; }
    const Ref<IReadOnlyTransform>& GetRevivePoint() const { return _revivePoint; }
    void SetRevivePoint(Ref<IReadOnlyTransform> point) { _revivePoint = std::move(point); }

    int ReviveCount;
    Event<> onStartWaitToRevive;
    Event<IReviveble&> onRevived;

protected:
    virtual void OnStartWaitToRevive() { onStartWaitToRevive(); }
    Ref<IReviveble> revavibleObject;

private:
    void OnDead();
    static void SpawnGFXRevive(Vec3 point);

    Ref<IReadOnlyTransform> _revivePoint;
    int _instanceId;
    bool _isRunning = false, _isWaitForRevive = false;
};

/// Revives the object automatically after a delay.
class AutoReviveSystem : public ReviveSystem {
public:
    AutoReviveSystem(IReviveble& object, int reviveCount, Ref<IReadOnlyTransform> revivePoint, float delay);
    void Stop() override;

protected:
    void OnStartWaitToRevive() override;

private:
    float _delay; // seconds until the revival
    Timer _timer{100};
};

/// Lets the player revive their car in a level, within a time limit.
class MissionLevelCarReviveSystem : public ReviveSystem {
public:
    MissionLevelCarReviveSystem(IReviveble& car, int reviveCount, Ref<IReadOnlyTransform> revivePoint, float delayToRevive)
        : ReviveSystem(car, reviveCount, std::move(revivePoint)), delayToRevive(delayToRevive) {}
    void Revive() override;
    const float delayToRevive; ///< seconds
};

namespace RevivesUtility {
/// Returns the revive system of that object, or null.
ReviveSystem* Find(int gameObjectInstanceId);
}
