#pragma once

#include "game/weapons/drones/dron.h"

class Gun_Controller;

/// Stays beside its car, turns to the nearest foe and shoots, with as many guns as its template has.
class Dron_Gunner : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    void SetTarget(IActor* target) override;
    FIELDS_OF(Dron, Guns)

protected:
    void OnStep() override;
    /// Turns by at most `degrees` toward the target. Without a target, turns to face the same way as the car.
    virtual void Aim(float degrees);
    Quat RotationToTarget(Vec3 from) const;

    std::vector<Ref<Gun_Controller>> Guns;
    float _timeToNextCheck = 0;  // seconds
    Vec3 _offset = {0, 0.2f, 0}; // point to aim at, relative to the target

private:
    Routine Watch();
};

/// Tilts its whole saucer when it aims, as far as `ClampRotateXZ` in its configuration allows.
class Dron_MiniUFO : public Dron_Gunner {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron_Gunner)
};

/// Each gun is a bee that turns and shoots independently.
class Dron_Swarm : public Dron_Gunner {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron_Gunner)

protected:
    void Aim(float degrees) override;
};
