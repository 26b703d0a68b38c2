#include "game/arena/loot_box.h"

#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/icons.h"
#include "game/garage/display_models.h"

COMPONENT(LootBox)

void AbstractFactoryOnlyArt::Create(const Reward& reward, Transform& parent) {
    std::string path;
    if (const auto resource = Rewards::ResourceOf(reward.type); reward.box != Reward::BoxType::none) {
        throw std::invalid_argument("Undefined type: " + EnumName(reward.box));
    } else if (resource) {
        if (const auto* row = ResourcesConfig::Instance().GetResourceByType(*resource)) path = row->prefab;
    } else if (reward.type == Reward::Type::Equipment) {
        if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id)) path = row->pathOnlyArt;
    } else if (reward.type == Reward::Type::Car) {
        if (const auto* row = CarsData::Instance().GetCarData(reward.id)) path = row->pathOnlyArt;
    } else {
        throw std::invalid_argument("Undefined type: " + EnumName(reward.type));
    }
    if (SceneObject* art = DisplayModels::Make(path, parent)) DisplayModels::MoveToCenter(*art);
}

void LootBox::SetReward(const Reward& reward) {
    _content = reward;
    _itemPlaceHolder->DestroyChildren();
    AbstractFactoryOnlyArt::Create(reward, *_itemPlaceHolder);
}
