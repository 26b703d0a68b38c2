#pragma once

#include "engine/scene/component.h"
#include "game/contracts/cars.h"
#include "game/data/equipment_slot.h"

class Bomb;

/// Turns the slots of one kind into working equipment on a car.
class AbstractEquipmentSystem : public Component {
public:
    virtual EquipmentType Type() const = 0;
    virtual void Init(IEquipmentable& equipmentable, IActor* attacker);
    virtual void Apply(const EquipmentSlots& slots, Teams team);
    /// Turns the equipment on or off. It is off while its car is dead and after the end of the level.
    virtual void Activate(bool) {}
    /// Removes the mounted equipment. Returns how many seconds that takes.
    virtual float TakeOff() { return 0; }
    /// Returns the part of `damage` that gets through to the car.
    virtual float AbsorbDamage(float damage) { return damage; }
    /// Returns how much the car gets when it collects `quantity` of a resource.
    virtual int Multiply(int quantity) const { return quantity; }

    FIELDS_OF(Component)

protected:
    Weapon AsWeapon() const { return {_attacker, Type()}; }

    Teams Team = Teams::Undefined;
    EquipmentSlots _slots;
    IEquipmentable* _equipmentable = nullptr; // the car that carries this equipment
    Ref<IActor> _attacker;
};

/// Counts the car's bombs and drops them.
class BombEquipmentSystem : public AbstractEquipmentSystem {
public:
    EquipmentType Type() const override;
    void Apply(const EquipmentSlots& bombsSlots, Teams team) override;
    /// Adds bombs; a negative quantity takes some away.
    void AddBomb(int quantity);
    /// Drops a bomb. Returns false if there is none, or if the last one was dropped a moment ago.
    bool TryUseBomb();
    float TimeToNextBomb() const { return _timeToNextBomb; }

    Event<int, int> onChangedBombCount; ///< passes the count before and after
    Event<Bomb&> onSpawnBomb;
    Event<> onCantDropBomb_NoBombs, onEquippedBomb;

    int CurrentBombCount = 0;
    bool IsEquippedBomb = false;
    int CurrentBombID = 0, CurrentBombTier = 0;
    bool canBomb = true;
    bool IsSpending = true;   ///< false: the car never runs out of bombs
    bool isOpponents = false; ///< drops bombs that are marked as an opponent's

    FIELDS_OF(AbstractEquipmentSystem, _generatePoint, _timeToNextBomb)

private:
    Routine Reload();

    Ref<Transform> _generatePoint;
    float _timeToNextBomb = 0.5f;
};
