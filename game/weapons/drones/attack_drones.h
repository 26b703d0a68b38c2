#pragma once

#include "engine/animation/animator.h"
#include "game/foundation/box_bounds.h"
#include "game/foundation/sound_events.h"
#include "game/weapons/drones/dron.h"

class BombCatapult;
class Shocker;

/// Cuts whatever opponent its blade touches.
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
    float DamagePerFrame = 0.1f;          // a step
    int _stepsSinceCut = 0;
    bool _isAttacking = false;
};

/// Carries a bomb over its prey, lets go and comes home for the next one.
class Dron_Bombastik : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron, _rack, predictionDistance, offsetY, _minDistToTargetToDropBomb)

protected:
    void OnStep() override;
    Vec3 TargetPosition() const override;

private:
    Ref<BombCatapult> _rack;
    float predictionDistance = 2, offsetY = 2; // ahead of the prey and above it
    float _minDistToTargetToDropBomb = 3.2f;   // it hovers 2.8 away
};

/// Strikes its prey once from afar, flies there, makes it stand still and comes home to charge.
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
