#include "game/garage/equipment_slots.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/items.h"
#include "game/data/config/equipment.h"
#include "game/data/garage_transactions.h"
#include "game/ui/drag_and_drop.h"
#include "game/ui/pictures.h"

COMPONENT(ItemEquipmentSlot)
COMPONENT(CarsSlots)

namespace {
constexpr float TimeToWarn = 2;
}

void ItemEquipmentSlot::OnCreated() {
    Get<Button>()->onClick.Add(*this, [this] { onClick(*this); });
    auto& button = *Get<DragAndDropButton>();
    button.GetItem = [this] { return Progress::equipments().GetElemBy(_slotData->progressElemID); };
    button.OnDropAction.Add(*this, [this](const Progress::Equipments::Item& item) { onDrop(*this, item); });
}

void ItemEquipmentSlot::Init(int carId, EquipmentType type, int index) {
    std::tie(_carId, _type, _index) = std::tie(carId, type, index);
    _slotData = Progress::cars().ReturnCar(carId)->GetSlotsBy(type).at(size_t(index));
    Object().SetName("Slot" + EnumName(type) + std::to_string(index));
    Pictures::Show(*_equipmentTypeIco, EquipmentsManager::GetEquipmentIco(type));
    if (_slotData->isUnlocked || type == EquipmentType::Bomb) return;
    try {
        const int step = CarsUpgrades::Instance().GetCarUpgrades(carId)->GetIndexUpgradeLevelUnlockedSlot(type, index);
        _txtUnlockedAtLevel->SetText(std::to_string(step + 2)); // level of the car after the upgrade that unlocks this slot
    } catch (const std::out_of_range& error) {
        Log::Error("The car {}: {}", carId, error.what());
    }
}

void ItemEquipmentSlot::UpdateVisual() {
    if (!_slotData->isUnlocked) return SetState(State::Locked);
    if (const auto item = Progress::equipments().GetElemBy(_slotData->progressElemID)) {
        _activation.Stop();
        _item->Insert(EquipmentModel(*item));
        if (std::exchange(_shownItem, item->progressElemID) != item->progressElemID && _current != State::Locked) Get<Animator>()->SetTrigger("Fill");
        return SetState(State::Equipped);
    }
    _shownItem = SlotData::UNDEFINE_SLOT_ID;
    if (_activation.IsRunning()) return;
    SetState(State::Unlocked);
    if (TakeNeedAnimatingUnlock()) {
        Get<Animator>()->SetTrigger("Unlock");
        _activation = Start(ActivateLater());
    } else if (IsItemFree()) {
        SetState(State::UnlockedActive);
    }
}

void ItemEquipmentSlot::SetState(State state) {
    _current = state;
    Animator& look = *Get<Animator>();
    look.SetBool("is_UNLOCKED", state != State::Locked);
    look.SetBool("is_ACCEPTABLE", state == State::UnlockedActive);
    look.SetBool("is_FILLED", state == State::Equipped || state == State::WaitForSwap);
    look.SetBool("is_SWAP", state == State::WaitForSwap);
}

bool ItemEquipmentSlot::TakeNeedAnimatingUnlock() const {
    auto* car = Game::GetCar(_carId);
    if (!car || size_t(_index) >= car->GetSlotsBy(_type).size()) return false;
    return std::exchange(car->GetSlotsBy(_type)[size_t(_index)].isNeedAnimatingUnlock, false);
}
bool ItemEquipmentSlot::IsItemFree() const {
    const auto car = Progress::cars().ReturnCar(_carId);
    const auto items = Progress::Equipments::FilterByIsUnEquippedToCars(Progress::equipments().GetElemsBy(_type));
    return std::ranges::any_of(items, [&](const auto& item) { return !GarageTransactions::HasSameGadget(*car, *item); });
}

Routine ItemEquipmentSlot::ActivateLater() {
    co_await Seconds(1);
    if (IsItemFree()) SetState(State::UnlockedActive);
}

void ItemEquipmentSlot::StartBlinkWarning() {
    _blinking.Stop();
    _blinking = Start(Blink());
}
Routine ItemEquipmentSlot::Blink() {
    Get<Animator>()->SetBool("is_WARNING", true);
    co_await Seconds(TimeToWarn);
    Get<Animator>()->SetBool("is_WARNING", false);
}

void CarsSlots::GenerateSlots(int carId) {
    _slotsItems.DestroyAll();
    const auto car = Progress::cars().ReturnCar(carId);
    _carLevel->ReInit(car->ActiveLevel_Upgrade);
    for (const auto type : EnumValues<EquipmentType>())
        for (size_t i = 0; type != EquipmentType::None && i < car->GetSlotsBy(type).size(); ++i) {
            ItemEquipmentSlot& slot = _slotsItems.CreateNewItem();
            slot.Init(carId, type, int(i));
            slot.onClick.Add(*this, [this](ItemEquipmentSlot& pressed) { onClickSlot(pressed); });
            slot.onDrop.Add(*this, [this](ItemEquipmentSlot& target, const Progress::Equipments::Item& item) { onDropOnSlot(target, item); });
        }
    UpdateVisual();
}

void CarsSlots::UpdateVisual() {
    for (const auto& slot : _slotsItems.GetAllElements()) slot->UpdateVisual();
}

void CarsSlots::SetStateWaitForSwapSlotsByType(EquipmentType type) {
    for (const auto& slot : _slotsItems.GetAllElements())
        if (slot->Type() == type && slot->Saved().isUnlocked) slot->SetState(ItemEquipmentSlot::State::WaitForSwap);
}

void CarsSlots::ShowWhereItFits(const Progress::Equipments::Item& item) {
    using enum ItemEquipmentSlot::State;
    const auto car = Progress::cars().GetCurrentCar();
    for (const auto& slot : _slotsItems.GetAllElements()) {
        const auto& saved = slot->Saved();
        if (!saved.isUnlocked || saved.progressElemID == item->progressElemID) continue;
        if (slot->Type() == item->type && GarageTransactions::Fits(*car, saved.slotID, *item))
            slot->SetState(saved.IsBusy() ? WaitForSwap : UnlockedActive);
        else if (!saved.IsBusy()) slot->SetState(Unlocked);
    }
}

void CarsSlots::ShowWarningNoUnlockedSlots(EquipmentType type) {
    for (const auto& slot : _slotsItems.GetAllElements())
        if (slot->Type() == type && !slot->Saved().isUnlocked) slot->StartBlinkWarning();
    _warning.Stop();
    _warning = Start(Warn());
}
Routine CarsSlots::Warn() {
    _pnlWarningNoSlot->Show();
    co_await Seconds(TimeToWarn);
    _pnlWarningNoSlot->Hide();
}
