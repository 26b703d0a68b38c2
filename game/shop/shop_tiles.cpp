#include "game/shop/shop_tiles.h"

#include "engine/core/text.h"
#include "engine/ui/text_widget.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(RefreshTimer)
COMPONENT(Map_PremiumShop_Premium_Item)
COMPONENT(Map_PremiumShop_Common_Item)
COMPONENT(Map_PremiumShop_Video_Item)
COMPONENT(Map_PremiumShop_VideoAndFree_Item)
COMPONENT(ShopWareState)
COMPONENT(Map_PremiumShop_Equipments_Car)
COMPONENT(Map_PremiumShop_Equipments_Equip)

namespace {
constexpr uint32_t IsPurchased = NameId("is_PURCHASED"), IsClosed = NameId("is_CLOSED");

/// Runs a copy, since the callback may refill the tile and so destroy the function that is running.
void RunCopy(std::function<void()> press) { press(); }
}

// Products that are free or cost rubies

void Map_PremiumShop_Premium_Item::Init(bool buyed, std::function<void()> onBuy) {
    _onBuy = std::move(onBuy);
    StateAnimator->SetBool(IsPurchased, buyed);
}

void Map_PremiumShop_Premium_Item::SetInfo(const std::string& picture, int quantity, const std::string& name) {
    Pictures::Show(*Ico, picture);
    Quantity_Text->SetText((name.empty() ? "" : "<icon=id-card> ×") + std::to_string(quantity)); // the icon tells a card from its car
    if (Ico_Name) Ico_Name->SetText(name);
}

void Map_PremiumShop_Premium_Item::Buy_Press() { RunCopy(_onBuy); }

// Products paid for by watching an ad

void Map_PremiumShop_Video_Item::SetInfo(const std::vector<PremiumShopConfig::ResourceLocal>& rows) {
    if (rows.empty()) return;
    const auto [least, most] = std::ranges::minmax(rows, {}, &PremiumShopConfig::ResourceLocal::Quantity);
    Amount->SetText(least.Quantity == most.Quantity ? std::to_string(most.Quantity) : Format("{}–{}", least.Quantity, most.Quantity));
}

void Map_PremiumShop_Video_Item::SetState(bool used) {
    StateAnimator->SetBool(IsPurchased, used);
    ShowButtons(!used);
}

void Map_PremiumShop_Video_Item::ShowButtons(bool shown) {
    const bool isVip = Progress::game().VIP_Active;
    But->SetActive(shown && !isVip);
    But_VIP->SetActive(shown && isVip);
}

void Map_PremiumShop_Video_Item::Video_Press() { RunCopy(_onVideo); }

void Map_PremiumShop_VideoAndFree_Item::Init(std::function<void()> onVideo, std::function<void()> onFree) {
    Map_PremiumShop_Video_Item::Init(std::move(onVideo));
    _onFree = std::move(onFree);
}

void Map_PremiumShop_VideoAndFree_Item::SetState(bool video, bool free) {
    Map_PremiumShop_Video_Item::SetState(free && video);
    But_Free->SetActive(!free);
    if (!free) ShowButtons(false);
}

void Map_PremiumShop_VideoAndFree_Item::Free_Press() { RunCopy(_onFree); }

// Products unlocked by stars

void ShopWareState::Show(PremiumShopConfig::Sku type) {
    const bool isTaken = PremiumShopGoods::IsTaken(type);
    const int stars = isTaken ? 0 : PremiumShopGoods::StarsToOpen(type);
    Get<Animator>()->SetBool(IsPurchased, isTaken);
    Get<Animator>()->SetBool(IsClosed, stars > 0);
    Stars_Text->SetText(Format("{}/{}", Progress::game().AllStars(), stars));
}

void Map_PremiumShop_Equipment::Show(PremiumShopConfig::Sku type, const PremiumShopConfig::Visuals& visual, const std::string& name) {
    Get<ShopWareState>()->Show(type);
    if (!visual.Ico.empty()) Pictures::Show(*Ico, visual.Ico);
    Frame->fill = visual.ColorFrame;
    Back->fill = visual.ColorBack;
    Name_Text->SetText(name);
}

void Map_PremiumShop_Equipment::Buy_Press() { RunCopy(_onBuy); }

void Map_PremiumShop_Equipments_Car::ReInit(const PremiumShopConfig::Car& car) {
    const auto saved = Progress::cars().ReturnCar(car.ID);
    const auto* row = CarsData::Instance().GetCarData(car.ID);
    const int level = saved ? saved->ActiveLevel_Upgrade : 0;
    Show(car.TypeSku, car.Visual, row ? Localizator::ByKey(row->Name) : "");
    statsVizualizer->ReInit({car.ID, level, level});
}

void Map_PremiumShop_Equipments_Equip::ReInit(const PremiumShopConfig::Equipment& item) {
    const auto* row = EquipmentsManager::GetAbstractEquipmentBy(item.Type, item.ID);
    Show(item.TypeSku, item.Visual, row ? Localizator::ByKey(row->Name) : "");
    stats->ReInit({item.Type, item.ID, 1, 1});
}
