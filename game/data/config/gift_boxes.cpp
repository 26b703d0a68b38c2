#include "game/data/config/gift_boxes.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/foundation/converter.h"
#include "game/foundation/custom_extensions.h"

using GiftBox = GiftBoxesConfig::GiftBox;

ENUM_TYPE(Contracts::GiftBoxesConfig::GiftBox_Type, "GiftBoxesConfig+GiftBox+GiftBox_Type")

AbstractReward::Weight AbstractReward::WeightOf(Type type) {
    const int number = int(type);
    return number >= 1 && number <= 6 ? Weight(number - 1) : type == Type::Revive ? Weight::Revive : Weight::none;
}
float AbstractReward::CurPercentWeight() const {
    const auto data = Progress::game().weightedProbability.GetDataByType(TypeWeight());
    return data ? data->GetDynamicWeightedProbability() : 0;
}

int GiftBox::Reward::GetRandomRewardCountWithKoef() {
    const int count = Random::Range(MinCount, MaxCount + 1);
    _value = count;
    if (type == Type::Ruby) {
        const auto* step = GameConstants::Instance().GetCurrentMultiplieReward();
        if (step) _value = ToInt(float(count) * step->KoefMultiplieRewardRubies);
    } else if (TypeWeight() != Weight::none) {
        const float amount = float(count) * EventsDeficitSurplusConfig::Instance().GetCurrentEventsDeficitSurplus().GetKoefByTypeWeight(TypeWeight());
        const float whole = std::floor(amount);
        _value = std::max(1, ToInt(whole) + (amount - whole > 0.5f ? 1 : 0));
    }
    return _value;
}
int GiftBox::EquipmentReward::GetRandomRewardCountWithKoef() { return _value = Random::Range(MinCount, MaxCount + 1); }

RewardList GiftBox::GetRandomRewardsByPercents(const std::vector<Reward>& abstractRewards, int minReward, int maxReward, const OnDrawn& onDrawn) {
    std::vector<std::pair<std::shared_ptr<AbstractReward>, size_t>> sure;
    RewardList candidates, result;
    std::vector<AbstractReward::Weight> typeWeights;
    for (size_t i = 0; i < abstractRewards.size(); ++i) {
        auto copy = abstractRewards[i].Clone();
        if (copy->TypeWeight() != AbstractReward::Weight::none) typeWeights.push_back(copy->TypeWeight());
        if (!copy->IsAnyWay) {
            candidates.push_back(std::move(copy));
            continue;
        }
        copy->GetRandomRewardCountWithKoef();
        sure.emplace_back(std::move(copy), i);
    }
    for (int left = Random::Range(minReward, maxReward + 1) - int(sure.size()); left > 0; --left) {
        const auto drawn = GetRandomRewardByPercentsAndListTempRewards(candidates);
        if (!drawn) continue;
        drawn->GetRandomRewardCountWithKoef();
        if (onDrawn) onDrawn(*drawn, typeWeights);
        if (drawn->TypeWeight() != AbstractReward::Weight::none) typeWeights.push_back(drawn->TypeWeight());
        result.push_back(drawn);
    }
    // Guaranteed rewards at the top of the box's table get the same positions in the result; other guaranteed rewards go to its end.
    for (const auto& [reward, index] : sure)
        result.insert(index < sure.size() && index < result.size() ? result.begin() + std::ptrdiff_t(index) : result.end(), reward);
    return result;
}

std::shared_ptr<AbstractReward> GiftBox::GetRandomRewardByPercentsAndListTempRewards(RewardList& rewards) {
    float total = 0, passed = 0;
    for (const auto& reward : rewards) total += reward->CurPercentWeight();
    const float drawn = Random::Range(0.0f, total);
    for (auto reward = rewards.begin(); reward != rewards.end(); ++reward) {
        passed += (*reward)->CurPercentWeight();
        if (drawn >= passed) continue;
        auto taken = *reward;
        rewards.erase(reward);
        return taken;
    }
    return nullptr;
}

