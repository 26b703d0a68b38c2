#pragma once

#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "game/weapons/car_gadget.h"

/// Does its work every so many seconds of play.
class PeriodicGadget : public Car_Gadget {
public:
    FIELDS_OF(Car_Gadget)

protected:
    void OnStep() override;
    virtual void Work() = 0;

    float _period = 1; // seconds
    float _time = 0;
};

/// Heals the car.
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

/// Makes bombs. One sees the next one grow.
class Car_Bombreplicator : public PeriodicGadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    FIELDS_OF(PeriodicGadget)

protected:
    void OnStep() override;
    void Work() override;

private:
    Ref<Transform> _bomb; // a part of the model
};

/// Takes the damage of its car until it is used up.
class Car_Powershield : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    /// Where one sees it.
    void SetConnector(Transform& connector);
    /// What passes of a damage.
    float SetDamageToShield(float damage);
    void ShieldOff();

    FIELDS_OF(Car_Gadget, _shieldGFX_GO)

protected:
    void OnFrame() override;
    void OnDestroyed() override;

private:
    Ref<SceneObject> _shieldGFX_GO;
    std::vector<Ref<GroundMark>> _marks; // what one sees of it
    float _maxShieldHP = 100, _currentShieldHP = 100;
    float _flash = 0; // 1 when it was hit just now
};

/// Makes the car faster, once.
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

/// Makes more of every resource that the level counts.
class MultyplierResourcesGadget : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    /// What that quantity becomes; the same while it rests.
    int Multiply(int quantity) const { return _active ? int(_multiplier * float(quantity) + _rest) : quantity; }

    FIELDS_OF(Car_Gadget)

protected:
    void OnDestroyed() override;

private:
    int FuncMultiply(int quantity);
    float _multiplier = 1, _rest = 0; // most finds come one by one: half of one waits for the next
};
/// Shows the resources in turn. Its look asks for the next one.
class MultyplierResourcesGadget_ChangerResourceVisualByAnimation : public Component {
public:
    void AnimEvent_StartAnim();

    FIELDS_OF(Component, _resources)
    METHODS_OF(Component, AnimEvent_StartAnim)

private:
    std::vector<Ref<SceneObject>> _resources;
    size_t _indexActive = 0;
};

/// Knocks everybody away who is near. Its look charges first, and then calls the blow.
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
    float Explosion_Radius = 5, RadiusCheck = 5; // of the push and the damage
    float _force = 20, _damage = 20;
};
