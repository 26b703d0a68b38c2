#include "game/data/rewards.h"

#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/contracts/shop.h"
#include "game/contracts/top_bar.h"
#include "game/data/config/cars.h"
#include "game/data/config/icons.h"
#include "game/data/config/levels.h"
#include "game/data/config/tiers.h"
#include "game/data/goods.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/custom_extensions.h"

namespace {
constexpr std::array<std::pair<Reward::Type, ResourcesType>, 5> Resources = {{{Reward::Type::Ruby, ResourcesType::Ruby},
                                                                              {Reward::Type::Alloy, ResourcesType::Alloy},
                                                                              {Reward::Type::Chems, ResourcesType::Chem},
                                                                              {Reward::Type::Electronics, ResourcesType::Electronic},
                                                                              {Reward::Type::Energycell, ResourcesType::Energycell}}};

void GiveCar(int id) {
    const auto car = Progress::cars().ReturnCar(id);
    if (!car) return;
    const bool isNew = !std::exchange(car->Buyed, true);
    Transaction::AfterCommit([id, isNew] {
        if (isNew) ServiceHooks::Get().onCarOwned(ToLower(CarsData::Instance().GetCarData(id)->Name));
        if (Shop()) Shop()->OnBuyCar(id);
    });
}
void GiveResource(ResourcesType type, int count, Rewards::Source source) {
    auto& game = Progress::game();
    game.IncreaseResourceByType(type, count);
    if (source != Rewards::Source::Won) return;
    (type == ResourcesType::Ruby ? game.RubiesCollected : game.ResourcesCollected) += count;
    Transaction::AfterCommit([count] { ServiceHooks::Get().onResourcesCollected(count); });
}

void GiveVIP() {
    Progress::Game& game = Progress::game();
    game.VIP_Check(); // an expired VIP status can't be extended
    if (game.VIP_Active) game.VIP_BuyTime = game.VIP_BuyTime.AddHours(Progress::premShop().GetSpecOfferCached(Goods::Sku::VIP)->hourToHide);
    else game.VIP_BuyTime = GameClock::Now();
    game.VIP_Active = true;
    Transaction::AfterCommit([] {
        if (!TopBar()) return;
        TopBar()->HideKeys();
        TopBar()->CheckVIP();
    });
}
void OpenRoad(int id) {
    const auto block = Progress::levels().GetLockedBlockByID(id);
    if (!block) return;
    block->IsUnlocked = true;
    Transaction::AfterCommit([id] { Rewards::onRoadOpened()(id); });
}

/// Returns the car that gets the cards: car `id` or, if that car has no use for them, another of the player's cars, preferably the
/// current one.
int CarForCards(int id) {
    const auto hasUse = [](int carId) {
        const auto* car = CarsData::Instance().GetCarData(carId);
        return car && CarsData::PredictCanDropCard(*car);
    };
    std::vector<int> cars = Progress::cars().GetIdsBuyedCar();
    cars.insert(cars.begin(), {id, Progress::game().CurrentCarId});
    const auto found = std::ranges::find_if(cars, hasUse);
    return found == cars.end() ? id : *found;
}

std::vector<CarsData::Car*> CarsOfBoxCards() {
    std::vector<CarsData::Car*> cars;
    for (auto& car : CarsData::Instance().Cars) cars.push_back(&car);
    return CarsData::FilterCanDropCards(CarsData::FilterCarsCardUpgCanDropFromBox(std::move(cars)));
}
}

Event<int>& Rewards::onRoadOpened() {
    static Event<int> event;
    return event;
}

void Rewards::Give(const Reward& reward, Source source) {
    using Type = Reward::Type;
    const Transaction transaction;
    auto& game = Progress::game();
    if (reward.road >= 0) return OpenRoad(reward.road);
    if (reward.box != Reward::BoxType::none) {
        for (int i = 0; i < reward.count; ++i) Progress::identifiedGiftBoxesManager().Add(reward.box);
        return;
    }
    if (const auto resource = ResourceOf(reward.type)) return GiveResource(*resource, reward.count, source);
    switch (reward.type) {
    case Type::GoldenKeys: game.GoldenKeys += reward.count; break;
    case Type::SilverKeys: game.SilverKeys += reward.count; break;
    case Type::Revive: game.ReviveCount += reward.count; break;
    case Type::Card_UPG_Car:
        if (const auto car = Progress::cars().ReturnCar(reward.id)) car->UpgradeCards_Count += reward.count;
        break;
    case Type::Car: GiveCar(reward.id); break;
    case Type::Equipment:
        for (int i = 0; i < reward.count; ++i) Progress::equipments().Add(reward.equipment, reward.id, std::max(TiersConfig::MIN_TIER, reward.tier));
        break;
    case Type::Ticket:
        if (source == Source::Bought) Progress::arena().tickets.count += reward.count;
        break;
    case Type::PremiumAccount:
        if (source == Source::Bought) GiveVIP();
        break;
    default: break;
    }
}

std::optional<ResourcesType> Rewards::ResourceOf(Reward::Type type) {
    for (const auto& [reward, resource] : Resources)
        if (reward == type) return resource;
    return {};
}

Reward Rewards::From(ResourcesType type, int count) {
    for (const auto& [reward, resource] : Resources)
        if (resource == type) return {.type = reward, .count = count};
    throw std::invalid_argument("Undefined type: " + EnumName(type));
}

