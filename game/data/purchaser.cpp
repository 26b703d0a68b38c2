#include "game/data/purchaser.h"

#include "engine/core/log.h"
#include "game/contracts/outside.h"
#include "game/contracts/owners.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/trade.h"
#include "game/data/rewards.h"

#include <array>

using Sku = Purchaser_v2::Type;

namespace {
/// A car, the kind that sells it alone, and the other kinds that bring it and are sold once.
struct CarGoods {
    Cars car;
    Sku alone;
    std::array<Sku, 3> packs = {};
};
constexpr std::array<CarGoods, 7> AllCarGoods = {{
    {Cars::HARVESTER, Sku::Car_Harvester, {Sku::harvester_carpack}},
    {Cars::MEGALODON, Sku::Car_Megalodon, {Sku::megalodon_carpack, Sku::megalodon_carpack_discount}},
    {Cars::COMPACTOR, Sku::Car_Compactor, {Sku::compactor_carpack, Sku::compactor_carpack_discount}},
    {Cars::MR_DONUT, Sku::Car_Donut, {Sku::donut_carpack}},
    {Cars::TRUCKTIMUS, Sku::Car_Trucktimus, {Sku::trucktimus_carpack}},
    {Cars::HUBERT, Sku::Car_Hubert, {Sku::hubert_carpack}},
    {Cars::MAX, Sku::Car_Max, {Sku::max_carpack, Sku::Starter_Pack, Sku::Starter_Pack_discount}},
}};

const CarGoods* FindCarGoods(Sku type) {
    if (type == Sku::none) return nullptr;
    for (const CarGoods& goods : AllCarGoods)
        if (goods.alone == type || std::ranges::find(goods.packs, type) != goods.packs.end()) return &goods;
    return nullptr;
}

/// A row of the shop's tables that something sold needs; without it nothing is given.
template<class Row> Row* Need(Row* row, Sku type) {
    if (!row) Log::Error("The shop has no row for {}", EnumName(type));
    return row;
}
}

Event<Sku>& Purchaser_v2::onBuyed() {
    static Event<Type> event;
    return event;
}
Event<int>& Purchaser_v2::onUnlockedBlock() {
    static Event<int> event;
    return event;
}

void Purchaser_v2::EnrollmentItemToProgress(Type type) {
    const Trade trade;
    auto& config = PremiumShopConfig::Instance();
    if (type != Type::none)
        if (const auto* offer = config.GetSpecOfferByTypeSkuDiscount(type)) type = offer->TypeSku;
    auto& shop = Progress::premShop();
    shop.buyedSkus.push_back(type);
    GiveItself(type);
    if (const auto* offer = config.GetSpecialOffer_TypeSKU(type)) GiveExtras(*offer);
    if (type == Type::VIP) { // its time left is counted anew
        shop.RemoveProgressSpecOfferByType(type);
        shop.TryAddProgressSpecOffer(type);
    }
    if (const auto shown = shop.GetItemVisual_SpecOfferByType(type)) shown->isBuyed = true;
    Trade::Tell([type] { onBuyed()(type); });
}

void Purchaser_v2::GiveItself(Type type) {
    auto& config = PremiumShopConfig::Instance();
    Progress::Game& game = Progress::game();
    switch (type) {
    case Type::none: break;
    case Type::Rubies1:
    case Type::Rubies2:
    case Type::Rubies3:
    case Type::Rubies4:
    case Type::Rubies5:
        if (const auto* row = Need(config.GetResourceRuby_Premium_TypeSKU(type), type)) AddBuyedResource(row->Type, row->Quantity);
        break;
    case Type::Energycell:
    case Type::Electronics:
    case Type::Alloy:
    case Type::Chems:
        if (const auto* row = Need(config.GetResource_Premium_TypeSKU(type), type)) AddBuyedResource(row->Type, row->Quantity);
        break;
    case Type::Key_Gold: game.GoldenKeys += config.GoldKey; break;
    case Type::Key_Silver: game.SilverKeys += config.SilverKey; break;
    case Type::Ram_Dragonbreathe:
    case Type::Turret_Megablaster:
    case Type::Drone_Swarm:
    case Type::Bomb_Blackhole:
        if (const auto* row = Need(config.GetEquip_Premium_TypeSKU(type), type)) Progress::equipments().Add(row->EquipmentType(), row->ID);
        break;
    case Type::gadgets_pack: {
        using Kind = AbstractEquipment::EquipmentType;
        for (const auto& [kind, id] : {std::pair{Kind::Drone, 7}, {Kind::Bomb, 7}, {Kind::Turret, 9}, {Kind::Ram, 8}})
            Progress::equipments().TryAddUnique(kind, id);
        break;
    }
    case Type::VIP: GiveVIP(); break;
    case Type::Tickets: Progress::arena().tickets.count += GameConstants::Instance().countTicketsAddFromRealMoney; break;
    default:
        if (const auto* cards = config.GetCard_Premium_TypeSKU(type))
            Rewards::Give({.type = Reward::Type::Card_UPG_Car, .count = cards->Quantity, .id = cards->CarId});
        else if (const int carId = GetCarIdByTypeSKU(type); carId >= 0)
            for (const Reward& reward : PurchaseHelper::CarWithCards(carId)) Rewards::Give(reward);
    }
}

