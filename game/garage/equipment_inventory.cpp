#include "game/garage/equipment_inventory.h"

#include "game/data/progress/cars.h"
#include "game/garage/markers.h"
#include "game/ui/equipment_views.h"

#include <set>

COMPONENT(UIItemEquipment)
COMPONENT(UIEquipmentsInventory)

using FilterType = UIEquipmentsInventory::FilterType;
using Items = UIEquipmentsInventory::Items;

void UIItemEquipment::OnCreated() {
    Get<Button>()->onClick.Add(*this, [this] { onClick(*this); });
    Get<DragAndDropButton>()->GetItem = [this] { return _item; };
}

void UIItemEquipment::ReInit(const Item& item) {
    _item = item;
    Object().SetName("Item" + std::to_string(item->progressElemID));
    Get<ItemTile>()->Insert(EquipmentModel(*item));
    UpdateVisual();
    DoState(State::Passive);
}

void UIItemEquipment::UpdateVisual() {
    Animator& look = Get<ItemTile>()->GetAnimator();
    look.SetBool("is_EQUIPED", Progress::cars().IsEquippedEquipmentToSomeCar(*_item));
    look.SetBool("is_ELSEWHERE", !Progress::cars().GetCurrentCar()->IsEquipped(*_item));
    look.SetBool("is_MARKED", MarkerSystem::IsExistMarker(_item));
    look.SetBool("is_NEW", MarkerSystem::IsExistNewMarker(_item));
}

void UIItemEquipment::DoState(State state) {
    _state = state;
    Animator& look = Get<ItemTile>()->GetAnimator();
    look.SetBool("is_ACTIVE", state == State::Active);
    look.SetBool("is_INMERGE", state == State::InMerge);
    look.SetBool("is_INMERGE_ACTIVE", state == State::InMergeActive);
}

void UIEquipmentsInventory::OnCreated() {
    for (const auto& pair : _buttonsFilters._keyValuePairs)
        pair._value->onClick().Add(*this, [this, filter = pair._key] {
            if (filter != _filter) ChangeFilter(filter);
        });
    Object().Find("List")->Get<DragAndDropButton>()->OnDropAction.Add(*this, [this](const Item& item) { onDropItem(item); });
}

void UIEquipmentsInventory::Show() {
    _filter = FilterType::None; // or the next `ChangeFilter` would mark new items of the old kind as seen
    AnimPanel::Show();
}

void UIEquipmentsInventory::ChangeFilter(FilterType filter) {
    static const std::map<FilterType, const char*> captions = {{FilterType::Turret, "TURRETS"},
                                                               {FilterType::Ram, "RAM"},
                                                               {FilterType::Gadget, "GADGETS"},
                                                               {FilterType::Bomb, "BOMBS"},
                                                               {FilterType::Drone, "DRONES"}};
    using States = ButtonStateManager::States;
    const FilterType old = std::exchange(_filter, filter);
    for (const auto& [type, button] : _buttonsFilters._keyValuePairs)
        button->StateManager().SwitchState(type == filter ? States::Selected : States::Normal);
    _txtEquipmentCaption->SetKey(captions.at(filter));
    ShowEqualTo(nullptr);
    _scrollSystem->SetVerticalNormalizedPosition(1);
    Get<Animator>()->SetTrigger("Turn");
    onChangedFilter(old, filter);
}

void UIEquipmentsInventory::ShowEqualTo(const Item& item) {
    const Item last = std::exchange(_equalTo, item);
    Get<Animator>()->SetBool("is_ALONE", item != nullptr);
    Refresh();
    if (item && !last) _scrollSystem->SetVerticalNormalizedPosition(1);
    const auto* tile = last && !item ? GetUIItemEquipment(last->progressElemID) : nullptr;
    if (tile) ScrollTo(*tile); // scrolls back to where the player found the item
}

Items UIEquipmentsInventory::ItemsToShow() const {
    if (_filter == FilterType::None) return {};
    const auto& inventory = Progress::equipments();
    Items items = _equalTo ? inventory.GetElemsBy(_equalTo->type, _equalTo->configElemID, _equalTo->tier) : inventory.GetElemsBy(_filter);
    const Items canMerge = MarkerSystem::IsMerging() ? MarkerSystem::GetUniqueEquipmentsCanMerge() : Items();
    const std::set<Item> first(canMerge.begin(), canMerge.end());
    const auto isOnCar = [](const Item& item) { return MarkerSystem::IsMerging() && Progress::cars().IsEquippedEquipmentToSomeCar(*item); };
    std::ranges::stable_sort(
        items, {}, [&](const Item& item) { return std::tuple(!first.contains(item), -item->VisualizeTier(), item->configElemID, isOnCar(item)); });
    return items;
}

void UIEquipmentsInventory::Refresh() {
    const Items items = ItemsToShow();
    auto& tiles = _equipmentsItems.GetAllElements();
    while (tiles.size() < items.size()) CreateTile();
    for (size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->Object().SetActive(i < items.size());
        if (i < items.size()) tiles[i]->ReInit(items[i]);
    }
    _panelNoEquipment->SwitchTo(items.empty());
}

UIItemEquipment& UIEquipmentsInventory::CreateTile() {
    UIItemEquipment& tile = _equipmentsItems.CreateNewItem();
    tile.onClick.Add(*this, [this](UIItemEquipment& pressed) { onClickItem(pressed); });
    tile.Get<DragAndDropButton>()->OnDropAction.Add(*this, [this](const Item& item) { onDropItem(item); });
    return tile;
}

std::vector<UIItemEquipment*> UIEquipmentsInventory::Elements() const {
    std::vector<UIItemEquipment*> shown;
    for (const auto& tile : _equipmentsItems.InstantietedItemsInPlaceHolder())
        if (tile->Object().ActiveSelf()) shown.push_back(tile.Get());
    return shown;
}

UIItemEquipment* UIEquipmentsInventory::GetUIItemEquipment(int progressElemId) const {
    for (UIItemEquipment* tile : Elements())
        if (tile->EquipmentData()->progressElemID == progressElemId) return tile;
    return nullptr;
}

void UIEquipmentsInventory::UpdateVisualAllItems() {
    for (UIItemEquipment* tile : Elements()) tile->UpdateVisual();
}
void UIEquipmentsInventory::DoStateAllElems(UIItemEquipment::State state) {
    for (UIItemEquipment* tile : Elements()) tile->DoState(state);
}

void UIEquipmentsInventory::ScrollTo(const UIItemEquipment& tile) {
    _scrollSystem->ScrollTo(*tile.Get<Widget>(), ScrollSystem::Pivot::Top, ScrollSystem::ScrollingType::Vertical, -20); // keeps the NEW flag in view
}
