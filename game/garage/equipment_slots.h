#pragma once

#include "game/contracts/game_states.h"
#include "game/data/progress/cars.h"
#include "game/garage/cars_panel.h"
#include "game/garage/garage_screen.h"
#include "game/ui/equipment_views.h"
#include "game/ui/ierarchy_items.h"

/// One place of the car: closed, free or filled.
class ItemEquipmentSlot : public Component {
public:
    using SlotData = Progress::Cars::Car::SlotData;
    CLASS_ENUM(State, Unlocked, Locked, Equipped = 3, WaitForSwap, UnlockedActive)

    Event<ItemEquipmentSlot&> onClick;
    Event<ItemEquipmentSlot&, const Progress::Equipments::Item&> onDrop;

    /// The place at that index of the car's list of its kind.
    void Init(int carId, EquipmentType type, int index);
    /// As the saved game has it. A place that an upgrade has opened meanwhile shows that once.
    void UpdateVisual();
    void SetState(State state);
    State Current() const { return _current; }
    /// It is asked for and still closed.
    void StartBlinkWarning();

    EquipmentType Type() const { return _type; }
    const SlotData& Saved() const { return *_slotData; }

    FIELDS_OF(Component, _item, _equipmentTypeIco, _txtUnlockedAtLevel)

protected:
    void OnCreated() override;

private:
    bool TakeNeedAnimatingUnlock() const;
    /// Some item for it lies on no car.
    bool IsItemFree() const;
    Routine BecomeActive();
    Routine Blink();

    Ref<ItemTile> _item;
    Ref<Image> _equipmentTypeIco;
    Ref<Text> _txtUnlockedAtLevel;

    int _carId = 0, _index = 0;
    EquipmentType _type{};
    std::shared_ptr<SlotData> _slotData;
    State _current = State::Locked;
    int _shownItem = SlotData::UNDEFINE_SLOT_ID;
    RoutineHandle _becoming, _blinking;
};

/// What the player's car carries, kind by kind.
class CarsSlots : public GarageScreen {
public:
    Event<ItemEquipmentSlot&> onClickSlot;
    Event<ItemEquipmentSlot&, const Progress::Equipments::Item&> onDropOnSlot; ///< an item was pulled there

    Game::GameState GameState() const override { return Game::GameState::CarsSlots; }
    void GenerateSlots(int carId);
    void UpdateVisual();
    /// There is nowhere to put it: says so and points at the closed places.
    void ShowWarningNoUnlockedSlots(EquipmentType type);
    /// The player is to say which of the filled places gives way. Ends with `UpdateVisual`.
    void SetStateWaitForSwapSlotsByType(EquipmentType type);
    /// That item is being pulled: where it may go. Ends with `UpdateVisual`.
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
