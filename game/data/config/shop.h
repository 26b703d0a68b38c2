#pragma once

#include "engine/core/math.h"
#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"
#include "game/data/equipment_slot.h"

/// Everything that the premium shop sells, and its special offers.
class PremiumShopConfig : public NamedConfig<PremiumShopConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "PremiumShop_Config";
    using Sku = Contracts::Purchaser_v2::Type;

    struct ResourceLocal {
        ResourcesType Type{};
        int Quantity = 0;
        FIELDS(Type, Quantity)
    };
    struct ResourceCommon {
        ResourcesType Type{};
        int Price = 0; ///< rubies
        int Quantity = 0;
        FIELDS(Type, Price, Quantity)
    };
    struct ResourcePremium {
        Sku TypeSku{};
        ResourcesType Type{};
        int Quantity = 0;
        FIELDS(TypeSku, Type, Quantity)
    };
    struct Card {
        int CarId = 0, Quantity = 0;
        FIELDS(CarId, Quantity)
    };
    struct CardCommon : Card {
        int Price = 0; ///< rubies
        FIELDS_OF(Card, Price)
    };
    struct CardPremium : Card {
        Sku TypeSku{};
        FIELDS_OF(Card, TypeSku)
    };
    struct Visuals {
        std::string Ico;
        Color ColorFrame{}, ColorBack{};
        FIELDS(Ico, ColorFrame, ColorBack)
    };
    struct Car {
        Sku TypeSku{};
        int ID = 0;
        Visuals Visual;
        FIELDS(TypeSku, ID, Visual)
    };
    struct Equipment {
        Sku TypeSku{};
        EquipmentType Type{};
        int ID = 0;
        Visuals Visual;
        FIELDS(TypeSku, Type, ID, Visual)
    };
    struct EquipmentTryAtLevel {
        Sku type{};
        std::string pathToLargeInfoPanel, pathToScenePrefab;
        FIELDS(type, pathToLargeInfoPanel, pathToScenePrefab)
    };
    struct SpecialOfferAndVisualData {
        CLASS_ENUM(TypeVisual, Always, ByEvent)
        std::string name;
        bool isPopular = false;
        float salePercent = 0, savedPercent = 0;
        TypeVisual typeVisual{};
        Sku specOfferType{};
        FIELDS(name, isPopular, salePercent, savedPercent, typeVisual, specOfferType)
    };
    struct SpecOffer {
        CLASS_ENUM(Type, Resources, CarPack, PremiumCarPack, VIP, EquipmentsPack, RoadRepair, StarterPack, MegaPack, ExtraPack, GadgetPack, Equipment,
                   EquipmentLevelTry)

        /// Number of cards in the offer. Grows each time the car is upgraded with cards.
        int CardCarQuantity() const;
        bool GivesOnlyMissingItems() const { return specOfferType == Type::GadgetPack; }

        std::string packCaptionNameKey, pathToMediumVisual;
        Sku TypeSku{}, typeSkuDiscount{};
        Type specOfferType{};
        int unlockBlockedId = -1;
        std::vector<ResourceLocal> Resources;
        std::vector<EquipmentData> equipmentsRewards;
        int SilverKeys = 0, GoldKeys = 0;
        int cardCarId = -1, cardsForCountUprades = 5, carId = -1;
        int NeedStarsToUnlock = 0; ///< stars needed to unlock an offer that the shop shows from the start
        int hourToHide = 0, hourToShowAgain = -1, hourToNextCanShow = 0;
        int minTimeLeftToAnimTimer = -1; ///< the countdown pulses for this many minutes before the offer ends
        bool isNeedShowBeforeRemove = false, isCanDropAgain = true;
        FIELDS(packCaptionNameKey, pathToMediumVisual, TypeSku, typeSkuDiscount, specOfferType, unlockBlockedId, Resources, equipmentsRewards,
               SilverKeys, GoldKeys, cardCarId, cardsForCountUprades, carId, NeedStarsToUnlock, hourToHide, hourToShowAgain, hourToNextCanShow,
               minTimeLeftToAnimTimer, isNeedShowBeforeRemove, isCanDropAgain)
    };

    // The functions below return the first matching row, or null.
    SpecialOfferAndVisualData* GetSpecialOfferAndVisualDataByType(Sku type);
    SpecOffer* GetSpecialOffer_TypeSKU(Sku type);
    SpecOffer* GetSpecOfferByTypeSkuDiscount(Sku type);
    SpecOffer* GetSpecialOfferByTypeSKUOrDiscount(Sku type);
    SpecOffer* GetSpecialOfferByUnlockedBlockerId(int id);
    SpecOffer* GetSpecOfferByReward_CardCarID(int carId);
    EquipmentTryAtLevel* FindEquipmentTryAtLevelBySKU(Sku type);
    CardPremium* GetCard_Premium_TypeSKU(Sku type);
    Car* GetCar_Premium_TypeSKU(Sku type);
    Equipment* GetEquip_Premium_TypeSKU(Sku type);
    ResourcePremium* GetResource_Premium_TypeSKU(Sku type);
    ResourcePremium* GetResourceRuby_Premium_TypeSKU(Sku type);

    // Return a row by its position in the table; throw if there is none.
    ResourceCommon& GetResource_Common(int i) { return ResourcesCommon.at(size_t(i)); }
    CardCommon& GetCard_Common(int i) { return CardsCommon.at(size_t(i)); }
    CardPremium& GetCard_Premium(int i) { return CardsPremium.at(size_t(i)); }

    const ResourceLocal& GetRandomResource_Video() const;
    const ResourceLocal& GetRandomRuby_Video() const;

    static bool PredictCanDropCard(const Card& card);
    /// Positions of the cards that the player has a use for.
    template<class T> static std::vector<int> FilterCanDropCards(const std::vector<T>& cards) {
        std::vector<int> positions;
        for (size_t i = 0; i < cards.size(); ++i)
            if (PredictCanDropCard(cards[i])) positions.push_back(int(i));
        return positions;
    }

    std::vector<SpecialOfferAndVisualData> specialOfferVisualInPremiumShop;
    int HoursToResetCommons = 1, HoursToResetFreeResourcesBox = 12;
    std::vector<SpecOffer> SpecialOffers;
    std::vector<EquipmentTryAtLevel> equipmentTryAtLevels;
    std::vector<ResourceLocal> ResourcesForVideo;
    int countResourcesInShop = 4;
    std::vector<ResourceCommon> ResourcesCommon;
    std::vector<ResourcePremium> ResourcesPremium;
    int SilverKey = 0, GoldKey = 0;
    std::vector<ResourceLocal> RubyForVideo;
    std::vector<ResourcePremium> ResourcesRubyPremium;
    int countCardsInShop = 4;
    std::vector<CardCommon> CardsCommon;
    std::vector<CardPremium> CardsPremium;
    std::vector<Car> CarsPremium;
    std::vector<Equipment> EquipmentsPremium;
    FIELDS(specialOfferVisualInPremiumShop, HoursToResetCommons, HoursToResetFreeResourcesBox, SpecialOffers, equipmentTryAtLevels, ResourcesForVideo,
           countResourcesInShop, ResourcesCommon, ResourcesPremium, SilverKey, GoldKey, RubyForVideo, ResourcesRubyPremium, countCardsInShop,
           CardsCommon, CardsPremium, CarsPremium, EquipmentsPremium)
};

