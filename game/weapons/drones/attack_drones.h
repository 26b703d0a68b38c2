#pragma once

#include "engine/animation/animator.h"
#include "game/foundation/box_bounds.h"
#include "game/foundation/sound_events.h"
#include "game/weapons/drones/dron.h"

class BombCatapult;
class Shocker;

/// Cuts any opponent that its blade touches.
class Dron_Saw : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron, _blade, JawAnimator, studioEventEmitterController)

protected:
    void OnStep() override;

private:
    Routine Chase();
    void Cut();
    void ShowCutting(bool cuts);

    Ref<BoxBounds> _blade;
    Ref<Animator> JawAnimator;
    Ref<StudioEventEmitterController> studioEventEmitterController;
    float TimeAttack = 5, TimeReload = 5; // seconds
    float DamagePerFrame = 0.1f;          // per physics step
    int _stepsSinceCut = 0;
    bool _isAttacking = false;
};

/// Carries a bomb over its target, drops it and flies home for the next one.
class Dron_Bombastik : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    void Leave() override;
    FIELDS_OF(Dron, _rack, predictionDistance, offsetY, _minDistToTargetToDropBomb)

protected:
    void OnStep() override;
    Vec3 TargetPosition() const override;

private:
    Ref<BombCatapult> _rack;
    float predictionDistance = 2, offsetY = 2; // units; the drone hovers this far ahead of its target, and this far above
    float _minDistToTargetToDropBomb = 3.2f;   // units; drops the bomb when closer than this; the drone hovers 2.8 from its target
};

/// Strikes its target once from afar, flies there, shocks it and flies home to recharge.
class Dron_Tesla : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron, _shocker)

protected:
    void OnStep() override;
    bool IsPrey(const IActor& opponent) const override;

private:
    Ref<Shocker> _shocker;
};