GiftBox::EquipmentRewards GiftBox::GetRandomRewardsEquipmentsByPercents(const std::vector<EquipmentReward>& equipmentsCanDrops,
                                                                        const std::vector<EquipmentRarity>& rarities) {
    EquipmentRewards chosen, dropped;
    for (const auto& row : equipmentsCanDrops)
        if (row.IsAnyWay) chosen.push_back(std::make_shared<EquipmentReward>(row));
    for (const auto& row : equipmentsCanDrops)
        if (!row.IsAnyWay && row.dropPercent > Random::Range(0.0f, 100.0f))
            if (auto drawn = GetRandomEquipmentByPercentDrop(rarities)) chosen.push_back(std::move(drawn));
    for (auto& reward : chosen) {
        if (reward->isRandom) reward = GetEquipmentByPrioriesBalansBy(reward->rarity, reward->tier, dropped);
        if (reward) dropped.push_back(reward);
    }
    return dropped;
}

std::shared_ptr<GiftBox::EquipmentReward> GiftBox::GetRandomEquipmentByPercentDrop(const std::vector<EquipmentRarity>& rarities) {
    float total = 0, passed = 0;
    for (const auto& row : rarities) total += row.dropPercent;
    const float drawn = Random::Range(0.0f, total);
    for (const auto& row : rarities) {
        passed += row.dropPercent;
        if (drawn >= passed) continue;
        auto reward = std::make_shared<EquipmentReward>();
        reward->rarity = row.rarity;
        reward->tier = row.tier;
        reward->dropPercent = row.dropPercent;
        return reward;
    }
    return nullptr;
}

std::shared_ptr<GiftBox::EquipmentReward> GiftBox::GetEquipmentByPrioriesBalansBy(AbstractEquipment::Rarity rarity, int tier,
                                                                                  const EquipmentRewards& dropped) {
    using namespace EquipmentsManager;
    const Rows reachable = FilterByRarity(FilterByNeedStarsToUnlock(AllTypesAbstractEquipments(), Progress::game().AllStars()), rarity);
    Rows pool = reachable;
    for (const auto& reward : dropped) pool = FilterByExludeType(std::move(pool), reward->equipmentType);
    if (pool.empty()) pool = reachable;
    if (pool.empty()) return nullptr;

    const auto owned = [](const AbstractEquipment& row) { return Progress::equipments().GetElemsBy(row.equipmentType, row.ID); };
    std::vector<std::pair<EquipmentType, size_t>> counts; // number of owned items of each kind, in the order of `pool`
    for (const AbstractEquipment* row : pool) {
        auto count = std::ranges::find(counts, row->equipmentType, &std::pair<EquipmentType, size_t>::first);
        if (count == counts.end()) count = counts.insert(counts.end(), {row->equipmentType, 0});
        count->second += owned(*row).size();
    }
    const EquipmentType rarest = std::ranges::min_element(counts, {}, &std::pair<EquipmentType, size_t>::second)->first;
    const Rows candidates = FilterByType(std::move(pool), rarest);
    const auto strength = [&](const AbstractEquipment* row) {
        float sum = 0;
        for (const auto& item : owned(*row))
            sum += row->GetStatValueByType(std::clamp(item->tier, 1, row->GetMaxTier()), AbstractEquipment::Stat::Effectivity);
        return sum;
    };
    const AbstractEquipment* row =
        rarest == EquipmentType::Gadget ? CustomExtensions::Random(candidates) : *std::ranges::min_element(candidates, {}, strength);

    auto reward = std::make_shared<EquipmentReward>();
    reward->equipmentType = rarest;
    reward->ValueID = row->ID;
    reward->tier = tier;
    reward->rarity = row->rarity;
    return reward;
}

bool GiftBox::TryGetCarReward(std::shared_ptr<Reward>& carReward) const {
    carReward = nullptr;
    if (percentDropCarReward <= Random::Range(0.0f, 100.0f)) return false;
    std::vector<int> ids;
    for (const auto& car : Progress::cars().GetNotBayedCars()) {
        const auto* data = CarsData::Instance().GetCarData(car->ID);
        if (data && data->IsUnlockedBy(CarsData::CarUnlockType::ByStars) && data->NeedStarsToUnlock <= Progress::game().AllStars())
            ids.push_back(car->ID);
    }
    if (ids.empty()) return false;
    carReward = std::make_shared<Reward>();
    carReward->type = AbstractReward::Type::Car;
    carReward->ValueID = CustomExtensions::Random(ids);
    return true;
}

