#pragma once

#include "game/contracts/items.h"

/// The same thing in the words of different parts of the game. What has no counterpart throws.
namespace Converter {
using Contracts::AbstractEquipment::EquipmentType;
using Contracts::Garage_UI_Library::GarageLibraryVisualizeType;
using Contracts::UIEquipmentsInventoryFilters::FilterType;

FilterType ConvertEquipmentTypeToFilterType(EquipmentType type);
EquipmentType ConvertFilterTypeToEquipmentType(FilterType type);
GarageLibraryVisualizeType ConvertEquipmentTypeToLibraryVisualizeType(EquipmentType type);
EquipmentType ConvertLibraryVisualizeTypeToEquipmentType(GarageLibraryVisualizeType type);
}

namespace ConverterValue {
/// Linear, not clamped.
template<class T> T ConvertValFromRange2Range(T range1Val, T min1, T max1, T min2, T max2) {
    return (range1Val - min1) * (max2 - min2) / (max1 - min1) + min2;
}
}
