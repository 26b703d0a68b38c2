#pragma once

#include "engine/core/math.h"
#include "game/contracts/items.h"
#include "game/data/config/config.h"
#include "game/data/config/rewards.h"
#include "game/foundation/multy_enums.h"

/// The kinds of gift boxes: how long they take to unlock, and what they can contain.
class GiftBoxesConfig : public NamedConfig<GiftBoxesConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "GiftBoxes_Config";

    struct GiftBox {
        using GiftBox_Type = Contracts::GiftBoxesConfig::GiftBox_Type;
        using Rarity = Contracts::AbstractEquipment::Rarity;

        struct Reward : AbstractReward {
            std::shared_ptr<AbstractReward> Clone() const override { return std::make_shared<Reward>(*this); }
            int GetRandomRewardCountWithKoef() override;
            int percent = 0;
            FIELDS_OF(AbstractReward, percent)
        };
        struct EquipmentReward : AbstractReward {
            EquipmentReward() { type = Type::Equipment; }
            std::shared_ptr<AbstractReward> Clone() const override { return std::make_shared<EquipmentReward>(*this); }
            int GetRandomRewardCountWithKoef() override;
            float CurPercentWeight() const override { return dropPercent; }

            EquipmentType equipmentType{};
            Rarity rarity = Rarity::Common;
            int tier = 1;
            float dropPercent = 0;
            FIELDS_OF(AbstractReward, equipmentType, rarity, tier, dropPercent)
        };
        struct EquipmentRarity {
            Rarity rarity = Rarity::Common;
            float dropPercent = 0; ///< relative weight, not a percentage
            int tier = 1;
            FIELDS(rarity, dropPercent, tier)
        };
        using EquipmentRewards = std::vector<std::shared_ptr<EquipmentReward>>;
        /// Called for each reward that was drawn at random, with the kinds of all rewards that the box can contain.
        using OnDrawn = std::function<void(const AbstractReward&, const std::vector<AbstractReward::Weight>&)>;

        /// Returns all guaranteed rewards plus random ones, without duplicates: between `minReward` and `maxReward` in total.
        static RewardList GetRandomRewardsByPercents(const std::vector<Reward>& abstractRewards, int minReward, int maxReward,
                                                     const OnDrawn& onCalcWeightProp = {});
        /// Draws a reward by weight, removes it from the list and returns it. Null when all weights are 0.
        static std::shared_ptr<AbstractReward> GetRandomRewardByPercentsAndListTempRewards(RewardList& rewards);
        static EquipmentRewards GetRandomRewardsEquipmentsByPercents(const std::vector<EquipmentReward>& equipmentsCanDrops,
                                                                     const std::vector<EquipmentRarity>& rarities);
        static std::shared_ptr<EquipmentReward> GetRandomEquipmentByPercentDrop(const std::vector<EquipmentRarity>& rarities);
        /// Picks an item of the given rarity that balances the player's equipment. First chooses the kind of equipment of which the
        /// player owns the fewest items, then the item of that kind of which they have the fewest or weakest copies; gadgets are
        /// chosen at random. Null when no item of that rarity is unlocked.
        static std::shared_ptr<EquipmentReward> GetEquipmentByPrioriesBalansBy(Rarity rarity, int tier, const EquipmentRewards& dropped);
        bool TryGetCarReward(std::shared_ptr<Reward>& carReward) const;

        std::string Path, Ico;
        GiftBox_Type GiftBoxType{};
        Keys KeyUnlock{};
        int TimeToTakeGiftBox = 20;      // seconds until the box is unlocked
        int TimeToTakeGiftBoxByVIP = 20; // seconds until VIP players are notified; the unlock time stays the same
        int MinCountReward = 1, MaxCountReward = 3;
        std::string notificationKey;
        std::vector<Reward> Rewards;
        std::vector<EquipmentReward> equipmentsRewards;
        std::vector<EquipmentRarity> equipmentsRarity;
        bool dropCarReward = false;
        float percentDropCarReward = 0;
        Color undexBoxParticleSystemColor{};
        FIELDS(Path, Ico, GiftBoxType, KeyUnlock, TimeToTakeGiftBox, TimeToTakeGiftBoxByVIP, MinCountReward, MaxCountReward, notificationKey, Rewards,
               equipmentsRewards, equipmentsRarity, dropCarReward, percentDropCarReward, undexBoxParticleSystemColor)
    };
    struct VisualBox {
        std::string Path;
        GiftBox::GiftBox_Type GiftBoxType{};
        FIELDS(Path, GiftBoxType)
    };
    struct MinMaxValReward {
        AbstractReward::Type type{};
        int min = 999999999, max = 0;
        FIELDS(type, min, max)
    };

    // The two functions below log an error and return null for an unknown type.
    GiftBox* GetGiftBoxByType(GiftBox::GiftBox_Type type);
    VisualBox* GetVisualBoxByType(GiftBox::GiftBox_Type type);
    /// Adds an empty row for a type that has none.
    MinMaxValReward GetMinMaxValRewardByType(AbstractReward::Type type);
    /// Handles `OnDrawn` for boxes that the player opens: makes the kind of the drawn reward rarer. The larger the amount, the rarer
    /// it becomes.
    static void OnRewardDrawn(const AbstractReward& reward, const std::vector<AbstractReward::Weight>& typeWeights);

    std::vector<MinMaxValReward> minMaxValRewards;
    std::vector<GiftBox> GiftBoxes;
    std::vector<VisualBox> VisualBoxes;
    FIELDS(minMaxValRewards, GiftBoxes, VisualBoxes)
};

