#include "game/shop/shop_sections.h"

#include "engine/core/log.h"
#include "engine/sound/sound.h"
#include "game/contracts/purchases.h"
#include "game/data/config/cars.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/data/shop_transactions.h"
#include "game/foundation/localization.h"
#include "game/services/analytics_manager.h"

COMPONENT(Map_PremiumShop_Resources)
COMPONENT(Map_PremiumShop_Cards)
COMPONENT(Map_PremiumShop_Category_Cars)
COMPONENT(Map_PremiumShop_Equipments)

namespace {
PremiumShopConfig& Table() { return PremiumShopConfig::Instance(); }

std::string PictureOf(ResourcesType type) { return Rewards::PictureOf(Rewards::From(type, 1)); }
/// Logs a purchase for analytics. `name`: what was bought.
void TellOfPurchase(const std::string& action, std::string name, int quantity) {
    name = ToLower(name);
    AnalyticsManager::LogEventFA("prem_shop_" + name + "_buy");
    AnalyticsManager::LogEvent("prem_shop", action, Format("{} {}", name, quantity));
}
void ShowCard(Map_PremiumShop_Premium_Item& tile, const PremiumShopConfig::Card& card) {
    const auto* car = CarsData::Instance().GetCarData(card.CarId);
    tile.SetInfo(car ? car->CardUpgIco : "", card.Quantity, car ? Localizator::ByKey(car->Name) : "");
}
}

void PremiumShopSection::Init(std::function<void(Sku, std::vector<Reward>)> onPremiumBuy, std::function<void()> onNoRubies) {
    _onPremiumBuy = std::move(onPremiumBuy);
    _onNoRubies = std::move(onNoRubies);
}

void PremiumShopSection::Take(Sku type) {
    if (PremiumShopGoods::IsTaken(type) || PremiumShopGoods::StarsToOpen(type) > 0) return;
    Log::Info("OnPremium BUY {}", EnumName(type));
    _onPremiumBuy(type, Purchaser_v2::EnrollmentItemToProgress(type));
}

bool PremiumShopSection::IsPaid(Transaction::Result result) {
    if (result == Transaction::Result::CantPay) _onNoRubies();
    if (result != Transaction::Result::Done) return false;
    Sound::PlayOnce("event:/UI/buy");
    return true;
}

void Map_PremiumShop_Resources::InitVideoTiles(std::function<void()> onVideoPress, std::function<void()> onFreeResourcesPress,
                                               std::function<void()> onVideoRubyPress) {
    VideoItem_Resources->Init(std::move(onVideoPress), std::move(onFreeResourcesPress));
    VideoItem_Ruby->Init(std::move(onVideoRubyPress));
}

void Map_PremiumShop_Resources::ReInit() {
    const auto& shop = Progress::premShop();
    VideoItem_Resources->SetState(shop.VideoResources_Buyed, shop.FreeResources_Buyed);
    VideoItem_Ruby->SetState(shop.VideoRuby_Buyed);
    VideoItem_Resources->SetInfo(Table().ResourcesForVideo);
    VideoItem_Ruby->SetInfo(Table().RubyForVideo);
    const auto fillGift = [this](Map_PremiumShop_Premium_Item& tile, Sku type, const std::string& picture, int quantity) {
        tile.Init(PremiumShopGoods::IsTaken(type), [this, type] { Take(type); });
        tile.SetInfo(picture, quantity);
    };
    const auto fillResource = [&](Map_PremiumShop_Premium_Item& tile, int, const PremiumShopConfig::ResourcePremium& row) {
        fillGift(tile, row.TypeSku, PictureOf(row.Type), row.Quantity);
    };
    Fill(CommonItems, Progress::premShop().Resources_CommonItems, [this](Map_PremiumShop_Common_Item& tile, int position, const auto& saved) {
        const auto& row = Table().GetResource_Common(saved->ID);
        tile.Init(saved->Buyed, [this, position] { Buy(position); });
        tile.SetInfo(PictureOf(row.Type), row.Quantity);
        tile.SetPrice(row.Price);
    });
    Fill(PremiumItems, Table().ResourcesPremium, fillResource);
    Fill(PremiumRubyItems, Table().ResourcesRubyPremium, fillResource);
    fillGift(*PremiumItem_SilverKey, Sku::Key_Silver, Rewards::PictureOf({.type = Reward::Type::SilverKeys}), Table().SilverKey);
    fillGift(*PremiumItem_GoldKey, Sku::Key_Gold, Rewards::PictureOf({.type = Reward::Type::GoldenKeys}), Table().GoldKey);
}

