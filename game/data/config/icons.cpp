#include "game/data/config/icons.h"

#include "engine/core/log.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/leagues.h"
#include "game/data/config/levels.h"

const std::string& IconsResources::GetIco(Bonus type) const {
    if (const Ico* found = FindRow(Icons, [&](const Ico& row) { return row.Type == type; })) return found->Icon;
    Log::Error("!!! Error IconsResources !!!  type {}", EnumName(type));
    return Icons.at(0).Icon;
}

namespace ProxyEnumData {
std::string GetSpriteBy(const SerializedEnum& enumType, int id) {
    const auto iconOf = [](const auto* row, auto member) { return row ? row->*member : std::string(); };
    using GiftBox = GiftBoxesConfig::GiftBox;
    if (enumType.Is<GiftBox::GiftBox_Type>())
        return iconOf(GiftBoxesConfig::Instance().GetGiftBoxByType(enumType.As<GiftBox::GiftBox_Type>()), &GiftBox::Ico);
    if (enumType.Is<ResourcesType>())
        return iconOf(ResourcesConfig::Instance().GetResourceByType(enumType.As<ResourcesType>()), &ResourcesConfig::Resource::ico);
    if (enumType.Is<GameConstants::StarEnum>()) return GameConstants::Instance().GetIco(enumType.As<GameConstants::StarEnum>());
    if (enumType.Is<Keys>()) return iconOf(KeysConfig::Instance().GetByType(enumType.As<Keys>()), &KeysConfig::Key::ico);
    if (enumType.Is<EquipmentType>())
        return iconOf(EquipmentsManager::GetAbstractEquipmentBy(enumType.As<EquipmentType>(), id), &AbstractEquipment::Ico);
    if (enumType.Is<LevelsConfig::Cards>()) return iconOf(CarsData::Instance().GetCarData(id), &CarsData::Car::CardUpgIco);
    if (enumType.Is<PlayerIcons>()) {
        const auto& icons = UsersIconsConfig::Instance();
        switch (enumType.As<PlayerIcons>()) {
        case PlayerIcons::AvaIcon: return icons.GetAvaById(id).ico;
        case PlayerIcons::FrameIcon: return icons.GetAvaFrameById(id).ico;
        }
        throw std::invalid_argument(Format("Undefine: {}", enumType.enumValue));
    }
    throw std::invalid_argument("Undefine enum type");
}
}