void Purchaser_v2::GiveExtras(const PremiumShopConfig::SpecOffer& offer) {
    for (const auto& resource : offer.Resources) AddBuyedResource(resource.Type, resource.Quantity);
    Progress::game().SilverKeys += offer.SilverKeys;
    Progress::game().GoldenKeys += offer.GoldKeys;
    if (offer.cardCarId >= 0) Rewards::Give({.type = Reward::Type::Card_UPG_Car, .count = offer.CardCarQuantity(), .id = offer.cardCarId});
    if (offer.carId >= 0) Rewards::Give({.type = Reward::Type::Car, .id = offer.carId});
    if (const auto block = Progress::levels().GetLockedBlockByID(offer.unlockBlockedId)) {
        block->IsUnlocked = true;
        Trade::Tell([id = block->ID] { onUnlockedBlock()(id); });
    }
}

void Purchaser_v2::GiveVIP() {
    Progress::Game& game = Progress::game();
    game.VIP_Check(); // one that is over can't be made longer
    if (game.VIP_Active) game.VIP_BuyTime = game.VIP_BuyTime.AddHours(Progress::premShop().GetSpecOfferCached(Type::VIP)->hourToHide);
    else game.VIP_BuyTime = GameClock::Now();
    game.VIP_Active = true;
    Trade::Tell([] {
        if (!TopBar()) return;
        TopBar()->HideKeys();
        TopBar()->CheckVIP();
    });
}

void Purchaser_v2::AddBuyedResource(PremiumShopConfig::ResourcesTypes type, int quantity) {
    if (type == PremiumShopConfig::ResourcesTypes::none) return;
    Progress::game().IncreaseResourceByType(ResourcesType(int(type) - 1), quantity); // the same order, after "none"
}

bool Purchaser_v2::IsSoldOnce(Type type) {
    const int number = int(type);
    return type == Type::gadgets_pack || type == Type::gadgets_pack_discount || FindCarGoods(type) ||
           (number >= int(Type::road_repair_2_11) && number <= int(Type::road_repair_3_15));
}

bool Purchaser_v2::IsNeedOffer(Type type) {
    const CarGoods* goods = FindCarGoods(type);
    const auto* row = goods ? PremiumShopConfig::Instance().GetCar_Premium_TypeSKU(goods->alone) : nullptr;
    return !row || row->ID < 0 || !Progress::cars().IsBuyedCarFromId(row->ID);
}

Sku Purchaser_v2::GetTypeSKU_byCarID(int carId) {
    const auto found = std::ranges::find(AllCarGoods, Cars(carId), &CarGoods::car);
    return found == AllCarGoods.end() ? Type::none : found->alone;
}
int Purchaser_v2::GetCarIdByTypeSKU(Type type) {
    const auto found = std::ranges::find(AllCarGoods, type, &CarGoods::alone);
    return found == AllCarGoods.end() ? -1 : int(found->car);
}

bool PurchaseHelper::TryGiveRewardCarId(Sku type, int& carId) {
    carId = Purchaser_v2::GetCarIdByTypeSKU(type);
    if (carId >= 0) return true;
    auto& config = PremiumShopConfig::Instance();
    const auto* offer = config.GetSpecOfferByTypeSkuDiscount(type);
    if (!offer) offer = config.GetSpecialOffer_TypeSKU(type);
    carId = offer ? offer->carId : -1;
    return carId >= 0;
}

std::vector<Reward> PurchaseHelper::CarWithCards(int carId) {
    std::vector<Reward> rewards;
    for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers)
        if (offer.specOfferType == PremiumShopConfig::SpecOffer::Type::PremiumCarPack && offer.cardCarId == carId)
            rewards.push_back({.type = Reward::Type::Card_UPG_Car, .count = offer.CardCarQuantity(), .id = carId});
    rewards.push_back({.type = Reward::Type::Car, .id = carId});
    return rewards;
}

std::vector<Reward> PurchaseHelper::ContentsOf(const PremiumShopConfig::SpecOffer& offer) {
    std::vector<Reward> contents;
    const auto add = [&](const Reward& reward) {
        if (reward.count > 0) contents.push_back(reward);
    };
    if (offer.carId >= 0) add({.type = Reward::Type::Car, .id = offer.carId});
    for (const auto& item : offer.equipmentsRewards)
        if (!offer.GivesOnlyMissingItems() || !Progress::equipments().IsExist(item.type, item.id))
            add({.type = Reward::Type::Equipment, .id = item.id, .equipment = item.type, .tier = item.tier});
    for (const auto& resource : offer.Resources)
        if (const auto type = ParseEnum<Reward::Type>(EnumName(resource.Type))) add({.type = *type, .count = resource.Quantity});
    add({.type = Reward::Type::GoldenKeys, .count = offer.GoldKeys});
    add({.type = Reward::Type::SilverKeys, .count = offer.SilverKeys});
    if (offer.cardCarId >= 0) add({.type = Reward::Type::Card_UPG_Car, .count = offer.CardCarQuantity(), .id = offer.cardCarId});
    return contents;
}
