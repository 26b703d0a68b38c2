#include "game/data/progress/equipments.h"

#include "engine/core/text.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/library.h"
#include "game/data/progress/transaction.h"

using Equipments = Progress::Equipments;

AbstractEquipment* Equipments::EquipmentData::Config() const {
    return type == EquipmentType::None ? nullptr : EquipmentsManager::GetAbstractEquipmentBy(type, configElemID);
}
int Equipments::EquipmentData::VisualizeTier() const {
    const AbstractEquipment* row = Config();
    return row ? row->VisualizeTier(tier) : tier;
}

Event<Equipments::EquipmentData&>& Equipments::onAdded() {
    static Event<EquipmentData&> event;
    return event;
}

Equipments::Item Equipments::Add(Item item) {
    item->isNew = true;
    item->progressElemID = _maxId;
    static const std::vector<std::pair<const char*, const char*>> names = {{},
                                                                           {"equipment_bombs", "bombs"},
                                                                           {"equipment_drone", "drone"},
                                                                           {"equipment_gadgets", "gadjets"},
                                                                           {"equipment_turrets", "turrets"},
                                                                           {"equipment_ram", "ram"}};
    _elems.push_back(item);
    ++_maxId;
    libraryProgressManager().AddEquipment(*item);
    Transaction::AfterCommit([item] {
        if (item->type != EquipmentType::None) {
            const auto& [event, parameter] = names.at(size_t(item->type));
            const AbstractEquipment* row = item->Config();
            ServiceHooks::Get().onStatistics(event, parameter, Format("{}_lvl_{}", ToLower(row ? row->Name : ""), item->tier));
        }
        onAdded()(*item);
    });
    return item;
}
Equipments::Item Equipments::Add(EquipmentType type, int id, int tier) {
    auto item = std::make_shared<EquipmentData>();
    item->type = type;
    item->configElemID = id;
    item->tier = tier;
    return Add(std::move(item));
}
bool Equipments::TryAddUnique(const Item& item) {
    if (IsExist(item->type, item->configElemID)) return false;
    Add(item);
    return true;
}
bool Equipments::TryAddUnique(EquipmentType type, int id) { return !IsExist(type, id) && Add(type, id); }
void Equipments::UnSetMarkerNewFromAllByEquipmentType(EquipmentType type) {
    for (const Item& item : GetElemsBy(type)) item->isNew = false;
}

Equipments::Item Equipments::GetElemBy(int progressElemId) const {
    return FindRecord(_elems, [&](const EquipmentData& item) { return item.progressElemID == progressElemId; });
}
Equipments::Item Equipments::GetElemBy(EquipmentType type, int configElemID) const {
    return FindRecord(_elems, [&](const EquipmentData& item) { return item.type == type && item.configElemID == configElemID; });
}
namespace {
template<class Test> Equipments::Items Filter(Equipments::Items items, Test&& test) {
    std::erase_if(items, [&](const Equipments::Item& item) { return !test(*item); });
    return items;
}
}
Equipments::Items Equipments::GetElemsBy(EquipmentType type) const { return FilterBy(_elems, type); }
Equipments::Items Equipments::GetElemsBy(EquipmentType type, int configElemId) const {
    return Filter(_elems, [&](const EquipmentData& item) { return item.type == type && item.configElemID == configElemId; });
}
Equipments::Items Equipments::GetElemsBy(EquipmentType type, int configElemId, int tier) const {
    return Filter(GetElemsBy(type, configElemId), [&](const EquipmentData& item) { return item.tier == tier; });
}
Equipments::Items Equipments::FilterBy(Items items, const std::vector<EquipmentType>& types) {
    return Filter(std::move(items), [&](const EquipmentData& item) { return std::ranges::find(types, item.type) != types.end(); });
}
Equipments::Items Equipments::FilterByIsUnEquippedToCars(Items items) {
    return Filter(std::move(items), [](const EquipmentData& item) { return !cars().IsEquippedEquipmentToSomeCar(item); });
}
