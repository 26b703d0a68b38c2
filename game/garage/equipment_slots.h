#pragma once

#include "game/contracts/game_states.h"
#include "game/data/progress/cars.h"
#include "game/garage/cars_panel.h"
#include "game/garage/garage_screen.h"
#include "game/ui/equipment_views.h"
#include "game/ui/ierarchy_items.h"

/// One equipment slot of the car: locked, free or filled.
class ItemEquipmentSlot : public Component {
public:
    using SlotData = Progress::Cars::Car::SlotData;
    CLASS_ENUM(State, Unlocked, Locked, Equipped = 3, WaitForSwap, UnlockedActive)

    Event<ItemEquipmentSlot&> onClick;
    Event<ItemEquipmentSlot&, const Progress::Equipments::Item&> onDrop;

    /// Chooses the slot to show: the one at `index` among the car's slots of that type.
    void Init(int carId, EquipmentType type, int index);
    /// Shows the saved state. If an upgrade has just unlocked the slot, an animation shows that once.
    void UpdateVisual();
    void SetState(State state);
    State Current() const { return _current; }
    /// Call when the player needs this slot but it's still locked.
    void StartBlinkWarning();

    EquipmentType Type() const { return _type; }
    const SlotData& Saved() const { return *_slotData; }

    FIELDS_OF(Component, _item, _equipmentTypeIco, _txtUnlockedAtLevel)

protected:
    void OnCreated() override;

private:
    bool TakeNeedAnimatingUnlock() const;
    /// Whether the player has an item that would fit here and isn't on any car.
    bool IsItemFree() const;
    Routine ActivateLater();
    Routine Blink();

    Ref<ItemTile> _item;
    Ref<Image> _equipmentTypeIco;
    Ref<Text> _txtUnlockedAtLevel;

    int _carId = 0, _index = 0;
    EquipmentType _type{};
    std::shared_ptr<SlotData> _slotData;
    State _current = State::Locked;
    int _shownItem = SlotData::UNDEFINE_SLOT_ID;
    RoutineHandle _activation, _blinking;
};

/// The equipment slots of the player's car, by kind.
class CarsSlots : public GarageScreen {
public:
    Event<ItemEquipmentSlot&> onClickSlot;
    Event<ItemEquipmentSlot&, const Progress::Equipments::Item&> onDropOnSlot; ///< an item was dropped on the slot

    Game::GameState GameState() const override { return Game::GameState::CarsSlots; }
    void GenerateSlots(int carId);
    void UpdateVisual();
    /// Tells the player that no slot is free for that kind, and highlights the locked ones.
    void ShowWarningNoUnlockedSlots(EquipmentType type);
    /// Marks the slots of that kind, so that the player can choose one for a new item. `UpdateVisual` ends this.
    void SetStateWaitForSwapSlotsByType(EquipmentType type);
    /// Highlights the slots that the dragged item fits. `UpdateVisual` ends this.
    void ShowWhereItFits(const Progress::Equipments::Item& item);

    FIELDS_OF(GarageScreen, _slotsItems, _carLevel, _pnlWarningNoSlot)

protected:
    void OnCreated() override { _pnlWarningNoSlot->Hide(); }

private:
    Routine Warn();

    IerarchyItems<ItemEquipmentSlot> _slotsItems;
    Ref<UICarRank> _carLevel;
    Ref<AbstractPanel> _pnlWarningNoSlot;
    RoutineHandle _warning;
};
