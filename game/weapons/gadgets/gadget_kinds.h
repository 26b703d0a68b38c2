#pragma once

#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "game/weapons/car_gadget.h"

/// Calls `Work` every `_period` seconds of gameplay, except when the gadget is off at that moment.
class PeriodicGadget : public Car_Gadget {
public:
    FIELDS_OF(Car_Gadget)

protected:
    void OnStep() override;
    virtual void Work() = 0;

    float _period = 1; // seconds
    float _time = 0;
};

class Car_Medikit : public PeriodicGadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    FIELDS_OF(PeriodicGadget, Crosses)

protected:
    void Work() override;

private:
    Ref<ParticleEffect> Crosses;
    float pointsHpHealing = 10;
};

/// Fills the turbo.
class Car_TurboEnforcer : public PeriodicGadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    FIELDS_OF(PeriodicGadget)

protected:
    void Work() override { _equipmentable->TurboAdd(_percentAdd); }

private:
    float _percentAdd = 0;
};

/// Makes bombs. The next one visibly grows on the model.
class Car_Bombreplicator : public PeriodicGadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    FIELDS_OF(PeriodicGadget)

protected:
    void OnStep() override;
    void Work() override;

private:
    Ref<Transform> _bomb; // the part of the model that grows
};

/// Absorbs the damage to its car until the shield is used up.
class Car_Powershield : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    /// Attaches the visible shield to `connector`.
    void SetConnector(Transform& connector);
    /// Absorbs damage, and returns the part that gets through.
    float SetDamageToShield(float damage);
    void ShieldOff();

    FIELDS_OF(Car_Gadget, _shieldGFX_GO)

protected:
    void OnFrame() override;
    void OnDestroyed() override;

private:
    Ref<SceneObject> _shieldGFX_GO;
    std::vector<Ref<GroundMark>> _marks; // the visible shield
    float _maxShieldHP = 100, _currentShieldHP = 100;
    float _flash = 0; // 1 right after a hit, then fades to 0
};

/// Raises the car's speed permanently when play begins.
class Car_Speedbooster : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    FIELDS_OF(Car_Gadget)

protected:
    void OnStep() override;

private:
    float _percentAdd = 0;
    bool _setedSpeed = false;
};

/// Multiplies every resource that the player collects in the level.
class MultyplierResourcesGadget : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    /// Returns the multiplied quantity, or the same quantity while the gadget is off.
    int Multiply(int quantity) const { return _active ? int(_multiplier * float(quantity) + _rest) : quantity; }

    FIELDS_OF(Car_Gadget)

protected:
    void OnDestroyed() override;

private:
    int FuncMultiply(int quantity);
    float _multiplier = 1, _rest = 0; // `_rest` carries fractions over, since most resources come one by one
};
/// Shows the resources in turn. An event of its animation switches to the next one.
class MultyplierResourcesGadget_ChangerResourceVisualByAnimation : public Component {
public:
    void AnimEvent_StartAnim();

    FIELDS_OF(Component, _resources)
    METHODS_OF(Component, AnimEvent_StartAnim)

private:
    std::vector<Ref<SceneObject>> _resources;
    size_t _indexActive = 0;
};

/// Knocks away all opponents nearby. `Work` starts the charging animation, whose event calls `KnockBack`.
class Car_KnockBack : public PeriodicGadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    void KnockBack();

    FIELDS_OF(PeriodicGadget, Wave, Explosion_Radius, RadiusCheck)
    METHODS_OF(PeriodicGadget, KnockBack)

protected:
    void Work() override;

private:
    Routine Charge();

    Ref<ParticleEffect> Wave;
    float Explosion_Radius = 5, RadiusCheck = 5; // radius of the push, and of the damage
    float _force = 20, _damage = 20;
};
