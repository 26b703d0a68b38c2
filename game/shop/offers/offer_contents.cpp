#include "game/shop/offers/offer_contents.h"

#include "game/data/config/small.h"
#include "game/data/progress/equipments.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(ResourcesInfoSpecOffer)
COMPONENT(OfferPicture)

namespace {
const CarsData::Car* FindCar(int id) { return id < 0 ? nullptr : CarsData::Instance().GetCarData(id); }
}

void ResourcesInfoSpecOffer::ReInit(const PremiumShopConfig::SpecOffer& offer) {
    _lines.DestroyAll();
    const auto add = [this](const std::string& picture, const std::string& text) {
        auto& line = _lines.CreateNewItem();
        line.SetIco(picture);
        line.SetText(text);
    };
    const auto addCount = [&](const std::string& picture, int count) {
        if (count > 0) add(picture, "×" + std::to_string(count));
    };
    if (const auto* car = FindCar(offer.carId)) add("car", Localizator::ByKey(car->Name));
    for (const auto& item : offer.equipmentsRewards)
        if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(item.type, item.id))
            add(EquipmentsManager::GetEquipmentIco(item.type), Localizator::ByKey(row->Name));
    for (const auto& resource : offer.Resources) addCount(ToLower(EnumName(resource.Type)), resource.Quantity);
    addCount("golden-key", offer.GoldKeys);
    addCount("silver-key", offer.SilverKeys);
    if (offer.cardCarId >= 0) addCount("card", offer.CardCarQuantity());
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
