#include "game/foundation/converter.h"

#include <span>
#include <stdexcept>
#include <utility>

namespace Converter {
namespace {
using Collectible = Contracts::CollectibleObject::Types;
using PickUp = Contracts::ResourcesCollectibles_Controller::Type;

constexpr std::pair<ResourcesType, Collectible> Collectibles[] = {{ResourcesType::Ruby, Collectible::Ruby},
                                                                  {ResourcesType::Alloy, Collectible::Alloy},
                                                                  {ResourcesType::Chem, Collectible::Chem},
                                                                  {ResourcesType::Electronic, Collectible::Electronic},
                                                                  {ResourcesType::Energycell, Collectible::Energycell}};
constexpr std::pair<ResourcesType, PickUp> PickUps[] = {{ResourcesType::Ruby, PickUp::Rubies},
                                                        {ResourcesType::Alloy, PickUp::Alloy},
                                                        {ResourcesType::Chem, PickUp::Chems},
                                                        {ResourcesType::Electronic, PickUp::Electronics},
                                                        {ResourcesType::Energycell, PickUp::Energycell}};
constexpr std::pair<EquipmentType, FilterType> Filters[] = {{EquipmentType::None, FilterType::None},    {EquipmentType::Bomb, FilterType::Bombs},
                                                            {EquipmentType::Drone, FilterType::Drones}, {EquipmentType::Gadget, FilterType::Gadgets},
                                                            {EquipmentType::Ram, FilterType::Rams},     {EquipmentType::Turret, FilterType::Turrets}};
constexpr std::pair<EquipmentType, GarageLibraryVisualizeType> Views[] = {
    {EquipmentType::None, GarageLibraryVisualizeType::None},   {EquipmentType::Bomb, GarageLibraryVisualizeType::Bomb},
    {EquipmentType::Drone, GarageLibraryVisualizeType::Drone}, {EquipmentType::Gadget, GarageLibraryVisualizeType::Gadget},
    {EquipmentType::Ram, GarageLibraryVisualizeType::Ram},     {EquipmentType::Turret, GarageLibraryVisualizeType::Turret}};

template<class A, class B, size_t N> const B* Forward(const std::pair<A, B> (&table)[N], A key) {
    for (const auto& [a, b] : table)
        if (a == key) return &b;
    return nullptr;
}
template<class A, class B, size_t N> const A* Backward(const std::pair<A, B> (&table)[N], B value) {
    for (const auto& [a, b] : table)
        if (b == value) return &a;
    return nullptr;
}
template<class T> T Need(const T* found) {
    if (!found) throw std::out_of_range("Undefine type: it has no counterpart");
    return *found;
}
template<class T> bool Put(const T* found, T& result, T otherwise) {
    result = found ? *found : otherwise;
    return found;
}
}

bool TryConvertResourceTypeToCollectibleType(ResourcesType type, PickUp& result) { return Put(Forward(PickUps, type), result, PickUp::none); }
bool TryConvertResourceTypeToCollectibleType(ResourcesType type, Collectible& result) {
    return Put(Forward(Collectibles, type), result, Collectible::none);
}
bool TryConvertCollectibleTypeToResourceType(Collectible type, ResourcesType& result) {
    return Put(Backward(Collectibles, type), result, ResourcesType::Alloy);
}

FilterType ConvertEquipmentTypeToFilterType(EquipmentType type) { return Need(Forward(Filters, type)); }
EquipmentType ConvertFilterTypeToEquipmentType(FilterType type) { return Need(Backward(Filters, type)); }
GarageLibraryVisualizeType ConvertEquipmentTypeToLibraryVisualizeType(EquipmentType type) { return Need(Forward(Views, type)); }
EquipmentType ConvertLibraryVisualizeTypeToEquipmentType(GarageLibraryVisualizeType type) { return Need(Backward(Views, type)); }
}
