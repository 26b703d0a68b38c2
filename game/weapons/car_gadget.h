#pragma once

#include "engine/animation/animator.h"
#include "engine/scene/scenes.h"
#include "game/weapons/equipment_system.h"

struct AbstractEquipmentUpgrade;

/// A device mounted on a car. Rams are gadgets, too.
class Car_Gadget : public Component {
public:
    /// Applies the values of the gadget's tier, unfolds it and starts it.
    virtual void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable);
    void SetTeam(Teams team) { _team = team; }
    /// Turns the gadget on or off. It is off while its car is dead and after the end of the level.
    virtual void Activate(bool activate) { _active = activate; }
    /// Unfolds the gadget, or folds it up before it is removed.
    void Open(bool open);

    FIELDS_OF(Component, ShowAnimator)

protected:
    void OnEnabled() override;
    /// Casts the values to those of this kind of gadget. Throws an exception if they belong to another kind.
    template<class Row> static const Row& As(const AbstractEquipmentUpgrade& upgrade) { return dynamic_cast<const Row&>(upgrade); }

    bool _active = false;
    Teams _team{};
    IEquipmentable* _equipmentable = nullptr; // the car that carries this gadget
    Ref<Animator> ShowAnimator;
};

/// Attaches gadgets to the mounts of a car. Each mount gets the item of its slot; several mounts can share a slot.
class AbstractMountsSystem : public AbstractEquipmentSystem {
public:
    struct ConnectorClass {
        int Slot_ID = 0;
        Ref<Transform> Connector;
        Ref<Car_Gadget> Gadget;                      ///< the mounted gadget; during a change, the old one until it has folded up
        int Gadget_ID = EquipmentSlot::UNDEFINED_ID; ///< the mounted item; during a change, the next one
        RoutineHandle change;
        FIELDS(Slot_ID, Connector)
    };

    /// Keeps gadgets whose item hasn't changed. Others are replaced once they have folded up.
    void Apply(const EquipmentSlots& slots, Teams team) override;
    void Activate(bool active) override;
    float TakeOff() override;

    std::vector<ConnectorClass> Mounts;

    FIELDS_OF(AbstractEquipmentSystem, Mounts, _timeToFoldUp)

protected:
    /// Returns null and logs an error if there is no such item.
    virtual Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) = 0;
    /// Creates an instance of the item's template as a child of `connector`.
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