Reward Rewards::From(DailyBonusConfig::DailyBonusByDay::Type type, int count, int id, int tier) {
    using From = DailyBonusConfig::DailyBonusByDay::Type;
    using Type = Reward::Type;
    using Box = Reward::BoxType;
    const auto plain = [&](Type kind) { return Reward{.type = kind, .count = count, .id = id}; };
    const auto box = [&](Box kind) { return Reward{.count = count, .box = kind}; };
    const auto item = [&](EquipmentType kind) {
        return Reward{.type = Type::Equipment, .count = count, .id = id, .equipment = kind, .tier = std::max(1, tier)};
    };
    switch (type) {
    case From::Ruby: return plain(Type::Ruby);
    case From::Alloy: return plain(Type::Alloy);
    case From::Chems: return plain(Type::Chems);
    case From::Electronics: return plain(Type::Electronics);
    case From::Energycell: return plain(Type::Energycell);
    case From::Key_Golden: return plain(Type::GoldenKeys);
    case From::Key_Silver: return plain(Type::SilverKeys);
    case From::Car: return plain(Type::Car);
    case From::TicketUpgrade_Car: return {.type = Type::Card_UPG_Car, .count = count, .id = CarForCards(id)};
    case From::GiftBox_Golden: return box(Box::Golden);
    case From::GiftBox_Silver: return box(Box::Silver);
    case From::GiftBox_Basic: return box(Box::Basic);
    case From::GiftBox_Platinum: return box(Box::Platinum);
    case From::GiftBox_Big: return box(Box::Big);
    case From::GiftBox_Rocket: return box(Box::Rocket);
    case From::GiftBox_Bronze: return box(Box::Bronze);
    case From::Drone: return item(EquipmentType::Drone);
    case From::Bomb: return item(EquipmentType::Bomb);
    case From::Gadget: return item(EquipmentType::Gadget);
    case From::Ram: return item(EquipmentType::Ram);
    case From::Turret: return item(EquipmentType::Turret);
    }
    throw std::invalid_argument("Undefine type: " + EnumName(type));
}

Reward Rewards::From(const WeeklyMissionsConfig::Reward& row) {
    using From = Contracts::WeeklyMissions_Manager::Reward;
    using Box = Reward::BoxType;
    const auto box = [](Box kind) { return Reward{.box = kind}; };
    const auto item = [&](EquipmentType kind) {
        return Reward{.type = Reward::Type::Equipment, .count = std::max(1, row.RewardCount), .id = row.RewardID, .equipment = kind};
    };
    switch (row.Type) {
    case From::GoldBox: return box(Box::Golden);
    case From::SilverBox: return box(Box::Silver);
    case From::BasicBox: return box(Box::Basic);
    case From::PlatinumBox: return box(Box::Platinum);
    case From::BigBox: return box(Box::Big);
    case From::RocketBox: return box(Box::Rocket);
    case From::BronzeBox: return box(Box::Bronze);
    case From::Car: return {.type = Reward::Type::Car, .id = row.RewardID};
    case From::UpgradeCar: return {.type = Reward::Type::Card_UPG_Car, .count = row.RewardCount, .id = CarForCards(row.RewardID)};
    case From::Gadget: return item(EquipmentType::Gadget);
    case From::Ram: return item(EquipmentType::Ram);
    case From::Turret: return item(EquipmentType::Turret);
    case From::Drone: return item(EquipmentType::Drone);
    case From::Bomb: return item(EquipmentType::Bomb);
    case From::none: break;
    }
    throw std::invalid_argument("Undefine type: " + EnumName(row.Type));
}

Reward Rewards::From(const SerializedEnum& kind, int count, int id) {
    using Type = Reward::Type;
    if (kind.Is<Reward::BoxType>()) return {.count = count, .box = kind.As<Reward::BoxType>()};
    if (kind.Is<Cars>()) return {.type = Type::Car, .id = id};
    if (kind.Is<EquipmentType>()) return {.type = Type::Equipment, .id = id, .equipment = kind.As<EquipmentType>()};
    if (kind.Is<LevelsConfig::Cards>()) return {.type = Type::Card_UPG_Car, .count = count, .id = id};
    if (kind.Is<ResourcesType>()) return From(kind.As<ResourcesType>(), count);
    throw std::invalid_argument("Undefined type: " + FormatValue(kind));
}

std::string Rewards::PictureOf(const Reward& reward) {
    using Type = Reward::Type;
    const auto of = [&](auto kind) { return ProxyEnumData::GetSpriteBy(kind, reward.id); };
    if (reward.road >= 0) return "";
    if (reward.box != Reward::BoxType::none) return of(reward.box);
    if (const auto resource = ResourceOf(reward.type)) return of(*resource);
    switch (reward.type) {
    case Type::GoldenKeys: return of(Keys::Golden);
    case Type::SilverKeys: return of(Keys::Silver);
    case Type::Equipment: return of(reward.equipment);
    case Type::Card_UPG_Car: return of(LevelsConfig::Cards::Card);
    case Type::Car: {
        const auto* car = CarsData::Instance().GetCarData(reward.id);
        return car ? car->Ico : "";
    }
    case Type::Ticket: return "ticket";
    case Type::Revive: return "revive";
    default: break;
    }
    return "";
}

bool Rewards::IsAnyCardOfUse() { return !CarsOfBoxCards().empty(); }
int Rewards::DrawCarForCards() { return CustomExtensions::Random(CarsOfBoxCards())->ID; }
