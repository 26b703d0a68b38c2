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
    /// Towards its target, or ahead like its car.
    virtual void Aim(float degrees);
    Quat WayToTarget(Vec3 from) const;

    std::vector<Ref<Gun_Controller>> Guns;
    float _timeToNextCheck = 0; // seconds

private:
    Routine Watch();
};

/// Turns its whole saucer as far as its row says.
class Dron_MiniUFO : public Dron_Gunner {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron_Gunner)
};

/// Each gun is a bee that turns by itself and shoots when it likes.
class Dron_Swarm : public Dron_Gunner {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    FIELDS_OF(Dron_Gunner)

protected:
    void Aim(float degrees) override;
};
