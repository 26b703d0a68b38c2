#pragma once

#include "engine/core/math.h"
#include "game/contracts/items.h"
#include "game/data/config/config.h"
#include "game/data/config/rewards.h"
#include "game/foundation/multy_enums.h"

/// The kinds of gift boxes: how long they take to open, and what lies inside.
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
            float dropPercent = 0; ///< a weight
            int tier = 1;
            FIELDS(rarity, dropPercent, tier)
        };
        using EquipmentRewards = std::vector<std::shared_ptr<EquipmentReward>>;
        /// Told of each drawn reward, with the kinds that took part.
        using OnDrawn = std::function<void(const AbstractReward&, const std::vector<AbstractReward::Weight>&)>;

        /// The sure rewards and so many drawn ones, none twice.
        static RewardList GetRandomRewardsByPercents(const std::vector<Reward>& abstractRewards, int minReward, int maxReward,
                                                     const OnDrawn& onCalcWeightProp = {});
        /// Takes one out by weight; null when none has any.
        static std::shared_ptr<AbstractReward> GetRandomRewardByPercentsAndListTempRewards(RewardList& rewards);
        static EquipmentRewards GetRandomRewardsEquipmentsByPercents(const std::vector<EquipmentReward>& equipmentsCanDrops,
                                                                     const std::vector<EquipmentRarity>& rarities);
        static std::shared_ptr<EquipmentReward> GetRandomEquipmentByPercentDrop(const std::vector<EquipmentRarity>& rarities);
        /// Of the kind that the player has least of, the item that does least for him so far; null when none is in reach.
        static std::shared_ptr<EquipmentReward> GetEquipmentByPrioriesBalansBy(Rarity rarity, int tier, const EquipmentRewards& dropped);
        bool TryGetCarReward(std::shared_ptr<Reward>& carReward) const;

        std::string Path, Ico;
        GiftBox_Type GiftBoxType{};
        Keys KeyUnlock{};
        int TimeToTakeGiftBox = 20;      // seconds
        int TimeToTakeGiftBoxByVIP = 20; // seconds until a VIP player is told that it is open; its timer is the same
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

    // Null and a log line when there is none.
    GiftBox* GetGiftBoxByType(GiftBox::GiftBox_Type type);
    VisualBox* GetVisualBoxByType(GiftBox::GiftBox_Type type);
    /// A row is added for a kind that has none.
    MinMaxValReward GetMinMaxValRewardByType(AbstractReward::Type type);
    /// What the presentation does with each drawn reward: its kind becomes rarer, the more it gave.
    static void OnRewardDrawn(const AbstractReward& reward, const std::vector<AbstractReward::Weight>& typeWeights);

    std::vector<MinMaxValReward> minMaxValRewards;
    std::vector<GiftBox> GiftBoxes;
    std::vector<VisualBox> VisualBoxes;
    FIELDS(minMaxValRewards, GiftBoxes, VisualBoxes)
};

/// The places in which boxes are unlocked, and what opens a place.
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

/// The weight of each kind of reward, which the player's own weights return to.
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

/// Times in which a resource is rare or plentiful. They begin with upgrades of cars and follow each other.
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
    /// One that changes nothing while none runs.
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
