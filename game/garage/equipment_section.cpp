#include "game/garage/equipment_section.h"

#include "engine/sound/sound.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/game_section.h"
#include "game/garage/garage_controller.h"
#include "game/garage/markers.h"
#include "game/shell/scene_parameters.h"

COMPONENT(EquipmentsFunctionalCategories)
COMPONENT(GarageEquipment)

using FilterType = UIEquipmentsInventory::FilterType;
using TileState = UIItemEquipment::State;

void GarageEquipment::OnCreated() {
    EquipmentsFunctionalCategories->onChanging().Add(*this, &GarageEquipment::OnTab);
    EquipmentsFunctionalCategories->Init();
    EquipmentsInventory->onChangedFilter.Add(*this, &GarageEquipment::OnChangedFilter);
    EquipmentsInventory->onClickItem.Add(*this, &GarageEquipment::OnClickItem);
    CarsSlots->onClickSlot.Add(*this, [this](ItemEquipmentSlot& slot) { OnClickSlot(slot); });
    EquipmentInfoUI->onClickEquip.Add(*this, &GarageEquipment::OnEquip);
    EquipmentInfoUI->onClickUnEquip.Add(*this, &GarageEquipment::OnUnEquip);
    EquipmentInfoUI->onClickGoToTestRoom.Add(*this, [](const Item& item) {
        auto& parameters = SceneParameters::Instance();
        parameters.TestRoomSelectedGadgetType = item->type;
        parameters.TestRoomSelectedDeviceId = item->configElemID;
        parameters.testRoomSelectedEqupmentTier = item->tier;
        Garage_Controller::Instance()->ShowContent(Garage_Controller::ContentType::TestRoom);
    });
    EquipmentInfoUI->onHide().Add(*this, [this] {
        EndSwap();
        if (!IsMerging()) EquipmentsInventory->DoStateAllElems(TileState::Passive);
    });
    CarsSlots->onDropOnSlot.Add(*this, &GarageEquipment::OnDropOnSlot);
    EquipmentsInventory->onDropItem.Add(*this, &GarageEquipment::OnDropBack);
    Get<DragAndDrop>()->OnDrag.Add(*this, &GarageEquipment::OnDrag);
    Get<DragAndDrop>()->OnDragUp.Add(*this, &GarageEquipment::OnDragUp);
    Merge->onUnEquip.Add(*this, [this](EquipmentType type) { OnEquipUnEquip(type, false); });
}

namespace {
/// The first kind of which the player has items.
FilterType FilterWithItems() {
    constexpr FilterType Order[] = {FilterType::Turret, FilterType::Ram, FilterType::Gadget, FilterType::Bomb, FilterType::Drone};
    const auto hasItems = [](FilterType filter) { return !Progress::equipments().GetElemsBy(filter).empty(); };
    const auto* found = std::ranges::find_if(Order, hasItems);
    return found == std::end(Order) ? Order[0] : *found;
}
}

void GarageEquipment::Open() {
    const auto wanted = std::exchange(SceneParameters::Instance().selectFilerAfterLoadSceneGarage, FilterType::None);
    EquipmentsInventory->Show();
    auto& tabs = *EquipmentsFunctionalCategories;
    // While the tabs are changing, `SwitchState` fails, but a press takes effect after the change.
    tabs.IsChanging() ? tabs.SimulatePress(EquipmentsTab::Inventory) : tabs.SwitchState(EquipmentsTab::Inventory);
    EquipmentsInventory->ChangeFilter(wanted == FilterType::None ? FilterWithItems() : wanted);
    Garage_Controller::Instance()->CarPlatform->TryChangeCar(Progress::game().CurrentCarId);
    ShowDrones();
}

void GarageEquipment::OnTab(EquipmentsTab tab) {
    auto& markers = *GetInParents<GarageUIMarkersController>();
    tab == EquipmentsTab::Merge ? markers.OnStateMerge() : markers.OnStateSlotsEquipments();
    if (tab == EquipmentsTab::Merge) {
        EndSwap();
        Merge->Open(*EquipmentsInventory);
        return;
    }
    Merge->Close();
    CarsSlots->Show();
    CarsSlots->GenerateSlots(Progress::game().CurrentCarId);
    GarageMarkerSystem()->ReInit();
    EquipmentsInventory->UpdateVisualAllItems();
}

void GarageEquipment::Refresh() {
    if (!EquipmentsInventory->IsShowed()) return;
    if (IsMerging()) {
        Merge->UpdateVisual();
        return;
    }
    CarsSlots->UpdateVisual();
    if (_equipmentDataToEquip) CarsSlots->SetStateWaitForSwapSlotsByType(_equipmentDataToEquip->type); // the player is still choosing a slot
    EquipmentsInventory->Refresh();
    if (!EquipmentInfoUI->IsShowed()) return;
    EquipmentInfoUI->Refresh();
    if (auto* tile = EquipmentsInventory->GetUIItemEquipment(EquipmentInfoUI->EquipmentDataInfoShowed()->progressElemID))
        tile->DoState(TileState::Active);
}

bool GarageEquipment::GoBack() {
    if (Merge->GoBack()) return true;
    if (!EquipmentInfoUI->IsShowed()) return false;
    EquipmentInfoUI->Hide();
    return true;
}

