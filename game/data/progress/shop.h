#pragma once

#include "game/data/config/shop.h"
#include "game/data/progress/progress.h"

/// The shop's products on display, purchases, and running special offers.
class Progress::PremiumShop : public Tracked {
public:
    using Sku = Contracts::Purchaser_v2::Type;

    struct CommonItem : Tracked {
        int ID = 0; ///< a position in the shop's table
        bool Buyed = false;
        FIELDS(ID, Buyed)
    };
    using CommonItems = std::vector<std::shared_ptr<CommonItem>>;

    /// Times and badges of a special offer. They come from the shop's table, and settings from the server may replace them.
    struct SpecOfferCached : Tracked {
        Sku type{};
        bool isPopular = false;
        float salePercent = 0, savedPercent = 0;
        int hourToHide = 0, hourToShowAgain = 0;
        int minTimeLeftToAnimTimer = 0; ///< the countdown pulses for this many minutes before the offer ends
        int hourToNextCanShow = 0;
        FIELDS(type, isPopular, salePercent, savedPercent, hourToHide, hourToShowAgain, minTimeLeftToAnimTimer, hourToNextCanShow)
    };
    /// A condition that triggers special offers.
    struct SpecOfferEventCached : Tracked {
        CLASS_ENUM(TypeSpecOfferEvent, Stars, FailLevels)
        TypeSpecOfferEvent type{};
        int targetVal = 0, needCurrentCarId = -1;
        std::vector<Sku> specOffers;
        FIELDS(type, targetVal, needCurrentCarId, specOffers)
    };
    /// A special offer that the player was given. The record stays after the offer has ended, until the same offer may come again.
    struct ItemVisual_SpecOffer : Tracked {
        /// Returns false once the offer has been bought or declined, or its time is up. Some offers stay until they have been shown
        /// one last time.
        bool IsRunning() const;

        Sku type{};
        DateTime dateTimeTurnOff, dateTimeToShowAgain, dateTimeToAnimTimer, dateTimeToCanNextShow;
        bool isBuyed = false, isShowedAsNewSpecOffer = true, isShowedAgain = false, isShowedBeforeRemove = false;
        FIELDS(type, dateTimeTurnOff, dateTimeToShowAgain, dateTimeToAnimTimer, dateTimeToCanNextShow, isBuyed, isShowedAsNewSpecOffer, isShowedAgain,
               isShowedBeforeRemove)
    };
    using Offers = std::vector<std::shared_ptr<ItemVisual_SpecOffer>>;

    /// Starts a special offer. Returns false when the rules don't allow it. The callback isn't called for the starter pack and the VIP
    /// status.
    bool TryAddProgressSpecOffer(Sku type, const std::function<void(Sku)>& onAddedSpecialOffer = {});
    /// May remove an old record of the same offer.
    bool IsCanAddSpecOfferByType(Sku type);
    /// Returns false when the player already owns the offer's car or all items of the pack, and for cards of a fully upgraded car.
    static bool IsCanShowSpecOfferByType(Sku type);
    const Offers& GetProgressSpecOffers();
    /// Whether that offer is running.
    bool IsContainsItemVisual_SpecOffersByType(Sku type);
    std::shared_ptr<ItemVisual_SpecOffer> GetItemVisual_SpecOfferByType(Sku type) const {
        return FindRecord(_itemVisual_SpecOffers, [&](const ItemVisual_SpecOffer& offer) { return offer.type == type; });
    }
    /// Call when the offer has been bought or declined, or has run out.
    void EndProgressSpecOfferByType(Sku type);
    /// Deletes the offer's record. Raises `onRemoved` even if there was none.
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
    std::vector<Sku> showedSpecOffers; ///< the most recent one last
    DateTime lastStarsOffer;           ///< when an offer was last triggered by stars
    Event<Sku> onRemoved, onAddedSpecOffer;
    FIELDS(StartTime, TakeFreeResourcesBox, FreeResources_Buyed, VideoResources_Buyed, VideoRuby_Buyed, NeedMarkerNewRuby, NeedMarkerNewCard,
           isShowedSpecOfferStarterPack, Resources_CommonItems, Cards_CommonItems, cardsPremiumItemsIndexes, buyedSkus, specOfferCacheds,
           specOfferEventsCacheds, _itemVisual_SpecOffers, specOffer_smallIcon_lastIndex, showedSpecOffers, lastStarsOffer)

private:
    void Add(Sku type, bool isShowedAsNew);
};

/// Which of the repeating offers comes next, and when. The offers are listed in `RepeatOffersConfig`.
class Progress::RepeatOffers : public Tracked {
public:
    int index = 0; ///< index of the next offer
    bool needWaitDelayToNext = false;
    DateTime dateTimeDelayEndToNext;
    FIELDS(index, needWaitDelayToNext, dateTimeDelayEndToNext)
};

/// Settings for special offers, as received from the server. If it can't be reached, they are copied from the game's own tables.
class Progress::CachedData : public Tracked {
public:
    RepeatOffersConfig::Data repeatOffersConfig;
    SpecOfferEventUpgradeCarConfig::Data specOfferEventUpgradeCarConfig;
    FIELDS(repeatOffersConfig, specOfferEventUpgradeCarConfig)
};
