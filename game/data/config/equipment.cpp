#include "game/data/config/equipment_tables.h"

#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/contracts/items.h"
#include "game/foundation/custom_extensions.h"

const StatsConfig::Stat* StatsConfig::GetStatByType(Stat::Type type) const {
    return FindRow(stats, [&](const Stat& stat) { return stat.type == type; });
}

const std::array<ResourcesType, 5> PricesForMerge::ResourcesTypes = {ResourcesType::Alloy, ResourcesType::Chem, ResourcesType::Electronic,
                                                                     ResourcesType::Energycell, ResourcesType::Ruby};

int PricesForMerge::GetResourceByType(ResourcesType type) const {
    switch (type) {
    case ResourcesType::Ruby: return rubies;
    case ResourcesType::Alloy: return alloy;
    case ResourcesType::Chem: return chems;
    case ResourcesType::Electronic: return electronics;
    case ResourcesType::Energycell: return energycells;
    }
    return 0;
}

void AbstractEquipment::UndefineType(Stat type) { throw std::invalid_argument("Undefine type: " + EnumName(type)); }

AbstractEquipment* IEquipmentsConfig::GetEquipmentById(int id) {
    for (AbstractEquipment* row : GetAbstractEquipments())
        if (row->ID == id) return row;
    return nullptr;
}
AbstractEquipment& IEquipmentsConfig::GetEquipmentByVisualizePosition(int index) { return *GetAbstractEquipments().at(size_t(index)); }

Bombs_Config::Bomb* Bombs_Config::GetBomb_ID(int id) {
    return FindRow(Bombs, [&](const Bomb& bomb) { return bomb.ID == id; });
}
DronsConfig::Dron* DronsConfig::GetDron_ID(int id) {
    return FindRow(Drones, [&](const Dron& drone) { return drone.ID == id; });
}
Gadgets_GunsConfig::Gun* Gadgets_GunsConfig::GetGun_ID(int id) {
    return FindRow(Guns, [&](const Gun& gun) { return gun.ID == id; });
}
Gadgets_RamsConfig::Ram* Gadgets_RamsConfig::GetRam_ID(int id) {
    return FindRow(Rams, [&](const Ram& ram) { return ram.ID == id; });
}

std::vector<AbstractEquipment*> Gadgets_Config::GetAbstractEquipments() {
    return {&Medikit, &Magnet, &TurboEnforcer, &Bombreplicator, &Powershield, &Speedbooster, &multyplierResources, &knockBack};
}
AbstractEquipment& Gadgets_Config::GetEquipmentByVisualizePosition(int index) {
    for (AbstractEquipment* row : GetAbstractEquipments())
        if (static_cast<AbstractGadget*>(row)->visualizePosition == index) return *row;
    throw std::out_of_range(Format("no gadget stands at place {}", index));
}

namespace EquipmentsManager {
namespace {
template<class Test> Rows Filter(Rows rows, Test&& test) {
    std::erase_if(rows, [&](const AbstractEquipment* row) { return !test(*row); });
    return rows;
}
}

IEquipmentsConfig& GetEquipmentsConfigByType(EquipmentType type) {
    switch (type) {
    case EquipmentType::Bomb: return Bombs_Config::Instance();
    case EquipmentType::Drone: return DronsConfig::Instance();
    case EquipmentType::Gadget: return Gadgets_Config::Instance();
    case EquipmentType::Ram: return Gadgets_RamsConfig::Instance();
    case EquipmentType::Turret: return Gadgets_GunsConfig::Instance();
    case EquipmentType::None: break;
    }
    throw std::out_of_range("no equipment is of the kind " + EnumName(type));
}

AbstractEquipment* GetAbstractEquipmentBy(EquipmentType type, int id) { return GetEquipmentsConfigByType(type).GetEquipmentById(id); }

const AbstractEquipmentUpgrade& GetUpgradeBy(EquipmentType type, int id, int tier) {
    const AbstractEquipment* row = GetAbstractEquipmentBy(type, id);
    if (!row) throw std::out_of_range(Format("no {} has the id {}", EnumName(type), id));
    return row->GetAbstractUpgradeByTier(tier);
}

Rows AllTypesAbstractEquipments() {
    Rows all;
    for (const auto type : {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Gadget, EquipmentType::Ram, EquipmentType::Turret}) {
        const Rows rows = GetAbstractEquipmentsByType(type);
        all.insert(all.end(), rows.begin(), rows.end());
    }
    return all;
}

Rows FilterByNeedStarsToUnlock(Rows rows, int maxStars) {
    return Filter(std::move(rows), [&](const AbstractEquipment& row) { return row.NeedStarsToUnlock <= maxStars; });
}
Rows FilterByRarity(Rows rows, AbstractEquipment::Rarity rarity) {
    return Filter(std::move(rows), [&](const AbstractEquipment& row) { return row.rarity == rarity; });
}
Rows FilterByType(Rows rows, EquipmentType type) {
    return Filter(std::move(rows), [&](const AbstractEquipment& row) { return row.equipmentType == type; });
}
Rows FilterByExludeType(Rows rows, EquipmentType type) {
    return Filter(std::move(rows), [&](const AbstractEquipment& row) { return row.equipmentType != type; });
}

float GetMaxStatFromAllByType(EquipmentType type, AbstractEquipment::Stat stat) {
    const Rows rows = GetAbstractEquipmentsByType(type);
    if (rows.empty()) throw std::invalid_argument("Equipments count = 0 " + EnumName(type));
    float largest = 0;
    for (const AbstractEquipment* row : rows)
        if (std::ranges::find(row->visualizedStats, stat) != row->visualizedStats.end())
            largest = std::max(largest, GetLastUpgradeStatValue(*row, stat));
    return largest;
}
}