/// Special offers that follow each other in an endless loop.
class RepeatOffersConfig : public AbstractConfig<RepeatOffersConfig> {
public:
    struct Data {
        struct Item {
            Contracts::Purchaser_v2::Type type{};
            int minutesDelayToNext = 0;
            FIELDS(type, minutesDelayToNext)
        };
        std::vector<Item> items;
        FIELDS(items)
    };
    int minStarsToStart = 6;
    Contracts::Purchaser_v2::Type activeAfterHide{};
    Data data;
    FIELDS(minStarsToStart, activeAfterHide, data)
};

/// Special offers triggered by a car's upgrade level.
class SpecOfferEventUpgradeCarConfig : public AbstractConfig<SpecOfferEventUpgradeCarConfig> {
public:
    struct Data {
        struct Car {
            ::Cars type{};
            int showSpecOfferAtUpgradeLevel = 0;
            FIELDS(type, showSpecOfferAtUpgradeLevel)
        };
        std::vector<Car> WhereBy(::Cars type) const {
            std::vector<Car> rows = cars;
            std::erase_if(rows, [&](const Car& car) { return car.type != type; });
            return rows;
        }
        std::vector<Car> cars;
        FIELDS(cars)
    };
    Data data;
    FIELDS(data)
};

/// Special offers triggered by stars won, levels lost, or levels played with the current car.
class SpecOffersEventsToShowConfig : public NamedConfig<SpecOffersEventsToShowConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "SpecOffersEventsToShow_Config";
    static constexpr int NOT_NEED_CURRENT_CAR_ID = -1;

    struct StarsEvent {
        int countStars = 0;
        std::vector<Contracts::Purchaser_v2::Type> specOffers;
        FIELDS(countStars, specOffers)
    };
    struct FailLevelsEvent {
        int countFailLevels = 0, needCurrentCarId = NOT_NEED_CURRENT_CAR_ID;
        std::vector<Contracts::Purchaser_v2::Type> specOffers;
        FIELDS(countFailLevels, needCurrentCarId, specOffers)
    };
    std::vector<StarsEvent> starsEvents;
    std::vector<FailLevelsEvent> failLevelsEvents;
    std::vector<int> countPlayLevels;
    FIELDS(starsEvents, failLevelsEvents, countPlayLevels)
};
