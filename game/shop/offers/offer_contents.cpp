#include "game/shop/offers/offer_contents.h"

#include "engine/ui/fonts.h"
#include "engine/ui/text_widget.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/goods.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(ResourcesInfoSpecOffer)
COMPONENT(OfferPicture)

namespace {
const CarsData::Car& CarOf(const Reward& reward) { return *CarsData::Instance().GetCarData(reward.id); }

std::string SignOf(const Reward& reward) {
    if (reward.type == Reward::Type::Car) return "car";
    if (reward.type == Reward::Type::Card_UPG_Car) return "card";
    if (reward.type == Reward::Type::Equipment) return EquipmentsManager::GetEquipmentIco(reward.equipment);
    return Rewards::PictureOf(reward);
}
std::string NameOf(const Reward& reward) {
    if (reward.type == Reward::Type::Car) return Localizator::ByKey(CarOf(reward).Name);
    if (reward.type == Reward::Type::Equipment)
        return Localizator::ByKey(EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id)->Name);
    return "×" + std::to_string(reward.count);
}
}

void ResourcesInfoSpecOffer::ReInit(const PremiumShopConfig::SpecOffer& offer) {
    _lines.DestroyAll();
    for (const Reward& reward : Goods::RewardsOf(offer.TypeSku)) {
        if (Rewards::PictureOf(reward).empty()) continue;
        auto& line = _lines.CreateNewItem();
        line.SetIco(SignOf(reward));
        line.SetText(NameOf(reward));
        const bool isName = reward.type == Reward::Type::Car || reward.type == Reward::Type::Equipment;
        line.GetInChildren<Text>()->face = isName ? Face::Narrow : Face::Display;
    }
}

void OfferPicture::Show(Transform& parent, const std::string& path, const PremiumShopConfig::SpecOffer& offer) {
    parent.DestroyChildren();
    const SceneObject* made = path.empty() ? nullptr : Templates::Make(path, &parent);
    const auto* picture = made ? made->Get<OfferPicture>() : nullptr;
    if (!picture) return;

    std::vector<std::string> names;
    for (const Reward& reward : Goods::RewardsOf(offer.TypeSku)) {
        if (reward.type == Reward::Type::Car) names.push_back(CarOf(reward).specOfferCarIco);
        else if (reward.type == Reward::Type::Equipment || reward.type == Reward::Type::Card_UPG_Car) names.push_back(Rewards::PictureOf(reward));
    }
    for (size_t i = 0; i < std::min(names.size(), picture->_models.size()); ++i) Pictures::Show(*picture->_models[i], names[i]);
}