void GarageEquipment::OnChangedFilter(FilterType from, FilterType to) {
    if (IsMerging()) return;
    for (const FilterType seen : {from, to})
        if (seen != FilterType::None) Progress::equipments().UnSetMarkerNewFromAllByEquipmentType(seen);
    GarageMarkerSystem()->ReInit();
    EquipmentInfoUI->Hide();
}

// Items and what the player does with them

void GarageEquipment::OnClickItem(UIItemEquipment& tile) {
    const Item item = tile.EquipmentData(); // a copy: the tile may soon show another item
    if (IsMerging()) Merge->OnClickItem(item);
    else if (EquipmentInfoUI->IsShowedEquipmentInfoBy(item)) EquipmentInfoUI->Hide();
    else ShowInfo(tile);
}

void GarageEquipment::ShowInfo(UIItemEquipment& tile) {
    EndSwap();
    EquipmentsInventory->DoStateAllElems(TileState::Passive);
    tile.DoState(TileState::Active);
    EquipmentInfoUI->ReInit(tile.EquipmentData(), Progress::game().CurrentCarId);
    EquipmentInfoUI->Show();
    tile.EquipmentData()->isNew = false;
    GarageMarkerSystem()->ReInit();
    tile.UpdateVisual();
}

void GarageEquipment::OnEquip(const Item& item) {
    using Kind = GarageTransactions::Placement::Kind;
    const auto placement = GarageTransactions::FindPlacement(*Progress::cars().GetCurrentCar(), *item);
    switch (placement.kind) {
    case Kind::None: CarsSlots->ShowWarningNoUnlockedSlots(item->type); break;
    case Kind::Choose:
        _equipmentDataToEquip = item;
        CarsSlots->SetStateWaitForSwapSlotsByType(item->type);
        break;
    default: PutInto(placement.slotId, item, placement.kind == Kind::Swap);
    }
}

void GarageEquipment::OnClickSlot(const ItemEquipmentSlot& slot) {
    const auto& saved = slot.Saved();
    if (_equipmentDataToEquip && _equipmentDataToEquip->type == slot.Type()) {
        if (saved.isUnlocked) PutInto(saved.slotID, Item(_equipmentDataToEquip), false);
        return;
    }
    EquipmentsInventory->ChangeFilter(slot.Type());
    auto* tile = saved.IsBusy() ? EquipmentsInventory->GetUIItemEquipment(saved.progressElemID) : nullptr;
    if (!tile) return;
    EquipmentsInventory->ScrollTo(*tile); // the player pressed a slot, so the tile of its item may be out of view
    ShowInfo(*tile);
}

void GarageEquipment::PutInto(int slotId, const Item& item, bool isSwap) {
    if (!GarageTransactions::Equip(Progress::game().CurrentCarId, slotId, item->progressElemID)) return;
    Sound::PlayOnce("event:/UI/equip");
    OnEquipUnEquip(item->type, isSwap);
}

void GarageEquipment::OnUnEquip(const Item& item) {
    Progress::cars().GetCurrentCar()->UnEquip(*item);
    Sound::PlayOnce("event:/UI/unequip");
    OnEquipUnEquip(item->type, false);
}

void GarageEquipment::EndSwap() {
    if (std::exchange(_equipmentDataToEquip, nullptr)) CarsSlots->UpdateVisual();
}

void GarageEquipment::OnDrag(const Item& item) {
    EndSwap();
    if (IsMerging()) Merge->ShowWhereItFits(item);
    else CarsSlots->ShowWhereItFits(item);
}

void GarageEquipment::OnDragUp() {
    if (IsMerging()) Merge->UpdateVisual();
    else CarsSlots->UpdateVisual();
}

void GarageEquipment::OnDropOnSlot(ItemEquipmentSlot& slot, const Item& item) {
    const auto& saved = slot.Saved();
    const bool isForIt = slot.Type() == item->type;
    if (isForIt && !saved.isUnlocked) CarsSlots->ShowWarningNoUnlockedSlots(item->type);
    else if (!isForIt || !GarageTransactions::Fits(*Progress::cars().GetCurrentCar(), saved.slotID, *item)) Sound::PlayOnce("event:/UI/ui_refuse");
    else if (saved.progressElemID != item->progressElemID) PutInto(saved.slotID, item, saved.IsBusy());
}

void GarageEquipment::OnDropBack(const Item& item) {
    if (IsMerging()) Merge->TakeOut(item);
    else if (Progress::cars().GetCurrentCar()->IsEquipped(*item)) OnUnEquip(item);
}

void GarageEquipment::OnEquipUnEquip(EquipmentType type, bool isSwap) {
    _equipmentDataToEquip = nullptr;
    auto& garage = *Garage_Controller::Instance();
    garage.UpdateVisual();
    garage.ReInitAllEquipmentsByType(Garage_Controller::PlayerModelSelectedCar(), type, isSwap);
    if (type == EquipmentType::Drone) ShowDrones();
}

void GarageEquipment::ShowDrones() { CircleFlyingDrones->ReInit(Garage_Controller::PlayerModelSelectedCar().GetSlotsBy(EquipmentType::Drone)); }
