#include "game/shop/offers/offer_contents.h"

#include "game/data/purchaser.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(ResourcesInfoSpecOffer)
COMPONENT(OfferPicture)

namespace {
const CarsData::Car* FindCar(int id) { return id < 0 ? nullptr : CarsData::Instance().GetCarData(id); }

std::string SignOf(const Reward& reward) {
    if (reward.type == Reward::Type::Car) return "car";
    if (reward.type == Reward::Type::Card_UPG_Car) return "card";
    if (reward.type == Reward::Type::Equipment) return EquipmentsManager::GetEquipmentIco(reward.equipment);
    return Rewards::PictureOf(reward);
}
std::string NameOf(const Reward& reward) {
    if (reward.type == Reward::Type::Car) return Localizator::ByKey(FindCar(reward.id)->Name);
    if (reward.type == Reward::Type::Equipment)
        return Localizator::ByKey(EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id)->Name);
    return "×" + std::to_string(reward.count);
}
}

void ResourcesInfoSpecOffer::ReInit(const PremiumShopConfig::SpecOffer& offer) {
    _lines.DestroyAll();
    for (const Reward& reward : PurchaseHelper::ContentsOf(offer)) {
        auto& line = _lines.CreateNewItem();
        line.SetIco(SignOf(reward));
        line.SetText(NameOf(reward));
        const bool isName = reward.type == Reward::Type::Car || reward.type == Reward::Type::Equipment;
        line.GetInChildren<Text>()->face = isName ? Face::Narrow : Face::Display;
    }
}

void OfferPicture::Show(Transform& place, const std::string& path, const PremiumShopConfig::SpecOffer& offer) {
    place.DestroyChildren();
    const SceneObject* made = path.empty() ? nullptr : Templates::Make(path, &place);
    const auto* picture = made ? made->Get<OfferPicture>() : nullptr;
    if (!picture) return;

    std::vector<std::string> names;
    if (const auto* car = FindCar(offer.carId)) names.push_back(car->specOfferCarIco);
    for (const auto& item : offer.equipmentsRewards)
        if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(item.type, item.id)) names.push_back(row->Ico);
    if (const auto* car = FindCar(offer.cardCarId)) names.push_back(car->CardUpgIco);
    for (size_t i = 0; i < std::min(names.size(), picture->_models.size()); ++i) Pictures::Show(*picture->_models[i], names[i]);
}
