#include "game/foundation/converter.h"

#include <stdexcept>
#include <utility>

namespace Converter {
namespace {
constexpr std::pair<EquipmentType, FilterType> Filters[] = {{EquipmentType::None, FilterType::None},    {EquipmentType::Bomb, FilterType::Bombs},
                                                            {EquipmentType::Drone, FilterType::Drones}, {EquipmentType::Gadget, FilterType::Gadgets},
                                                            {EquipmentType::Ram, FilterType::Rams},     {EquipmentType::Turret, FilterType::Turrets}};
constexpr std::pair<EquipmentType, GarageLibraryVisualizeType> Views[] = {
    {EquipmentType::None, GarageLibraryVisualizeType::None},   {EquipmentType::Bomb, GarageLibraryVisualizeType::Bomb},
    {EquipmentType::Drone, GarageLibraryVisualizeType::Drone}, {EquipmentType::Gadget, GarageLibraryVisualizeType::Gadget},
    {EquipmentType::Ram, GarageLibraryVisualizeType::Ram},     {EquipmentType::Turret, GarageLibraryVisualizeType::Turret}};

template<class A, class B, size_t N> B Forward(const std::pair<A, B> (&table)[N], A key) {
    for (const auto& [a, b] : table)
        if (a == key) return b;
    throw std::out_of_range("Undefine type: it has no counterpart");
}
template<class A, class B, size_t N> A Backward(const std::pair<A, B> (&table)[N], B value) {
    for (const auto& [a, b] : table)
        if (b == value) return a;
    throw std::out_of_range("Undefine type: it has no counterpart");
}
}

FilterType ConvertEquipmentTypeToFilterType(EquipmentType type) { return Forward(Filters, type); }
EquipmentType ConvertFilterTypeToEquipmentType(FilterType type) { return Backward(Filters, type); }
GarageLibraryVisualizeType ConvertEquipmentTypeToLibraryVisualizeType(EquipmentType type) { return Forward(Views, type); }
EquipmentType ConvertLibraryVisualizeTypeToEquipmentType(GarageLibraryVisualizeType type) { return Backward(Views, type); }
}
