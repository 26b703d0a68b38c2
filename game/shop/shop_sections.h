#pragma once

#include "game/data/progress/transaction.h"
#include "game/data/rewards.h"
#include "game/shop/shop_tiles.h"
#include "game/ui/ierarchy_items.h"

/// A section of the shop. Its tiles come from the shop's tables and are created once.
class PremiumShopSection : public Component {
public:
    using Sku = PremiumShopConfig::Sku;

    /// `onPremiumBuy` is called after the player has taken a premium item, with the item's contents.
    void Init(std::function<void(Sku, std::vector<Reward>)> onPremiumBuy, std::function<void()> onNoRubies = {});
    /// Updates the tiles to show what is on sale now.
    virtual void ReInit() = 0;
    /// Raised when something was bought for rubies.
    Event<> onCommonBuy;

    FIELDS_OF(Component)

protected:
    void Take(Sku type);
    /// Whether a purchase for rubies has succeeded. Calls `onNoRubies` if the player didn't have enough.
    bool IsPaid(Transaction::Result result);
    /// Fills one tile per row and hides the others. Creates tiles when they are first needed.
    template<class T, class Row, class Write> static void Fill(IerarchyItems<T>& tiles, const std::vector<Row>& rows, Write&& write) {
        while (tiles.CountInstantieted() < int(rows.size())) tiles.CreateNewItem();
        for (size_t i = 0; i < tiles.GetAllElements().size(); ++i) {
            T& tile = *tiles.GetAllElements()[i];
            tile.Object().SetActive(i < rows.size());
            if (i < rows.size()) write(tile, int(i), rows[i]);
        }
    }

private:
    std::function<void(Sku, std::vector<Reward>)> _onPremiumBuy;
    std::function<void()> _onNoRubies;
};

/// Resources, keys and rubies.
class Map_PremiumShop_Resources : public PremiumShopSection {
public:
    void InitVideoTiles(std::function<void()> onVideoPress, std::function<void()> onFreeResourcesPress, std::function<void()> onVideoRubyPress);
    void ReInit() override;

    FIELDS_OF(PremiumShopSection, VideoItem_Resources, CommonItems, PremiumItems, PremiumItem_SilverKey, PremiumItem_GoldKey, VideoItem_Ruby,
              PremiumRubyItems)

private:
    void Buy(int position);

    Ref<Map_PremiumShop_VideoAndFree_Item> VideoItem_Resources;
    Ref<Map_PremiumShop_Video_Item> VideoItem_Ruby;
    IerarchyItems<Map_PremiumShop_Common_Item> CommonItems;
    IerarchyItems<Map_PremiumShop_Premium_Item> PremiumItems, PremiumRubyItems;
    Ref<Map_PremiumShop_Premium_Item> PremiumItem_SilverKey, PremiumItem_GoldKey;
};

class Map_PremiumShop_Cards : public PremiumShopSection {
public:
    void ReInit() override;
    /// Called when a card was bought for rubies, to present it.
    std::function<void(const PremiumShopConfig::Card&)> onBought;

    FIELDS_OF(PremiumShopSection, CommonItems, PremiumItem)

private:
    void Buy(int position);

    IerarchyItems<Map_PremiumShop_Common_Item> CommonItems;
    Ref<Map_PremiumShop_Premium_Item> PremiumItem;
};

/// Cars that the player doesn't have.
class Map_PremiumShop_Category_Cars : public PremiumShopSection {
public:
    void ReInit() override;
    FIELDS_OF(PremiumShopSection, cars)

private:
    IerarchyItems<Map_PremiumShop_Equipments_Car> cars;
};

class Map_PremiumShop_Equipments : public PremiumShopSection {
public:
    void ReInit() override;
    FIELDS_OF(PremiumShopSection, Equipments)

private:
    IerarchyItems<Map_PremiumShop_Equipments_Equip> Equipments;
};