/// The slots in which gift boxes are unlocked, and the price of each slot.
class SlotsForUnlockingBoxesConfig : public AbstractConfig<SlotsForUnlockingBoxesConfig> {
public:
    struct BoxSlotUnlocking {
        int id = 0;
        MultyEnums::EnumElementPair<int> price; ///< a resource to pay, or stars to reach
        bool isDefaultUnlocked = false, isComingSoon = false;
        FIELDS(id, price, isDefaultUnlocked, isComingSoon)
    };
    BoxSlotUnlocking* FindById(int id) {
        return FindRow(slots, [&](const BoxSlotUnlocking& slot) { return slot.id == id; });
    }
    std::vector<BoxSlotUnlocking> slots;
    FIELDS(slots)
};

class KeysConfig : public AbstractConfig<KeysConfig> {
public:
    struct Key {
        Keys type{};
        std::string ico;
        FIELDS(type, ico)
    };
    Key* GetByType(Keys type) {
        return FindRow(keys, [&](const Key& key) { return key.type == type; });
    }
    std::vector<Key> keys;
    FIELDS(keys)
};

/// The initial weight of each kind of reward. The player's own weights start from these and change with every draw.
class WeightedProbabilityConfig : public AbstractConfig<WeightedProbabilityConfig> {
public:
    using TypeWeight = AbstractReward::Weight;
    struct Data {
        TypeWeight typeWeight{};
        float weight = 0;
        FIELDS(typeWeight, weight)
    };
    Data* GetDataByType(TypeWeight type) {
        return FindRow(datas, [&](const Data& data) { return data.typeWeight == type; });
    }
    float minDeltaWeight = 0.01f, maxDeltaWeight = 0.1f;
    std::vector<Data> datas;
    FIELDS(minDeltaWeight, maxDeltaWeight, datas)
};

/// Phases in which resources are scarcer or more plentiful. Each starts when a car reaches a certain upgrade level; earlier phases
/// don't come back.
class EventsDeficitSurplusConfig : public AbstractConfig<EventsDeficitSurplusConfig> {
public:
    using TypeWeight = AbstractReward::Weight;
    struct EventDeficitSurplus {
        CLASS_ENUM(EventType, none = -1, UpgCar)
        struct TypeWeightAndKoef {
            TypeWeight typeWeight{};
            float koef = 1;
            FIELDS(typeWeight, koef)
        };
        float GetKoefByTypeWeight(TypeWeight type) const;

        int id = -1;
        EventType eventType{};
        int carId = 0, onUpgCarLvl = 0;
        std::vector<TypeWeightAndKoef> typeWeightAndKoefs;
        FIELDS(id, eventType, carId, onUpgCarLvl, typeWeightAndKoefs)
    };
    int GetIndexEventsDeficitSurplusById(int id) const;
    EventDeficitSurplus* GetEventBy(EventDeficitSurplus::EventType eventType, int carId, int lvlId);
    int GetIndexCurrentEventsDeficitSurplus() const;
    /// The current phase, or one without any effect.
    const EventDeficitSurplus& GetCurrentEventsDeficitSurplus() const;

    int maxId = 0;
    std::vector<EventDeficitSurplus> eventsDeficitSurplus;
    FIELDS(maxId, eventsDeficitSurplus)

private:
    EventDeficitSurplus _default;
};

namespace EventsDeficitSurplusManager {
void OnUpgradeCar(int carId);
}
