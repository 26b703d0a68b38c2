#pragma once

#include "engine/animation/animator.h"
#include "engine/scene/scenes.h"
#include "game/weapons/equipment_system.h"

struct AbstractEquipmentUpgrade;

/// A device that hangs on a car and serves it. Rams are such devices, too.
class Car_Gadget : public Component {
public:
    /// Takes the values of its tier and opens. It works from now on.
    virtual void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable);
    void SetTeam(Teams team) { _team = team; }
    /// It rests while its car is dead and after the end.
    virtual void Activate(bool activate) { _active = activate; }
    /// Unfolds, or folds up before it is taken off.
    void Open(bool open);

    FIELDS_OF(Component, ShowAnimator)

protected:
    void OnEnabled() override;
    /// The values as its kind has them. Throws for those of another kind.
    template<class Row> static const Row& As(const AbstractEquipmentUpgrade& upgrade) { return dynamic_cast<const Row&>(upgrade); }

    bool _active = false;
    Teams _team{};
    IEquipmentable* _equipmentable = nullptr; // the car below which this hangs
    Ref<Animator> ShowAnimator;
};

/// Hangs devices on the mounts of a car. Each takes the item of its slot, and several may have the same one.
class AbstractMountsSystem : public AbstractEquipmentSystem {
public:
    struct ConnectorClass {
        int Slot_ID = 0;
        Ref<Transform> Connector;
        Ref<Car_Gadget> Gadget;                      ///< while another one is due, the old one folds up here
        int Gadget_ID = EquipmentSlot::UNDEFINED_ID; ///< of the one that hangs there or is due
        RoutineHandle change;
        FIELDS(Slot_ID, Connector)
    };

    /// The same item stays as it is. Another one comes when the first has folded up.
    void Apply(const EquipmentSlots& slots, Teams team) override;
    void Activate(bool active) override;
    float TakeOff() override;

    std::vector<ConnectorClass> Mounts;

    FIELDS_OF(AbstractEquipmentSystem, Mounts, _timeToFoldUp)

protected:
    /// Null, and a log line, when there is no such item.
    virtual Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) = 0;
    /// A copy of the item's template at its place.
    template<class T> static T* Make(Transform& connector, const std::string& path) {
        SceneObject* object = Templates::Make(path, &connector);
        return object ? object->Get<T>() : nullptr;
    }

private:
    void Change(ConnectorClass& mount, const EquipmentData& item);
    Routine MountLater(ConnectorClass& mount, EquipmentData item);
    void Mount(ConnectorClass& mount, const EquipmentData& item);

    float _timeToFoldUp = 1; // seconds
};