GiftBox* GiftBoxesConfig::GetGiftBoxByType(GiftBox::GiftBox_Type type) {
    GiftBox* found = FindRow(GiftBoxes, [&](const GiftBox& box) { return box.GiftBoxType == type; });
    if (!found) Log::Error("GiftBoxes wrong type {}", EnumName(type));
    return found;
}
GiftBoxesConfig::VisualBox* GiftBoxesConfig::GetVisualBoxByType(GiftBox::GiftBox_Type type) {
    VisualBox* found = FindRow(VisualBoxes, [&](const VisualBox& box) { return box.GiftBoxType == type; });
    if (!found) Log::Error("VisualBoxes wrong type {}", EnumName(type));
    return found;
}
GiftBoxesConfig::MinMaxValReward GiftBoxesConfig::GetMinMaxValRewardByType(AbstractReward::Type type) {
    if (const auto* found = FindRow(minMaxValRewards, [&](const MinMaxValReward& row) { return row.type == type; })) return *found;
    minMaxValRewards.push_back({type});
    return minMaxValRewards.back();
}

void GiftBoxesConfig::OnRewardDrawn(const AbstractReward& reward, const std::vector<AbstractReward::Weight>& typeWeights) {
    const auto& weights = WeightedProbabilityConfig::Instance();
    const MinMaxValReward range = Instance().GetMinMaxValRewardByType(reward.type);
    const float delta = range.max == range.min
                            ? weights.minDeltaWeight
                            : ConverterValue::ConvertValFromRange2Range(float(reward.RewardCountWithKoef()), float(range.min), float(range.max),
                                                                        weights.minDeltaWeight, weights.maxDeltaWeight);
    Progress::game().weightedProbability.DecrementWeightedProbabilityByType(reward.TypeWeight(), delta, typeWeights);
}

float EventsDeficitSurplusConfig::EventDeficitSurplus::GetKoefByTypeWeight(TypeWeight type) const {
    const auto* found = FindRow(typeWeightAndKoefs, [&](const TypeWeightAndKoef& row) { return row.typeWeight == type; });
    return found ? found->koef : 1;
}
int EventsDeficitSurplusConfig::GetIndexEventsDeficitSurplusById(int id) const {
    for (size_t i = 0; i < eventsDeficitSurplus.size(); ++i)
        if (eventsDeficitSurplus[i].id == id) return int(i);
    return -1;
}
EventsDeficitSurplusConfig::EventDeficitSurplus* EventsDeficitSurplusConfig::GetEventBy(EventDeficitSurplus::EventType eventType, int carId,
                                                                                        int lvlId) {
    return FindRow(eventsDeficitSurplus, [&](const EventDeficitSurplus& event) {
        return event.eventType == eventType && event.carId == carId && event.onUpgCarLvl == lvlId;
    });
}
int EventsDeficitSurplusConfig::GetIndexCurrentEventsDeficitSurplus() const {
    return GetIndexEventsDeficitSurplusById(Progress::game().currentDeficitSuplusId);
}
const EventsDeficitSurplusConfig::EventDeficitSurplus& EventsDeficitSurplusConfig::GetCurrentEventsDeficitSurplus() const {
    const int index = GetIndexCurrentEventsDeficitSurplus();
    return index < 0 ? _default : eventsDeficitSurplus[size_t(index)];
}

void EventsDeficitSurplusManager::OnUpgradeCar(int carId) {
    auto& config = EventsDeficitSurplusConfig::Instance();
    const auto car = Progress::cars().ReturnCar(carId);
    const auto* event =
        car ? config.GetEventBy(EventsDeficitSurplusConfig::EventDeficitSurplus::EventType::UpgCar, carId, car->ActiveLevel_Upgrade) : nullptr;
    if (event && config.GetIndexCurrentEventsDeficitSurplus() < event - config.eventsDeficitSurplus.data())
        Progress::game().currentDeficitSuplusId = event->id;
}