void Map_PremiumShop_Resources::Buy(int position) {
    if (!IsPaid(ShopTransactions::BuyResource(position))) return;
    const auto& row = Table().GetResource_Common(Progress::premShop().Resources_CommonItems.at(size_t(position))->ID);
    TellOfPurchase("resources", EnumName(Rewards::From(row.Type, 1).type), row.Quantity);
    ReInit();
    onCommonBuy();
}

void Map_PremiumShop_Cards::ReInit() {
    Fill(CommonItems, Progress::premShop().Cards_CommonItems, [this](Map_PremiumShop_Common_Item& tile, int position, const auto& saved) {
        const auto& row = Table().GetCard_Common(saved->ID);
        tile.Init(saved->Buyed || !Table().PredictCanDropCard(row), [this, position] { Buy(position); });
        ShowCard(tile, row);
        tile.SetPrice(row.Price);
    });
    auto& drawn = Progress::premShop().cardsPremiumItemsIndexes;
    std::erase_if(drawn, [](int card) { return !Table().PredictCanDropCard(Table().GetCard_Premium(card)); });
    if (drawn.empty()) PremiumShopGoods::ReloadPremiumCardsItems_v2();
    PremiumItem->Object().SetActive(!drawn.empty());
    Object().SetActive(PremiumShopGoods::HasCards());
    if (!PremiumShopGoods::HasCards()) Progress::premShop().NeedMarkerNewCard = false; // the section is hidden, so no badge should point to it
    if (drawn.empty()) return;
    const auto& row = Table().GetCard_Premium(drawn.front());
    PremiumItem->Init(PremiumShopGoods::IsTaken(row.TypeSku), [this, type = row.TypeSku] { Take(type); });
    ShowCard(*PremiumItem, row);
}

void Map_PremiumShop_Cards::Buy(int position) {
    if (!IsPaid(ShopTransactions::BuyCard(position))) return;
    const auto& row = Table().GetCard_Common(Progress::premShop().Cards_CommonItems.at(size_t(position))->ID);
    if (const auto* car = CarsData::Instance().GetCarData(row.CarId)) TellOfPurchase("cards", car->Name, row.Quantity);
    ReInit();
    onBought(row);
    onCommonBuy();
}

namespace {
/// Returns the car, or its pack while that is on offer: buying only the car would end the offer.
PremiumShopConfig::Sku PackOrCar(const PremiumShopConfig::Car& car) {
    const auto pack = CarsData::Instance().GetCarData(car.ID)->exlusiveSpecOffer;
    return Progress::premShop().IsContainsItemVisual_SpecOffersByType(pack) ? pack : car.TypeSku;
}
}

void Map_PremiumShop_Category_Cars::ReInit() {
    std::vector<PremiumShopConfig::Car> rows = Table().CarsPremium;
    std::erase_if(rows, [](const PremiumShopConfig::Car& car) {
        const auto* row = CarsData::Instance().GetCarData(car.ID);
        return !row || row->ComingSoon || Progress::cars().IsBuyedCarFromId(car.ID);
    });
    Object().SetActive(!rows.empty());
    Fill(cars, rows, [this](Map_PremiumShop_Equipments_Car& tile, int, const PremiumShopConfig::Car& car) {
        tile.Init([this, car] { Take(PackOrCar(car)); });
        tile.ReInit(car);
    });
}

void Map_PremiumShop_Equipments::ReInit() {
    Fill(Equipments, Table().EquipmentsPremium, [this](Map_PremiumShop_Equipments_Equip& tile, int, const PremiumShopConfig::Equipment& item) {
        tile.Init([this, type = item.TypeSku] { Take(type); });
        tile.ReInit(item);
    });
}
