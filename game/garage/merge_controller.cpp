#include "game/garage/merge_controller.h"

#include "engine/sound/sound.h"
#include "game/contracts/markers.h"
#include "game/contracts/shop.h"
#include "game/contracts/top_bar.h"
#include "game/data/progress/cars.h"
#include "game/garage/markers.h"

COMPONENT(GarageMergeController)

void GarageMergeController::OnCreated() {
    _merge.onChanged.Add(*this, &GarageMergeController::UpdateVisual);
    _merge.onCanNotAddBecauseMaxTier.Add(*this, [this](const Item& item) {
        pnlAttentionMaxEquipmentTier->InsertElem(EquipmentModel(*item));
        pnlAttentionMaxEquipmentTier->Show();
    });
    MergeUI->onClickSlot.Add(*this, [this](size_t slot) { _merge.RemoveElemToMerge(slot); });
    MergeUI->onDropOnSlot.Add(*this, [this](const Item& item) { _merge.TryAddElemToMerge(item); });
    MergeUI->onClickTake.Add(*this, [this] { _merge.DoReset(); });
    MergeEquipmentInfo->onClickMergeActive.Add(*this, &GarageMergeController::OnClickMergeActive);
    MergeEquipmentInfo->onClickMergeDeActive.Add(*this, &GarageMergeController::OnClickMergeDeActive);
}

void GarageMergeController::Open(UIEquipmentsInventory& inventory) {
    _inventory = &inventory;
    const auto canMerge = MarkerSystem::GetUniqueEquipmentsCanMerge();
    inventory.ChangeFilter(canMerge.empty() ? inventory.CurrentSelectedFilterType() : canMerge.front()->type);
    MergeUI->Show();
    UpdateVisual();
}

void GarageMergeController::Close() {
    if (!_inventory) return;
    _merge.DoReset(); // fires an event that also sorts the inventory again
    _inventory = nullptr;
}

void GarageMergeController::UpdateVisual() {
    if (!_inventory) return;
    using State = UIItemEquipment::State;
    GarageMarkerSystem()->ReInit();
    _inventory->ShowEqualTo(_merge.BaseElemToMerge());
    for (UIItemEquipment* tile : _inventory->Elements())
        if (_merge.IndexOf(tile->EquipmentData()) >= 0) tile->DoState(_merge.IsAllSlotsAreFull() ? State::InMergeActive : State::InMerge);
    MergeUI->ReInit(_merge);
    MergeEquipmentInfo->ReInit(_merge);
}

bool GarageMergeController::GoBack() {
    if (!pnlAttentionMaxEquipmentTier->IsShowed()) return false;
    pnlAttentionMaxEquipmentTier->Hide();
    return true;
}

void GarageMergeController::OnClickItem(const Item& item) {
    if (_merge.IndexOf(item) >= 0) TakeOut(item);
    else _merge.TryAddElemToMerge(item);
}
void GarageMergeController::TakeOut(const Item& item) {
    if (const int slot = _merge.IndexOf(item); slot >= 0) _merge.RemoveElemToMerge(size_t(slot));
}
void GarageMergeController::ShowWhereItFits(const Item& item) {
    const Item base = _merge.BaseElemToMerge();
    if (!_merge.OutputElem() && (!base || EquipmentModel(*base) == EquipmentModel(*item))) MergeUI->ShowFree(_merge);
}

void GarageMergeController::OnClickMergeActive() {
    const auto car = Progress::cars().GetCurrentCar();
    const auto items = _merge.ElemsToMerge();
    const bool wasOnCar = std::ranges::any_of(items, [&](const Item& item) { return item && car->IsEquipped(*item); });
    if (!_merge.TryMerge()) return;
    Sound::PlayOnce("event:/UI/merge");
    TopBar()->ReInitResources(true);
    if (wasOnCar) onUnEquip(_merge.OutputElem()->type);
}

void GarageMergeController::OnClickMergeDeActive() {
    if (!_merge.IsEnoughResources()) return Shop()->Show(IPremiumShop::Sections::resourcesByRuby);
    Sound::PlayOnce("event:/UI/ui_refuse");
    MergeUI->ScaleInfo();
}
