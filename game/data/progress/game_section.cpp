#include "game/data/progress/game_section.h"

#include "engine/core/text.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/data/resources_checker.h"

using Weights = Progress::Game::WeightedProbability;

void Weights::Data::VisitFields(FieldVisitor& visitor) {
    SetDynamicWeightedProbability(_dynamicWeightedProbability);
    visitor("type", type);
    visitor("staticWeightedProbability", staticWeightedProbability);
    visitor("localStaticWeightedProbability", localStaticWeightedProbability);
    visitor("LocalDynamicWeightedProbability", LocalDynamicWeightedProbability);
    visitor("_dynamicWeightedProbability", _dynamicWeightedProbability);
    visitor("DynamicWeightedProbability", _dynamicWeightedProbability); // stored under two names: older saved games may lack either
}

void Weights::ReInitStaticWeights() {
    for (const auto& data : weightedProbabilitiesDatas) {
        const auto* row = WeightedProbabilityConfig::Instance().GetDataByType(data->type);
        data->staticWeightedProbability = row ? row->weight : 0;
    }
}
void Weights::SetDynamicByStatic() {
    for (const auto& data : weightedProbabilitiesDatas) data->SetDynamicByStatic();
}

void Weights::DecrementWeightedProbabilityByType(TypeWeight type, float deltaWeight, const std::vector<TypeWeight>& typeWeightsToNeedReCalc) {
    const auto isInSet = [&](const Data& data) { return std::ranges::find(typeWeightsToNeedReCalc, data.type) != typeWeightsToNeedReCalc.end(); };
    float sum = 0;
    for (const auto& data : weightedProbabilitiesDatas)
        if (isInSet(*data)) sum += data->GetDynamicWeightedProbability();
    const auto taken = GetDataByType(type);
    if (!taken || sum <= 0 || !std::isfinite(deltaWeight)) return;

    const float scale = 1 / sum;
    for (const auto& data : weightedProbabilitiesDatas) {
        if (!isInSet(*data)) continue;
        data->LocalDynamicWeightedProbability = scale * data->GetDynamicWeightedProbability();
        data->localStaticWeightedProbability = scale * data->staticWeightedProbability;
    }
    const float others = 1 - taken->localStaticWeightedProbability, before = taken->LocalDynamicWeightedProbability;
    taken->LocalDynamicWeightedProbability = before - deltaWeight;
    const float delta = before - taken->LocalDynamicWeightedProbability;
    float total = 0;
    for (const auto& data : weightedProbabilitiesDatas) {
        if (isInSet(*data)) {
            if (data->type != type && others != 0) data->LocalDynamicWeightedProbability += delta * (data->localStaticWeightedProbability / others);
            data->SetDynamicWeightedProbability(data->LocalDynamicWeightedProbability / scale);
        }
        if (data != weightedProbabilitiesDatas.back()) total += data->GetDynamicWeightedProbability();
    }
    weightedProbabilitiesDatas.back()->SetDynamicWeightedProbability(1 - total);
    // Boxes with different contents change different weights, so their sum may exceed 1 here.
    if (total > 1)
        for (const auto& data : weightedProbabilitiesDatas) data->SetDynamicWeightedProbability(data->GetDynamicWeightedProbability() / total);
}

int& Progress::Game::At(ResourcesType type) {
    switch (type) {
    case ResourcesType::Ruby: return Currency;
    case ResourcesType::Alloy: return Alloy;
    case ResourcesType::Chem: return Chems;
    case ResourcesType::Electronic: return Electronics;
    case ResourcesType::Energycell: return Energycell;
    }
    throw std::invalid_argument("Undefine type " + EnumName(type));
}
int& Progress::Game::At(Keys type) {
    switch (type) {
    case Keys::Golden: return GoldenKeys;
    case Keys::Silver: return SilverKeys;
    case Keys::None: break;
    }
    throw std::invalid_argument("Undefine Keys type " + EnumName(type));
}

void Progress::Game::SubstractResources(const Prices& prices) {
    for (const auto type : Prices::ResourcesTypes) At(type) -= prices.GetResourceByType(type);
}
void Progress::Game::SubstractResources(const PricesForMerge& prices) {
    for (const auto type : PricesForMerge::ResourcesTypes) At(type) -= prices.GetResourceByType(type);
}
bool Progress::Game::IsEnough(const Prices& prices) const { return ResourcesChecker::IsEnough(*this, prices); }
bool Progress::Game::IsEnough(const PricesForMerge& prices) const { return ResourcesChecker::IsEnough(*this, prices); }

int Progress::Game::AllStars() const { return AllStarsFunc(levels()); }
int Progress::Game::AllStarsFunc(const Levels& levels) {
    int stars = 0;
    for (const auto& pack : levels.Packs)
        for (const auto& level : pack->Levels) stars += level->StarsCurrent;
    return stars;
}
bool Progress::Game::IsUnlockedCinemaOnMap() const {
    const auto level = levels().GetLevel(1, 5);
    return level && level->StarsCurrent > 0;
}
bool Progress::Game::IsRocketRestored() const {
    return !RocketParts.empty() && std::ranges::all_of(RocketParts, [](const auto& part) { return part->IsInstalled; });
}
bool Progress::Game::IsNotInstalletPresent() const {
    return std::ranges::any_of(RocketParts, [](const auto& part) { return part->IsFound && part->IsAnimateOnMap && !part->IsInstalled; });
}

void Progress::Game::VIP_Check() {
    if (VIP_Active && GameClock::Now() >= VIP_End()) VIP_Active = false;
}
DateTime Progress::Game::VIP_End() const {
    return VIP_BuyTime.AddHours(premShop().GetSpecOfferCached(Contracts::Purchaser_v2::Type::VIP)->hourToHide);
}

void Progress::Game::AddStatisticsValue(WeeklyAction type, float value) {
    auto stat = FindRecord(Statistics, [&](const Stat& each) { return each.Type == type; });
    if (!stat) {
        Statistics.push_back(stat = std::make_shared<Stat>());
        stat->Type = type;
    }
    stat->Value += value;
}

int Progress::Game::RenewNotification(int channel, const std::string& textKey, TimeSpan wait) {
    const std::string name = Format("channel{}", channel);
    const auto records = LocalNotifications;
    for (const auto& record : records)
        if (record->idChanel == name) ServiceHooks::Get().clearNotification(record->id);
    std::erase_if(LocalNotifications, [&](const auto& record) { return record->idChanel == name; });
    const int seconds = int(std::clamp(wait.TotalSeconds(), 0.0, 1e9)); // dates in a corrupt saved game can be anything
    if (seconds == 0) return -1;
    auto record = std::make_shared<Notifi>();
    record->Title = "Autovore 5";
    record->id = ServiceHooks::Get().scheduleNotification(channel, *record->Title, textKey, seconds);
    record->idChanel = name;
    record->Text = textKey;
    record->FireTime = GameClock::Now().AddSeconds(seconds);
    LocalNotifications.push_back(record);
    return record->id;
}
