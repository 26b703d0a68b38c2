#pragma once

#include "game/data/config/shop.h"
#include "game/data/progress/progress.h"

/// What the shop has on its shelves, what was bought, and the special offers that run.
class Progress::PremiumShop : public Tracked {
public:
    using Sku = Contracts::Purchaser_v2::Type;

    struct CommonItem : Tracked {
        int ID = 0; ///< a position in the shop's table
        bool Buyed = false;
        FIELDS(ID, Buyed)
    };
    using CommonItems = std::vector<std::shared_ptr<CommonItem>>;

    /// Times and badges of one kind of offer; a remote document may change them.
    struct SpecOfferCached : Tracked {
        Sku type{};
        bool isPopular = false;
        float salePercent = 0, savedPercent = 0;
        int hourToHide = 0, hourToShowAgain = 0;
        int minTimeLeftToAnimTimer = 0; ///< minutes
        int hourToNextCanShow = 0;
        FIELDS(type, isPopular, salePercent, savedPercent, hourToHide, hourToShowAgain, minTimeLeftToAnimTimer, hourToNextCanShow)
    };
    /// What has to happen for its offers to come.
    struct SpecOfferEventCached : Tracked {
        CLASS_ENUM(TypeSpecOfferEvent, Stars, FailLevels)
        TypeSpecOfferEvent type{};
        int targetVal = 0, needCurrentCarId = -1;
        std::vector<Sku> specOffers;
        FIELDS(type, targetVal, needCurrentCarId, specOffers)
    };
    /// An offer that came. Its record outlives it, until one of the same kind may come again.
    struct ItemVisual_SpecOffer : Tracked {
        /// False when it was taken or turned down, and when its hours are over. One that has a last chance waits for that.
        bool IsRunning() const;

        Sku type{};
        DateTime dateTimeTurnOff, dateTimeToShowAgain, dateTimeToAnimTimer, dateTimeToCanNextShow;
        bool isBuyed = false, isShowedAsNewSpecOffer = true, isShowedAgain = false, isShowedBeforeRemove = false;
        FIELDS(type, dateTimeTurnOff, dateTimeToShowAgain, dateTimeToAnimTimer, dateTimeToCanNextShow, isBuyed, isShowedAsNewSpecOffer, isShowedAgain,
               isShowedBeforeRemove)
    };
    using Offers = std::vector<std::shared_ptr<ItemVisual_SpecOffer>>;

    /// False when the rules refuse it. The callback isn't told of the starter pack and the VIP status.
    bool TryAddProgressSpecOffer(Sku type, const std::function<void(Sku)>& onAddedSpecialOffer = {});
    /// May remove an old entry of the kind.
    bool IsCanAddSpecOfferByType(Sku type);
    /// False when the offer's car is owned, or all that is in a pack of items, and for cards of a car that can't be made any better.
    static bool IsCanShowSpecOfferByType(Sku type);
    const Offers& GetProgressSpecOffers();
    /// Whether an offer of the kind runs.
    bool IsContainsItemVisual_SpecOffersByType(Sku type);
    std::shared_ptr<ItemVisual_SpecOffer> GetItemVisual_SpecOfferByType(Sku type) const {
        return FindRecord(_itemVisual_SpecOffers, [&](const ItemVisual_SpecOffer& offer) { return offer.type == type; });
    }
    /// The offer was taken, turned down or ran out.
    void EndProgressSpecOfferByType(Sku type);
    /// Forgets its record. Tells of it even when there was none.
    void RemoveProgressSpecOfferByType(Sku type);
    void TryRemoveProgressSpecOfferIfTimeUp();
    void TryRemoveProgressSpecOfferIfCanShow();
    bool IsBuyedBySku(Sku type) const { return std::ranges::find(buyedSkus, type) != buyedSkus.end(); }
    std::shared_ptr<SpecOfferCached> GetSpecOfferCached(Sku type);

    static CommonItems GenerateListCommonItemByListIds(const std::vector<int>& ids);

    DateTime StartTime, TakeFreeResourcesBox;
    bool FreeResources_Buyed = false, VideoResources_Buyed = false, VideoRuby_Buyed = false;
    bool NeedMarkerNewRuby = false, NeedMarkerNewCard = false, isShowedSpecOfferStarterPack = false;
    CommonItems Resources_CommonItems, Cards_CommonItems;
    std::vector<int> cardsPremiumItemsIndexes;
    std::vector<Sku> buyedSkus;
    std::vector<std::shared_ptr<SpecOfferCached>> specOfferCacheds;
    std::vector<std::shared_ptr<SpecOfferEventCached>> specOfferEventsCacheds;
    Offers _itemVisual_SpecOffers;
    int specOffer_smallIcon_lastIndex = -1;
    std::vector<Sku> showedSpecOffers; ///< in the order in which they came last
    DateTime lastStarsOffer;           ///< when one came for the player's stars
    Event<Sku> onRemoved, onAddedSpecOffer;
    FIELDS(StartTime, TakeFreeResourcesBox, FreeResources_Buyed, VideoResources_Buyed, VideoRuby_Buyed, NeedMarkerNewRuby, NeedMarkerNewCard,
           isShowedSpecOfferStarterPack, Resources_CommonItems, Cards_CommonItems, cardsPremiumItemsIndexes, buyedSkus, specOfferCacheds,
           specOfferEventsCacheds, _itemVisual_SpecOffers, specOffer_smallIcon_lastIndex, showedSpecOffers, lastStarsOffer)

private:
    void Add(Sku type, bool isShowedAsNew);
};

/// Where the endless row of offers stands.
class Progress::RepeatOffers : public Tracked {
public:
    int index = 0; ///< of the next one
    bool needWaitDelayToNext = false;
    DateTime dateTimeDelayEndToNext;
    FIELDS(index, needWaitDelayToNext, dateTimeDelayEndToNext)
};

/// What the last documents on offers said, for a start without a connection.
class Progress::CachedData : public Tracked {
public:
    RepeatOffersConfig::Data repeatOffersConfig;
    SpecOfferEventUpgradeCarConfig::Data specOfferEventUpgradeCarConfig;
    FIELDS(repeatOffersConfig, specOfferEventUpgradeCarConfig)
};
